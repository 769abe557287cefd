#include "combat/skill_template.h"

#include "app/audio_manager.h"
#include "combat/effects/spawn.h"
#include "data/defines.h"
#include "engine/core/chance.h"
#include "map/world_data.h"
#include "units/equipment.h"
#include "units/viewport_manager.h"
#include "units/world_unit.h"

CONTENT_COMPONENT(SkillTemplate, Component, type, CheckInitial, fix_direction, FixRotation, LookAtTarget, duration, SpawnTime,
                  toward, Spawn, RandomStartClip, _startAudioClipAssets)

// ---- who and where ------------------------------------------------------------------------------------------------
void SkillTemplate::Set(WorldUnit* from, WorldUnit* to) {
  source = from, target = to;
  Initial = Reparented = false;
  _data = 0;
}

SceneObject* SkillTemplate::NodeAt(SkillPlace place) const {
  using enum SkillPlace;
  switch (place) {
    case Template: return object;
    case Source: return source ? source->object : nullptr;
    case SourceRoot: return source ? MiddleOf(*source) : nullptr;
    case RightHand: return source ? source->GetBone(0) : nullptr;
    case LeftHand: return source ? source->GetBone(1) : nullptr;
    case Weapon:
      if (auto* held = source ? source->GetEquipment(0) : nullptr) return held->object;
      return nullptr;
    case Target: return target ? target->object : nullptr;
    case TargetRoot: return target ? MiddleOf(*target) : nullptr;
    default: return nullptr;
  }
}
std::optional<Vec3> SkillTemplate::PointAt(SkillPlace place) const {
  if (place == SkillPlace::Aim) return target_location;
  if (place == SkillPlace::BeforeTarget && source && target) {  // a step short of it, at the height of a chest
    const Vec3 from = source->Position(), to = target->Position();
    const f32 steps = WorldData::DistanceFloor(from, to) - 1;
    return (steps >= 1 ? moveTowards(from, to, steps) : to) + Vec3{0, 1.5f, 0};
  }
  if (auto* node = NodeAt(place)) return node->position();
  return {};
}
EffectAim SkillTemplate::AimAt(SkillPlace place) const {
  EffectAim aim{.Node = NodeAt(place), .Unit = target, .Data = _data};
  if (auto point = PointAt(place)) aim.Point = *point, aim.IsPoint = !aim.Node;
  return aim;
}
i32 SkillTemplate::BookLevel() const { return source ? source->GetBookLevel() : 0; }

// ---- which of the two runs ----------------------------------------------------------------------------------------
bool SkillTemplate::IsInitialCheck() const { return !CheckInitial || (source && Initial == source->IsMe()); }
bool SkillTemplate::IsCasterSide() const { return source && (Initial || !source->IsMe()); }
bool SkillTemplate::IsShown(SkillShown when) const {
  using enum SkillShown;
  return when == Always || (when == Checked && IsInitialCheck()) || (when == Caster && IsCasterSide()) ||
         (when == Echo && !Initial);
}
bool SkillTemplate::Has(SkillNeeds needs) const {
  using enum SkillNeeds;
  if (needs == Other) return target && target != source;
  return (source || (needs != Source && needs != Both)) && (target || (needs != Target && needs != Both));
}

