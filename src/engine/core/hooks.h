// Who is called when: the lists of components with per-frame hooks, delayed calls, and what waits to be freed.
#pragma once
#include "engine/core/object.h"

struct Hooks {
  void add(Component&);  // as its class asks; components that are off are skipped and drop out
  void firstFrames();
  void run(Hook, void (Component::*)());
  void focus(bool);
  void quit();
  bool hasQuit = false;

  struct Later {
    Ref<Component> owner;
    Component::CallKey key;
    f64 at;
    std::function<void()> call;
  };
  std::vector<Later> later;
  void runLater(f64 now);

  void free();  // objects destroyed since the last call
  std::vector<SceneObject*> deadObjects;
  std::vector<Component*> deadComponents;
  u64 created = 0;
  f64 pauseAt = kNever;  // of Clock::real(): no onCreate begins later
  bool paused = false;
  static constexpr f64 kNever = 1e300;
  ~Hooks() { free(); }

 private:
  struct List {
    struct Entry {
      u64 order;
      Ref<Component> component;
    };
    std::vector<Entry> entries;
    bool sorted = true;
  };
  List frame_, lateFrame_, fixedStep_, firstFrame_;
  List& of(Hook h) { return h == kFrameHook ? frame_ : h == kLateFrameHook ? lateFrame_ : fixedStep_; }
  std::vector<Ref<Component>> application_;  // focus and quit hooks, whether on or not
  friend struct Component;
};

void reportHookFault(Component&, sv hook);  // inside a catch block

// Runs a hook of a component; an exception ends only this call.
template <class F>
void guarded(Component& c, sv hook, F f) {
  try {
    f();
  } catch (...) { reportHookFault(c, hook); }
}
