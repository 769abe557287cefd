// Classes of which there is one. Who makes it, and how long it lives:
//   Singleton           a component on an object of its own; the first Instance(); until the program quits or it is destroyed
//   SingletonScriptable a plain data object; the first Instance(); the life of the Client. Its Init() is called by the start-up
//   SingletonSimple     a component placed in a scene; as long as its object. A second one destroys its own object
// (SingletonWindow stands in ui/window.h)
#pragma once
#include "engine/core/client.h"
#include "engine/core/frame.h"
#include "engine/core/hooks.h"
#include "engine/core/scene.h"

template <class T>
struct SingletonState {  // the<SingletonState<T>>()
  Ref<T> instance;
  std::unique_ptr<T> owned;  // SingletonScriptable only
  bool shuttingDown = false;
};

template <class T>
struct Singleton : Component {
  static T* Instance() {
    auto& s = the<SingletonState<T>>();
    if (s.shuttingDown || the<Hooks>().hasQuit) return nullptr;
    if (s.instance) return s.instance.get();
    auto* o = new SceneObject(std::string(typeName<T>()) + " (Singleton)");
    o->setParent(the<Scenes>().kept());
    T* t = o->template add<T>();
    s.instance = t;
    t->later(&Singleton::InitInstance, 0);
    return t;
  }
  virtual void InitInstance() {}
  virtual void DestroySingleton() {}
  void onDestroy() override {
    the<SingletonState<T>>().shuttingDown = true;
    DestroySingleton();
  }
};

template <class T>
struct SingletonScriptable : Asset {
  static T* Instance() {
    auto& s = the<SingletonState<T>>();
    if (s.shuttingDown || the<Hooks>().hasQuit) return nullptr;
    if (!s.owned) {
      s.owned = std::make_unique<T>();
      s.owned->name = std::string(typeName<T>()) + " (Scriptable)";
      the<Scenes>();  // end before it
      Client::current().ending.on(s.owned.get(), [&s] {
        s.shuttingDown = true;
        s.owned->DestroySingleton();
      });
    }
    return s.owned.get();
  }
  virtual void Init() {}
  virtual void DestroySingleton() {}
};

template <class T, class Base = Component>
struct SceneSingleton : Base {  // what SingletonSimple, SingletonWindow and SingletonInventory share
  using Base::Base;
  static T* Instance() { return the<SingletonState<T>>().instance.get(); }
  virtual void InitInstance() {}
  virtual void DestroyInstance() {}
  void onCreate() override {
    Base::onCreate();
    auto& s = the<SingletonState<T>>();
    if (s.instance) return destroy(this->object);
    s.instance = static_cast<T*>(this);
    InitInstance();
  }
  void onDestroy() override {
    Base::onDestroy();
    auto& s = the<SingletonState<T>>();
    if (s.instance != static_cast<T*>(this)) return;
    DestroyInstance();
    s.instance = {};
  }
};
template <class T>
struct SingletonSimple : SceneSingleton<T> {};
