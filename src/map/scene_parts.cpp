#include "map/scene_parts.h"

#include "assets/asset_bundle_id.h"
#include "assets/asset_manager.h"
#include "engine/core/clock.h"
#include "engine/platform/input.h"
#include "engine/render/particles.h"
#include "map/world_manager.h"

CONTENT_COMPONENT(WorldParticle, Component, Data)
COMPONENT(MapEditorDummy, Component, speed, cameraHolder, mouseSensitivity, upLimit, downLimit, gravity)

void WorldParticle::onFirstFrame() {
  for (auto& d : Data) {
    SceneObject* effect = AssetManager::LoadObjectAsset(AssetBundleID::WORLD, "World/Effect/", d.Name);
    if (!effect) continue;
    std::vector<ParticleSystem*> systems;
    effect->all(systems, true);
    if (d.Color != Color{0, 0, 0, 0})
      for (auto* s : systems) {
        s->setStartColor(d.Color);
        if (d.Scale != 0) s->startSize = s->startSize * d.Scale;
      }
    effect->setParent(object);
  }
}

void MapEditorDummy::onFrame() {
  auto& in = the<Input>();
  auto axis = [&](Key less, Key more) { return f32(in.held(more)) - f32(in.held(less)); };
  f32 passed = f32(Time::delta());
  Vec3 at = object->position(), way{axis(Key::Left, Key::Right), 0, axis(Key::Down, Key::Up)};
  f32 ground = WorldManager::GetHeight(at).y;
  verticalSpeed = at.y <= ground ? 0 : verticalSpeed - gravity * passed;
  at += object->rotation() * way * (speed * passed) + Vec3{0, verticalSpeed * passed, 0};
  at.y = std::max(at.y, WorldManager::GetHeight(at).y);
  object->setPosition(at);
}
void MapEditorDummy::Rotate(Vec2 mouse) {
  object->setLocalRotation(euler(mouse.x * mouseSensitivity, 0, 0) * object->localRotation());
  if (!cameraHolder) return;
  f32 pitch = eulerOf(cameraHolder->localRotation()).x - mouse.y * mouseSensitivity;
  cameraHolder->setLocalRotation(euler(0, std::clamp(pitch, upLimit, downLimit), 0));
}
