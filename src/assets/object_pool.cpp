/*
 * Parks finished objects below a holder and hands them out again. PoolManager finds a PoolObject
 * by key; Create tries its Spawn and otherwise copies the source, which joins the pool before it
 * is activated. Join gives an object the PoolReference through which Despawn later finds the way
 * back. Parent and active state together tell idle from busy, and ActiveTime tells which has
 * waited or worked longest. A pool whose list runs empty loses its holder, so its entry must leave
 * the map or get a new holder.
 */
#include "assets/object_pool.h"

#include "engine/core/clock.h"
#include "engine/core/scene.h"

COMPONENT(PoolReference, PoolLife)
CONTENT_COMPONENT(ObjectDestroy, Component, DestroyTime)

namespace {
struct LastCall : Component {  // the end of an object of no pool
  void End() { destroy(object); }
};
COMPONENT(LastCall, Component)
}  // namespace

// ---- one object ---------------------------------------------------------------------------------------------------
void PoolReference::Despawn(f32 delay) {
  if (!Parent) return destroy(object);
  ActiveTime = Time::now();
  if (!(delay > 0)) return DoDespawn();
  // Below the holder but still active, so idle() keeps it from being handed out during the delay.
  object->setParent(Parent.get(), true);
  later(&PoolReference::DoDespawn, delay);
}
void PoolReference::DoDespawn() {
  // An earlier delayed call may still be pending and would end the object's next use.
  cancel(&PoolReference::DoDespawn);
  if (!Parent) return destroy(object);
  // Guests leave first, or they would be parked inside this object and be missing from their own
  // pools.
  SendGuestsHome();
  ++generation;
  object->setActive(false);
  object->setParent(Parent.get(), true);
}
void PoolReference::SendGuestsHome() {
  std::vector<PoolReference*> below;
  for (auto* c : object->children()) c->all(below, true);
  // Held as Refs because sending one guest home may destroy another further down the list.
  std::vector<Ref<PoolReference>> guests(below.begin(), below.end());
  for (auto& g : guests)
    if (g) g->Despawn(0);
}

void ObjectDestroy::onEnable() { PoolManager::Despawn(object, DestroyTime); }

// The handle is emptied first, and get() gives none if the object already went back, so a later
// user keeps it.
void Spawned::Despawn() { PoolManager::Despawn(std::exchange(*this, {}).get()); }

// ---- one pool -----------------------------------------------------------------------------------------------------
static bool idle(const PoolReference& r) { return r.Parent && r.object->parent() == r.Parent.get() && !r.object->active(); }

PoolObject::PoolObject(std::string type, SceneObject* source, i32 amount, i32 maxCount)
    : Type(std::move(type)), Template(source), Parent(new SceneObject(source->name + " (Pool)")), _maxCount(maxCount) {
  the<Scenes>().keep(Parent.get());
  // Unbounded is -1, which min would take for the smaller number and create nothing.
  if (maxCount != kUnbounded) amount = std::min(amount, maxCount);
  for (i32 i = 0; i < amount; ++i) Create();
}

void PoolObject::Join(SceneObject* o) {
  auto* r = o->getOrAdd<PoolReference>();
  r->Parent = Parent;
  r->Scale = o->localScale();
  r->ActiveTime = Time::now();
  // A destruction scheduled before the object joined must not strike it in the pool.
  if (auto* c = o->get<LastCall>()) destroy(c);
  o->setParent(Parent.get());
  PoolList.push_back(r);
}
void PoolObject::Add(SceneObject* o) {
  if (o) Join(o);
}
void PoolObject::Create() {
  if (Template) Join(copyTree(Template.get(), Parent.get(), false));
}

SceneObject* PoolObject::GetObject() const {
  if (!Parent) return nullptr;
  for (auto* o : Parent->children())  // whoever is in use has mostly left it
    if (!o->active())
      if (auto* r = o->get<PoolReference>(); r && idle(*r)) return o;
  return nullptr;
}
SceneObject* PoolObject::Spawn() {
  SceneObject* o = GetObject();
  if (!o) {
    // Destroyed objects must not count towards the maximum.
    std::erase_if(PoolList, [](auto& r) { return !r; });
    // None below the maximum tells the caller to make a new one; the test for an empty list
    // protects min_element when the maximum is 0.
    if (_maxCount == kUnbounded || PoolList.size() < size_t(std::max(_maxCount, 0)) || PoolList.empty()) return nullptr;
    // With a maximum of 3 and times 5, 2 and 9, the one from 2 is taken from its user.
    o = (*std::min_element(PoolList.begin(), PoolList.end(), [](auto& a, auto& b) {
          return a->ActiveTime < b->ActiveTime;
        }))->object;
  }
  auto* r = o->get<PoolReference>();
  // The previous user's delayed despawn would otherwise park the object under the new one.
  r->cancel(&PoolReference::DoDespawn);
  r->SendGuestsHome();
  ++r->generation;
  // A reused busy object is still active; switching it off makes the activation below a real one,
  // after its place is reset.
  o->setActive(false);
  o->setPosition({});
  o->setRotation({});
  o->setLocalScale(r->Scale);
  r->ActiveTime = Time::now();
  // Activation runs component code that may destroy the object; the Ref then gives none.
  Ref<SceneObject> alive = o;
  o->setActive(true);
  return alive.get();
}

