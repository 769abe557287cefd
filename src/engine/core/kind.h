// What a field of a component can be: one Kind per C++ type says how it is parsed, copied, linked and checked.
#pragma once
#include "engine/core/parse.h"
#include "engine/core/signal.h"

struct Asset : Thing {  // shared data by name: channels, templates, sprites, sounds; kinds have a static find(name)
  std::string name;
};
struct Component;
struct ClassInfo;
struct EventBody;

struct Kind {
  enum class How : u8 { Value, Link, Links, Asset, Event, Records, Opaque };
  How how;
  bool plain;   // copied byte by byte
  bool needed;  // a template must set it
  u32 size;
  sv name;                                                 // of the value, or of what a reference names
  bool (*parse)(void*, sv);                                // Value
  void (*copy)(void*, const void*);                        // Value that is not plain, Records
  bool (*link)(void*, Thing*);                             // Link, Links, Asset: false when the type does not fit
  Thing* (*find)(sv);                                      // Asset, and Links to assets
  EventBody& (*event)(void*);                              // Event
  const Kind* payload;                                     // Event
  std::shared_ptr<void> (*make)();                         // Value: constants of a binding
  sv (*choices)();                                         // members of an enumeration
  const ClassInfo& (*record)();                            // Records: the fields of one
  void* (*append)(void*);                                  // Records
  void (*each)(void*, const std::function<void(void*)>&);  // Records
};
template <class T>
const Kind* kindOf();

// ---- operations and events: what a template binds by name ---------------------------------------------------------
struct Op {
  const char* name;
  std::vector<const Kind*> params;
  void (*call)(const Op&, Component*, const void* const* arguments);
  char function[16];  // a member function of Component, whatever its class
};
template <class... P>
void callOp(const Op& op, Component* c, const void* const* a) {
  void (Component::*f)(P...);
  std::memcpy(&f, op.function, sizeof f);
  [&]<size_t... I>(std::index_sequence<I...>) {
    (c->*f)(*static_cast<const std::decay_t<P>*>(a[I])...);
  }(std::index_sequence_for<P...>());
}
struct Binding {
  RawRef target;
  const Op* op;
  std::vector<std::shared_ptr<void>> constants;  // at most 3, the event's own value comes last
};
struct EventBody {
  virtual ~EventBody() = default;
  std::vector<Binding> bound;  // written in a template
  void raiseBound(const void* payload) const;
};

template <class... A>
class Event {  // of a control: 8 bytes until somebody listens
  static_assert(sizeof...(A) < 2);
  struct Body : EventBody {
    Signal<A...> signal;
  };
  std::unique_ptr<Body> body_;

 public:
  Body& body() {
    if (!body_) body_ = std::make_unique<Body>();
    return *body_;
  }
  template <class C, class F>
  Connection on(C* owner, F f) {
    return body().signal.on(owner, std::move(f));
  }
  void off(const Thing* owner) {
    if (body_) body_->signal.off(owner);
  }
  bool empty() const { return !body_ || (body_->bound.empty() && body_->signal.empty()); }  // nobody would hear it
  void raise(A... a) const {  // a handler may destroy the control: its memory stays until the end of the frame
    if (!body_) return;
    const void* payload = nullptr;
    ((payload = &a), ...);
    body_->raiseBound(payload);
    body_->signal.raise(a...);
  }
};

// ---- how a C++ type becomes a Kind --------------------------------------------------------------------------------
template <class T>
struct IsRef : std::false_type {};
template <class T>
struct IsRef<Ref<T>> : std::true_type {
  using To = T;
  static constexpr bool need = false;
};
template <class T>
struct IsRef<Need<T>> : std::true_type {
  using To = T;
  static constexpr bool need = true;
};
template <class T>
struct IsRefs : std::false_type {};
template <class T>
struct IsRefs<std::vector<Ref<T>>> : std::true_type {
  using To = T;
};
template <class T>
struct IsEvent : std::false_type {};
template <>
struct IsEvent<Event<>> : std::true_type {
  static const Kind* payload() { return nullptr; }
};
template <class A>
struct IsEvent<Event<A>> : std::true_type {
  static const Kind* payload() { return kindOf<std::decay_t<A>>(); }
};
template <class T>
concept Record = requires(const T* t) { recordInfo(t); };  // made true by RECORD
template <class T>
struct IsRecords : std::false_type {};
template <Record T>
struct IsRecords<std::vector<T>> : std::true_type {
  using To = T;
};

