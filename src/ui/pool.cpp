#include "ui/pool.h"

#include "assets/object_pool.h"
#include "engine/core/client.h"
#include "engine/core/scene.h"
#include "engine/ui/control.h"

namespace {
struct Pools {  // the<Pools>()
  std::map<std::string, std::unique_ptr<UIPool>, std::less<>> all;
};
}  // namespace

UIPool* UIPool::find(sv name) {
  if (!Template::find(name)) return nullptr;
  auto& all = the<Pools>().all;
  auto i = all.find(name);
  if (i == all.end()) {
    i = all.emplace(std::string(name), std::make_unique<UIPool>()).first;
    i->second->name = name;
  }
  return i->second.get();
}

SceneObject* UIPool::Get(SceneObject* parent) {
  SceneObject* place = parent ? parent : the<Scenes>().current();
  while (!_pool.empty()) {
    Ref<SceneObject> o = _pool.front();
    _pool.pop_front();
    if (!o) continue;
    ++o->getOrAdd<PoolLife>()->generation;
    o->setParent(place);
    o->toLast();
    o->setActive(true);
    return o.get();
  }
  Template* t = Template::find(name);
  SceneObject* o = t && t->root ? t->make(place) : nullptr;
  if (o) o->getOrAdd<PoolLife>();
  return o;
}
SceneObject* UIPool::Get(ScrollView* view) { return view ? Get(ContentOf(*view)) : nullptr; }
SceneObject* UIPool::ContentOf(ScrollView& v) { return v.content ? v.content.get() : v.object; }

void UIPool::Add(SceneObject* o) {
  if (!o) return;
  ++o->getOrAdd<PoolLife>()->generation;
  std::vector<Control*> controls;
  o->all(controls, true);
  for (auto* c : controls) {
    c->unlock();  // whoever waits locks the rows that he fills
    if (auto* toggle = dynamic_cast<Toggle*>(c)) toggle->clear();
  }
  _pool.push_back(o);
  o->setActive(false);
  o->setParent(nullptr);
}
void UIPool::AddAll(SceneObject* parent) {
  for (auto* child : std::vector(parent->children())) Add(child);
}
void UIPool::AddAll(ScrollView* view) {
  if (view) AddAll(ContentOf(*view));
}
