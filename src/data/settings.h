// The player's settings: a flat table of texts by id, written whole after each change. Whoever changes a setting also raises
// the channel that makes it felt; the table itself tells nobody.
#pragma once
#include "data/composite_format.h"
#include "engine/core/client.h"
#include "engine/core/fields.h"
#include "engine/core/parse.h"

ENUM(SettingId, None, MapGrassDisplay, MapObjectDistance, MapDisplay, MapEnvironmentDisplay, MusicVolume, SoundVolume, Bloom,
     MovementType, PotionBindPosition, QualityLevel, ZoomEnabled, VSync, ItemNameFloor, DialogDisplay, AttackAnimationDisplay,
     DisplayExperienceGain, DisplayZenLoot, DisplayDamageEnemies, Gamma, GammaValue, ItemVisualEffect, TerrainQuality,
     FyrlDisplay, MapObjectDisplay, FPS, DPI, EquipmentDisplay, ShadowDisplay, PlayerVisualEffectDisplay, PlayerSoulDisplay,
     MonsterSoulDisplay, NameDisplay, HPDisplay, AmbientVolume, MountDisplay)

struct SettingsData {
  std::string key, value;
};
RECORD(SettingsData, key, value)
struct SettingsRoot {  // as it is stored
  std::vector<SettingsData> data;
};
RECORD(SettingsRoot, data)

struct Setting {                                    // a row of the table in settings.cpp
  enum Kind : u8 { Number, Flag, FlagOnceNumber };  // the last: older versions kept a number, which is no choice
  SettingId id;
  Kind kind;
  i32 usual;
  sv oldKey = {};  // under which older versions stored it on its own
  bool isFlag() const { return kind != Number; }
};

class SettingsManager : public Thing {
 public:
  static std::span<const Setting> All();
  static const Setting& Of(SettingId);
  static i32 GetInt(SettingId id) { return GetInt(id, Of(id).usual); }
  static bool GetBool(SettingId id) { return GetBool(id, Of(id).usual != 0); }
  static bool ContainsKey(SettingId);
  static std::string GetString(SettingId, sv otherwise);
  static i32 GetInt(SettingId, i32 otherwise);  // also when the text is no number
  static bool GetBool(SettingId, bool otherwise);
  template <class T>
  static void UpdateSetting(SettingId id, const T& value, bool save = true) {
    the<SettingsManager>().entry(keyOf(id)) = formatted("{0}", value);
    if (save) Save();
  }
  static void Save();
  static void Update() { the<SettingsManager>().OnUpdate.raise(); }
  static f32 GetDPI(i32 option);  // share of the full resolution

  Signal<> OnUpdate;

  SettingsManager();  // reads the table and takes over what older versions stored

 private:
  static std::string keyOf(SettingId);
  bool store() const;
  const std::string* find(sv key) const;
  std::string& entry(sv key);
  std::vector<SettingsData> _settings;  // in the order in which they came
};
