// What units call of what does not exist yet, see assets/open_ends.h.
#pragma once
#include "assets/open_ends.h"

class SceneObject;
struct Item;
struct WorldPlayer;
struct WorldCreature;
struct WorldUnit;

namespace Above {
inline OpenEnd<bool(WorldCreature*)> IsCrownShielded{"CastleSiege.IsCrownAvailable, denied", "events"};
inline OpenEnd<i32(WorldUnit*, u16 skill, i32 data)> GetAttackAnimation{"AttackManager.GetAttackAnimation", "combat"};
inline OpenEnd<void(WorldUnit*)> AddToMiniMap{"MiniMapManager.AddUnit", "map"};
inline OpenEnd<void(WorldPlayer*, WorldUnit* target)> AttackWithCompanion{"FyrlItem.Attack", "world"};
inline OpenEnd<void(std::string text, u8 itemColor)> AddEventMessage{"ChatManager.AddEventMessage", "social"};
inline OpenEnd<void(u32 index, SceneObject*)> FollowItem{"AutoAttackProc.BeingFollowItem", "combat"};  // walks there and takes it
inline OpenEnd<bool(const Item&, f32 x, f32 z)> IsLootable{"AutoAttack.IsLootable", "combat"};
}  // namespace Above
