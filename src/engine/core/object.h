// Scene objects and their components.
//
// onCreate runs once, inside the call that first makes the object active; onEnable and onDisable whenever "active in the
// hierarchy and enabled" changes. In one change all onCreate come before all onEnable. onFirstFrame comes once, before the
// first onFrame. A component of an inactive object still receives signals until it is destroyed.
// What leaves a hook as an exception ends that hook only: it is logged with the object's path.
#pragma once
#include "engine/core/fields.h"
#include "engine/core/math.h"
#include "engine/core/routine.h"

class SceneObject;

// clang-format off
enum Hook : u8 {
  kFrameHook = 1, kLateFrameHook = 2, kFixedStepHook = 4, kFirstFrameHook = 8, kFocusHook = 16, kQuitHook = 32,
  kCreateHook = 64, kPlaceHook = 128
};
// clang-format on

struct Component : Thing {
  SceneObject* object = nullptr;  // never none while the component lives
  const ClassInfo* info = nullptr;

  virtual void onCreate() {}
  virtual void onEnable() {}
  virtual void onFirstFrame() {}
  virtual void onFrame() {}
  virtual void onLateFrame() {}
  virtual void onFixedStep() {}
  virtual void onDisable() {}
  virtual void onDestroy() {}
  virtual void onFocus(bool) {}  // of the application
  virtual void onQuit() {}
  virtual void onPlace() {}  // the object was moved, turned, scaled, has another parent or another place among its siblings; also
                             // in templates: keep it small

  bool isEnabled() const { return enabled; }
  void setEnabled(bool);
  bool isRunning() const { return running_; }  // enabled, and its object active in the hierarchy

  RoutineHandle start(Routine);  // runs at once up to its first wait; nothing on an inactive object
  void stopRoutines();

  // One pending call per operation; it survives deactivation and dies with the component.
  template <class C>
  void later(void (C::*operation)(), f64 seconds) {
    callLater(keyOf(operation), seconds, [c = static_cast<C*>(this), operation] { (c->*operation)(); });
  }
  template <class C>
  void cancel(void (C::*operation)()) {
    cancelLater(keyOf(operation));
  }

  bool enabled = true;  // as templates write it; in code use setEnabled

 private:
  friend class SceneObject;
  friend struct Hooks;
  friend class Routines;
  friend void destroy(Component*);
  void end();
  using CallKey = std::array<char, 16>;
  template <class F>
  static CallKey keyOf(F f) {
    CallKey k{};
    std::memcpy(k.data(), &f, sizeof f);
    return k;
  }
  void callLater(const CallKey&, f64 seconds, std::function<void()>);
  void cancelLater(const CallKey&);

  u64 order_ = 0;  // of creation
  bool created_ = false, running_ = false, hadFirstFrame_ = false, hasRoutines_ = false;
};

template <class C>
constexpr u8 hooksOf() {
  auto own = []<class F>(F) { return !std::is_same_v<F, void (Component::*)()>; };
  return u8((own(&C::onFrame) ? kFrameHook : 0) | (own(&C::onLateFrame) ? kLateFrameHook : 0) |
            (own(&C::onFixedStep) ? kFixedStepHook : 0) | (own(&C::onFirstFrame) ? kFirstFrameHook : 0) |
            (own(&C::onCreate) ? kCreateHook : 0) | (own(&C::onPlace) ? kPlaceHook : 0) |
            (std::is_same_v<decltype(&C::onFocus), void (Component::*)(bool)> ? 0 : kFocusHook) |
            (own(&C::onQuit) ? kQuitHook : 0));
}

class SceneObject final : public Thing {
 public:
  explicit SceneObject(std::string n = {}) : name(std::move(n)) {}
  ~SceneObject() override;  // use destroy()

  std::string name;
  u8 layer = 0;

  // ---- hierarchy
  SceneObject* parent() const { return parent_; }
  const std::vector<SceneObject*>& children() const { return children_; }
  void setParent(SceneObject*, bool keepWorldPlace = false);  // none: top of the scene it is in
  void toFirst();
  void toLast();
  void toIndex(size_t);
  size_t index() const;
  bool isUnder(const SceneObject*) const;  // or that object itself
  std::string path() const;                // "Canvas/party/row"

