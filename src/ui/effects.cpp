/*
 * Animates pictures and texts over time, and reworks the triangles that a graphic has painted. The
 * timed effects either run as routines that wait between their steps, or work out their state anew
 * in each frame callback. Material effects go through a private copy of the material, made when
 * first needed. The modifiers get the whole draw list and the places where this graphic's vertices
 * and indices begin; they leave what lies before these alone, and when they add or remove indices
 * they correct the count of the last batch.
 */
#include "ui/effects.h"

#include "engine/core/client.h"
#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "engine/core/scene.h"
#include "engine/platform/input.h"
#include "engine/render/camera.h"
#include "engine/render/draw_list.h"

COMPONENT(UIFadeInOut, Component, Image, fadeDelay, fadeTime, MaxAlpha, MinAlpha, _fadeToggleInOut)
COMPONENT(UIImageOpacity, Component, _fadeDuration, _minAlpha, _maxAlpha)
COMPONENT(UIFlashImage, Component, _image, _speed, Flash)
COMPONENT(UIImageRotate, Component, Rotation)
COMPONENT(UIEffect1, Component, Image, FadeSpeed, MinRotation, MaxRotation, InstantFadeIn)
COMPONENT(UIImageMatInst, Component)
COMPONENT(UIMaterialEffect, Component, _delay, _duration)
COMPONENT(UiContrastShaderEffect, UIMaterialEffect, _minValue, _maxValue)
COMPONENT(UiShineShaderEffect, UIMaterialEffect)
COMPONENT(UIAnimated, Component, Size)
COMPONENT(UIImageResize, UIAnimated, Orientation, Speed)
COMPONENT(UICameraLook, Component)
COMPONENT(UIZoomInOut, Component, zoomSpeed, maxZoom, ScrollRect)
COMPONENT(SpriteAnimation, Component, _name, _fps, _loop, _sprites)
COMPONENT(SpriteAnimator, Component, _image, _animation, Play)
COMPONENT(Spinner, Component, _canvas)
COMPONENT(UIAnimatedText, Component, Duration, OnClick)
COMPONENT(UIBlinkingImage, Component, StartBlinking, StopBlinking)
COMPONENT(UIGlobeFillInverter, Component, m_Image, OnChange)
COMPONENT(LetterSpacing, Component, m_spacing)
COMPONENT(NicerOutline, VertexModifier, m_EffectColor, m_EffectDistance, m_UseGraphicAlpha)
COMPONENT(Gradient, VertexModifier, topColor, bottomColor)
COMPONENT(UIRoundCut, VertexModifier, zoom, middle)
COMPONENT(UIFlippable, VertexModifier, m_Horizontal, m_Veritical)

// ---- alpha --------------------------------------------------------------------------------------------------------
void UIFadeInOut::onEnable() {
  if (!Image) return;
  Image->setAlpha(MaxAlpha);
  start(BeginC());
}
Routine UIFadeInOut::BeginC() {
  if (fadeDelay > 0) co_await seconds(fadeDelay);
  // Makes the next FadeC begin at 0 instead of at the image's present alpha. FadeC clears the flag
  // as it reads it, so later calls of FadeIn go on from what is shown.
  _fromNothing = _fadeToggleInOut;
  Fade(_fadeToggleInOut ? 1 : -1, fadeTime);
}
void UIFadeInOut::Fade(f32 direction, f32 time) {
  // Two pulses at once would both write the alpha, so the old one ends first. A time of 0 or less
  // starts no new one and leaves the image at its present alpha.
  _fading.stop();
  if (Image && time > 0) _fading = start(FadeC(direction, time));
}
Routine UIFadeInOut::FadeC(f32 direction, f32 time) {
  f32 alpha = std::exchange(_fromNothing, false) ? 0 : Image->color.a;
  for (;;) {
    while (direction < 0 ? alpha >= MinAlpha : alpha <= MaxAlpha) {
      // The time is that of a full change from 0 to 1, not of the way between the two limits: with
      // 0.5 s and limits 0.5 and 1, each way takes about 0.25 s. The running alpha may step past a
      // limit, which turns the direction; the image gets it clamped.
      alpha += direction / time * f32(Time::delta());
      Image->setAlpha(std::clamp(alpha, std::min(MinAlpha, MaxAlpha), MaxAlpha));
      co_await nextFrame();
    }
    direction = -direction;
    // A time given to FadeIn or FadeOut holds for the first way only; from here on fadeTime
    // counts, with a floor that keeps the division above from zero.
    time = std::max(fadeTime, 0.01f);
  }
}

