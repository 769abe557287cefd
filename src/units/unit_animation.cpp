// What a unit's body does, and how it goes on with standing or walking afterwards. The choice itself is in animation_choice.cpp.
#include "assets/scene_loader.h"
#include "character/character_manager.h"
#include "character/skill_tree_majestic_manager.h"
#include "character/skill_tree_manager.h"
#include "combat/class_companions.h"
#include "combat/skill_traits.h"
#include "engine/core/chance.h"
#include "engine/core/lookup.h"
#include "items/item_kind.h"
#include "map/world_data.h"
#include "map/world_manager.h"
#include "units/animation_choice.h"
#include "units/animation_tables.h"
#include "units/equipment.h"
#include "units/mount_item.h"
#include "units/small_parts.h"
#include "units/viewport_manager.h"
#include "units/world_player.h"

namespace {
constexpr i32 kPeopleDie = 281, kDieWithBook = 381, kDieWithOrb = 382;
constexpr i32 kLungeBack = 183, kLungeEnd = 184;  // one blow in three steps
constexpr f32 kLungeWidth = 2;                    // tiles to the side
bool isLunge(i32 animation) { return isAnyOf(animation, {182, 270}); }
i32 myAttackSpeed(u16 skill) {
  struct Row {
    u16 skill, branch;  // of the skill tree: makes it faster
  };
  i32 speed = the<CharacterManager>().AttackSpeed + the<SkillTreeMajesticManager>().GetAttackSpeed(skill);
  for (auto& r : {Row{2004, 825}, Row{2006, 835}})
    if (skill == r.skill && the<SkillTreeManager>().GetLevel(r.branch) >= 1) speed += 10;
  return speed;
}

UnitSituation situationOf(WorldUnit& unit) {
  auto* player = unit.ToPlayer();
  return {.baseClass = unit.BaseClass(),
          .right = unit.GetEquipmentType(EquipmentType::WEAPON_01),
          .left = unit.GetEquipmentType(EquipmentType::WEAPON_02),
          .rightId = unit.GetEquipmentID(EquipmentType::WEAPON_01),
          .twoHand = unit.IsTwoHandWeapon(EquipmentType::WEAPON_01),
          .glovesLevel = unit.GetEquipmentLevel(EquipmentType::GLOVES),
          .isPlayer = player != nullptr,
          .isFigure = (player && player->IsPreview) || SceneLoader::IsCharacterCreate(),
          .rest = player ? player->State : u8(0),
          .hasWings = unit.IsUsingWing(),
          .isMounted = unit.IsMount(),
          .isFlying = unit.IsFlying(),
          .isAlwaysFlying = unit.IsAlwaysFlying(),
          .isSafe = unit.IsSafe(),
          .map = WorldManager::World(),
          .isFlyMap = WorldData::IsFlyZone(),
          .isSwimMap = WorldData::IsSwimZone()};
}
}  // namespace

// ---- playing
void WorldUnit::PlayAnimation(i32 animation, bool loop) {
  if (IsLive && IsStun()) return;
  _bodyPosition = {};
  _isIdle = false;
  _isLoopAnimation = loop;
  CurrentAction = ApplyAnimation(animation);
  CurrentAnimationSpeed = GetAnimationSpeed();
  UpdatePositionByMount();
  if (i32 state = MountStateOf(animation, GetMountType() == i32(MountType::Horse)); state >= 0) PlayMount(state);
  for (i32 first : {129, 267})
    if (Reaper && animation >= first && animation < first + 3) Reaper->PlayAttack(animation - first);
  bool casts = GetEquipmentType(EquipmentType::WEAPON_02) == ItemKind2::MAGIC_BOOK && CurrentAttack && !loop;
  if (IsEquipmentAttack(animation) || casts) PlayEquipmentAnimation(i32(EquipmentAnimationState::Attack), CurrentAnimationSpeed);
  PlayLastAnimation();
  UpdateWeaponsOut(false);
  UpdateMountDisplay();
}
void WorldUnit::PlayLastAnimation() {
  if (!_animator || !_animator->controller) return;
  _previousStateHash = _currentStateHash;
  _currentStateHash = UnitAnimation::GetAnimationHash(CurrentAction, _usingPlayerSkeleton);
  _animator->speed = IsLive && IsStun() ? 0 : CurrentAnimationSpeed;
  if (_isLoopAnimation) _animator->switchTo(_currentStateHash);
  else _animator->restart(_currentStateHash);  // the same blow once more
}

