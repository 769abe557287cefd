#include "engine/core/scene.h"

#include "engine/core/client.h"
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

void Scenes::update() {
  if (next_) replace(*std::exchange(next_, nullptr));
}

void Scenes::replace(SceneLoad& load) {
  Template* t = Template::find(load.name);
  if (!t || !t->root) {
    log(Log::Error, "no scene \"", load.name, "\"");
    load.done = load.dropped = true;
    return;
  }
  beforeLoad.raise();
  for (auto& o : std::exchange(others_, {})) destroy(o.get());
  destroy(std::exchange(main_, SceneObject::sceneRoot().release()));
  creating_ = true;
  t->make(main_);
  creating_ = false;
  load.progress = 1;
  load.done = true;
}

SceneObject* Scenes::addEmpty(std::string name) {
  auto* o = SceneObject::sceneRoot().release();
  o->name = std::move(name);
  others_.push_back(o);
  return o;
}
SceneObject* Scenes::addScene(Template* t) {
  if (!t || !t->root) return nullptr;
  SceneObject* o = addEmpty(t->name);
  t->make(o);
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
