/*
 * Paints the survey of a map as a picture of 1024 × 1024 pixels. Three passes go onto one shared
 * canvas, each over the one before: the ground with its water, the crowns of what grows, then what
 * is built. Before them comes the distance of each tile from ground that can be reached, by which
 * the ground fades and crowns are left out. The canvas runs from south to north; the last step
 * turns it over and makes bytes of it.
 */
#include "places/map_picture.h"

#include "paint/painting.h"
#include "tools/parallel.h"

namespace {
constexpr i32 kPixels = 4, kSize = kMapSize * kPixels;  // a tile; the whole
constexpr i32 kFine = 2;                                // buildings are drawn so many times finer
constexpr f32 kVoid = -2.4f;                            // ground below this is what islands float above

struct Layers {  // grass, earth, rock, paving
  vec3 low[4], high[4];
};
const Layers kMeadow{{screen(0x64834A), screen(0xBE9B68), screen(0x7C7880), screen(0xA79C90)},
                     {screen(0x7F9A55), screen(0xCDAE7C), screen(0x9B9598), screen(0xB9AEA0)}},
    kSnow{{screen(0xC3D0DA), screen(0xA3A39C), screen(0x7E7F8E), screen(0xA2A4A8)},
          {screen(0xE6ECEF), screen(0xB9B7AC), screen(0x9FA1AC), screen(0xB6B6B6)}};
const vec3 kShallow = screen(0x6FA8AC), kWater = screen(0x417F96), kDeep = screen(0x2F6382), kShore = screen(0x2C4A58),
           kInk = screen(0x2B2A33), kBeyond = screen(0x343F54);

struct Crown {  // how a kind looks from above
  const char* kind;
  vec3 color;
  bool pointed;
};
const Crown kCrowns[] = {{"Pine", screen(0x3F6650), true},      {"GreenTree", screen(0x567A3C), false},
                         {"RustTree", screen(0xA8653A), false}, {"BlossomTree", screen(0xC98AA0), false},
                         {"SnowPine", screen(0x6E8C92), true},  {"WeedTree", screen(0x2F6F62), false},
                         {"Rock", screen(0x8F8A90), false},     {"Bush", screen(0x5E7A42), false}};

// How far each tile is from where one can go, over land or water.
std::vector<f32> beyondReach(std::span<const u8> tiles) {
  constexpr u8 kWall = 4;
  constexpr f32 kFar = 8;
  std::vector<f32> far(tiles.size(), kFar);
  std::vector<i32> next;
  auto middle = [&](i32 i) { return length(vec2(i % kMapSize, i / kMapSize) - f32(kMapSize / 2)); };
  // The way starts on the open tile nearest the middle of the map; if all were walls it would stay
  // tile 0.
  i32 start = 0;
  for (i32 i = 0; i < i32(tiles.size()); ++i)
    if (!(tiles[size_t(i)] & kWall) && middle(i) < middle(start)) start = i;
  far[size_t(start)] = 0;
  next.push_back(start);
  for (f32 step = 0; step < kFar; ++step) {  // first the ground itself, then tile by tile away from it
    // In step 0 next grows while it is walked, hence an index and no iterator, until all connected
    // open ground has 0. Later steps push nothing here.
    for (size_t k = 0; k < next.size(); ++k)
      for (ivec2 d : {ivec2(1, 0), {-1, 0}, {0, 1}, {0, -1}}) {
        ivec2 to = ivec2(next[k] % kMapSize, next[k] / kMapSize) + d;
        if (to.x < 0 || to.y < 0 || to.x >= kMapSize || to.y >= kMapSize) continue;
        i32 i = to.y * kMapSize + to.x;
        // Open ground costs nothing only in step 0. After that it counts like wall: a clearing
        // behind two tiles of wall gets 3, though one could stand there.
        f32 reach = step > 0 || tiles[size_t(i)] & kWall ? step + 1 : 0;
        if (far[size_t(i)] <= reach) continue;
        far[size_t(i)] = reach;
        if (reach == 0) next.push_back(i);
      }
    next.clear();
    for (i32 i = 0; i < i32(far.size()); ++i)
      if (far[size_t(i)] == step + 1) next.push_back(i);
  }
  return far;
}

struct Drawing : MapSurvey {
  // Needs the survey's tiles; the base is set up before the members, so they are there.
  std::vector<f32> far = beyondReach(tiles);
  std::vector<vec3> canvas = std::vector<vec3>(size_t(kSize * kSize));  // rows from south to north

  vec3& at(i32 x, i32 z) { return canvas[size_t(z * kSize + x)]; }
  f32 height(f32 x, f32 z) const {  // in tiles of the engine
    // Only the cell is clamped, not u and v. At x = -0.375 the cell is 0 and u is -0.375, so the
    // first tile's slope goes on past the edge, as groundAt needs at the rim.
    i32 i = std::clamp(i32(x), 0, kMapSize - 1), k = std::clamp(i32(z), 0, kMapSize - 1);
    f32 u = x - f32(i), v = z - f32(k);
    auto corner = [&](i32 a, i32 b) { return heights[size_t((k + b) * (kMapSize + 1) + i + a)]; };
    return mix(mix(corner(0, 0), corner(1, 0), u), mix(corner(0, 1), corner(1, 1), u), v);
  }

