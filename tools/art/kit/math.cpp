/*
 * Converts colours between packed bytes and linear light, and makes numbers that depend only on a
 * seed or a place, so that generated content comes out the same each time.
 */
#include "kit/math.h"

vec3 rgb(u32 hex) {
  vec3 c = vec3(hex >> 16 & 255, hex >> 8 & 255, hex & 255) / 255.f;
  return c * c * (c * 0.3f + 0.7f);
}
vec3 toScreen(vec3 light) {
  // The square root lies close to the curve, so a few steps are enough.
  vec3 c = sqrt(max(light, 0.f));
  for (int i = 0; i < 4; ++i) {  // Newton's steps; at black the slope is none
    vec3 slope = max(c * (c * 0.9f + 1.4f), 1e-4f);
    c = max(c - (c * c * (c * 0.3f + 0.7f) - light) / slope, 0.f);
  }
  return min(c, 1.f);
}

f32 Random::unit() {
  state ^= state << 13;
  state ^= state >> 17;
  state ^= state << 5;
  // 24 bits fit an f32 exactly, so the result stays below 1 and pick() stays inside its list.
  return f32(state >> 8) / 16777216.f;
}

f32 chance(i32 x, i32 y, i32 seed) {
  u32 h = u32(x) * 374761393u + u32(y) * 668265263u + u32(seed) * 2246822519u;
  h = (h ^ h >> 13) * 1274126177u;
  h ^= h >> 16;
  return f32(h & 0xFFFFFF) / 16777216.f;
}
f32 noise(vec2 p, i32 period, i32 seed) {
  ivec2 cell(floor(p));
  vec2 in = p - vec2(cell);
  in = in * in * (3.f - 2.f * in);
  auto corner = [&](i32 x, i32 y) {
    // Adding the period brings negative cells back into range: with period 8, -1 becomes 7 and 8
    // becomes 0.
    if (period) x = ((x % period) + period) % period, y = ((y % period) + period) % period;
    return chance(x, y, seed);
  };
  return mix(mix(corner(cell.x, cell.y), corner(cell.x + 1, cell.y), in.x),
             mix(corner(cell.x, cell.y + 1), corner(cell.x + 1, cell.y + 1), in.x), in.y);
}
f32 clouds(vec2 p, i32 octaves, i32 period, i32 seed) {
  f32 sum = 0, all = 0, part = 0.5f;
  // The period doubles along with p, so every layer repeats over the same stretch.
  for (i32 i = 0; i < octaves; ++i, part *= 0.5f, p *= 2.f, period *= 2) {
    sum += part * noise(p, period, seed + i);
    all += part;
  }
  return sum / all;
}