void UIImageOpacity::onEnable() {
  _minAlpha = clamp01(_minAlpha), _maxAlpha = clamp01(_maxAlpha);
  if (auto* g = object->get<Graphic>()) g->setAlpha(std::min(_minAlpha, _maxAlpha));
  if (_minAlpha != _maxAlpha) start(PulseC());
}
Routine UIImageOpacity::PulseC() {
  auto* g = object->get<Graphic>();
  if (!g) co_return;
  for (f64 begin = Time::now();;) {
    // Runs from 0 to 2, one for each way, and the smaller of t and 2 - t folds it into up and
    // down: 1.5 s into a fade of 1 s gives 0.5, the middle on the way back. Taken from the clock,
    // so uneven frames add no error.
    f64 t = std::fmod((Time::now() - begin) / std::max(_fadeDuration, 0.01f), 2.0);
    g->setAlpha(mix(_minAlpha, _maxAlpha, f32(std::min(t, 2 - t))));
    co_await nextFrame();
  }
}

void UIFlashImage::onCreate() { _image->setAlpha(0); }
void UIFlashImage::Flash() {
  object->setActive(true);
  // A call during a flash doesn't restart it. FlashC hides the object when it is through, which is
  // why it is made active here each time.
  if (!_flashing.running()) _flashing = start(FlashC());
}
Routine UIFlashImage::FlashC() {
  // Alpha climbs to 1, turns there and ends the loop once it falls below 0. At speed 7 that is
  // about a seventh of a second each way.
  for (f32 alpha = 0, way = 1; alpha >= 0;) {
    alpha += way * _speed * f32(Time::delta());
    if (alpha >= 1) alpha = 1, way = -1;
    _image->setAlpha(std::max(alpha, 0.f));
    co_await nextFrame();
  }
  object->setActive(false);
}

void UIBlinkingImage::onFrame() {
  auto* image = object->get<Image>();
  if (image) image->setAlpha(std::fmod(Time::now(), 1.0) < 0.5 ? 1 : 0);
}

void UIEffect1::onEnable() { _fadingOut = Image->color.a != 0; }
void UIEffect1::onFrame() {
  f32 step = FadeSpeed * f32(Time::delta()), alpha = Image->color.a;
  if (_fadingOut) {
    Image->setAlpha(std::max(alpha - step, 0.f));
    // Goes on only in the frame in which the alpha reaches 0, so the picture is turned while it
    // can't be seen.
    if (alpha > step) return;
    object->setLocalRotation(euler(0, 0, mix(MinRotation, MaxRotation, f32(std::rand()) / f32(RAND_MAX))));
    _fadingOut = false;
  } else {
    Image->setAlpha(InstantFadeIn ? 1 : std::min(alpha + step, 1.f));
    _fadingOut = Image->color.a >= 1;
  }
}

// ---- materials ----------------------------------------------------------------------------------------------------
Material* UIImageMatInst::Own() {
  auto* g = object->get<Graphic>();
  // Copies the material once and hands out the same copy from then on, so that other users of the
  // shared one don't change along. _own keeps the copy alive. Without a Graphic the result is
  // null, and the next call tries again.
  if (!_own && g) g->setMaterial((_own = (g->material ? g->material.get() : Material::plain("InterfaceEffects"))->copy()).get());
  return _own.get();
}
Routine UIMaterialEffect::SweepC(u32 property, f32 from, f32 to) {
  Material* m = Own();
  for (f64 begin = Time::now(), t = 0; m && t < 1;) {
    // Capped at 1, so the last step sets exactly the end value however long the frame was. A
    // duration of 0 jumps there in one step.
    t = _duration > 0 ? std::min((Time::now() - begin) / _duration, 1.0) : 1;
    m->set(property, mix(from, to, f32(t)));
    co_await nextFrame();
  }
}
Routine UiContrastShaderEffect::PulseC() {
  u32 contrast = Material::id("_Contrast");
  f32 from = f32(_minValue), to = f32(_maxValue);
  if (Own()) Own()->set(contrast, from);
  // Each sweep starts where the last one ended, and the delay comes before each. With the defaults
  // it waits 1 s, goes from 1 to 3, waits 1 s and goes back, 4 s in all.
  for (;; std::swap(from, to)) {
    co_await seconds(_delay);
    co_await SweepC(contrast, from, to);
  }
}
Routine UiShineShaderEffect::ShineC() {
  u32 place = Material::id("_ShineLocation");
  for (;;) {
    co_await seconds(_delay);
    co_await SweepC(place, 0, 1);
  }
}

