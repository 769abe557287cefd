#include "combat/effects/bolts.h"

#include "data/utilities.h"
#include "engine/core/chance.h"
#include "engine/core/clock.h"

CONTENT_COMPONENT(LighteningScript, Component, target, Main, AutoStart, mat, columns, rows, framesPerSecond, randomize, Gradient,
                  points, pointsDisplacement, lineScale, strength, distanceBasedDisplacement, zDisplacement)
CONTENT_COMPONENT(Electric, Component, transformPointA, transformPointB, pointsCount, timerTimeOut)

static f32 stray(f32 most) { return the<Chance>().between(-most, most); }

// ---- lightning ----------------------------------------------------------------------------------------------------
void LighteningScript::onEnable() {
  if (AutoStart) StartProcess();
}
void LighteningScript::Aim(const EffectAim& aim) {
  if (!Main && object->parent() && object->parent()->above<LighteningScript>()) return;  // the main one tells it
  target = aim.Node;
  StartProcess();
}

void LighteningScript::StartProcess() {
  Initialize();
  stopRoutines();
  _line->setEnabled(true);
  start(TickC());
  if (!Main) return;
  std::vector<LighteningScript*> all;
  object->all(all);
  for (auto* other : all)
    if (!other->Main) other->target = target, other->StartProcess();
}
void LighteningScript::Stop() {
  stopRoutines();
  if (_line) _line->setEnabled(false);
}

void LighteningScript::Initialize() {
  if (_line) return;
  _line = object->getOrAdd<LineRenderer>();
  _line->gradient = Gradient;
  _line->strength = strength;
  _line->setMaterial(mat);
  _line->setSortLayer("New Layer 2");
  _line->sortOrder = 500;
}

Routine LighteningScript::TickC() {
  for (; target && _line; co_await seconds(1 / std::max(framesPerSecond, 1.f))) Draw();
  if (_line) _line->setEnabled(false);
}

void LighteningScript::Draw() {
  const i32 count = std::clamp(points, 2, 64), frames = std::max(columns * rows, 1);
  const Vec3 from = object->position(), to = target->position();
  const f32 most = distanceBasedDisplacement ? distance(from, to) * pointsDisplacement / f32(count) : pointsDisplacement;
  _line->startWidth = _line->endWidth = lineScale;
  _line->points.resize(size_t(count));
  for (i32 i = 0; i < count; ++i) {
    Vec3& p = _line->points[size_t(i)];
    p = mix(from, to, f32(i) / f32(count - 1));
    if (i > 0 && i < count - 1) p += {stray(most), stray(most), zDisplacement ? stray(most) : 0};
  }
  _index = (_index + 1) % frames;
  if (frames > 1) ShowFrame(randomize ? the<Chance>().below(frames) : _index);
}
void LighteningScript::ShowFrame(i32 frame) {
  Material* m = _line->own();
  Vec2 size{1 / f32(columns), 1 / f32(rows)};
  if (m) m->setTexturePlace(ShaderProperty::MainTex, size, {f32(frame % columns) * size.x, f32(frame / columns) * size.y});
}

// ---- arcs ---------------------------------------------------------------------------------------------------------
void Electric::onFrame() {
  _timer += f32(Time::delta());
  auto* line = object->get<LineRenderer>();
  if (_timer <= timerTimeOut || !line || !transformPointA || !transformPointB) return;
  _timer = 0;
  const i32 count = std::clamp(pointsCount, 2, 64);
  const Vec3 from = transformPointA->position(), to = transformPointB->position();
  const f32 part = distance(from, to) / f32(count);
  if (Material* m = line->own()) m->setTexturePlace(ShaderProperty::MainTex, {part, 1}, {stray(_randomness), 1});
  _randomness = part / f32(2 * count);
  line->points.resize(size_t(count));
  for (i32 i = 0; i < count; ++i) {
    Vec3& p = line->points[size_t(i)];
    p = mix(from, to, f32(i) / f32(count - 1));
    if (i > 0 && i < count - 1) p += {stray(_randomness), stray(_randomness), stray(_randomness)};
  }
}