template <class F>
bool PoolObject::RemoveIdle(F which) {
  // Destroyed only after erase_if is through, so that nothing they trigger meets a half-sorted
  // list.
  std::vector<SceneObject*> ending;
  std::erase_if(PoolList, [&](auto& r) {
    if (!r) return true;
    if (!idle(*r) || !which(*r)) return false;
    ending.push_back(r->object);
    return true;
  });
  for (auto* o : ending) destroy(o);
  // Busy objects keep the pool and its holder alive.
  if (!PoolList.empty()) return false;
  destroy(Parent.get());
  return true;
}
bool PoolObject::RemoveAll() {
  return RemoveIdle([](auto&) { return true; });
}
bool PoolObject::CleanUnusedPool(f64 before) {
  return RemoveIdle([&](auto& r) { return r.ActiveTime <= before; });
}
void PoolObject::SetMaxCount(i32 count) {
  _maxCount = count;
  if (RemoveAll()) {  // the holder went too
    Parent = new SceneObject(Template ? Template->name + " (Pool)" : "(Pool)");
    the<Scenes>().keep(Parent.get());
  }
  for (i32 i = 0; i < count; ++i) Create();
}

// ---- all pools ----------------------------------------------------------------------------------------------------
PoolManager::PoolManager() : _unusedCheckTime(Time::now()) {}

void PoolManager::CreatePool(sv type, sv key, SceneObject* source, i32 amount, i32 maxCount) {
  // A key already in use keeps its pool as it is, whatever amount or maximum is asked for.
  if (source && !Exist(key)) self()._pool.try_emplace(std::string(key), std::string(type), source, amount, maxCount);
}
PoolObject* PoolManager::Exist(sv key) {
  auto i = self()._pool.find(key);
  return i == self()._pool.end() ? nullptr : &i->second;
}
SceneObject* PoolManager::Spawn(sv key) {
  auto* p = Exist(key);
  return p ? p->Spawn() : nullptr;
}
void PoolManager::AddToPool(sv key, SceneObject* o) {
  if (auto* p = Exist(key)) p->Add(o);
}
SceneObject* PoolManager::Create(sv key, const SceneObject* source) {
  SceneObject* o = Spawn(key);
  return o ? o : MakeNew(key, source);
}
SceneObject* PoolManager::MakeNew(sv key, const SceneObject* source) {
  Ref<SceneObject> o = copyTree(source, the<Scenes>().current(), false);
  if (!o) return nullptr;
  // Before activation, so that ObjectDestroy::onEnable finds a PoolReference and returns the
  // object to its pool instead of destroying it.
  AddToPool(key, o.get());
  o->setActive(true);
  return o.get();
}

void PoolManager::Despawn(SceneObject* o, f32 delay) {
  if (!o) return;
  if (auto* r = o->get<PoolReference>()) return r->Despawn(delay);
  if (!(delay > 0)) return destroy(o);
  o->getOrAdd<LastCall>()->later(&LastCall::End, delay);
}

template <class F>
static void removeEmptied(std::map<std::string, PoolObject, std::less<>>& all, F emptied) {
  // The predicate itself removes the idle objects; true means the holder is gone and the entry has
  // to follow.
  for (auto i = all.begin(); i != all.end();) i = emptied(i->second) ? all.erase(i) : std::next(i);
}
void PoolManager::ClearPool(sv type) {
  removeEmptied(self()._pool, [&](PoolObject& p) { return p.Type == type && p.RemoveAll(); });
}
void PoolManager::ClearAllPools() {
  removeEmptied(self()._pool, [](PoolObject& p) { return p.RemoveAll(); });
}
void PoolManager::CleanUnusedPool() {
  PoolManager& m = self();
  f64 now = Time::now();
  if (!m.IsCleanPoolOnTime || now - m._unusedCheckTime < m.CleanPoolCheckTime) return;
  m._unusedCheckTime = now;
  // With the default 60 seconds, an object parked at 100 survives a sweep at 150, whose limit is
  // 90, and goes at 180, whose limit is 120.
  removeEmptied(m._pool, [&](PoolObject& p) { return p.CleanUnusedPool(now - m.CleanPoolInactiveTime); });
}