void LetterSpacing::onEnable() {
  auto* t = object->get<Text>();
  if (!t) return;
  // A spacing of 10 on a text shown at size 30 gives 3. This is worked out on enabling only, so a
  // later change of size has no effect until the next one.
  t->spacing = m_spacing * t->shownSize() / 100;
  if (Rect* r = Rect::of(object)) r->relayout();
}

// ---- movement -----------------------------------------------------------------------------------------------------
void UIImageRotate::onFrame() {
  Vec3 r = Rotation * f32(Time::delta());
  object->setLocalRotation(object->localRotation() * euler(r.y, r.x, r.z));
  if (Rect* rect = Rect::of(object)) rect->redraw();
}

void UIImageResize::OnAwake() {
  Size = Rect::of(object)->extent();
  // The designed size becomes the goal, and the start is 0 along the axes that grow: Vertical
  // keeps the full width and starts without height, Both starts at nothing.
  InitialSize = {Orientation == Direction::Vertical ? Size.x : 0, Orientation == Direction::Horizontal ? Size.y : 0};
  Rect::of(object)->setExtent(InitialSize);
}
// Can be called again to replay the growth, as UIFixedContent does for its reused rows; it wakes
// the component that onFrame has put to sleep.
void UIImageResize::OnStart() {
  Rect::of(object)->setExtent(InitialSize);
  setEnabled(true);
}
void UIImageResize::onFrame() {
  Rect* r = Rect::of(object);
  Vec2 left = Size - r->extent();
  // Each step covers a share of what is left, 0.16 of it at speed 8 and 0.02 s, and so would never
  // quite arrive. Within 0.1 of the goal it snaps there and stops its own frames.
  if (dot(left, left) < 0.01f) {
    r->setExtent(Size);
    return setEnabled(false);
  }
  r->setExtent(mix(r->extent(), Size, clamp01(Speed * f32(Time::delta()))));
}

void UICameraLook::onLateFrame() {
  // Looks along the camera's direction rather than at the camera, so all such objects stand
  // parallel wherever they are on the screen.
  if (Camera* c = the<Cameras>().main()) object->lookAt(object->position() + c->view().forward);
}

void UIZoomInOut::onCreate() { initialScale = object->localScale(); }
void UIZoomInOut::onFrame() {
  auto& touches = the<Input>().touches();
  // With two fingers down the scroll view is off, so that a pinch doesn't scroll as well.
  if (ScrollRect) ScrollRect->setEnabled(touches.size() != 2);
  f32 now = touches.size() == 2 ? distance(touches[0].position, touches[1].position) : 0;
  // Spreading the fingers from 100 to 120 gives 2, which zoomSpeed 0.1 turns into 0.2 more scale.
  // A distance of 0 means no pinch in the last frame, so the first frame of one only takes the
  // measure and nothing jumps.
  if (now > 0 && _distance > 0) Zoom((_distance - now) * -0.1f);
  _distance = now;
}
void UIZoomInOut::Zoom(f32 v) {
  // The scale stays between the one at creation and maxZoom times that, so maxZoom must be at
  // least 1 for the bounds to be in order.
  auto one = [&](f32 s, f32 least) { return std::clamp(s + zoomSpeed * v, least, least * maxZoom); };
  Vec3 s = object->localScale();
  Vec3 now{one(s.x, initialScale.x), one(s.y, initialScale.y), one(s.z, initialScale.z)};
  object->setLocalScale(now);
  Rect* view = ScrollRect ? Rect::of(ScrollRect->object) : nullptr;
  if (!view || !(s.x > 0)) return;
  Vec2 middle = view->extent() * 0.5f;  // stays where it is
  // The content point at the middle moves with the scale and the offset follows it: offset 100 and
  // middle 50, scaled from 1 to 2, give 150 * 2 - 50 = 250.
  ScrollRect->setOffset((ScrollRect->offset() + middle) * (now.x / s.x) - middle);
}

std::pair<i32, Sprite*> SpriteAnimation::GetFrame(i32 i) const {
  i32 count = i32(_sprites.size());
  if (i >= 0 && i < count) return {i, _sprites[size_t(i)].get()};
  // The index goes back to 0 so that a looping player counts on from there: of three sprites, 3
  // gives the first one again. An empty list gives null even when it loops, which ends PlayC.
  return {0, i >= 0 && _loop && count > 0 ? _sprites[0].get() : nullptr};
}
void SpriteAnimator::onCreate() {
  if (!_image) _image = object->get<Image>();
}
void SpriteAnimator::Play() {
  _playing.stop();
  if (_image) _playing = start(PlayC());
}
Routine SpriteAnimator::PlayC() {
  _image->setAlpha(1);
  for (_currentFrame = 0;; ++_currentFrame) {
    auto [index, sprite] = _animation->GetFrame(_currentFrame);
    _currentFrame = index;
    if (!sprite) break;
    _image->setSprite(sprite);
    // Without a rate the first picture simply stays; only an animation that runs out is hidden
    // below.
    if (_animation->FPS() <= 0) co_return;
    co_await seconds(1.0 / _animation->FPS());
  }
  _image->setAlpha(0);
}