// ---- the course ---------------------------------------------------------------------------------------------------
void SkillTemplate::Run() {
  if (source) Attach();
  PlayStartClip();
  if (duration > 0) start(EndC());
  start(Init());
}
void SkillTemplate::Attach() {
  using enum SKType;
  auto below = [&](SceneObject* node) {
    object->setParent(node);
    object->setLocalPosition({});
  };
  if (type == Source) below(source->object);
  if (type == SourceRoot) below(MiddleOf(*source));
  if (type == RightHand || type == LeftHand) {
    auto* hand = NodeAt(type == RightHand ? SkillPlace::RightHand : SkillPlace::LeftHand);
    below(hand ? hand : MiddleOf(*source));
    Reparented = true;
  }
  const Vec3 at = object->position();
  if (fix_direction) object->lookAt(target_location);
  if (FixRotation) object->setLocalRotation(object->localRotation() * euler(source->Direction(), 0, 0));
  if (LookAtTarget) object->lookAt({target_location.x, at.y, target_location.z});
}
Routine SkillTemplate::EndC() {
  co_await unscaledSeconds(duration);
  PoolManager::Despawn(object);
}
void SkillTemplate::PlayStartClip() {
  auto& clips = _startAudioClipAssets;
  if (!source || clips.empty() || (Initial && !source->IsMe()) || !IsInitialCheck()) return;
  auto play = [loudness = ViewportManager::Loudness(source->Position())](const std::string& clip) {
    AudioManager::PlayClip({.Path = "Attack/", .Asset = clip, .Loudness = loudness});
  };
  if (RandomStartClip) return play(clips[size_t(the<Chance>().below(i32(clips.size())))]);
  for (auto& clip : clips) play(clip);
}

Routine SkillTemplate::Init() {
  if (IsInitialCheck()) {
    if (SpawnTime > 0) co_await seconds(SpawnTime);
    ShowPieces(true);
  }
  for (size_t i = 0; i < Spawn.size(); ++i)
    if (BookLevel() >= Spawn[i].book) start(MakeC(i));
}
void SkillTemplate::ShowPieces(bool shown) {
  for (auto* piece : std::vector(object->children())) piece->setActive(shown);
  if (shown && toward != SkillPlace::None) AimEffect(object, AimAt(toward));
}
void SkillTemplate::Disable() {
  stopRoutines();
  ShowPieces(false);
  source = target = {};
  target_location = {};
  Initial = Reparented = false;
  _data = 0;
}

// ---- effects of their own -----------------------------------------------------------------------------------------
Routine SkillTemplate::MakeC(size_t which) {
  const SkillSpawn& s = Spawn[which];
  if (s.delay > 0) co_await seconds(s.delay);
  for (i32 i = 0; i < s.count; ++i) {
    if (i > 0 && s.every > 0) co_await seconds(s.every);
    Make(s);
  }
}

void SkillTemplate::Make(const SkillSpawn& s) {
  if (!IsShown(s.when) || !Has(s.needs)) return;
  const SkillPlace place = PointAt(s.at) ? s.at : s.otherwise;
  const auto at = PointAt(place);
  if (!at) return;
  auto& chance = the<Chance>();
  auto aside = [&](f32 most) { return chance.between(-most, most); };
  const Vec3 offset = s.offset + Vec3{aside(s.spread.x), aside(s.spread.y), aside(s.spread.z)};

  auto data = std::make_shared<AsyncData>();
  const bool inHand = Reparented && place == SkillPlace::Template;
  if (s.hold != SkillHold::Free || inHand) data->Parent = NodeAt(place);
  data->Follow = s.hold == SkillHold::Follow;
  const bool isChild = data->Parent && !data->Follow;
  data->Position = isChild ? offset : *at + offset;
  if (s.turn == SkillTurn::Template && !isChild) data->Rotation = object->rotation();
  if (s.turn == SkillTurn::Target && target) data->Rotation = target->object->rotation();
  if (s.turn == SkillTurn::Any) data->Rotation = euler(chance.between(0, 360), 0, 0);
  const bool isHighest = BookLevel() >= the<ItemDefine>().MAX_LEVEL && the<ItemDefine>().MAX_LEVEL > 0;
  data->Scale = Vec3{1, 1, 1} * (s.scale + (isHighest ? s.bookScale : 0));

  EffectAim aim = AimAt(s.toward);
  data->Target = aim.Node;
  const bool aims = s.toward != SkillPlace::None;
  SkillAssets::Spawn(s.effect, data, AssetCallback([aim, aims](SceneObject* o, AsyncData* d) mutable {
                       aim.Node = d->Target;  // none when it went away meanwhile
                       if (o && aims) AimEffect(o, aim);
                     }));
}
