#include "engine/core/object.h"

#include "engine/core/client.h"
#include "engine/core/clock.h"
#include "engine/core/hooks.h"
#include "engine/core/log.h"

// ---- Component ----------------------------------------------------------------------------------------------------
[[maybe_unused]] static ClassInfo& classComponent =
    registerClass({"Component", "", &typeid(Component), [] { return new Component; },
                   [](ClassInfo& c) {
                     Component one;
                     c.add(&one, "enabled", &Component::enabled);
                   }});

void Component::setEnabled(bool on) {
  if (enabled == on) return;
  enabled = on;
  if (on || running_) object->refresh();
}
RoutineHandle Component::start(Routine r) {
  if (!object->activeInHierarchy()) {
    log(Log::Warning, object->path(), " (", info->name, "): no routine starts on an inactive object");
    return {};
  }
  hasRoutines_ = true;
  return the<Routines>().start(*this, std::move(r));
}
void Component::stopRoutines() {
  if (std::exchange(hasRoutines_, false)) the<Routines>().stopAll(*this);
}
void Component::cancelLater(const CallKey& key) {
  std::erase_if(the<Hooks>().later, [&](auto& l) { return l.owner == this && l.key == key; });
}
void Component::callLater(const CallKey& key, f64 seconds, std::function<void()> call) {
  cancelLater(key);
  the<Hooks>().later.push_back({this, key, Time::now() + std::max(seconds, 0.0), std::move(call)});
}

// ---- hierarchy ----------------------------------------------------------------------------------------------------
SceneObject::~SceneObject() {
  for (auto* c : components_) delete c;
  for (auto* c : children_) delete c;
}
std::unique_ptr<SceneObject> SceneObject::templateRoot() {
  auto o = std::make_unique<SceneObject>();
  o->template_ = true;
  return o;
}
std::unique_ptr<SceneObject> SceneObject::sceneRoot() {
  auto o = std::make_unique<SceneObject>();
  o->scene_ = o->activeNow_ = true;
  return o;
}

void SceneObject::setParent(SceneObject* to, bool keepWorldPlace) {
  if (!to)
    for (to = parent_; to && !to->scene_;) to = to->parent_;
  if (to == parent_) return;
  if (to && to->isUnder(this)) throw std::logic_error(str(path(), " cannot go below itself"));
  Mat4 place = keepWorldPlace ? world() : Mat4();
  Quat turn = keepWorldPlace ? rotation() : Quat();
  Vec3 size = keepWorldPlace ? scale() : Vec3();
  if (parent_) std::erase(parent_->children_, this);
  parent_ = to;
  if (to) to->children_.push_back(this);
  moved();
  if (keepWorldPlace) {
    Vec3 s = to ? to->scale() : Vec3{1, 1, 1};
    scale_ = {s.x ? size.x / s.x : 1, s.y ? size.y / s.y : 1, s.z ? size.z / s.z : 1};
    setRotation(turn);
    setPosition(place.offset());
  }
  refresh();
  if (!activeNow_) runSwitches();  // it may have left a tree that is just being switched off, before its turn came
}
void SceneObject::toIndex(size_t i) {
  if (!parent_) return;
  auto& all = parent_->children_;
  if (std::min(i, all.size() - 1) == index()) return;
  std::erase(all, this);
  all.insert(all.begin() + i64(std::min(i, all.size())), this);
  if (placed_) placed_->onPlace();
}
void SceneObject::toFirst() { toIndex(0); }
void SceneObject::toLast() { toIndex(SIZE_MAX); }
size_t SceneObject::index() const {
  return parent_ ? size_t(std::find(parent_->children_.begin(), parent_->children_.end(), this) - parent_->children_.begin()) : 0;
}
bool SceneObject::isUnder(const SceneObject* top) const {
  for (auto* o = this; o; o = o->parent_)
    if (o == top) return true;
  return false;
}
std::string SceneObject::path() const {
  std::string above = parent_ && !parent_->scene_ && !parent_->template_ ? parent_->path() + "/" : "";
  return above + name;
}
SceneObject* SceneObject::find(sv n) const {
  if (name == n) return const_cast<SceneObject*>(this);
  for (auto* c : children_)
    if (auto* f = c->find(n)) return f;
  return nullptr;
}