// ---- spinner ------------------------------------------------------------------------------------------------------
namespace {
struct Spinners {  // the<Spinners>()
  Ref<Spinner> live;
};
}  // namespace
void Spinner::onCreate() {
  auto& live = the<Spinners>().live;
  if (live) return destroy(object);  // each load of its scene would leave one more
  live = this;
  the<Scenes>().keep(object);
  _canvas->setActive(false);
}
// Static, so callers need no instance; until one has been created the call does nothing.
void Spinner::Display(bool on) {
  if (auto& s = the<Spinners>().live) s->_canvas->setActive(on);
}

// ---- painted triangles --------------------------------------------------------------------------------------------
static Affine2 toNearestCanvas(const Rect& r) {  // in whose units its vertices are
  for (auto* o = r.object; o; o = o->parent())
    if (auto* c = Rect::of(o); c && c->parts().canvas) return c->toCanvas().inverse() * r.toCanvas();
  return r.toCanvas();
}
void NicerOutline::modify(const Rect& r, QuadList& l, size_t firstVertex, size_t firstIndex) {
  size_t vertices = l.vertices.size() - firstVertex, indices = l.indices.size() - firstIndex;
  if (!vertices || l.batches.empty()) return;
  Affine2 t = toNearestCanvas(r);
  // The offsets below are directions: they need the turn and scale into canvas units, but not the
  // place.
  t.tx = t.ty = 0;  // the way alone
  std::vector<QuadVertex> top(l.vertices.begin() + i64(firstVertex), l.vertices.end());
  std::vector<u32> own(l.indices.begin() + i64(firstIndex), l.indices.end());
  l.vertices.resize(firstVertex);
  l.indices.resize(firstIndex);
  auto add = [&](Vec2 by, bool tinted) {
    u32 shift = u32(l.vertices.size() - firstVertex);
    // Works from copies, since the list was cut back and grows here. The tinted copies are added
    // first and the untouched one last, so it is drawn over them.
    for (QuadVertex v : top) {
      v.position += by;
      if (tinted) {
        Color c = m_EffectColor;
        // The top byte is the vertex's alpha, so the outline fades with its graphic: 0.5 with a
        // byte of 128 gives about 0.25.
        if (m_UseGraphicAlpha) c.a *= f32(v.color >> 24) / 255;
        v.color = packed(c);
      }
      l.vertices.push_back(v);
    }
    // The indices already count from the start of the whole list, so a copy needs only the number
    // of vertices added before it.
    for (u32 i : own) l.indices.push_back(i + shift);
  };
  for (int x = -1; x <= 1; ++x)
    for (int y = -1; y <= 1; ++y)
      if (x || y) add(t * (m_EffectDistance * Vec2{f32(x), f32(y)}), true);
  add({}, false);
  // The batch already counts one set and there are now nine: a picture with 6 indices has 54, so
  // 48 are added.
  l.batches.back().indexCount += u32(indices * 8);
}

void Gradient::modify(const Rect&, QuadList& l, size_t first, size_t) {
  f32 low = 1e30f, high = -1e30f;
  for (size_t i = first; i < l.vertices.size(); ++i)
    low = std::min(low, l.vertices[i].position.y), high = std::max(high, l.vertices[i].position.y);
  for (size_t i = first; i < l.vertices.size(); ++i) {
    auto& v = l.vertices[i];
    // The blend spans the height of everything the graphic painted, not of each quad. The old
    // colour is replaced and only its alpha kept; a shape without height gets topColor.
    Color c = mix(bottomColor, topColor, high > low ? (v.position.y - low) / (high - low) : 1);
    c.a *= f32(v.color >> 24) / 255;
    v.color = packed(c);
  }
}

