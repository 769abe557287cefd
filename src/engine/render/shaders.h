// What shaders exist, how they blend and what a material can set on them. The files of content/shaders are built into the
// program; each begins with such lines:
//   #shader NAME | BLEND [| DEFINES]        several may share one file; opaque, cover, alpha, add, soft
//   #float, #int, #vector, #color NAME VALUE      a uniform of that name, and what it is when the material says nothing
//   #texture NAME [repeat] [mipmaps]        colours; NAMEPlace holds scale and offset
//   #data NAME [layers] [default=#RRGGBBAA] …     numbers: alpha does not multiply them. layers: squares one above the other
//   #use FILE                               the functions of another file
//   #vertex, #fragment                      the code of the two stages
#pragma once
#include <ranges>

#include "engine/render/material.h"

struct ShaderFile {
  sv name, text;
};
extern const std::vector<ShaderFile> shaderFiles;

// What a vertex shader reads, see content/shaders/points.glsl.
enum class Points : u8 { Mesh, Skinned, Quads, Dots, Boxes, Screen };
constexpr Points allPoints[] = {Points::Mesh, Points::Skinned, Points::Quads, Points::Dots, Points::Boxes, Points::Screen};

struct Shader {
  enum class Blend : u8 { Opaque, Cover, Alpha, Add, Soft };
  struct Property {
    u32 id;
    std::string name;
    Material::Value otherwise;  // of textures: none, see fallback
    bool data = false, layers = false, repeat = false, mipmaps = false;
    u32 fallback = ~0u;  // colour of the texture when there is none
  };
  std::string name;
  Blend blend = Blend::Opaque;
  bool unit = false;    // wants the light of near lamps
  bool glows = false;   // what it covers glows
  bool once = false;    // draws no pixel twice
  bool behind = false;  // draws only what something hides
  std::string defines;
  std::vector<Property> properties;
  std::string vertex, fragment;

  const Property* find(u32 id) const;
  bool takes(Points) const;
};

class Shaders {  // the<Shaders>()
 public:
  Shaders();
  const Shader* find(sv name) const;
  auto all() const { return std::views::values(all_); }

 private:
  void read(const ShaderFile&);
  std::map<std::string, Shader, std::less<>> all_;
};