// ---- activity -----------------------------------------------------------------------------------------------------
// First the flags of the whole subtree, then creates, then what is switched on or off. Hooks may change anything,
// nested changes run their own passes, and each step here looks at the flags as they are by then.
void SceneObject::setActive(bool a) {
  if (a == active_) return;
  active_ = a;
  refresh();
}
void SceneObject::refresh() {
  bool above = parent_ ? parent_->activeNow_ : scene_;
  if (!activeNow_ && !(above && active_)) return;
  mark(above);
  Ref<SceneObject> self = this;
  f64 outer = std::exchange(the<Hooks>().pauseAt, Hooks::kNever);  // what a hook asks for is done when it goes on
  runCreates();
  if (self) runSwitches();
  the<Hooks>().pauseAt = outer;
}
bool SceneObject::activateBy(f64 moment) {
  Hooks& hooks = the<Hooks>();
  active_ = true;
  mark(parent_ ? parent_->activeNow_ : scene_);
  hooks.pauseAt = moment, hooks.paused = false;
  runCreates();
  hooks.pauseAt = Hooks::kNever;
  if (std::exchange(hooks.paused, false)) return false;
  runSwitches();
  return true;
}
void SceneObject::mark(bool above) {
  bool now = above && active_ && !template_;
  if (!now && !activeNow_) return;
  activeNow_ = now;
  for (auto* c : children_) c->mark(now);
}
void SceneObject::runCreates() {
  if (!activeNow_) return;
  Ref<SceneObject> self = this;
  for (size_t i = 0; self && i < components_.size(); ++i) {
    Component* c = components_[i];
    if (c->created_ || !activeNow_) continue;
    Hooks& hooks = the<Hooks>();
    if (hooks.pauseAt < Hooks::kNever && (hooks.paused || Clock::real() >= hooks.pauseAt)) return void(hooks.paused = true);
    c->created_ = true;
    c->order_ = ++hooks.created;
    guarded(*c, "onCreate", [&] { c->onCreate(); });
  }
  if (self) eachChild(&SceneObject::runCreates);
}
void SceneObject::runSwitches() {
  Ref<SceneObject> self = this;
  for (size_t i = 0; self && i < components_.size(); ++i) {
    Component* c = components_[i];
    if (!activeNow_) c->stopRoutines();
    bool on = activeNow_ && c->enabled && c->created_;
    if (on == c->running_) continue;
    c->running_ = on;
    if (on && c->info->hooks) the<Hooks>().add(*c);
    guarded(*c, on ? "onEnable" : "onDisable", [&] { on ? c->onEnable() : c->onDisable(); });
  }
  if (self) eachChild(&SceneObject::runSwitches);
}
void SceneObject::eachChild(void (SceneObject::*call)()) {  // hooks may move children away, or to another place
  Ref<SceneObject> self = this;
  for (size_t i = 0; self && i < children_.size();) {
    SceneObject* child = children_[i];
    (child->*call)();
    if (self && i < children_.size() && children_[i] == child) ++i;
  }
}

// ---- components ---------------------------------------------------------------------------------------------------
const ClassInfo& SceneObject::needClass(const std::type_info& t) {
  auto* c = classOf(t);
  if (!c) throw std::logic_error(str("no COMPONENT line for ", t.name()));
  return *c;
}
Component* SceneObject::add(const ClassInfo& info) {
  Component* c = info.make();
  c->info = &info;
  own(c);
  if (activeNow_) refresh();
  return c;
}
void SceneObject::own(Component* c) {
  c->object = this;
  components_.push_back(c);
  if (c->info->hooks & kPlaceHook) placed_ = c;
  ++changes_;
}

// ---- place --------------------------------------------------------------------------------------------------------
void SceneObject::moved() {
  if (placed_) placed_->onPlace();
  if (worldIsOld_) return;
  worldIsOld_ = true;
  for (auto* c : children_) c->moved();
}
const Mat4& SceneObject::world() const {
  if (worldIsOld_) {
    Mat4 own = placement(position_, rotation_, scale_);
    world_ = parent_ ? parent_->world() * own : own;
    worldIsOld_ = false;
  }
  return world_;
}
void SceneObject::setLocalPosition(Vec3 p) { position_ = p, moved(); }
void SceneObject::setLocalRotation(Quat q) { rotation_ = q, moved(); }
void SceneObject::setLocalScale(Vec3 s) { scale_ = s, moved(); }
Quat SceneObject::rotation() const { return parent_ ? parent_->rotation() * rotation_ : rotation_; }
Vec3 SceneObject::scale() const { return parent_ ? parent_->scale() * scale_ : scale_; }
void SceneObject::setPosition(Vec3 p) { setLocalPosition(parent_ ? parent_->world().inverse().point(p) : p); }
void SceneObject::setRotation(Quat q) { setLocalRotation(parent_ ? parent_->rotation().inverse() * q : q); }
void SceneObject::lookAt(Vec3 p) { setRotation(lookRotation(p - position(), {0, 1, 0}, rotation())); }

// ---- the end ------------------------------------------------------------------------------------------------------
void Component::end() {
  stopRoutines();
  if (std::exchange(running_, false)) guarded(*this, "onDisable", [&] { onDisable(); });
  if (created_) guarded(*this, "onDestroy", [&] { onDestroy(); });
}
void SceneObject::end() {
  for (size_t i = 0; i < components_.size(); ++i) components_[i]->end();
  for (size_t i = 0; i < children_.size();) {
    SceneObject* child = children_[i];
    child->end();
    i += i < children_.size() && children_[i] == child;
  }
  activeNow_ = false;
  for (auto* c : components_) Slots::retire(c);
  Slots::retire(this);
}
void destroy(SceneObject* o) {
  if (!o || !RawRef(o).thing()) return;
  if (o->parent_) std::erase(o->parent_->children_, o);  // hooks may still ask for the parent
  o->end();
  o->parent_ = nullptr;
  the<Hooks>().deadObjects.push_back(o);
}
void destroy(Component* c) {
  if (!c || !RawRef(c).thing()) return;
  c->end();
  std::erase(c->object->components_, c);
  ++c->object->changes_;
  if (c->object->placed_ == c) c->object->placed_ = nullptr;
  Slots::retire(c);
  the<Hooks>().deadComponents.push_back(c);
}
