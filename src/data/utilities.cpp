#include "data/utilities.h"

#include "engine/render/renderer.h"

void ObjectUtil::SetParent(SceneObject* o, SceneObject* parent) {
  if (!o) return;
  o->setParent(parent);
  o->setLocalPosition({});
}
SceneObject* ObjectUtil::FindChildNode(SceneObject* o, sv name) { return o->find(name); }

void ObjectUtil::DisableShadows(SceneObject* o) {
  std::vector<SkinnedRenderer*> all;
  o->all(all);
  for (auto* r : all) r->castsShadow = false;
}
void ObjectUtil::SetStatic(SceneObject* o, bool value) {
  std::vector<MeshRenderer*> all;
  o->all(all, true);
  for (auto* r : all) r->setStill(value);
}

u8 ObjectUtil::GetPathPacketDirPos(f32 dx, f32 dy) {
  static constexpr u8 directions[3][3] = {{0, 7, 6}, {1, 0, 5}, {2, 3, 4}};
  auto sign = [](f32 v) { return size_t(std::floor(v) < 0 ? 0 : std::floor(v) > 0 ? 2 : 1); };
  return directions[sign(dx)][sign(dy)];
}

f32 MathExension::lerp(f32 inputStart, f32 inputEnd, f32 outputStart, f32 outputEnd, f32 value) {
  return mix(outputStart, outputEnd, clamp01(getNormalizedValue(inputStart, inputEnd, value)));
}

bool TextureExtension::HasAlpha(std::span<const Color> colors) {
  return std::any_of(colors.begin(), colors.end(), [](Color c) { return c.a < 1; });
}
bool TextureExtension::HasAlpha(const Texture& t) {
  if (!t.load) return std::any_of(t.alpha.begin(), t.alpha.end(), [](u8 a) { return a < 255; });
  Picture picture = t.load();
  for (size_t i = 3; i < picture.pixels.size(); i += 4)
    if (picture.pixels[i] < 255) return true;
  return false;
}
