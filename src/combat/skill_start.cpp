#include "combat/skill_start.h"

#include "combat/effects/aim.h"
#include "data/database.h"
#include "units/world_unit.h"

namespace {
enum class At : u8 { Usual, Source, SourceChest, SourceRoot, Target, Aim };
enum class To : u8 { Usual, Source, SourceRoot, Target, AboveTarget, TargetChest, TargetRoot, Higher };

struct Start {
  At at;
  To to;
  std::vector<u16> skills;
};
const std::vector<Start>& starts() {
  static const std::vector<Start> all{
      {At::Source, To::Usual, {6,    8,    9,    14,   40,   41,   42,   48,   49,   55,   62,   63,   76,   214,  217,
                               218,  219,  221,  222,  223,  224,  225,  230,  232,  236,  237,  241,  243,  246,  263,
                               264,  266,  267,  268,  270,  272,  273,  274,  276,  277,  278,  279,  283,  284,  286,
                               287,  288,  289,  291,  292,  293,  294,  295,  297,  344,  461,  565,  631,  651,  661,
                               700,  729,  730,  731,  732,  739,  740,  1500, 1502, 1503, 2002, 2003, 2004, 2005, 2006,
                               2012, 2013, 2014, 2015, 2016, 2017, 2018, 2019, 2020, 2021, 2023, 2029, 2031, 2032}},
      {At::Target, To::Usual, {1,   2,    15,   26,   27,   28,   30,   31,   32,   33,   34,   35,
                               36,  59,   77,   234,  242,  244,  245,  247,  425,  426,  430,  432,
                               652, 1125, 1126, 1127, 2007, 2008, 2009, 2010, 2011, 2024, 2026, 2027}},
      {At::Source, To::Target, {11, 24, 52, 56, 78, 238, 727, 2028, 2030}},
      {At::Target, To::Target, {13, 724, 733, 734}},
      {At::Aim, To::Usual, {5, 38, 39, 285, 2001}},
      {At::Usual, To::TargetRoot, {4, 17, 240, 2025}},
      {At::Target, To::AboveTarget, {7}},
      {At::SourceRoot, To::Usual, {12, 60, 65, 66, 235}},
      {At::SourceRoot, To::Higher, {61, 726, 737}},
      {At::SourceRoot, To::SourceRoot, {64}},
      {At::SourceChest, To::TargetChest, {260, 261, 262, 265, 282}},
      {At::Source, To::Source, {495, 725}},
  };
  return all;
}
const Start& startOf(u16 skill) {
  static const Start usual{At::Usual, To::Usual, {}};
  for (auto& s : starts())
    if (std::ranges::find(s.skills, skill) != s.skills.end()) return s;
  return usual;
}
f32 heightOf(const WorldUnit& u) { return u.IsMe() ? u.GetHeight() : std::max(u.GetHeight() - u.Position().y, 0.f); }
}  // namespace

Vec3 GetStartingSkillPosition(u16 skill, WorldUnit* source, WorldUnit* target, Vec3& aim) {
  if (!source) return {};
  const Vec3 from = source->Position(), to = target ? target->Position() : from, fromRoot = MiddleOf(*source)->position();
  auto* info = DatabaseManager::GetSkillInfo(skill);
  if (!info) return from;
  Vec3 usual = from;
  if (info->TargetType == 0) usual = fromRoot, aim = to;
  if (info->TargetType == 1) usual = aim;

  const Start& start = startOf(skill);
  const Vec3 chest{0, heightOf(*source) * 2 / 3, 0};
  switch (start.to) {
    case To::Usual: break;
    case To::Source: aim = from; break;
    case To::SourceRoot: aim = fromRoot; break;
    case To::Target: aim = to; break;
    case To::AboveTarget: aim = to + Vec3{0, 1, 0}; break;
    case To::TargetChest: aim = to + chest; break;
    case To::TargetRoot: aim = target ? MiddleOf(*target)->position() : aim; break;
    case To::Higher: aim += chest; break;
  }
  switch (start.at) {
    case At::Usual: return usual;
    case At::Source: return from;
    case At::SourceChest: return from + chest;
    case At::SourceRoot: return fromRoot;
    case At::Target: return to;
    case At::Aim: return aim;
  }
  return from;
}
