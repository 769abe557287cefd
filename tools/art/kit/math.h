// Vectors, colours and chance for the generators. Here everything is right-handed and colours are linear light:
// kit/write.h turns both into what the engine takes, once.
#pragma once
#include <glm/glm.hpp>
#include <glm/gtc/matrix_transform.hpp>
#include <glm/gtc/quaternion.hpp>

#include "engine/core/types.h"

using namespace glm;

inline constexpr f32 kPi = 3.14159265f;
inline f32 rad(f32 degrees) { return degrees * (kPi / 180); }
inline vec2 onCircle(f32 angle) { return {std::cos(angle), std::sin(angle)}; }  // in radians

inline mat4 move(vec3 by) { return translate(mat4(1), by); }
inline mat4 turnX(f32 degrees) { return rotate(mat4(1), rad(degrees), vec3(1, 0, 0)); }
inline mat4 turnY(f32 degrees) { return rotate(mat4(1), rad(degrees), vec3(0, 1, 0)); }
inline mat4 turnZ(f32 degrees) { return rotate(mat4(1), rad(degrees), vec3(0, 0, 1)); }
inline mat4 size(f32 by) { return scale(mat4(1), vec3(by)); }
inline vec3 pointOf(const mat4& m, vec3 p) { return vec3(m * vec4(p, 1)); }

vec3 rgb(u32 hex);          // the light of an sRGB colour
vec3 toScreen(vec3 light);  // back to sRGB, 0 to 1

struct Random {  // the same seed gives the same numbers
  explicit Random(i64 seed) : state(u32(seed) * 2654435761u + 12345) { unit(), unit(); }
  f32 unit();
  f32 between(f32 a, f32 b) { return a + (b - a) * unit(); }
  template <class T>
  T pick(std::initializer_list<T> from) {
    return from.begin()[size_t(unit() * f32(from.size()))];
  }
  u32 state;
};

f32 chance(i32 x, i32 y, i32 seed = 0);                       // 0 to 1, fixed for each place
f32 noise(vec2, i32 period = 0, i32 seed = 0);                // smooth, 0 to 1; with a period it repeats
f32 clouds(vec2, i32 octaves, i32 period = 0, i32 seed = 0);  // noise in several sizes
inline f32 clouds(f32 x, f32 y, i32 octaves) { return clouds(vec2(x, y), octaves); }
