// The field list of a class: written once, it serves loading, copying and checking.
//   COMPONENT(UIPager, Component, _pageText, _onPageChanged, OnClickNext)     fields and operations, base's are inherited
//   RECORD(Key, at, value, color)                                             small structs, used as std::vector<Key>
#pragma once
#include "engine/core/kind.h"

struct Field {
  const char* name;
  u32 offset;
  const Kind* kind;
  void* in(void* object) const { return static_cast<char*>(object) + offset; }
};

struct ClassInfo {
  const char* name;
  const char* base;
  const std::type_info* type = nullptr;
  Component* (*make)() = nullptr;
  void (*list)(ClassInfo&) = nullptr;
  u8 hooks = 0;             // per-frame hooks that the class overrides, see Hook in object.h
  bool forContent = false;  // may appear in templates of downloaded bundles
  std::vector<Field> fields = {};
  std::vector<Op> ops = {};

  struct Range {
    u32 offset, size;
  };
  std::vector<Range> plain = {};  // for copying: neighbours in one piece
  std::vector<Field> rest = {};

  const Field* field(sv name) const;
  const Op* op(sv name) const;
  bool derivesFrom(const ClassInfo&) const;  // not from itself

  // Called by the macros. Constructors of components do nothing but set defaults: one is made here to read offsets.
  template <class T, class M>
    requires(!std::is_function_v<M>)
  void add(T* object, const char* fieldName, M T::* member) {
    addField(fieldName, u32(reinterpret_cast<char*>(&(object->*member)) - reinterpret_cast<char*>(object)), kindOf<M>());
  }
  template <class T, class C, class... P>
  void add(T*, const char* opName, void (C::*f)(P...)) {
    auto any = static_cast<void (Component::*)(P...)>(f);  // so that one caller serves every class
    addOp(opName, {kindOf<std::decay_t<P>>()...}, &callOp<P...>, &any);
  }
  void addField(const char*, u32 offset, const Kind*);
  void addOp(const char*, std::initializer_list<const Kind*>, void (*)(const Op&, Component*, const void* const*),
             const void* function);
  bool ready = false;  // list() has run, see classNamed
};
const ClassInfo* classNamed(sv);  // none when no such class is registered
const ClassInfo* classOf(const std::type_info&);
ClassInfo& registerClass(ClassInfo);
std::vector<std::string> classNames();

#define EXPAND(...) EXPAND1(EXPAND1(EXPAND1(EXPAND1(__VA_ARGS__))))
#define EXPAND1(...) EXPAND2(EXPAND2(EXPAND2(EXPAND2(__VA_ARGS__))))
#define EXPAND2(...) EXPAND3(EXPAND3(EXPAND3(EXPAND3(__VA_ARGS__))))
#define EXPAND3(...) EXPAND4(EXPAND4(EXPAND4(EXPAND4(__VA_ARGS__))))
#define EXPAND4(...) __VA_ARGS__
#define PARENS ()
#define FOR_EACH(M, ...) __VA_OPT__(EXPAND(FOR_EACH_STEP(M, __VA_ARGS__)))
#define FOR_EACH_STEP(M, x, ...) M(x) __VA_OPT__(FOR_EACH_AGAIN PARENS(M, __VA_ARGS__))
#define FOR_EACH_AGAIN() FOR_EACH_STEP
#define LIST_ONE(m) c.add(t, #m, &T::m);

// CONTENT_COMPONENT is the same for what maps, units and effects in downloaded bundles may use.
#define COMPONENT(C, Base, ...) REGISTER_COMPONENT(C, Base, false, __VA_ARGS__)
#define CONTENT_COMPONENT(C, Base, ...) REGISTER_COMPONENT(C, Base, true, __VA_ARGS__)
// clang-format off
#define REGISTER_COMPONENT(C, Base, forContent, ...)                                                                                        \
  [[maybe_unused]] static ClassInfo& class_##C = registerClass({#C, #Base, &typeid(C), []() -> Component* { return new C; }, \
    [](ClassInfo& c) {                                                                                                 \
      using T = C;                                                                                                     \
      [[maybe_unused]] T* t = static_cast<T*>(c.make());                                                               \
      FOR_EACH(LIST_ONE, __VA_ARGS__)                                                                                  \
      delete t;                                                                                                        \
    },                                                                                                                 \
    hooksOf<C>(), forContent});
// clang-format on

#define RECORD(R, ...)                                            \
  [[maybe_unused]] inline const ClassInfo& recordInfo(const R*) { \
    static const ClassInfo made = [] {                            \
      ClassInfo c{#R, ""};                                        \
      using T = R;                                                \
      T r;                                                        \
      T* t = &r;                                                  \
      FOR_EACH(LIST_ONE, __VA_ARGS__)                             \
      return c;                                                   \
    }();                                                          \
    return made;                                                  \
  }
