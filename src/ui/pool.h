// Copies of one row template, shared by all windows that name it; they are parked and reused, never destroyed here.
#pragma once
#include "engine/template/template.h"

struct ScrollView;

struct UIPool : Asset {
  static UIPool* find(sv templateName);  // the pool of that template; none when there is no such template

  SceneObject* Get(SceneObject* parent);
  SceneObject* Get(ScrollView*);
  template <class T>
  T* Get(SceneObject* parent) {
    SceneObject* o = Get(parent);
    T* t = o ? o->get<T>() : nullptr;
    if (o && !t) Add(o);
    return t;
  }
  template <class T>
  T* Get(ScrollView* view) {
    return view ? Get<T>(ContentOf(*view)) : nullptr;
  }
  void Add(SceneObject*);
  void AddAll(SceneObject* parent);
  void AddAll(ScrollView*);

 private:
  static SceneObject* ContentOf(ScrollView&);
  std::deque<Ref<SceneObject>> _pool;
};
