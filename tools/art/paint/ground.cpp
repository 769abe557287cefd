#include "paint/painting.h"
#include "tools/parallel.h"

namespace {
constexpr i32 kSize = 512, kDetail = 256;
struct Painter {
  Painting& c;
  Random r;
  vec2 place() { return {r.unit() * f32(c.size()), r.unit() * f32(c.size())}; }
  void dab(vec2 at, vec2 length, vec2 width, vec2 turn, vec3 color, f32 high, f32 cover) {
    c.dab(at, {r.between(length.x, length.y), r.between(width.x, width.y)}, r.between(turn.x, turn.y), vec4(color, high), cover);
  }
};

Painting grass() {  // a dark layer below, then blades from dark to light
  Painting c(kSize, vec4(screen(0x4E5E3A), 0.2f));
  Painter p{c, Random(7)};
  constexpr i32 kBlades = 9000;
  for (i32 i = 0; i < kBlades; ++i) {
    vec2 at = p.place();
    f32 dry = clouds(at / 64.f, 3, kSize / 64, 2), t = f32(i) / kBlades;
    vec3 dark = mix(screen(0x42573A), screen(0x566B38), dry), light = mix(screen(0x667F45), screen(0x8A9149), dry);
    p.dab(at, {6, 13}, {1.6f, 2.8f}, {0.9f, 2.2f}, mix(dark, light, t * p.r.between(0.4f, 1)) * p.r.between(0.94f, 1.06f),
          0.25f + 0.6f * t, 0.75f);
  }
  return c;
}
Painting earth() {
  Painting c(kSize, vec4(screen(0x8C7254), 0.3f));
  Painter p{c, Random(8)};
  for (i32 i = 0; i < 5000; ++i) {
    vec2 at = p.place();
    f32 m = clouds(at / 64.f, 3, kSize / 64, 5);
    p.dab(at, {6, 22}, {2, 6}, {-0.5f, 0.5f}, mix(screen(0x7E644E), screen(0xA0845F), m) * p.r.between(0.95f, 1.06f),
          0.25f + 0.2f * m, 0.35f);
  }
  for (i32 i = 0; i < 420; ++i) {  // pebbles with their shadows
    vec2 at = p.place();
    f32 s = p.r.between(2, 6.5f);
    c.dab(at + vec2(1, 2), {s * 1.15f, s}, 0, vec4(screen(0x7A5F49), 0.3f), 0.8f);
    c.dab(at, {s, s * 0.75f}, p.r.between(-0.4f, 0.4f), vec4(screen(p.r.pick({0x9C876Cu, 0x8E7C68u, 0x857A72u})), 0.75f), 1);
  }
  return c;
}
Painting snow(bool trodden) {
  Painting c(kSize, vec4(screen(trodden ? 0xA9B2BC : 0xC9D4DC), 0.4f));
  Painter p{c, Random(trodden ? 12 : 13)};
  for (i32 i = 0; i < 3200; ++i) {
    vec2 at = p.place();
    f32 m = clouds(at / 64.f, 3, kSize / 64, trodden ? 6 : 4);
    vec3 color = trodden ? mix(screen(0x8C8A86), screen(0xC4CCD2), m) : mix(screen(0xB4C2D0), screen(0xEDF1F2), m);
    p.dab(at, {8, 30}, {3, 9}, {-0.5f, 0.5f}, color * p.r.between(0.96f, 1.04f), 0.35f + 0.3f * m, 0.35f);
  }
  if (trodden)
    for (i32 i = 0; i < 260; ++i)
      c.dab(p.place(), vec2(p.r.between(2, 5), p.r.between(1.5f, 3)), p.r.between(-0.4f, 0.4f), vec4(screen(0x857A72), 0.7f),
            0.9f);
  return c;
}
Painting rock() {
  Painting c(kSize, vec4(0));
  paintStones(c, {5, 0.03f, 0.32f, screen(0x57535E), {0x8B8587, 0x7E7A84, 0x98908A, 0x86808C}, 11});
  Painter p{c, Random(9)};
  for (i32 i = 0; i < 2500; ++i) {
    vec2 at = p.place();
    vec4 under = c.at(i32(at.x), i32(at.y));
    p.dab(at, {6, 20}, {2, 5}, {0.2f, 0.9f}, vec3(under) * p.r.between(0.88f, 1.14f), under.w, 0.4f);
  }
  return c;
}
Painting paving() {
  Painting c(kSize, vec4(0));
  paintStones(c, {8, 0.09f, 0.2f, screen(0x5E554B), {0x7F766E, 0x756E6B, 0x898075, 0x7B736A, 0x716D75}, 21});
  return c;
}
Painting strokes(i32 count, vec2 length, vec2 width, vec2 turn, vec2 light, f32 cover, u32 seed) {
  Painting c(kDetail, vec4(0.5f, 0.5f, 0.5f, 1));
  Painter p{c, Random(seed)};
  for (i32 i = 0; i < count; ++i) p.dab(p.place(), length, width, turn, vec3(p.r.between(light.x, light.y)), 1, cover);
  return c;
}
Painting masonry() {
  Painting c(kDetail, vec4(0));
  paintStones(c, {5, 0.06f, 0.22f, vec3(0.3f), {0x808080, 0x909090, 0x747474, 0x888888}, 5});
  return c;
}
Picture below(std::initializer_list<std::function<Painting()>> makers) {
  std::vector<std::optional<Painting>> made(makers.size());
  parallel(makers.size(), [&](size_t i) { made[i] = makers.begin()[i](); });
  Picture p;
  for (auto& c : made) c->appendTo(p);
  return p;
}
}  // namespace

Picture groundLayers() { return below({grass, earth, rock, paving}); }
Picture snowLayers() {
  return below({[] { return snow(false); }, [] { return snow(true); }, rock, paving});
}
Picture detailLayers() {
  return below({[] { return strokes(900, {20, 70}, {0.8f, 2.4f}, {1.53f, 1.61f}, {0.33f, 0.62f}, 0.6f, 1); },
                [] { return strokes(1500, {8, 26}, {3, 8}, {-0.7f, 0.7f}, {0.44f, 0.56f}, 0.5f, 2); }, masonry,
                [] { return strokes(1400, {5, 16}, {2, 5}, {0.2f, 1.2f}, {0.38f, 0.62f}, 0.6f, 3); }});
}
