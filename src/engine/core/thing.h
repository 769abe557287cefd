// Checked references: whatever may die before those who know it is a Thing and is held as Ref<T>. Main thread only.
#pragma once
#include "engine/core/types.h"

class Thing {
 public:
  Thing();
  virtual ~Thing();
  Thing(const Thing&) = delete;
  Thing& operator=(const Thing&) = delete;

 private:
  friend struct RawRef;
  friend struct Slots;
  u32 slot_, generation_;
};

struct RawRef {
  u32 slot = 0, generation = 0;
  RawRef() = default;
  explicit RawRef(const Thing* t) {
    if (t) slot = t->slot_, generation = t->generation_;
  }
  inline Thing* thing() const;  // none once the target is destroyed
};

struct Slots {  // the table behind all references
  struct Slot {
    Thing* thing;
    u32 generation;
  };
  static constinit Slot* table;
  static size_t count();
  static u32 of(const Thing* t) { return t->slot_; }
  static void retire(Thing*);            // references read none from now on, the memory stays
  static void exchange(Thing*, Thing*);  // references to the one name the other
};
inline Thing* RawRef::thing() const {
  const Slots::Slot& s = Slots::table[slot];
  return s.generation == generation ? s.thing : nullptr;
}

template <class T>
constexpr sv typeName() {
  sv s = __PRETTY_FUNCTION__;
  s.remove_prefix(s.find("T = ") + 4);
  constexpr sv unnamed = "(anonymous namespace)::";
  if (s.starts_with(unnamed)) s.remove_prefix(unnamed.size());
  return s.substr(0, s.find_first_of(";]"));
}
[[noreturn]] void throwNone(sv type);

template <class T>
struct Ref : RawRef {  // 8 bytes
  Ref() = default;
  Ref(T* t) : RawRef(t) {}
  T* get() const { return static_cast<T*>(thing()); }
  explicit operator bool() const { return thing(); }
  T* operator->() const {
    T* t = get();
    if (!t) throwNone(typeName<T>());
    return t;
  }
  T& operator*() const { return *operator->(); }
  friend bool operator==(const Ref& a, const Ref& b) { return a.get() == b.get(); }
  friend bool operator==(const Ref& a, const T* b) { return a.get() == b; }
};

template <class T>
struct Need : Ref<T> {  // a template must set it
  using Ref<T>::Ref;
};
