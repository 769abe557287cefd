#include "engine/render/particles.h"

#include "engine/core/client.h"
#include "engine/core/clock.h"

CONTENT_COMPONENT(HomingParticles, Component, target, follow, point, bend)
CONTENT_COMPONENT(ParticleSystem, Renderer, duration, looping, prewarm, startDelay, rate, bursts, maxParticles, startLifetime,
                  startSpeed, startSize, startRotation, startColor, startColorTo, shape, shapeRadius, shapeAngle, shapeScale,
                  velocity, velocityMultiplier, gravity, drag, orbit, spin, wobble, colors, sizes, worldSpace, sprite,
                  sheetColumns, sheetRows, sheetCycles, facing, sizeMultiplier, mirrored, strength, cover, onStopped, play, stop)

namespace {
struct Dice {  // as many values as wanted, always the same for one number
  u32 state;
  explicit Dice(u32 number) : state(number * 0x9E3779B9u + 0x85EBCA6Bu) {}
  f32 operator()() {
    state ^= state >> 16;
    state *= 0x7FEB352Du;
    state ^= state >> 15;
    return f32(state >> 8) / f32(1 << 24);
  }
  f32 between(Vec2 v) { return mix(v.x, v.y, (*this)()); }
};
constexpr f32 kTurn = 6.2831853f;
}  // namespace

// ---- time ---------------------------------------------------------------------------------------------------------
f64 ParticleSystem::now() const { return Time::now() - started_ - startDelay + (prewarm ? duration : 0); }

void ParticleSystem::play() {
  started_ = Time::now();
  stoppedAt_ = looping ? 1e30 : duration;
  reported_ = false;
  places_.clear();
  sizes_.clear();
  homing_ = object->above<HomingParticles>();
}
void ParticleSystem::stop() { stoppedAt_ = std::min(stoppedAt_, std::max(now(), 0.0)); }
bool ParticleSystem::isAlive() const { return isRunning() && now() <= stoppedAt_ + std::max(startLifetime.x, startLifetime.y); }

void ParticleSystem::onEnable() {
  Renderer::onEnable();
  play();
}
void ParticleSystem::onDisable() { Renderer::onDisable(); }
void ParticleSystem::onFrame() {
  if (worldSpace) {
    f64 oldest = Time::now() - std::max(startLifetime.x, startLifetime.y);
    size_t gone = 0;
    while (gone + 1 < places_.size() && places_[gone + 1].at < oldest) ++gone;
    places_.erase(places_.begin(), places_.begin() + i64(gone));
    if (places_.empty() || places_.back().world.m != object->world().m) places_.push_back({Time::now(), object->world()});
  }
  if (reported_ || isAlive()) return;
  reported_ = true;
  onStopped.raise();
}

// ---- one particle -------------------------------------------------------------------------------------------------
f32 ParticleSystem::lifeOf(u32 number) const { return std::max(Dice(number).between(startLifetime), 1e-3f); }

ParticleSystem::Born ParticleSystem::born(u32 number, f32 age) const {
  Dice d(number);
  Born b;
  b.age = age;
  b.lifetime = std::max(d.between(startLifetime), 1e-3f);
  b.size = d.between(startSize);
  if (!sizes_.empty())
    if (f32 own = sizes_[number % sizes_.size()]; own > 0) b.size = own;
  b.turn = d.between(startRotation) * kDegrees;
  b.chance = d();
  f32 speed = d.between(startSpeed), a = d() * kTurn, u = d(), far = d();
  Vec3 around{std::cos(a), 0, std::sin(a)};
  switch (shape) {
    case Shape::Point: b.from = {}, b.way = {0, 1, 0}; break;
    case Shape::Sphere:
    case Shape::Hemisphere: {
      f32 y = shape == Shape::Sphere ? 2 * u - 1 : u, r = std::sqrt(1 - y * y);
      b.way = {around.x * r, y, around.z * r};
      b.from = b.way * (shapeRadius * std::cbrt(far));
      break;
    }
    case Shape::Cone: {
      f32 off = std::sqrt(u), lean = off * shapeAngle * kDegrees;
      b.from = around * (off * shapeRadius);
      b.way = around * std::sin(lean) + Vec3{0, std::cos(lean), 0};
      break;
    }
    case Shape::Circle: b.from = around * shapeRadius, b.way = around; break;
    case Shape::Box: b.from = {u - 0.5f, far - 0.5f, d() - 0.5f}, b.way = {0, 1, 0}; break;
  }
  b.from = b.from * shapeScale;
  b.way = b.way * speed;
  return b;
}

