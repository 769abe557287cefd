#include "engine/core/scene.h"

#include "engine/core/client.h"
#include "engine/core/clock.h"
#include "engine/core/hooks.h"
#include "engine/core/log.h"
#include "engine/template/template.h"

Scenes::Scenes() : main_(SceneObject::sceneRoot().release()), kept_(SceneObject::sceneRoot().release()) {
  the<Hooks>();  // outlives the scenes
  Client::current().ending.on(this, &Scenes::end);
}

std::shared_ptr<SceneLoad> Scenes::load(std::string name) {
  if (next_) next_->done = next_->dropped = true;
  next_ = std::make_shared<SceneLoad>();
  next_->name = std::move(name);
  return next_;
}

void Scenes::expect(std::string name) { expected_ = std::move(name); }
void Scenes::cover(SceneObject* o) {
  keep(o);
  cover_ = o;
}

bool Scenes::update() {
  if (!now_ && next_) now_ = std::exchange(next_, nullptr);
  if (!now_) {
    constexpr f64 kAside = 0.004;  // seconds of a frame that somebody plays
    if (step > 0 && !expected_.empty() && the<Templates>().prepare(expected_, Clock::real() + kAside)) expected_.clear();
    return true;
  }
  if (!advance()) return false;
  now_->done = true;
  now_ = nullptr;
  if (cover_) destroy(cover_.get());
  return true;
}

bool Scenes::advance() {  // false: it goes on with the next call
  f64 until = step > 0 ? Clock::real() + step : 1e300;
  if (!placed_) {
    if (!the<Templates>().prepare(now_->name, until)) return false;
    if (!replace()) return true;
    if (step > 0) return false;
  }
  creating_ = true;
  placed_ = top_ && !top_->activateBy(until);
  creating_ = false;
  progress.raise(now_->progress = placed_ ? mix(now_->progress, 1.f, 0.1f) : 1);
  return !placed_;
}

bool Scenes::replace() {
  SceneObject* top = the<Templates>().take(now_->name);
  if (!top) {
    log(Log::Error, "no scene \"", now_->name, "\"");
    now_->dropped = true;
    return false;
  }
  beforeLoad.raise();
  for (auto& o : std::exchange(others_, {})) destroy(o.get());
  destroy(std::exchange(main_, SceneObject::sceneRoot().release()));
  top->setParent(main_);
  top_ = top;
  return placed_ = true;
}

SceneObject* Scenes::addEmpty(std::string name) {
  auto* o = SceneObject::sceneRoot().release();
  o->name = std::move(name);
  others_.push_back(o);
  return o;
}

void Scenes::keep(SceneObject* o) { o->setParent(kept_, true); }

std::vector<SceneObject*> Scenes::roots() const {
  std::vector<SceneObject*> out{main_, kept_};
  for (auto& o : others_)
    if (o) out.push_back(o.get());
  return out;
}

void Scenes::end() {
  for (auto& o : std::exchange(others_, {})) destroy(o.get());
  destroy(main_);
  destroy(kept_);
  main_ = kept_ = nullptr;
}
