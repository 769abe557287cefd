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
    constexpr bool kLater = false;  // those whom it concerns look at it themselves
    FollowSettings(this, {
                             {DialogDisplay, [&](i32 v) { units.UpdateDialogStatus(v); }},
                             {ItemNameFloor, [&](i32 v) { loot.UpdateDisplayNameStatus(v); }},
                             {MapDisplay, [&](i32 v) { map.OnTerrainState.raise(v); }},
                             {MapEnvironmentDisplay, [&](i32 v) { map.OnMapEnvironmentState.raise(v); }},
                             {MapObjectDisplay, [&](i32 v) { map.OnMapObjectsState.raise(v); }},
                             {MapGrassDisplay, [&](i32 v) { map.OnMapGrassState.raise(v); }},
                             {DisplayExperienceGain, [](i32 v) { the<UserManager>().IsDisplayExperience = v; }},
                             {DisplayZenLoot, [&](i32 v) { loot.UpdateDisplayZen(v); }},
                             {DisplayDamageEnemies, [](i32 v) { the<AttackManager>().DisplayDamageEnemies = v; }},
                             {MapObjectDistance, [&](i32 v) { map.OnMapObjectViewDistance.raise(v); }, kLater},
                             {TerrainQuality, [&](i32 v) { map.OnTerrainQuality.raise(v); }},
                             {FyrlDisplay, [&](i32 v) { units.HandleFyrlDisplay(v); }},
                             {EquipmentDisplay, [&](i32 v) { units.HandleEquipmentDisplay(v); }},
                             {ShadowDisplay, [&](i32 v) { units.UpdateShadowStatus(v); }},
                             {PlayerSoulDisplay, [&](i32 v) { units.UpdatePlayerSoulDisplay(v); }},
                             {MonsterSoulDisplay, [&](i32 v) { units.UpdateMonsterSoulDisplay(v); }},
                             {PlayerVisualEffectDisplay, [](i32 v) { the<VisualEffectManager>().UpdateVisualEffectStatus(v); }},
                             {NameDisplay, [&](i32 v) { units.UpdateNameDisplayStatus(v); }},
                             {HPDisplay, [&](i32 v) { units.UpdateHPDisplayStatus(v); }},
                             {MovementType, [](i32 v) { the<CharacterManager>().SetMovementType(!v); }},
                             {PotionBindPosition, [](i32 v) { kPotionSide->RaiseEvent(v == 0); }, kLater},
                             {MountDisplay, [&](i32 v) { units.HandleMountDisplay(v); }},
                         });
  }
};
COMPONENT(GameplaySettings, Component)
}  // namespace
