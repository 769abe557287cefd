#include "data/settings.h"

#include "assets/data_storage.h"
#include "engine/core/log.h"
#include "engine/core/unicode.h"
#include "engine/platform/preferences.h"

// ---- reading and writing ------------------------------------------------------------------------------------------
std::string SettingsManager::keyOf(SettingId id) {
  sv name = nameOf(id);
  return name.empty() ? str(i32(id)) : std::string(name);
}
const std::string* SettingsManager::find(sv key) const {
  for (auto& s : _settings)
    if (s.key == key) return &s.value;
  return nullptr;
}
std::string& SettingsManager::entry(sv key) {
  if (auto* known = find(key)) return const_cast<std::string&>(*known);
  return _settings.emplace_back(SettingsData{std::string(key), {}}).value;
}

bool SettingsManager::ContainsKey(SettingId id) { return the<SettingsManager>().find(keyOf(id)); }
std::string SettingsManager::GetString(SettingId id, sv otherwise) {
  auto* value = the<SettingsManager>().find(keyOf(id));
  return value ? *value : std::string(otherwise);
}
i32 SettingsManager::GetInt(SettingId id, i32 otherwise) {
  i32 value = 0;
  return parseSigned(GetString(id, {}), value) ? value : otherwise;
}
bool SettingsManager::GetBool(SettingId id, bool otherwise) {
  std::string value = lowerCase(trimmed(GetString(id, {})));
  return value == "true" || (value != "false" && otherwise);
}

f32 SettingsManager::GetDPI(i32 option) {
  static constexpr f32 shares[] = {0.1875f, 0.25f, 0.375f, 0.5f, 0.75f};
  return option >= 0 && option < 5 ? shares[option] : 1;
}

void SettingsManager::Save() { the<SettingsManager>().store(); }
bool SettingsManager::store() const { return DataStorage::Save(DataStorageKey::Settings, SettingsRoot{_settings}, true); }

// ---- what there is ------------------------------------------------------------------------------------------------
namespace {
constexpr Setting kSettings[] = {
    {SettingId::MapObjectDistance, Setting::Number, 100, "WorldObjectDisplayDistance"},
    {SettingId::MusicVolume, Setting::Number, 100, "MusicVolume"},
    {SettingId::SoundVolume, Setting::Number, 100, "SoundVolume"},
    {SettingId::AmbientVolume, Setting::Number, 100, "AmbientVolume"},
    {SettingId::MovementType, Setting::FlagOnceNumber, 1, "MovementType"},
    {SettingId::PotionBindPosition, Setting::Number, 0, "PotionBindPosition"},
    {SettingId::QualityLevel, Setting::Number, 3, "QualityLevel"},
    {SettingId::ShadowDisplay, Setting::Number, 0, "ShadowDisplay"},
    {SettingId::PlayerVisualEffectDisplay, Setting::Number, 0, "PlayerVFX"},
    {SettingId::PlayerSoulDisplay, Setting::Number, 100, "PlayerSoulDisplay"},
    {SettingId::MonsterSoulDisplay, Setting::Number, 100, "MonsterSoulDisplay"},
    {SettingId::NameDisplay, Setting::Number, 0, "NameDisplay"},
    {SettingId::HPDisplay, Setting::Number, 0, "HPDisplay"},
    {SettingId::MapGrassDisplay, Setting::Flag, 1, "DisplayTerrainGrass"},
    {SettingId::MapDisplay, Setting::Flag, 1, "DisplayTerrain"},
    {SettingId::MapEnvironmentDisplay, Setting::Flag, 1, "DisplayEnvironmentEffect"},
    {SettingId::Bloom, Setting::Flag, 0, "Bloom"},
    {SettingId::ZoomEnabled, Setting::Flag, 0, "ZoomEnabled"},
    {SettingId::VSync, Setting::Flag, 1, "VSync"},
    {SettingId::ItemNameFloor, Setting::Flag, 1, "ItemNameFloor"},
    {SettingId::DialogDisplay, Setting::Flag, 1, "DialogDisplay"},
    {SettingId::DisplayExperienceGain, Setting::Flag, 1, "DisplayExperienceGain"},
    {SettingId::DisplayZenLoot, Setting::Flag, 1, "DisplayZenLoot"},
    {SettingId::DisplayDamageEnemies, Setting::Flag, 1, "DisplayDamageEnemies"},
    {SettingId::ItemVisualEffect, Setting::Flag, 1, "ItemVFX"},
    {SettingId::Gamma, Setting::Flag, 1},
    {SettingId::GammaValue, Setting::Number, 90},
    {SettingId::TerrainQuality, Setting::Number, 100},
    {SettingId::MapObjectDisplay, Setting::Flag, 1},
    {SettingId::FyrlDisplay, Setting::Number, 0},
    {SettingId::EquipmentDisplay, Setting::Number, 0},
    {SettingId::MountDisplay, Setting::Number, 0},
    {SettingId::FPS, Setting::Number, 1},
    {SettingId::DPI, Setting::Number, 3},
};
}  // namespace

std::span<const Setting> SettingsManager::All() { return kSettings; }
const Setting& SettingsManager::Of(SettingId id) {
  auto s = std::ranges::find(kSettings, id, &Setting::id);
  if (s == std::end(kSettings)) throw std::logic_error(str("no setting ", keyOf(id)));
  return *s;
}

// ---- the first use ------------------------------------------------------------------------------------------------
SettingsManager::SettingsManager() {
  auto& preferences = the<Preferences>();
  for (auto& s : DataStorage::Read<SettingsRoot>(DataStorageKey::Settings).value_or(SettingsRoot()).data) entry(s.key) = s.value;

  size_t known = _settings.size();
  for (auto& s : kSettings) {
    if (s.oldKey.empty() || find(nameOf(s.id))) continue;
    const i32 value = preferences.integer(s.oldKey, s.kind == Setting::FlagOnceNumber ? 0 : s.usual);
    entry(nameOf(s.id)) = s.kind == Setting::Flag ? formatted("{0}", value != 0) : formatted("{0}", value);
  }
  if (_settings.size() > known && !store()) return;  // the old keys go when the new ones are safe
  for (auto& s : kSettings)
    if (!s.oldKey.empty()) preferences.remove(s.oldKey);
  preferences.save();
}