Vec3 ParticleSystem::placeOf(const Born& b) const {
  f32 t = b.age, flown = drag > 0 ? (1 - std::exp(-drag * t)) / drag : t;
  Vec3 p = b.from + b.way * velocityMultiplier * flown + velocity * velocityMultiplier * t;
  if (orbit != 0) {
    f32 a = orbit * kDegrees * t, s = std::sin(a), c = std::cos(a);
    p = {p.x * c + p.z * s, p.y, p.z * c - p.x * s};
  }
  if (wobble != 0) {
    f32 a = b.chance * 40 + t * 3;
    p += Vec3{std::sin(a), 0.4f * std::sin(a * 1.7f), std::cos(a * 0.8f)} * wobble;
  }
  p.y -= 0.5f * gravity * t * t;
  return p;
}

// Calls f(number, age) for all that live, the oldest first.
template <class F>
void ParticleSystem::each(F f) const {
  f64 t = now(), longest = std::max(startLifetime.x, startLifetime.y), end = std::min(t, stoppedAt_);
  i32 left = maxParticles;
  auto one = [&](u32 number, f32 age) {
    if (age >= 0 && left > 0 && age < lifeOf(number)) f(number, age), --left;
  };
  if (t < 0 || t > stoppedAt_ + longest) return;
  if (rate > 0) {
    i64 last = i64(std::floor(end * rate)), first = std::max<i64>(i64(std::ceil((t - longest) * rate)), 0);
    first = std::max(first, last - maxParticles);
    for (i64 n = first; n <= last; ++n)
      if (f64 at = f64(n) / rate; at < stoppedAt_) one(u32(n), f32(t - at));
  }
  i64 round = looping && duration > 0 ? i64(std::max(t - longest, 0.0) / duration) : 0;
  for (i64 last = looping && duration > 0 ? i64(end / duration) : 0; round <= last; ++round)
    for (size_t i = 0; i < bursts.size(); ++i) {
      f64 at = f64(round) * duration + bursts[i].at;
      if (at <= end && at < stoppedAt_)
        for (i32 k = 0; k < std::min(bursts[i].count, maxParticles); ++k)
          one(u32((round * 64 + i64(i) + 1) << 16) + u32(k), f32(t - at));
    }
}

const Mat4& ParticleSystem::emitter(f32 age) const {
  if (!worldSpace || places_.empty()) return object->world();
  f64 at = Time::now() - age;
  auto i = std::upper_bound(places_.begin(), places_.end(), at, [](f64 t, auto& p) { return t < p.at; });
  return (i == places_.begin() ? *i : *std::prev(i)).world;
}

// ---- scripts ------------------------------------------------------------------------------------------------------
std::span<const Particle> ParticleSystem::live() const {
  live_.clear();
  each([&](u32 number, f32 age) {
    Born b = born(number, age);
    live_.push_back({number, age, b.lifetime, b.size, emitter(age).point(placeOf(b))});
  });
  return live_;
}
void ParticleSystem::write(std::span<const Particle> all) {
  if (sizes_.empty()) sizes_.resize(size_t(std::clamp(maxParticles, 1, 1 << 16)));
  for (auto& p : all) sizes_[p.number % sizes_.size()] = p.startSize;
}

// ---- drawing ------------------------------------------------------------------------------------------------------
Box3 ParticleSystem::bounds() const {  // generous: as far as the fastest could get
  if (!isAlive()) return {};
  f32 t = std::max(startLifetime.x, startLifetime.y), size = std::max(startSize.x, startSize.y);
  Vec3 scale = shapeScale, v = velocity * velocityMultiplier;
  f32 r = std::max(shapeRadius, 0.5f) * std::max({scale.x, scale.y, scale.z}) + std::max(startSpeed.x, startSpeed.y) * t +
          length(v) * t + std::abs(gravity) * t * t / 2 + wobble + size;
  Box3 b = placed({{-r, -r, -r}, {r, r, r}}, object->world());
  if (homing_) b.add(homing_->follow && homing_->target ? homing_->target->position() : homing_->point);
  for (auto& p : places_) b.add(p.world.offset());
  return b;
}

