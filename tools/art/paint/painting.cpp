#include "paint/painting.h"

void Painting::dab(vec2 middle, vec2 half, f32 turn, vec4 color, f32 cover) {
  i32 reach = i32(std::max(half.x, half.y)) + 1;
  vec2 way = onCircle(turn);
  for (i32 y = -reach; y <= reach; ++y)
    for (i32 x = -reach; x <= reach; ++x) {
      f32 u = (f32(x) * way.x + f32(y) * way.y) / half.x, v = (f32(y) * way.x - f32(x) * way.y) / half.y, far = u * u + v * v;
      if (far > 1) continue;
      vec4& p = at(i32(middle.x) + x, i32(middle.y) + y);
      p = mix(p, vec4(vec3(color) * (1 - 0.14f * v), color.w * (1 - far * 0.5f)), cover * std::min(1.f, (1 - far) * 3));
    }
}
void Painting::appendTo(Picture& to) const {
  to.width = size_;
  to.height += size_;
  for (vec4 p : pixels_)
    for (i32 c = 0; c < 4; ++c) to.pixels.push_back(u8(std::clamp(p[c], 0.f, 1.f) * 255));
}

void paintStones(Painting& c, const Masonry& m) {
  Random r(m.seed);
  i32 n = m.across;
  struct Stone {
    vec2 at;
    f32 high;
    vec3 color;
  };
  std::vector<Stone> stones;
  for (i32 y = 0; y < n; ++y)
    for (i32 x = 0; x < n; ++x) {
      vec2 at((f32(x) + 0.5f * f32(y & 1) + 0.5f + r.between(-m.jitter, m.jitter)) / f32(n),
              (f32(y) + 0.5f + r.between(-m.jitter, m.jitter)) / f32(n));
      f32 high = r.unit();
      stones.push_back({at, high, screen(m.stones[size_t(r.unit() * f32(m.stones.size()))]) * r.between(0.86f, 1.1f)});
    }
  i32 s = c.size();
  for (i32 y = 0; y < s; ++y)
    for (i32 x = 0; x < s; ++x) {
      vec2 pixel(x, y),
          p = pixel / f32(s) + (vec2(clouds(pixel / 32.f, 2, s / 32, 3), clouds(pixel / 32.f, 2, s / 32, 9)) - 0.5f) * 0.03f;
      ivec2 cell(floor(p * f32(n)));
      f32 nearest = 9, second = 9;
      const Stone* own = nullptr;
      vec2 towards(0);
      for (i32 b = -2; b <= 2; ++b)
        for (i32 a = -2; a <= 2; ++a) {
          const Stone& q = stones[size_t(((cell.y + b + 2 * n) % n) * n + (cell.x + a + 2 * n) % n)];
          vec2 to = q.at - p;
          to -= round(to);
          f32 d = length(to * vec2(1, 1.08f));
          if (d < nearest) second = nearest, nearest = d, own = &q, towards = to;
          else second = std::min(second, d);
        }
      f32 edge = (second - nearest) * f32(n), bevel = smoothstep(m.joint, m.joint + 0.5f, edge);
      vec3 color = own->color *
                   (0.86f + 0.2f * bevel + 0.22f * std::clamp((towards.y * 0.5f + towards.x * 0.3f) * f32(n), -0.5f, 0.5f)) *
                   (0.92f + 0.16f * clouds(pixel / 8.f, 3, s / 8, 5));
      c.at(x, y) = mix(vec4(m.joints * (0.85f + 0.3f * noise(pixel / 4.f, s / 4)), 0.12f),
                       vec4(color, 0.55f + 0.4f * bevel + 0.05f * own->high), smoothstep(m.joint, m.joint + 0.22f, edge));
    }
}
