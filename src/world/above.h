// What units call of what does not exist yet, see assets/open_ends.h.
#pragma once
#include "assets/open_ends.h"

class SceneObject;
struct WorldCreature;
struct WorldUnit;

namespace Above {
inline OpenEnd<bool(WorldCreature*)> IsCrownShielded{"CastleSiege.IsCrownAvailable, denied", "events"};
inline OpenEnd<i32(WorldUnit*, u16 skill, i32 data)> GetAttackAnimation{"AttackManager.GetAttackAnimation", "combat"};
inline OpenEnd<void(WorldUnit*)> AddToMiniMap{"MiniMapManager.AddUnit", "map"};
}  // namespace Above
