// What the player's settings show of the world and of whoever is in it.
#include "app/channels.h"
#include "app/gameplay_settings.h"
#include "app/settings_rows.h"
#include "character/character_manager.h"
#include "character/user_manager.h"
#include "combat/attack_manager.h"
#include "engine/core/object.h"
#include "units/loot_manager.h"
#include "units/viewport_manager.h"
#include "units/visual_effect.h"

namespace {
using enum SettingId;

struct GameplaySettings : Component {
  void onCreate() override {
    auto& map = the<GameplaySettingsEvents>();
    auto& units = the<ViewportManager>();
    auto& loot = the<LootManager>();
    FollowSettings(
        this,
        {
            {FLAG(DialogDisplay), DialogDisplay, 1, [&](i32 v) { units.UpdateDialogStatus(v); }},
            {FLAG(ItemNameFloor), ItemNameFloor, 1, [&](i32 v) { loot.UpdateDisplayNameStatus(v); }},
            {FLAG(MapDisplay), MapDisplay, 1, [&](i32 v) { map.OnTerrainState.raise(v); }},
            {FLAG(MapEnvironmentDisplay), MapEnvironmentDisplay, 1, [&](i32 v) { map.OnMapEnvironmentState.raise(v); }},
            {FLAG(MapObjectDisplay), MapObjectDisplay, 1, [&](i32 v) { map.OnMapObjectsState.raise(v); }},
            {FLAG(MapGrassDisplay), MapGrassDisplay, 1, [&](i32 v) { map.OnMapGrassState.raise(v); }},
            {FLAG(DisplayExperienceGain), DisplayExperienceGain, 1, [](i32 v) { the<UserManager>().IsDisplayExperience = v; }},
            {FLAG(DisplayZenLoot), DisplayZenLoot, 1, [&](i32 v) { loot.UpdateDisplayZen(v); }},
            {FLAG(DisplayDamageEnemies), DisplayDamageEnemies, 1, [](i32 v) { the<AttackManager>().DisplayDamageEnemies = v; }},
            {NUMBER(MapObjectDistance), None, 0, [&](i32 v) { map.OnMapObjectViewDistance.raise(v); }},
            {NUMBER(TerrainQuality), TerrainQuality, 100, [&](i32 v) { map.OnTerrainQuality.raise(v); }},
            {NUMBER(FyrlDisplay), FyrlDisplay, 0, [&](i32 v) { units.HandleFyrlDisplay(v); }},
            {NUMBER(EquipmentDisplay), EquipmentDisplay, 0, [&](i32 v) { units.HandleEquipmentDisplay(v); }},
            {NUMBER(ShadowDisplay), ShadowDisplay, 0, [&](i32 v) { units.UpdateShadowStatus(v); }},
            {NUMBER(PlayerSoulDisplay), PlayerSoulDisplay, 100, [&](i32 v) { units.UpdatePlayerSoulDisplay(v); }},
            {NUMBER(MonsterSoulDisplay), MonsterSoulDisplay, 100, [&](i32 v) { units.UpdateMonsterSoulDisplay(v); }},
            {NUMBER(PlayerVisualEffectDisplay), PlayerVisualEffectDisplay, 0,
             [](i32 v) { the<VisualEffectManager>().UpdateVisualEffectStatus(v); }},
            {NUMBER(NameDisplay), NameDisplay, 0, [&](i32 v) { units.UpdateNameDisplayStatus(v); }},
            {NUMBER(HPDisplay), HPDisplay, 0, [&](i32 v) { units.UpdateHPDisplayStatus(v); }},
            {FLAG(MovementType), MovementType, 1, [](i32 v) { the<CharacterManager>().SetMovementType(!v); }},
            {NUMBER(MountDisplay), MountDisplay, 0, [&](i32 v) { units.HandleMountDisplay(v); }},
        });
  }
};
COMPONENT(GameplaySettings, Component)
}  // namespace
