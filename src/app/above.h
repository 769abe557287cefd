// What the start-up calls of the game's managers, see assets/open_ends.h.
#pragma once
#include "assets/open_ends.h"

namespace Above {
inline OpenEnd<void()> InitMonsterManager{"MonsterManager.Init", "world"};
inline OpenEnd<void()> InitCharacterManager{"CharacterManager.Init", "character"};
inline OpenEnd<void()> InitGuildManager{"GuildManager.Init", "social"};
inline OpenEnd<void()> InitPartyManager{"PartyManager.Init", "social"};
inline OpenEnd<void()> InitCastleSiege{"CastleSiege.Init", "events"};
inline OpenEnd<void()> InitRedspire{"Redspire.Init", "events"};
inline OpenEnd<void()> InitOstraWar{"OstraWar.Init", "events"};
inline OpenEnd<void()> InitUserManager{"UserManager.Init", "character"};
inline OpenEnd<void()> InitWorldManager{"WorldManager.Init", "map"};
inline OpenEnd<void()> InitAutoAttack{"AutoAttack.Init", "combat"};
inline OpenEnd<void()> InitLootManager{"LootManager.Init", "world"};
inline OpenEnd<void()> InitWildspire{"Wildspire.Init", "events"};
inline OpenEnd<void()> InitChatManager{"ChatManager.Init", "social"};

// Where the display settings are felt.
inline OpenEnd<void(bool)> UpdateDialogStatus{"ViewportManager.UpdateDialogStatus", "world"};
inline OpenEnd<void(bool)> UpdateItemNameStatus{"LootManager.UpdateDisplayNameStatus", "world"};
inline OpenEnd<void(bool)> SetDisplayExperience{"UserManager.IsDisplayExperience", "character"};
inline OpenEnd<void(bool)> SetDisplayZen{"LootManager.IsDisplayZen", "world"};
inline OpenEnd<void(bool)> SetDisplayDamageEnemies{"AttackManager.DisplayDamageEnemies", "combat"};
inline OpenEnd<void(i32)> HandleFyrlDisplay{"ViewportManager.HandleFyrlDisplay", "world"};
inline OpenEnd<void(i32)> HandleEquipmentDisplay{"ViewportManager.HandleEquipmentDisplay", "world"};
inline OpenEnd<void(i32)> UpdateShadowStatus{"ViewportManager.UpdateShadowStatus", "world"};
inline OpenEnd<void(i32)> UpdatePlayerSoulDisplay{"ViewportManager.UpdatePlayerSoulDisplay", "world"};
inline OpenEnd<void(i32)> UpdateMonsterSoulDisplay{"ViewportManager.UpdateMonsterSoulDisplay", "world"};
inline OpenEnd<void(i32)> UpdateVisualEffectStatus{"VisualEffectManager.UpdateVisualEffectStatus", "world"};
inline OpenEnd<void(i32)> UpdateNameDisplayStatus{"ViewportManager.UpdateNameDisplayStatus", "world"};
inline OpenEnd<void(i32)> UpdateHPDisplayStatus{"ViewportManager.UpdateHPDisplayStatus", "world"};
inline OpenEnd<void(bool)> SetMovementType{"CharacterManager.SetMovementType", "character"};
inline OpenEnd<void(i32)> HandleMountDisplay{"ViewportManager.HandleMountDisplay", "world"};
inline OpenEnd<void(bool)> UpdateItemVisualEffect{"EquipmentManager.UpdateVisualEffect", "world"};
}  // namespace Above
