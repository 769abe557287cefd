#include "combat/effects/aim.h"

#include "engine/render/particles.h"
#include "units/world_unit.h"

SceneObject* MiddleOf(WorldUnit& unit) {
  auto* chest = unit.GetChestBone();
  return chest ? chest : unit.GetRootBone();
}

void AimEffect(SceneObject* o, const EffectAim& aim) {
  std::vector<Component*> parts;
  o->all(parts);
  for (auto* part : parts) {
    if (auto* aimed = dynamic_cast<AimedEffect*>(part)) aimed->Aim(aim);
    auto* homing = dynamic_cast<HomingParticles*>(part);
    if (!homing) continue;
    homing->target = aim.Node && aim.Node->activeInHierarchy() ? aim.Node : Ref<SceneObject>();
    homing->follow = !aim.IsPoint;
    homing->point = aim.Point;
  }
}