  vec3 groundAt(i32 px, i32 pz) const {
    f32 x = (f32(px) + 0.5f) / kPixels, z = (f32(pz) + 0.5f) / kPixels, h = height(x, z);
    const Layers& layers = map.layers == "snow-layers" ? kSnow : kMeadow;
    const u8* w = &weights.pixels[size_t(pz * kSize + px) * 4];
    f32 patch = smoothstep(0.35f, 0.65f, clouds(vec2(x, z) / 9.f + 31.f, 2));
    vec3 color(0);
    f32 sum = 0;
    for (i32 i = 0; i < 4; ++i) {
      // Shares below a quarter vanish and those above three quarters count in full. The sum need
      // not be 1 then and is divided out below, where 0.01 prevents a division by zero.
      f32 share = smoothstep(0.25f, 0.75f, f32(w[i]) / 255);  // crisper than the ground itself
      color += share * mix(layers.low[i], layers.high[i], patch), sum += share;
    }
    color /= std::max(sum, 0.01f);
    if (map.groundTint) {
      vec3 tint = toScreen(map.groundTint(fromMap(x, z), h));
      color = mix(color, vec3(dot(color, vec3(0.3f, 0.6f, 0.1f))), 0.6f) * tint;
    }
    // Ground that rises along x is lit, falling ground is shaded: a rise of 0.5 a tile multiplies
    // the colour by 1.14, a rise of 1 is capped at 1.22.
    f32 slope = height(x + 0.5f, z) - height(x - 0.5f, z) + 0.4f * (height(x, z + 0.5f) - height(x, z - 0.5f));
    color *= 1 + std::clamp(slope * 0.28f, -0.3f, 0.22f);  // the light comes from the upper left of the turned map
    // A depth of 0.1 gives the dark line of the shore, 0.3 the shallows; beyond 0.45 the water
    // darkens between 0.7 and 1.2.
    if (f32 depth = map.water - h; depth > 0 && map.hasWater(fromMap(x, z))) {
      color = depth < 0.12f ? kShore : depth < 0.45f ? kShallow : mix(kWater, kDeep, smoothstep(0.7f, 1.2f, depth));
      if (map.waterPaint.glow > 0) color = mix(color, toScreen(map.waterPaint.color), 0.7f);
    }
    // Up to 2 tiles out of reach stay clear, 4 are half faded, 6 are gone. Ground below kVoid is
    // hidden however near it is.
    f32 away = smoothstep(2.f, 6.f, far[size_t(pz / kPixels * kMapSize + px / kPixels)]);
    if (h < kVoid) away = 1;
    return mix(color, kBeyond * (0.94f + 0.12f * patch), away);
  }

  void crown(const Grown& g) {
    // Only the start of the name counts, so a SnowPine is not taken for a Pine. What matches no
    // kind is not drawn.
    auto* c = std::find_if(std::begin(kCrowns), std::end(kCrowns), [&](auto& k) { return g.mesh.starts_with(k.kind); });
    if (c == std::end(kCrowns)) return;
    Vec3 middle = onMap({g.at.x, 0, g.at.y});
    constexpr f32 kOutOfSight = 4;
    if (far[size_t(middle.z) * kMapSize + size_t(middle.x)] > kOutOfSight) return;
    // A radius of 1 gives 4 pixels; 0.35 would give 1.4 and is raised to 2.2.
    f32 r = std::max(g.radius * kPixels, 2.2f);
    vec2 m(middle.x * kPixels, middle.z * kPixels);
    auto disc = [&](vec2 to, f32 radius, auto paint) {
      for (i32 z = std::max(0, i32(to.y - radius - 1)); z <= std::min(kSize - 1, i32(to.y + radius + 1)); ++z)
        for (i32 x = std::max(0, i32(to.x - radius - 1)); x <= std::min(kSize - 1, i32(to.x + radius + 1)); ++x) {
          vec2 from = vec2(x, z) + 0.5f - to;
          if (f32 cover = std::clamp(radius + 0.5f - length(from), 0.f, 1.f); cover > 0)
            at(x, z) = mix(at(x, z), paint(from / radius), cover);
        }
    };
    // The shade comes first, shifted away from the lit side, so that the crown covers most of it.
    disc(m + vec2(0.3f * r, 0), r, [&](vec2) { return c->color * 0.55f; });
    disc(m, r * 0.9f, [&](vec2 p) { return c->color * (c->pointed ? (p.x < 0 ? 1.18f : 0.86f) : 1.1f - 0.22f * p.x); });
  }