bool ParticleSystem::areDots(const View& v) const {  // all of them small squares that stand upright on the screen
  if (facing != Facing::Camera || spin != 0 || startRotation != Vec2() || sizeMultiplier.x != sizeMultiplier.y) return false;
  f32 most = std::max(startSize.x, startSize.y), grown = 1;
  for (f32 own : sizes_) most = std::max(most, own);
  for (auto& key : sizes) grown = std::max(grown, key.value);
  Box3 all = bounds();
  f32 near = distance(object->position(), v.eye) - length(all.max - all.min) / 2;
  return near > 0 && most * grown * sizeMultiplier.x * length(object->world().direction({0.57735f, 0.57735f, 0.57735f})) <
                         WorldVertex::kMostDot * v.unitsPerPixel * (v.orthographic ? 1 : near);
}

void ParticleSystem::draw(DrawList& list) {
  size_t count = 0;
  each([&](u32, f32) { ++count; });
  const Material& m = material() ? *material() : *Material::plain("Effect");
  const View& v = list.view;
  bool dots = areDots(v) && DrawList::takesDots(m);
  Texture* texture = sprite ? sprite->texture.get() : nullptr;
  auto out =
      dots ? list.dots(*this, m, texture, count, object->position()) : list.quads(*this, m, texture, count, object->position());
  if (out.empty()) return;
  Box2 whole = sprite ? sprite->place : Box2{{0, 0}, {1, 1}};
  i32 columns = std::max(sheetColumns, 1), pictures = columns * std::max(sheetRows, 1);
  Vec2 cell{whole.size().x / f32(columns), whole.size().y / f32(std::max(sheetRows, 1))};
  bool homes = homing_ && (!homing_->follow || homing_->target);
  Vec3 target = !homes ? Vec3() : homing_->follow ? homing_->target->position() : homing_->point;
  f32 scale = length(object->world().direction({0.57735f, 0.57735f, 0.57735f}));
  u8 power = saturate<u8>(strength * 64);
  size_t n = 0;
  each([&](u32 number, f32 age) {
    Born b = born(number, age);
    f32 life = age / b.lifetime;
    const Mat4& at = emitter(age);
    auto place = [&](const Born& one) {
      Vec3 p = at.point(placeOf(one));
      return homes ? mix(p, target, std::pow(one.age / one.lifetime, homing_->bend)) : p;
    };
    Vec3 p = place(b);
    Color c = startColorTo.a > 0 ? mix(startColor, startColorTo, b.chance) : startColor;
    u32 color = packed(colors.empty() ? c : c * along(colors, life));
    f32 size = b.size * 0.5f * scale * along(sizes, life), turn = b.turn + spin * kDegrees * age;
    Vec3 right = v.right, up = v.up;
    if (facing == Facing::Sky) right = normalized(at.direction({1, 0, 0})), up = normalized(at.direction({0, 0, 1}));
    if (facing == Facing::Way) {
      Born before = b;
      before.age = std::max(age - 0.03f, 0.f);
      if (before.age == age) before.age = 0, b.age = 0.03f;
      up = normalized(place(b) - place(before));
      right = normalized(cross(up, v.forward));
    } else if (turn != 0) {
      f32 s = std::sin(turn), k = std::cos(turn);
      Vec3 r = right * k + up * s;
      up = up * k - right * s;
      right = r;
    }
    right = right * (size * sizeMultiplier.x);
    up = up * (size * sizeMultiplier.y);
    Vec2 uv = whole.min;
    if (pictures > 1) {
      i32 shown = i32((sheetCycles > 0 ? life * sheetCycles : b.chance) * f32(pictures)) % pictures;
      uv += Vec2{cell.x * f32(shown % columns), cell.y * f32(shown / columns)};
    }
    WorldVertex* q = &out[n];
    if (dots) {
      ++n;
      *q = {p, uv, color, 0, QuadVertex::Sprite, 0, cover, power};
      q->setDot(2 * size * sizeMultiplier.x / v.pixelAt(p), cell);
      return;
    }
    n += 4;
    if (mirrored && number % 2) right = right * -1;
    q[0] = {p - right + up, uv, color, 0, QuadVertex::Sprite, 0, cover, power};
    q[1] = {p + right + up, {uv.x + cell.x, uv.y}, color, 0, QuadVertex::Sprite, 0, cover, power};
    q[2] = {p + right - up, uv + cell, color, 0, QuadVertex::Sprite, 0, cover, power};
    q[3] = {p - right - up, {uv.x, uv.y + cell.y}, color, 0, QuadVertex::Sprite, 0, cover, power};
  });
}
