// Textures painted with many small overlapping dabs on a canvas that wraps around.
#pragma once
#include "engine/render/sprite.h"
#include "kit/math.h"

inline vec3 screen(u32 hex) { return vec3(hex >> 16 & 255, hex >> 8 & 255, hex & 255) / 255.f; }

class Painting {
 public:
  Painting(i32 size, vec4 fill) : size_(size), pixels_(size_t(size * size), fill) {}
  i32 size() const { return size_; }
  vec4& at(i32 x, i32 y) { return pixels_[size_t(((y % size_ + size_) % size_) * size_ + (x % size_ + size_) % size_)]; }
  // An ellipse, lit a little from above; the fourth part of the colour is height.
  void dab(vec2 middle, vec2 half, f32 turn, vec4 color, f32 cover);
  void appendTo(Picture&) const;  // below what is there

 private:
  i32 size_;
  std::vector<vec4> pixels_;
};

struct Masonry {
  i32 across;  // stones
  f32 joint, jitter;
  vec3 joints;
  std::vector<u32> stones;
  i32 seed;
};
void paintStones(Painting&, const Masonry&);  // cells by nearest point, bevelled

Picture groundLayers();                                        // grass, earth, rock, paving
Picture snowLayers();                                          // snow, trodden snow, rock, paving
Picture detailLayers();                                        // wood, plaster, masonry, rock: brightness only
std::vector<std::pair<std::string, Picture>> effectSprites();  // white shapes by name, "fx-flame"