template <class To>
bool linkOne(void* field, Thing* t) {
  To* to = dynamic_cast<To*>(t);
  if (to) *static_cast<Ref<To>*>(field) = to;
  return to;
}
template <class To>
bool linkMore(void* field, Thing* t) {
  To* to = dynamic_cast<To*>(t);
  if (to) static_cast<std::vector<Ref<To>>*>(field)->push_back(to);
  return to;
}
template <class T>
void copyValue(void* to, const void* from) {
  *static_cast<T*>(to) = *static_cast<const T*>(from);
}
template <class T>
Kind makeKind() {
  using How = Kind::How;
  Kind k{};
  k.size = sizeof(T);
  k.name = typeName<T>();
  k.plain = std::is_trivially_copyable_v<T>;
  if constexpr (IsRef<T>::value) {
    using To = typename IsRef<T>::To;
    k.name = typeName<To>();
    k.needed = IsRef<T>::need;
    k.plain = false;
    k.link = linkOne<To>;
    if constexpr (std::is_base_of_v<Asset, To>) {
      k.how = How::Asset;
      k.find = [](sv n) -> Thing* { return To::find(n); };
    } else {
      k.how = How::Link;
    }
  } else if constexpr (IsRefs<T>::value) {
    using To = typename IsRefs<T>::To;
    k.how = How::Links;
    k.name = typeName<To>();
    k.link = linkMore<To>;
    if constexpr (std::is_base_of_v<Asset, To>) k.find = [](sv n) -> Thing* { return To::find(n); };
  } else if constexpr (IsEvent<T>::value) {
    k.how = How::Event;
    k.payload = IsEvent<T>::payload();
    k.event = [](void* p) -> EventBody& { return static_cast<T*>(p)->body(); };
  } else if constexpr (IsRecords<T>::value) {
    using To = typename IsRecords<T>::To;
    k.how = How::Records;
    k.name = typeName<To>();
    k.record = []() -> const ClassInfo& { return recordInfo(static_cast<const To*>(nullptr)); };
    k.append = [](void* p) -> void* { return &static_cast<T*>(p)->emplace_back(); };
    k.copy = copyValue<T>;
    k.each = [](void* p, const std::function<void(void*)>& f) {
      for (auto& r : *static_cast<T*>(p)) f(&r);
    };
  } else if constexpr (std::is_pointer_v<T> || !requires(sv s, T& v) { parse(s, v); }) {
    k.how = How::Opaque;  // only passed on as an event's value
  } else {
    k.how = How::Value;
    k.parse = [](void* p, sv s) { return parse(s, *static_cast<T*>(p)); };
    k.copy = copyValue<T>;
    k.make = []() -> std::shared_ptr<void> { return std::make_shared<T>(); };
    if constexpr (std::is_enum_v<T>) k.choices = [] { return enumNames(T{}); };
  }
  return k;
}
template <class T>
const Kind* kindOf() {
  static const Kind k = makeKind<T>();
  return &k;
}
// Usual kinds are compiled once, in kind.cpp.
#define COMMON_KINDS(X) \
  X(bool)               \
  X(u8) X(u16) X(i32) X(u32) X(f32) X(std::string) X(Color) X(Vec2) X(Vec3) X(Event<>) X(Event<bool>) X(Event<i32>) X(Event<f32>)
#define X(...) extern template const Kind* kindOf<__VA_ARGS__>();
COMMON_KINDS(X)
#undef X
