// How something is drawn: a shader by name and its properties. Copies are made per object; the renderer reads them.
#pragma once
#include "engine/core/kind.h"
#include "engine/core/math.h"

struct Texture;

struct Material : Asset {
  using Value = std::variant<f32, i32, Vec4, Color, Ref<Texture>>;
  std::string shader;
  i32 queue = 0;  // later ones are drawn on top
  u32 version = 0;  // grows with every change

  static u32 id(sv property);  // the same number for the same name
  bool has(u32 property) const { return find(property); }
  const Value* find(u32 property) const;
  void set(u32 property, Value);
  template <class T>
  T get(u32 property, T otherwise = {}) const {
    auto* v = find(property);
    auto* t = v ? std::get_if<T>(v) : nullptr;
    return t ? *t : otherwise;
  }
  void setTexturePlace(u32 texture, Vec2 scale, Vec2 offset);
  Vec4 texturePlace(u32 texture) const;  // scale x, y, offset x, y

  static Material* find(sv name);
  std::shared_ptr<Material> copy() const;

  struct Property {
    u32 id;
    Value value;
    Vec4 place{1, 1, 0, 0};
  };
  std::vector<Property> properties;  // sorted by id
};
