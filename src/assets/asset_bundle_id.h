// What the content bundles are called.
#pragma once
#include "engine/core/log.h"

struct CurrentContent {  // the<CurrentContent>(): which of the bundles are meant now
  std::string language;  // the language manager's; empty before anything is chosen
  u16 world = 0xFFFF;    // the world manager's
};

struct AssetBundleID {
  static constexpr sv PLAYER = "player", CHARACTER = "character", MONSTER = "monster", ITEM = "items", MOUNT = "mounts",
                      SOUND = "sound", EFFECT = "effect", BUFF = "buff", VISUAL_EFFECT = "visual_effect",
                      EFFECT_MONSTER = "effect_monster", EFFECT_ITEM = "effect_item", ICON = "icons", ICON_BUFF = "icon_buff",
                      ICON_SKILL = "icon_skill", ICON_MONSTER = "icon_monster", ICON_CHARACTER = "icon_character",
                      ICON_ITEM = "icon_item", DB = "database", PET = "pet", WORLD = "world", PROJECTORS = "projectors",
                      LOOT = "loot", GATES = "gates", SKILLS = "skills", CHARACTER_PORTRAIT = "character_portrait",
                      EVENT_BANNER = "event_banner", ACHIEVEMENTS = "achievements", DAILIES = "dailies", PVPUI = "pvp_ui",
                      TOURNAMENT_REWARDS = "tournament_rewards", SHOP_RIBBON = "shop_ribbon";

  static std::string DB_LANG();         // "database_spanish"; "database" for English
  static std::string CurrentLangDir();  // "Database_Spanish/"
  static std::string CURRENT_WORLD();
  static std::string CURRENT_CLASSIC_WORLD();
  static std::string GetMonsterBundle(i32 id) { return str(MONSTER, id / 50); }
  static std::string GetItemIconBundle(i32 id) { return str(ICON_ITEM, "_", id); }
  static std::string GetCharacterBundle(i32 classId);
  static std::string GetItemModelBundle(i32 type, i32 index) { return str(ITEM, "_", type, "_", index / 10); }
  static std::string GetItemNewModelBundle(i32 type, i32 index) { return str(ITEM, "_new_", type, "_", index / 10); }

  static bool IsValidBundle(sv name);  // the running edition uses it
};
