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

// ---- the first use ------------------------------------------------------------------------------------------------
namespace {
struct OldKey {  // older versions stored each setting on its own, booleans as 0 and 1
  SettingId id;
  sv key;
  i32 value;  // when it was never stored
  bool isBool;
};
constexpr OldKey kOldKeys[] = {
    {SettingId::MapObjectDistance, "WorldObjectDisplayDistance", 100, false},
    {SettingId::MusicVolume, "MusicVolume", 100, false},
    {SettingId::SoundVolume, "SoundVolume", 100, false},
    {SettingId::AmbientVolume, "AmbientVolume", 100, false},
    {SettingId::MovementType, "MovementType", 0, false},  // stays a number, which its readers take for "never chosen"
    {SettingId::PotionBindPosition, "PotionBindPosition", 0, false},
    {SettingId::QualityLevel, "QualityLevel", 3, false},
    {SettingId::ShadowDisplay, "ShadowDisplay", 0, false},
    {SettingId::PlayerVisualEffectDisplay, "PlayerVFX", 0, false},
    {SettingId::PlayerSoulDisplay, "PlayerSoulDisplay", 100, false},
    {SettingId::MonsterSoulDisplay, "MonsterSoulDisplay", 100, false},
    {SettingId::NameDisplay, "NameDisplay", 0, false},
    {SettingId::HPDisplay, "HPDisplay", 0, false},
    {SettingId::MapGrassDisplay, "DisplayTerrainGrass", 1, true},
    {SettingId::MapDisplay, "DisplayTerrain", 1, true},
    {SettingId::MapEnvironmentDisplay, "DisplayEnvironmentEffect", 1, true},
    {SettingId::Bloom, "Bloom", 0, true},
    {SettingId::ZoomEnabled, "ZoomEnabled", 0, true},
    {SettingId::VSync, "VSync", 1, true},
    {SettingId::ItemNameFloor, "ItemNameFloor", 1, true},
    {SettingId::DialogDisplay, "DialogDisplay", 1, true},
    {SettingId::DisplayExperienceGain, "DisplayExperienceGain", 1, true},
    {SettingId::DisplayZenLoot, "DisplayZenLoot", 1, true},
    {SettingId::DisplayDamageEnemies, "DisplayDamageEnemies", 1, true},
    {SettingId::ItemVisualEffect, "ItemVFX", 1, true},
};
}  // namespace

SettingsManager::SettingsManager() {
  auto& preferences = the<Preferences>();
  for (auto& s : DataStorage::Read<SettingsRoot>(DataStorageKey::Settings).value_or(SettingsRoot()).data) entry(s.key) = s.value;

  size_t known = _settings.size();
  for (auto& old : kOldKeys) {
    if (find(nameOf(old.id))) continue;
    i32 value = preferences.integer(old.key, old.value);
    entry(nameOf(old.id)) = old.isBool ? format("{0}", value != 0) : format("{0}", value);
  }
  if (_settings.size() > known && !store()) return;  // the old keys go when the new ones are safe
  for (auto& old : kOldKeys) preferences.remove(old.key);
  preferences.save();
}