void WorldUnit::GoOn() {
  if (IsMove) PlayWalk();
  else PlayIdle();
}
void WorldUnit::PlayIdle() {
  if (!IsLive || IsStun()) return;
  PlayEquipmentAnimation(i32(EquipmentAnimationState::Idle), kUsualAnimationSpeed);
  PlayAnimation(GetIdleAnimtion(), true);
  _isIdle = true;
  UpdateWeaponsOut(false);
  PlayIdleSound();
  PlayMount(MountState::Idle);
}
void WorldUnit::PlayWalk() {
  if (!IsLive || IsStun()) return;
  PlayEquipmentAnimation(i32(EquipmentAnimationState::Move), kUsualAnimationSpeed);
  PlayAnimation(GetWalkAnimation(), true);
  PlayMount(MountState::Move);
}
void WorldUnit::PlayDie() {
  if (_objectDestroy) {  // it bursts in place of falling
    _objectDestroy->OnDestroyObject();
    UnloadBodyModel();
    UnloadAttachments();
    UnloadSkeleton();
  } else if (IsMe() || ViewportManager::IsKindShown(the<ViewportManager>().DieAnimationStatus, ToPlayer())) {
    i32 people = GetEquipmentType(EquipmentType::WEAPON_01) == ItemKind2::ORB          ? kDieWithOrb
                 : GetEquipmentType(EquipmentType::WEAPON_02) == ItemKind2::MAGIC_BOOK ? kDieWithBook
                                                                                       : kPeopleDie;
    PlayAnimation(_usingPlayerSkeleton ? people : CreatureAction::Die, false);
  }
  PlayDieSound();
}
void WorldUnit::StopAnimation() {
  if (_animator) _animator->speed = 0;
}

// ---- which one, and how fast
i32 WorldUnit::GetIdleAnimtion() {
  if (_usingPlayerSkeleton) return IdleAnimationOf(situationOf(*this));
  constexpr i32 oftenSecond = 51;  // percent
  return the<Chance>().below(100) < oftenSecond ? CreatureAction::Idle02 : CreatureAction::Idle01;
}
i32 WorldUnit::GetWalkAnimation() { return _usingPlayerSkeleton ? WalkAnimationOf(situationOf(*this)) : CreatureAction::Walk; }
f32 WorldUnit::GetAnimationSpeed() {
  if (!_usingPlayerSkeleton) return kUsualAnimationSpeed;
  auto* player = ToPlayer();
  i32 attack = !player ? 0 : IsMe() ? myAttackSpeed(CurrentAttack) : player->AttackSpeed;
  return AnimationSpeedOf(CurrentAction, {attack, player != nullptr, player ? BaseClass() : u8(0)});
}

// ---- every frame
void WorldUnit::UpdateAnimationState() {
  if (!IsLive) return;
  if (!IsStun()) {
    auto stands = [&] { return _usingPlayerSkeleton ? CurrentAction == GetIdleAnimtion() : _isIdle; };
    if (IsMove) {
      if (!_isLoopAnimation || CurrentAction != GetWalkAnimation()) GoOn();
    } else if (_isLoopAnimation) {
      if (!stands()) GoOn();
    } else if (!IsStateHash(_currentStateHash) || _animator->finished()) {  // also what its model cannot do
      if (isLunge(CurrentAction)) {
        PlayAnimation(kLungeBack, false);
        _bodyPosition = {-kLungeWidth, 0, 0};
      } else if (CurrentAction == kLungeBack) {
        PlayAnimation(kLungeEnd, false);
        _bodyPosition = {kLungeWidth, 0, 0};
      } else {
        GoOn();
      }
    }
  }
  UpdatePositionByMount();
  EndAttack();
}

bool WorldUnit::IsStateHash(i32 hash) const { return _animator && _animator->controller && _animator->current() == hash; }
bool WorldUnit::IsAnimationFinished(i32 hash) const { return IsStateHash(hash) && _animator->finished(); }
bool WorldUnit::IsPlayingDeathAnimation() const {
  return _animator && _animator->controller && _animator->current() && !_animator->finished();
}
bool WorldUnit::IsPreviousAnimation() const {
  return _previousStateHash != -1 && _previousStateHash != _currentStateHash && IsStateHash(_previousStateHash);
}
f32 WorldUnit::GetAnimationTime() const {
  i32 hash = UnitAnimation::GetAnimationHash(CurrentAction, _usingPlayerSkeleton);
  auto* state = _animator && _animator->controller ? _animator->controller->state(hash) : nullptr;
  f32 speed = state ? state->speed * CurrentAnimationSpeed : 0;
  return state && state->clip && speed > 0 ? state->clip->whole().seconds / speed : 0;
}

// ---- attacks
void WorldUnit::StartAttack(u16 skill) {  // others may begin it before the last one is over
  SetWeaponFlies(TraitsOf(skill).Is(SkillTraits::WeaponFlies));
  CurrentAttack = skill;
}
void WorldUnit::SetWeaponFlies(bool flies) {
  if (std::exchange(_weaponFlies, flies) != flies) DisplayAttachment(EquipmentModel, EquipmentType::WEAPON_01, !flies);
}
void WorldUnit::FaceTarget(u32 target, f32 otherwise, bool smooth) {
  auto* other = target == ID ? nullptr : ViewportManager::FindUnit(target);
  if (other) SetDirection(other->Position(), smooth);
  else SetDirection(otherwise, smooth);
}
void WorldUnit::EndAttack() {
  if (CurrentAttackAction == -1 || CurrentAttackAction == CurrentAction) return;
  SetWeaponFlies(false);
  CurrentAttack = 0;
  CurrentAttackAction = -1;
}