  // ---- activity
  bool active() const { return active_; }
  bool activeInHierarchy() const { return activeNow_; }
  void setActive(bool);
  bool activateBy(f64 moment);  // in steps, until Clock::real() has come there: false while something is not created

  // ---- components
  const std::vector<Component*>& components() const { return components_; }
  Component* add(const ClassInfo&);
  template <class T>
  T* add() {
    return static_cast<T*>(add(needClass(typeid(T))));
  }
  template <class T>
  T* get() const {  // derived ones count
    for (auto* c : components_)
      if (auto* t = dynamic_cast<T*>(c)) return t;
    return nullptr;
  }
  template <class T>
  T* getOrAdd() {
    T* t = get<T>();
    return t ? t : add<T>();
  }
  template <class T>
  T* above() const {  // nearest at or above
    for (auto* o = this; o; o = o->parent_)
      if (T* t = o->get<T>()) return t;
    return nullptr;
  }
  template <class T>
  T* inside(bool inactiveToo = false) const {  // here or below, in hierarchy order
    if (!activeNow_ && !inactiveToo) return nullptr;
    if (T* t = get<T>()) return t;
    for (auto* c : children_)
      if (T* t = c->inside<T>(inactiveToo)) return t;
    return nullptr;
  }
  template <class T>
  void all(std::vector<T*>& out, bool inactiveToo = false) const {
    if (!activeNow_ && !inactiveToo) return;
    for (auto* c : components_)
      if (auto* t = dynamic_cast<T*>(c)) out.push_back(t);
    for (auto* c : children_) c->all(out, inactiveToo);
  }
  SceneObject* find(sv name) const;              // itself or below, depth first
  Component* placed() const { return placed_; }  // the component that has onPlace; at most one an object
  u32 componentChanges() const { return changes_; }

  // ---- place
  Vec3 localPosition() const { return position_; }
  Quat localRotation() const { return rotation_; }
  Vec3 localScale() const { return scale_; }
  void setLocalPosition(Vec3);
  void setLocalRotation(Quat);
  void setLocalScale(Vec3);
  Vec3 position() const { return world().offset(); }
  Quat rotation() const;
  Vec3 scale() const;  // product of all scales above
  void setPosition(Vec3);
  void setRotation(Quat);
  const Mat4& world() const;
  void lookAt(Vec3 worldPoint);  // a target at the own position keeps the rotation

  static std::unique_ptr<SceneObject> templateRoot();  // its tree never runs a hook
  static std::unique_ptr<SceneObject> sceneRoot();

 private:
  friend struct Component;
  friend SceneObject* copyTree(const SceneObject*, SceneObject*, bool);
  friend struct CopyPass;
  friend void destroy(SceneObject*);
  friend void destroy(Component*);
  friend struct TemplateReader;
  friend class Templates;
  static const ClassInfo& needClass(const std::type_info&);
  void mark(bool parentActive);
  void runCreates();
  void runSwitches();
  void eachChild(void (SceneObject::*)());
  void refresh();  // runs the hooks that follow from a change of activity
  void moved();
  void own(Component*);
  void end();

  SceneObject* parent_ = nullptr;
  std::vector<SceneObject*> children_;
  std::vector<Component*> components_;
  Component* placed_ = nullptr;
  u32 changes_ = 0;
  bool active_ = true, activeNow_ = false, template_ = false, scene_ = false;
  Vec3 position_, scale_{1, 1, 1};
  Quat rotation_;
  mutable Mat4 world_;
  mutable bool worldIsOld_ = true;
};

// Detaches at once and frees at the end of the frame. onDestroy runs while children can still be moved away.
void destroy(SceneObject*);
void destroy(Component*);

// A copy below the parent, live or from a template; references and bindings inside the tree follow.
SceneObject* copyTree(const SceneObject* source, SceneObject* parent, bool active = true);
