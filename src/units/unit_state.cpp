#include "assets/build_settings.h"
#include "map/world_data.h"
#include "map/world_manager.h"
#include "units/animation_choice.h"
#include "units/name_plate.h"
#include "units/world_unit.h"

COMPONENT(WorldUnit, ObjectBase, InitialSoul)

void WorldUnit::Init() {
  ObjectBase::Init();
  RootBone = InitialSoul;
}
void WorldUnit::OnDestroyObject() {
  UnloadEffects();
  UnloadMount();
  UnloadBodyModel();
  UnloadAttachments();
  UnloadSkeleton();
  InitBuff();
  ObjectBase::OnDestroyObject();
}
void WorldUnit::onEnable() { GoOn(); }
void WorldUnit::onDisable() { stopRoutines(); }
void WorldUnit::onFrame() {
  if (!IsLive) return;
  UpdateAnimationState();
  if (IsMove) UpdateMovement();
}

void WorldUnit::OnTriggerMotionMovement() {
  constexpr f32 kStep = 0.5f;  // tiles
  if (WorldData::Distance2(LastTriggeredChange, Position()) <= kStep) return;
  LastTriggeredChange = Position();
  TriggerOnChangeCoordinate();
}

void WorldUnit::Die() {
  RemoveName();
  SetColliderActive(false);
  SetMoving(false);
  if (!IsMe() && Type != WorldObjectType::Player && IsLive) UpdateDie();
  IsLive = false;
  SetWeaponFlies(false);
  PlayDie();
  PlayMount(MountState::Idle);
  UnloadProjector(EntityProjectorId::Shadow);
}
void WorldUnit::UpdateHP(u8 percent) {
  HP = percent;
  if (_name3D) _name3D->SetHP(percent);
}

void WorldUnit::SetVisibleStatus(bool visible) {
  IsVisible = visible;
  if (!visible) UnloadMount();
  LoadModel();  // unloads what is not to be seen
  if (visible) LoadMount();
}
void WorldUnit::SetSoulStatus(bool on) {
  if (!InitialSoul) return;
  InitialSoul->setActive(on);
  if (on) RootBone = InitialSoul;
}
void WorldUnit::BeginTeleport() {
  DisplayAttachment(false);
  DisplayBodyModel(false);
  DisplayMount(false);
}
void WorldUnit::EndTeleport() {
  DisplayAttachment(true);
  DisplayBodyModel(true);
  DisplayMount(!IsBrightvale() || !IsSafe());
}

bool WorldUnit::IsSlowDownMotion() const {
  constexpr u16 buffs[] = {56, 86, 184, 209, 240, 274, 278};
  return std::ranges::any_of(buffs, [this](u16 b) { return HasBuff(b); });
}
bool WorldUnit::IsFlying() const { return WorldData::IsFlyZone() || IsUsingWing(); }
bool WorldUnit::IsSwiming() const { return WorldData::IsSwimZone() && !IsSafe() && !IsFlying() && !IsMount(); }