  // What is built, with an edge of ink where it stands well above what is beside it.
  void built() {
    constexpr i32 kWide = kSize * kFine;
    struct Top {
      f32 high = -1e9f;
      vec3 color;
    };
    // The highest surface so far at each fine pixel: triangles may come in any order, and at equal
    // height the first one stays.
    std::vector<Top> tops(size_t(kWide) * kWide);
    const Model& m = map.place.solid;
    for (size_t i = 0; i < m.corners.size(); i += 3) {
      const Point* p[3];
      vec2 to[3];
      for (size_t k = 0; k < 3; ++k) {
        p[k] = &m.points[m.corners[i + k]];
        Vec3 e = onMap(p[k]->at);
        to[k] = vec2(e.x, e.z) * f32(kPixels * kFine);
      }
      vec2 a = to[1] - to[0], b = to[2] - to[0];
      f32 area = a.x * b.y - a.y * b.x;
      // Seen from above an upright wall has no area, and u and v are divided by it.
      if (std::abs(area) < 1e-4f) continue;
      vec2 low = min(min(to[0], to[1]), to[2]), high = max(max(to[0], to[1]), to[2]);
      vec3 normal = normalize(cross(p[1]->at - p[0]->at, p[2]->at - p[0]->at));
      f32 light = 0.95f + 0.25f * (normal.y < 0 ? -normal.z : normal.z);
      for (i32 z = std::max(0, i32(low.y)); z <= std::min(kWide - 1, i32(high.y)); ++z)
        for (i32 x = std::max(0, i32(low.x)); x <= std::min(kWide - 1, i32(high.x)); ++x) {
          vec2 q = vec2(x, z) + 0.5f - to[0];
          f32 u = (q.x * b.y - q.y * b.x) / area, v = (a.x * q.y - a.y * q.x) / area;
          if (u < 0 || v < 0 || u + v > 1) continue;
          f32 h = p[0]->at.y + u * (p[1]->at.y - p[0]->at.y) + v * (p[2]->at.y - p[0]->at.y);
          Top& top = tops[size_t(z) * kWide + size_t(x)];
          if (h <= top.high) continue;
          vec3 paint = toScreen(p[0]->paint.color);
          top = {h, min((paint * 1.12f + 0.06f) * light, 1.f)};
        }
    }
    // tops is complete by now and each row changes only its own pixels of the canvas, so the rows
    // do not depend on each other.
    parallel(kSize, [&](size_t z) {
      for (i32 x = 0; x < kSize; ++x) {
        vec3 sum(0);
        for (i32 dz = 0; dz < kFine; ++dz)
          for (i32 dx = 0; dx < kFine; ++dx) {
            i32 fx = x * kFine + dx, fz = i32(z) * kFine + dz;
            f32 ground = height((f32(x) + 0.5f) / kPixels, (f32(z) + 0.5f) / kPixels);
            const Top& top = tops[size_t(fz) * kWide + size_t(fx)];
            // The lowest spot a quarter of a tile away, but no lower than the ground. A roof at 3
            // beside bare ground at 0 gets ink; a step of 1 between two roofs does not.
            f32 beside = 1e9f;
            for (ivec2 d : {ivec2(2, 0), {-2, 0}, {0, 2}, {0, -2}}) {
              ivec2 n = clamp(ivec2(fx, fz) + d, 0, kWide - 1);
              beside = std::min(beside, std::max(tops[size_t(n.y) * kWide + size_t(n.x)].high, ground));
            }
            // What lies within 0.12 of the ground, or under water, leaves the canvas as it was.
            // Four samples are averaged, so a roof under one of them gives a quarter of its
            // colour.
            bool stands = top.high > ground + 0.12f && top.high > map.water;
            sum += !stands ? at(x, i32(z)) : top.high > beside + 1.3f ? mix(top.color, kInk, 0.7f) : top.color;
          }
        at(x, i32(z)) = sum / f32(kFine * kFine);
      }
    });
  }
};
}  // namespace

Picture drawMap(const MapSurvey& survey) {
  Drawing d{survey};
  parallel(kSize, [&](size_t z) {
    for (i32 x = 0; x < kSize; ++x) d.at(x, i32(z)) = d.groundAt(x, i32(z));
  });
  // Crowns overlap and blend, so they are drawn one after the other.
  for (auto& g : survey.grown) d.crown(g);
  d.built();
  Picture p{kSize, kSize, Bytes(size_t(kSize * kSize) * 4)};
  for (i32 y = 0; y < kSize; ++y)
    for (i32 x = 0; x < kSize; ++x) {
      u8* to = &p.pixels[size_t(y * kSize + x) * 4];
      vec3 c = clamp(d.at(x, kSize - 1 - y), 0.f, 1.f);
      constexpr f32 kSteps = 40;  // of a colour: nobody sees them, and the file is half as large
      // Both 0.5 and 0.51 become step 20 and byte 128; 0 and 1 still give 0 and 255.
      for (i32 k = 0; k < 3; ++k) to[k] = u8(std::lround(std::round(c[k] * kSteps) * (255 / kSteps)));
      to[3] = 255;
    }
  return p;
}