void UIRoundCut::modify(const Rect&, QuadList& l, size_t first, size_t firstIndex) {
  constexpr u32 kCorners = 48;
  if (l.vertices.size() != first + 4 || l.batches.empty()) return;  // no plain picture
  const QuadVertex low = l.vertices[first], up = l.vertices[first + 1], right = l.vertices[first + 3];
  l.vertices.resize(first);
  l.indices.resize(firstIndex);
  for (u32 i = 0; i < kCorners; ++i) {
    const f32 angle = f32(i) * 2 * std::numbers::pi_v<f32> / kCorners;
    // One direction serves twice: at is the corner's place in the quad, seen its place in the
    // picture. With zoom 2 and the middle at 0.5, seen runs from 0.25 to 0.75, half the picture.
    const Vec2 way = Vec2{std::cos(angle), std::sin(angle)} * 0.5f, at = Vec2{0.5f, 0.5f} + way, seen = middle + way * (1 / zoom);
    QuadVertex v = low;
    v.position += (right.position - low.position) * at.x + (up.position - low.position) * at.y;
    v.uv += (right.uv - low.uv) * seen.x + (up.uv - low.uv) * seen.y;
    l.vertices.push_back(v);
    // A fan around corner 0: from the third corner on, each adds a triangle with the one before
    // it, 46 in all.
    if (i >= 2)
      for (u32 corner : {0u, i - 1, i}) l.indices.push_back(u32(first) + corner);
  }
  auto& batch = l.batches.back();
  batch.indexCount = u32(l.indices.size()) - batch.firstIndex;
}

void UIFlippable::SetHorizontal(bool v) {
  m_Horizontal = v;
  onEnable();
}
void UIFlippable::SetVertical(bool v) {
  m_Veritical = v;
  onEnable();
}
void UIFlippable::modify(const Rect& r, QuadList& l, size_t first, size_t) {
  Affine2 t = toNearestCanvas(r), back = t.inverse();
  Vec2 middle = r.box().center();
  for (size_t i = first; i < l.vertices.size(); ++i) {
    // Mirrored in the element's own units, then taken back to the canvas, so a turned picture
    // flips about its own axes. With the middle at 50, an x of 10 becomes 90.
    Vec2 p = back * l.vertices[i].position;
    if (m_Horizontal) p.x = 2 * middle.x - p.x;
    if (m_Veritical) p.y = 2 * middle.y - p.y;
    l.vertices[i].position = t * p;
  }
}

void UIDrawVertices::modify(const Rect&, QuadList& l, size_t firstVertex, size_t firstIndex) {
  mesh.assign(l.vertices.begin() + i64(firstVertex), l.vertices.end());
  if (l.batches.empty()) return;
  const std::vector<u32> corners(l.indices.begin() + i64(firstIndex), l.indices.end());
  for (size_t i = 0; i < corners.size(); ++i) {
    // The third corner of each triangle leads back to its first, 2 to 0. The points are copied
    // because the pushes below may move the vertices in memory.
    const Vec2 a = l.vertices[corners[i]].position, b = l.vertices[corners[i % 3 == 2 ? i - 2 : i + 1]].position, way = b - a;
    const f32 length = std::hypot(way.x, way.y);
    if (length < 1e-3f) continue;
    // Half the line's width, at right angles to it, so lines are 1.5 units wide. Edges of almost
    // no length were skipped, as they have no direction to divide out.
    const Vec2 side = Vec2{-way.y, way.x} * (0.75f / length);
    const u32 first = u32(l.vertices.size());
    for (Vec2 at : {a - side, a + side, b + side, b - side}) l.vertices.push_back({.position = at, .color = packed(color)});
    for (u32 corner : {0, 1, 2, 0, 2, 3}) l.indices.push_back(first + corner);
  }
  l.batches.back().indexCount = u32(l.indices.size()) - l.batches.back().firstIndex;
}

// Counts steps of 0.08 s on the unscaled clock, so all stitches go in step and a changed time
// scale doesn't touch them. A full turn of twelve takes 0.96 s.
static i64 stitch() { return i64(Time::unscaledNow() / 0.08); }
void UIStitchRun::onFrame() {
  auto& all = object->children();
  i64 count = i64(all.size()), first = stitch() % std::max<i64>(count, 1);
  // Adding count keeps the remainder from going negative. With four children and first at 2, child
  // 2 has alpha 1, child 1 has 0.825 and child 3, lit longest ago, 0.475.
  for (i64 i = 0; i < count; ++i)
    if (auto* image = all[size_t(i)]->get<Image>()) image->setAlpha(1 - 0.7f * f32((first - i + count) % count) / f32(count));
}
void UIStitchTurn::onFrame() {
  f32 turn = -30 * f32(stitch() % 12);
  object->setLocalRotation(euler(0, 0, turn));
}
COMPONENT(UIDrawVertices, VertexModifier, color)
COMPONENT(UIStitchRun, Component)
COMPONENT(UIStitchTurn, Component)
