#include "units/buff_template.h"

#include "app/audio_manager.h"
#include "assets/asset_bundle_id.h"
#include "assets/asset_loader.h"
#include "engine/core/log.h"
#include "units/viewport_manager.h"
#include "units/world_unit.h"

CONTENT_COMPONENT(BuffTemplate, Component, Type, _clipAsset, Particles, BoundScale, ArmParticle, HandParticle, ShoulderParticle)

static constexpr f32 kHeightOfPeople = 1.9f;  // also in the saddle

void BuffTemplate::Set(WorldUnit* unit, bool viewport) {
  Unit = unit;
  Viewport = viewport;
  if (Type == BuffType::ColliderBounds)
    for (auto& p : Particles)
      if (p) p->shapeScale = unit->GetColliderBounds() * BoundScale;
  if (!viewport && !_clipAsset.empty())
    AudioManager::PlayClip({.Path = "Attack/", .Asset = _clipAsset, .Loudness = ViewportManager::Loudness(unit->Position())});
  start(UpdateC());
}

void BuffTemplate::ShowOnArms() {
  ++_round;
  for (auto& copy : std::exchange(BuffAttachmentList, {})) copy.Despawn();
  if (ArmParticle.empty() && HandParticle.empty() && ShoulderParticle.empty()) return;
  for (sv side : {"Right", "Left"}) {
    std::vector<SceneObject*> arm;
    for (sv part : {"Hand", "Arm", "Forearm"})
      if (auto* bone = Unit->GetBone(str(part, side))) arm.push_back(bone);
    for (auto* bone : arm) LoadEffect(ArmParticle, bone);
    if (arm.size() > 0) LoadEffect(HandParticle, arm[0]);
    if (arm.size() > 1) LoadEffect(ShoulderParticle, arm[1]);
  }
}
void BuffTemplate::LoadEffect(const std::string& asset, SceneObject* bone) {
  if (asset.empty()) return;
  auto place = std::make_shared<AsyncData>();
  place->Parent = bone;
  place->Follow = true;
  place->Unit = Unit;
  AssetCallback arrive(this, [this, round = _round](SceneObject* o, AsyncData*) {
    if (o && round == _round) BuffAttachmentList.push_back(o);
    else PoolManager::Despawn(o);
  });
  RCManagerAsync::LoadObjectAsset(AssetBundleID::BUFF, "EffectBuff/", asset, arrive, place);
}

Vec3 BuffTemplate::Place() const {
  Vec3 at = Unit->Position();
  using enum BuffType;
  switch (Type) {
    case Head: return {at.x, Unit->ToPlayer() ? Unit->Body()->position().y + kHeightOfPeople : Unit->GetHeight(), at.z};
    case Chest:
      if (auto* chest = Unit->GetChestBone()) return chest->position();
      [[fallthrough]];
    case RootBone: return Unit->GetRootBone()->position();
    default: return at;
  }
}
Routine BuffTemplate::UpdateC() {
  for (Ref<Animator> body; Unit; co_await endOfFrame()) {
    object->setPosition(Place());
    if (body != Unit->_animator) body = Unit->_animator, ShowOnArms();  // it comes later, or goes for a soul
  }
  PoolManager::Despawn(object);
}

void BuffTemplate::onDisable() {
  stopRoutines();
  Unit = {};
  Viewport = false;
  for (auto& copy : std::exchange(BuffAttachmentList, {})) copy.Despawn();
}
