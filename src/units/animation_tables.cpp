#include "units/animation_tables.h"

#include "engine/core/log.h"

CONTENT_COMPONENT(AnimationCallback, Component, Controller)
CONTENT_COMPONENT(ControllerSpeed, Component, Speed, Controller)

template <size_t N>
static std::array<i32, N> numbered(sv name) {
  std::array<i32, N> hashes;
  for (size_t i = 0; i < N; ++i) hashes[i] = stateHash(str(name, i));
  return hashes;
}

i32 UnitAnimation::GetAnimationHash(i32 id, bool isSkeleton) {
  if (isSkeleton) {
    static const auto people = numbered<kSkeletonStates>("Unk");
    return people[id >= 0 && id < kSkeletonStates ? size_t(id) : 0];
  }
  static const i32 creature[] = {stateHash("Idle01"),   stateHash("Idle02"),   stateHash("Idle03"),    stateHash("Walk"),
                                 stateHash("Attack01"), stateHash("Attack02"), stateHash("Interrupt"), stateHash("Die")};
  static const auto special = numbered<11>("SpecialAttack");
  i32 n = id - CreatureAction::SpecialAttack;
  if (n >= 0) return n < i32(special.size()) ? special[size_t(n)] : creature[CreatureAction::Attack01];
  return creature[id >= 0 && id <= CreatureAction::Die ? id : 0];
}
bool UnitAnimation::IsMagicBookAnimation(i32 id, bool isSkeleton) {
  static constexpr i32 ids[] = {373, 379, 381, 389, 391, 394, 396, 398, 400, 402, 411, 412, 413, 414};
  return isSkeleton && std::binary_search(std::begin(ids), std::end(ids), id);
}
i32 NpcAnimation::GetIdle(i32 variation) { return stateHash(str("Idle0", variation)); }

void AnimationCallback::onCreate() {
  if (!Controller) Controller = object->inside<Animator>(true);
}
void AnimationCallback::OnResume() {
  if (Controller) Controller->restart(stateHash("Anim"));
}
void ControllerSpeed::onCreate() {
  if (Controller) Controller->speed = Speed;
}
