// Skills that shoot: fans of arrows or effects, and volleys that come down.
#include "combat/effects/spawn.h"
#include "combat/skill_processor.h"
#include "combat/skill_template.h"
#include "engine/core/chance.h"
#include "units/world_unit.h"

namespace {
Vec3 around(Vec3 most) {
  auto& chance = the<Chance>();
  return {chance.between(-most.x, most.x), chance.between(-most.y, most.y), chance.between(-most.z, most.z)};
}

struct SkillFan : SkillTemplate {
  u16 skill = 0;
  i32 ArrowCount = 3;
  f32 Angle = 60;             // degrees
  bool MoreWithData = false;  // one more, ten degrees wider, when the attack's data is 1
  u16 BetterWeapon = 0;       // one more from this item on; 0: never
  f32 DelayTime = 0;          // seconds, at the most: each arrow has its own
  std::string _template;      // effects in place of arrows
  f32 Every = 0;              // seconds from one to the next

  Routine Init() override {
    co_await SkillTemplate::Init();
    if (!source) co_return;
    const bool more = MoreWithData && _data == 1, better = BetterWeapon && source->GetEquipmentID(0) >= BetterWeapon;
    const i32 count = ArrowCount + more + better;
    const f32 wide = Angle + (more ? 10.f : 0.f);
    const Vec3 from = _template.empty() ? source->Position() : object->position();
    constexpr f32 kAside = 8;  // where hands hold a bow
    const f32 first = eulerOf(object->rotation()).y - wide / 2 + kAside;
    for (i32 i = 0; i < count && source; ++i) {
      if (i > 0 && Every > 0) co_await seconds(Every);
      const Vec3 now = eulerOf(object->rotation());
      const Quat turn = euler(first + wide * f32(i) / f32(count), now.x, now.z);
      if (!_template.empty()) SkillAssets::Spawn(_template, from, turn);
      else SkillProcessor::LaunchArrow(source.get(), target.get(), skill, {from, turn, the<Chance>().between(0, DelayTime), {}});
    }
  }
};
CONTENT_COMPONENT(SkillFan, SkillTemplate, skill, ArrowCount, Angle, MoreWithData, BetterWeapon, DelayTime, _template, Every)

struct ArrowVolley {
  SkillShown when = SkillShown::Always;
  i32 count = 10;
  f32 height = 0;                       // above the source
  Vec3 positionRange;                   // by chance, to both sides
  bool aimed = false;                   // at the target; nothing without one
  bool turned = false;                  // as the template; else by the angles
  Vec3 initialRotation, rotationRange;  // degrees: pitch, yaw, roll
  f32 delay = 0;                        // seconds, at the most
  std::string floorEffect;
};
RECORD(ArrowVolley, aimed, when, count, height, positionRange, turned, initialRotation, rotationRange, delay, floorEffect)

struct SkillVolleys : SkillTemplate {
  u16 skill = 0;
  std::vector<ArrowVolley> Volleys;

  Routine Init() override {
    co_await SkillTemplate::Init();
    for (auto& v : Volleys)
      for (i32 i = 0; i < v.count && source && IsShown(v.when) && (target || !v.aimed); ++i) {
        const Vec3 at = source->Position() + Vec3{0, v.height, 0} + around(v.positionRange),
                   angles = v.initialRotation + around(v.rotationRange);
        const Quat turn = v.turned ? object->rotation() : euler(angles.y, angles.x, angles.z);
        SkillProcessor::LaunchArrow(source.get(), v.aimed ? target.get() : nullptr, skill,
                                    {at, turn, the<Chance>().between(0, v.delay), v.floorEffect});
      }
  }
};
CONTENT_COMPONENT(SkillVolleys, SkillTemplate, skill, Volleys)

struct SkillKicks : SkillTemplate {  // three times, as fast as the source moves
  std::string Effect;
  f32 EffectTime = 1;  // seconds

  Routine Init() override {
    co_await SkillTemplate::Init();
    if (!IsCasterSide()) co_return;
    f32 every = EffectTime - source->CurrentAnimationSpeed;
    if (every < 0) every = 0.1f;
    for (int i = 0; i < 3; ++i) {
      co_await seconds(every);
      SkillAssets::Spawn(Effect, object->position(), object->rotation());
    }
  }
};
CONTENT_COMPONENT(SkillKicks, SkillTemplate, Effect, EffectTime)
}  // namespace
