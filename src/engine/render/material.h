// How something is drawn: a shader by name and what is set on it. Copies are made per object; the renderer reads them.
// As a content entry it is a text: the shader's name in the first line, then "property value" in each. Textures are written
// as "_MainTex NAME [scale x, y, offset x, y]"; "queue N" draws it later than others.
#pragma once
#include "engine/core/kind.h"
#include "engine/core/math.h"

struct Texture;
struct Shader;

struct Material : Asset {
  using Value = std::variant<f32, i32, Vec4, Color, Ref<Texture>>;
  i32 queue = 0;    // later ones are drawn on top
  u32 version = 0;  // grows with every change

  static Material* find(sv name);                  // the name of a shader gives its plain one
  static std::unique_ptr<Material> read(sv text);  // throws on what cannot be used
  static Material* plain(sv shader);               // with nothing set: shared, leave it so
  std::shared_ptr<Material> copy() const;

  const Shader* shader() const { return shader_; }  // none when there is no such shader
  const std::string& shaderName() const { return shaderName_; }
  void setShader(sv name);  // what was set stays, and counts again where the new one has it

  // Properties by id: the same number for the same name.
  static u32 id(sv property);
  bool has(u32 property) const;  // the shader takes it
  void set(u32 property, Value);
  template <class T>
  T get(u32 property) const {  // as set, else as the shader has it; numbers and colours are converted
    T v{};
    take(property, v);
    return v;
  }
  void setTexturePlace(u32 texture, Vec2 scale, Vec2 offset);
  Vec4 texturePlace(u32 texture) const;  // scale x, y, offset x, y

  u64 look() const;  // the same for all that are drawn alike, so that copies still fit into one batch

 private:
  struct Property {
    u32 id;
    Value value;
    Vec4 place{1, 1, 0, 0};
  };
  const Value* find(u32) const;
  Property& at(u32);
  void take(u32, f32&) const;
  void take(u32, i32&) const;
  void take(u32, Vec4&) const;
  void take(u32, Color&) const;
  void take(u32, Ref<Texture>&) const;
  std::string shaderName_;
  const Shader* shader_ = nullptr;
  std::vector<Property> properties_;  // sorted by id
  mutable u64 look_ = 0;
  mutable u32 lookVersion_ = ~0u;
};
