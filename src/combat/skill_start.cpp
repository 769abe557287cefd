#include "combat/skill_start.h"

#include "combat/effects/aim.h"
#include "combat/skill_traits.h"
#include "data/database.h"
#include "units/world_unit.h"

static f32 heightOf(const WorldUnit& u) { return u.IsMe() ? u.GetHeight() : std::max(u.GetHeight() - u.Position().y, 0.f); }

Vec3 GetStartingSkillPosition(u16 skill, WorldUnit* source, WorldUnit* target, Vec3& aim) {
  if (!source) return {};
  const Vec3 from = source->Position(), to = target ? target->Position() : from, fromRoot = MiddleOf(*source)->position();
  auto* info = DatabaseManager::GetSkillInfo(skill);
  if (!info) return from;
  Vec3 usual = from;
  if (info->TargetType == 0) usual = fromRoot, aim = to;
  if (info->TargetType == 1) usual = aim;

  const SkillTraits& traits = TraitsOf(skill);
  const Vec3 chest{0, heightOf(*source) * 2 / 3, 0};
  auto at = [&](SkillTraits::Spot spot, Vec3 otherwise) {
    switch (spot) {
      case SkillTraits::Usual: return otherwise;
      case SkillTraits::Source: return from;
      case SkillTraits::SourceChest: return from + chest;
      case SkillTraits::SourceRoot: return fromRoot;
      case SkillTraits::Target: return to;
      case SkillTraits::AboveTarget: return to + Vec3{0, 1, 0};
      case SkillTraits::TargetChest: return to + chest;
      case SkillTraits::TargetRoot: return target ? MiddleOf(*target)->position() : aim;
      case SkillTraits::Aim: return aim;
      case SkillTraits::AboveAim: return aim + chest;
    }
    return otherwise;
  };
  aim = at(traits.aim, aim);
  return at(traits.start, usual);
}
