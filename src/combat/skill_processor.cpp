#include "combat/skill_processor.h"

#include "assets/singleton.h"
#include "combat/effects/projectile.h"
#include "combat/effects/spawn.h"
#include "combat/skill_traits.h"
#include "net/packet_receiver.h"
#include "units/viewport_manager.h"
#include "units/world_unit.h"

// ---- arrows -------------------------------------------------------------------------------------------------------
namespace {
struct ArrowParam : AsyncData {  // Target is the target's object
  std::string ArrowName, FloorHitEffect;
};
void load(std::shared_ptr<ArrowParam> p) {
  SkillAssets::Spawn(p->ArrowName, p, AssetCallback([](SceneObject* o, AsyncData* d) {
                       auto* arrow = o ? o->get<Arrow>() : nullptr;
                       if (!arrow) return PoolManager::Despawn(o);
                       arrow->Launch(d->Target ? d->Target->get<WorldUnit>() : nullptr,
                                     static_cast<ArrowParam*>(d)->FloorHitEffect);
                     }));
}
struct ArrowsToCome : Singleton<ArrowsToCome> {
  Routine LaunchC(std::shared_ptr<ArrowParam> p, f32 delay) {
    co_await seconds(delay);
    load(p);
  }
};
COMPONENT(ArrowsToCome, Component)
}  // namespace

void SkillProcessor::LaunchArrow(WorldUnit* source, WorldUnit* target, u16 skill, bool initial) {
  if (!source || (!target && skill != SkillID::PiercingArrow) || (skill == 0 && source->IsMe() && !initial)) return;
  LaunchArrow(source, target, skill, {.from = source->Position(), .turn = source->object->rotation()});
}
void SkillProcessor::LaunchArrow(WorldUnit* source, WorldUnit* target, u16 skill, ArrowShot shot) {
  const std::string kind = source ? source->GetArrowType() : "";  // empty unless it holds a bow or crossbow
  if (kind.empty()) return;
  auto p = std::make_shared<ArrowParam>();
  p->ArrowName = skill == SkillID::PiercingArrow ? "ArrowPenetration" : kind;
  p->FloorHitEffect = std::move(shot.floorHitEffect);
  p->Target = target ? target->object : nullptr;
  p->Position = shot.from;
  p->Rotation = shot.turn;
  if (!(shot.delay > 0)) return load(p);
  if (auto* later = ArrowsToCome::Instance()) later->start(later->LaunchC(p, shot.delay));
}

// ---- chains -------------------------------------------------------------------------------------------------------
static void strike(u16 skill, WorldUnit& unit) {
  auto place = std::make_shared<AsyncData>();
  if (skill == SkillID::ChainLightning) {  // it stays behind
    place->Position = unit.Position();
    place->Rotation = unit.object->rotation();
  } else {
    place->Parent = MiddleOf(unit);
    place->Follow = true;
  }
  SkillAssets::Spawn(str("ChainSingle_", skill), place);
}
static void link(u16 skill, WorldUnit& from, WorldUnit& to) {
  auto place = std::make_shared<AsyncData>();
  place->Parent = MiddleOf(from);
  place->Follow = true;
  place->Target = MiddleOf(to);
  SkillAssets::Spawn(str("ChainEffect_", skill), place, AssetCallback([](SceneObject* o, AsyncData* d) {
                       if (o) AimEffect(o, {.Node = d->Target});
                     }));
}

void SkillProcessor::ProcessChainSkill(InPacket& p) {
  constexpr i64 kLongest = 64;
  if (!ViewportManager::FindUnit(p.GetUInt32())) return;
  const u16 skill = p.GetUInt16();
  WorldUnit* before = nullptr;  // none: the one before is not in view
  bool first = true;
  for (u32 index : p.GetList(kLongest, [](InPacket& q) { return q.GetUInt32(); })) {
    WorldUnit* unit = ViewportManager::FindUnit(index);
    if (unit && !std::exchange(first, false)) strike(skill, *unit);
    if (unit && before) link(skill, *before, *unit);
    before = unit;
  }
}

PACKETS(Gameplay, {CHAIN_EFFECT, SkillProcessor::ProcessChainSkill})
