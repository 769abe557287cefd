// Colours, chance and noise for generated art: the same seed gives the same picture on every machine.
#pragma once
#include <cmath>
#include <cstdint>
#include <glm/glm.hpp>

namespace art {
using glm::mat3, glm::mat4, glm::vec2, glm::vec3, glm::vec4;
using glm::clamp, glm::mix, glm::smoothstep;
using std::cos, std::pow, std::sin, std::sqrt;

constexpr float PI = 3.14159265f;
inline float rad(float d) { return d * PI / 180; }
inline vec3 hex(uint32_t h) {  // sRGB to linear
  vec3 c((h >> 16 & 255) / 255.f, (h >> 8 & 255) / 255.f, (h & 255) / 255.f);
  return c * c * (c * 0.3f + 0.7f);
}
struct Random {
  uint32_t state;
  explicit Random(uint32_t seed) : state(seed * 2654435761u + 12345) {
    next();
    next();
  }
  float next() {
    state ^= state << 13;
    state ^= state >> 17;
    state ^= state << 5;
    return (state >> 8) / 16777216.f;
  }
  float between(float a, float b) { return a + (b - a) * next(); }
};
inline float hash2(int x, int y, int seed = 0) {
  uint32_t h = uint32_t(x) * 374761393u + uint32_t(y) * 668265263u + uint32_t(seed) * 2246822519u;
  h = (h ^ h >> 13) * 1274126177u;
  h ^= h >> 16;
  return (h & 0xffffff) / 16777216.f;
}

// Value noise; a period above 0 makes it tile.
inline float noise(vec2 p, int period = 0, int seed = 0) {
  int x = int(floor(p.x)), y = int(floor(p.y));
  float fx = p.x - x, fy = p.y - y;
  fx = fx * fx * (3 - 2 * fx);
  fy = fy * fy * (3 - 2 * fy);
  auto h = [&](int a, int b) {
    if (period) {
      a = ((a % period) + period) % period;
      b = ((b % period) + period) % period;
    }
    return hash2(a, b, seed);
  };
  return mix(mix(h(x, y), h(x + 1, y), fx), mix(h(x, y + 1), h(x + 1, y + 1), fx), fy);
}
inline float fbm(vec2 p, int oct, int period = 0, int seed = 0) {
  float s = 0, a = 0.5f, n = 0;
  for (int i = 0; i < oct; i++) {
    s += a * noise(p, period, seed + i);
    n += a;
    a *= 0.5f;
    p *= 2.f;
    period *= 2;
  }
  return s / n;
}
}  // namespace art
