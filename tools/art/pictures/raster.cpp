/*
 * Renders a scene of engine meshes into a picture on the processor. Vertices are moved, lit and
 * fogged first; then a depth map seen from the sun is filled, and after it the visible pixels,
 * which read that map for shadows. Both fills run in parallel over bands of rows, and each band
 * goes through the triangles in the same order and writes only its own rows, so no locks are
 * needed. The finer pixels are averaged at the end, and put joins finished pictures into sheets.
 */
#include "pictures/raster.h"

#include "kit/parallel.h"

namespace {
constexpr i32 kShadowSize = 2048, kFiner = 2;  // pixels are drawn twice as fine and averaged

struct Lit {  // a vertex on its way to the pixels
  vec4 at;      // in clip space
  // Light is kept in two sums, because a shadow at the pixel takes away the sunny part and leaves
  // the steady one.
  vec3 steady, sunny, shadowAt;
  vec2 uv;
  f32 detail, shade;
};
struct Target {
  i32 width, height;
  std::vector<f32> depth;
  // Depth starts far beyond what can be drawn, so the first triangle on a pixel wins.
  Target(i32 w, i32 h) : width(w), height(h), depth(size_t(w * h), 1e9f) {}
};

mat4 matrix(const Mat4& m) {
  mat4 r;
  // Copies the raw numbers, so both matrix types must have the same size and element order.
  std::memcpy(&r, m.m.data(), sizeof r);
  return r;
}
vec3 vector(Vec3 v) { return {v.x, v.y, v.z}; }
vec3 tone(vec3 c) {
  c = max(c, 0.f);
  // Bends bright light down before the square root turns it into display values: 1 comes out near
  // 0.93, and 0 stays 0. Negative input is cut first, as the root has no value for it.
  c = c * (1.f + c * 0.12f) / (1.f + c * 0.5f) * 1.12f;
  return sqrt(c) * (1.09f - 0.09f * c);
}
vec4 sample(const Picture& p, vec2 uv, i32 layer = 0, i32 layers = 1) {  // repeats
  i32 high = p.height / layers;
  // Taking away the floor wraps coordinates, so -0.25 reads at 0.75. The limit below catches a
  // fraction that rounds up to the full size.
  ivec2 at(floor((uv - floor(uv)) * vec2(p.width, high)));
  at = min(at, ivec2(p.width - 1, high - 1));
  const u8* c = &p.pixels[size_t(((layer * high + at.y) * p.width + at.x) * 4)];
  return vec4(c[0], c[1], c[2], c[3]) / 255.f;
}

vec4 smoothSample(const Picture& p, vec2 uv) {  // does not repeat
  // The half shift puts texel centres on whole numbers. In a picture 4 wide, 0.5 becomes 1.5 and
  // mixes texels 1 and 2 equally; at the border the edge texel is repeated.
  vec2 at = uv * vec2(p.width, p.height) - 0.5f;
  ivec2 c(floor(at));
  vec2 in = at - vec2(c);
  auto texel = [&](i32 x, i32 y) {
    const u8* q = &p.pixels[size_t((std::clamp(c.y + y, 0, p.height - 1) * p.width + std::clamp(c.x + x, 0, p.width - 1)) * 4)];
    return vec4(q[0], q[1], q[2], q[3]) / 255.f;
  };
  return mix(mix(texel(0, 0), texel(1, 0), in.x), mix(texel(0, 1), texel(1, 1), in.x), in.y);
}

struct Shader {
  const Scene& scene;
  mat4 toScreen, toShadow;
  Target shadow{kShadowSize, kShadowSize};

  Lit vertex(const Placed& t, const Vertex& v, const std::vector<mat4>& bones, const mat4& place) const {
    const Mood& m = scene.mood;
    mat4 at = place;
    // Blends two bones, whose weights should add up to 255. Without bones a skinned mesh stays in
    // its bind pose, which the still figures rely on.
    if (t.mesh->skinned && !bones.empty())
      at = place * (bones[v.bones[0]] * (f32(v.weights[0]) / 255) + bones[v.bones[1]] * (f32(v.weights[1]) / 255));
    vec3 p = pointOf(at, vector(v.position)), n = normalize(mat3(at) * vec3(v.normal[0], v.normal[1], v.normal[2]));
    vec3 view = normalize(vector(scene.camera.eye) - p);
    bool ground = t.mesh->parts.size() == 1 && t.mesh->parts[0].material == "ground";
    f32 shade = f32(v.surface[0]) / 255, gloss = f32(v.surface[1]) / 255, glow = f32(v.surface[2]) / 255, unit = t.unit;
    vec3 color = vec3(v.color[0], v.color[1], v.color[2]) / 255.f;
    // Stored colours are for display, so they are brought to roughly linear light here; tone goes
    // back at the pixel.
    color = color * color * (color * 0.3f + 0.7f) * t.tint * (ground ? 2.f : 1.f);
    // Sunlight wraps a little around the form: a surface edge-on to the sun still gets about a
    // tenth, and the light ends at a dot product of -0.2.
    vec3 sunny = color * m.sun * (smoothstep(-0.2f, 0.85f, dot(n, m.toSun)) * mix(1.f, shade, 0.35f));
    vec3 steady = color * (mix(m.bounce, m.sky, n.y * 0.5f + 0.5f) * shade + (m.sky * 0.3f + m.fill) * unit + vec3(v.lamps[0], v.lamps[1], v.lamps[2]) * (4 / 255.f));
    if (gloss > 0.01f) {
      vec3 r = reflect(-view, n);
      vec3 around = mix(m.bounce * 0.7f, m.sky * 1.7f + m.sun * 0.22f, smoothstep(-0.25f, 0.7f, r.y)) * mix(0.5f, 1.f, shade);
      steady = mix(steady, color * around * 1.5f + steady * 0.35f, gloss * 0.7f);
      sunny = sunny * mix(1.f, 0.35f, gloss * 0.7f) + m.sun * (std::pow(std::max(dot(r, m.toSun), 0.f), 18.f) * gloss * 0.55f) * (0.3f + color);
    }
    steady += m.rim * (std::pow(1 - std::max(dot(n, view), 0.f), 3.f) * (n.y * 0.5f + 0.5f) * shade * mix(0.25f, 1.f, unit)) + color * (glow * 1.5f);
    f32 fog = std::clamp((distance(vector(scene.camera.eye), p) - m.fogFar.x) / (m.fogFar.y - m.fogFar.x), 0.f, 0.85f);
    // Mist by height joins fog by distance by multiplying what each lets through. A fog of 0.5 in
    // full mist gives 1 - 0.5 * 0.2 = 0.9.
    fog = 1 - (1 - fog) * (1 - 0.8f * (1 - smoothstep(m.mist.x, m.mist.y, p.y)));
    // The point is moved out along its normal before the shadow lookup, so that a surface does not
    // shade itself.
    vec4 s = toShadow * vec4(p + n * 0.03f, 1);
    vec2 uv = ground ? vec2(p.x, p.z) : vec2(v.uv[0], v.uv[1]);
    // Fog colour goes wholly into the steady part while the sunny part just fades, so shadows do
    // not darken the fog.
    return {toScreen * vec4(p, 1), mix(steady, m.fog, fog), sunny * (1 - fog), vec3(s), uv, f32(v.normal[3]), shade};
  }
  f32 sunAt(vec3 at) const {  // 0 in the shadow
    // Matches the way fill lays out rows and pixel centres; y is turned over because rows count
    // downwards.
    vec2 p = (vec2(at.x, -at.y) * 0.5f + 0.5f) * f32(kShadowSize) - 0.5f;
    ivec2 c(floor(p));
    vec2 in = p - vec2(c);
    auto free = [&](i32 x, i32 y) {
      x += c.x, y += c.y;
      // Outside the map nothing was recorded, so it counts as sunlit.
      if (x < 0 || y < 0 || x >= kShadowSize || y >= kShadowSize) return 1.f;
      return shadow.depth[size_t(y * kShadowSize + x)] < at.z - 0.0025f ? 0.f : 1.f;
    };
    // Mixes four yes-or-no answers, not four depths, which gives soft shadow edges.
    return mix(mix(free(0, 0), free(1, 0), in.x), mix(free(0, 1), free(1, 1), in.x), in.y);
  }
  vec3 pixel(const Lit& l, const MeshPart& part) const {
    vec3 sun = l.sunny * sunAt(l.shadowAt);
    if (part.material == "Water") return tone(mix(l.steady + sun, scene.mood.sky * 0.4f, 0.4f) * mix(1.4f, 0.5f, l.shade));
    if (part.material == "ground" && scene.ground) {
      const GroundLayers& g = *scene.ground;
      vec2 at = l.uv / g.size;
      vec4 w = smoothSample(g.weights, at), light = smoothSample(g.light, at);
      vec4 texels[4], high;
      for (i32 i = 0; i < 4; ++i) {
        texels[i] = sample(g.layers[size_t(i)], l.uv * (i == 2 ? 0.256f : 0.32f));
        // The alpha of a layer acts as its height, so high spots show first where layers meet.
        // Layers with almost no weight get no height, or they would appear where they were not
        // painted.
        high[i] = w[i] + (w[i] > 0.004f ? texels[i].a * 0.55f : 0);
      }
      // Keeps what lies within 0.12 of the highest layer: 0.9, 0.85 and 0.4 become 0.12, 0.07 and
      // 0, then about 0.63, 0.37 and 0. The highest keeps 0.12, so the sum is not zero.
      high = max(high - (std::max({high.x, high.y, high.z, high.w}) - 0.12f), 0.f);
      high /= dot(high, vec4(1));
      vec4 c = texels[0] * high.x + texels[1] * high.y + texels[2] * high.z + texels[3] * high.w;
      vec3 color = vec3(c) * (vec3(c) * 0.3f + 0.7f);
      return tone(color * (l.steady * light.a + sun * mix(1.f, light.a, 0.35f) + vec3(light) * 4.f) * (0.82f + 0.36f * c.a));
    }
    vec3 c = l.steady + sun;
    // Detail numbers 1 to 4 pick layers 0 to 3, and 0 means none. A texel of 0.5 leaves the colour
    // as it is.
    if (l.detail > 0.5f && scene.detail) c *= 0.45f + 1.1f * sample(*scene.detail, l.uv, i32(l.detail - 0.5f), 4).r;
    return tone(c);
  }
};

// Calls paint(pixel, three weights) for what is in front, within the given rows.
template <class Paint>
void fill(Target& t, const vec4 corners[3], bool bothSides, i32 fromRow, i32 toRow, const Paint& paint) {
  vec3 p[3];
  for (i32 i = 0; i < 3; ++i) {
    // A triangle with a corner this close to or behind the eye is dropped whole, not clipped,
    // which avoids dividing by a tiny or negative w.
    if (corners[i].w < 0.1f) return;
    vec3 c = vec3(corners[i]) / corners[i].w;
    p[i] = {(c.x * 0.5f + 0.5f) * f32(t.width), (0.5f - c.y * 0.5f) * f32(t.height), c.z};
  }
  f32 area = (p[1].x - p[0].x) * (p[2].y - p[0].y) - (p[2].x - p[0].x) * (p[1].y - p[0].y);
  if (area == 0 || (area < 0 && !bothSides)) return;  // rows count downwards, so clockwise is above 0
  i32 x0 = std::max(0, i32(std::min({p[0].x, p[1].x, p[2].x}))), x1 = std::min(t.width - 1, i32(std::max({p[0].x, p[1].x, p[2].x})));
  i32 y0 = std::max(fromRow, i32(std::min({p[0].y, p[1].y, p[2].y}))), y1 = std::min(toRow - 1, i32(std::max({p[0].y, p[1].y, p[2].y})));
  for (i32 y = y0; y <= y1; ++y)
    for (i32 x = x0; x <= x1; ++x) {
      vec2 q(f32(x) + 0.5f, f32(y) + 0.5f);
      f32 a = ((p[1].x - q.x) * (p[2].y - q.y) - (p[2].x - q.x) * (p[1].y - q.y)) / area;
      f32 b = ((p[2].x - q.x) * (p[0].y - q.y) - (p[0].x - q.x) * (p[2].y - q.y)) / area;
      if (a < 0 || b < 0 || a + b > 1) continue;
      f32 depth = a * p[0].z + b * p[1].z + (1 - a - b) * p[2].z;
      size_t pixel = size_t(y * t.width + x);
      if (depth < -1 || depth >= t.depth[pixel]) continue;
      t.depth[pixel] = depth;
      // Screen weights are corrected for perspective: halfway between corners with w 1 and 3, the
      // nearer one gets 0.75 and the other 0.25. Depth needs no such step, as it was already
      // divided by w.
      vec3 w = vec3(a / corners[0].w, b / corners[1].w, (1 - a - b) / corners[2].w);
      paint(pixel, w / (w.x + w.y + w.z));
    }
}
}  // namespace

Picture draw(const Scene& scene, i32 width, i32 height, size_t* trianglesSeen) {
  const Mood& mood = scene.mood;
  auto view = [](Vec3 eye, Vec3 at) { return viewFrom(eye, lookRotation(at - eye)); };
  Vec3 sun{mood.toSun.x, mood.toSun.y, mood.toSun.z};
  f32 r = scene.shadowReach;
  Shader shader{scene,
                matrix(perspective(scene.camera.fieldOfView, f32(width) / f32(height), 1, 200) * view(scene.camera.eye, scene.camera.at)),
                matrix(orthographic(-r, r, -r, r, 1, 60) * view(scene.camera.at + sun * 30, scene.camera.at))};

  std::vector<std::vector<Lit>> lit(scene.things.size());
  parallel(scene.things.size(), [&](size_t i) {
    auto& t = scene.things[i];
    std::vector<mat4> bones;
    for (auto& b : t.bones) bones.push_back(matrix(b));
    for (auto& v : t.mesh->vertices) lit[i].push_back(shader.vertex(t, v, bones, matrix(t.place)));
  });
  auto everyTriangle = [&](auto&& f) {
    for (size_t i = 0; i < scene.things.size(); ++i)
      for (auto& part : scene.things[i].mesh->parts)
        for (u32 k = part.firstIndex; k < part.firstIndex + part.indexCount; k += 3) {
          auto& index = scene.things[i].mesh->indices;
          f(lit[i][index[k]], lit[i][index[k + 1]], lit[i][index[k + 2]], part);
        }
  };
  constexpr i32 kBands = 32;
  // The shadow map has to be complete before the pixel pass, which reads it across bands.
  parallel(kBands, [&](size_t band) {
    i32 from = kShadowSize * i32(band) / kBands, to = kShadowSize * i32(band + 1) / kBands;
    everyTriangle([&](const Lit& a, const Lit& b, const Lit& c, const MeshPart&) {
      vec4 at[] = {vec4(a.shadowAt, 1), vec4(b.shadowAt, 1), vec4(c.shadowAt, 1)};
      fill(shader.shadow, at, true, from, to, [](size_t, vec3) {});
    });
  });

  size_t seen = 0;
  everyTriangle([&](const Lit& a, const Lit& b, const Lit& c, const MeshPart&) {
    auto beyond = [&](auto&& out) { return out(a.at) && out(b.at) && out(c.at); };
    // Leaves out triangles wholly past one edge of the screen. Those hidden or facing away are
    // still counted.
    seen += !(beyond([](vec4 p) { return p.x < -p.w; }) || beyond([](vec4 p) { return p.x > p.w; }) || beyond([](vec4 p) { return p.y < -p.w; }) || beyond([](vec4 p) { return p.y > p.w; }));
  });
  if (trianglesSeen) *trianglesSeen = seen;
  Target target(width * kFiner, height * kFiner);
  std::vector<vec3> pixels(target.depth.size(), tone(mood.clear));
  parallel(kBands, [&](size_t band) {
    // The end of one band is the start of the next by the same division, so an uneven height
    // leaves no gap and no overlap.
    i32 from = target.height * i32(band) / kBands, to = target.height * i32(band + 1) / kBands;
    everyTriangle([&](const Lit& a, const Lit& b, const Lit& c, const MeshPart& part) {
      vec4 at[] = {a.at, b.at, c.at};
      fill(target, at, part.material == "Grass", from, to, [&](size_t pixel, vec3 w) {
        auto mixed = [&](auto Lit::* m) { return a.*m * w.x + b.*m * w.y + c.*m * w.z; };
        // Detail is a layer number, so it comes from the first corner unmixed; a mix could name a
        // different layer.
        Lit l{{}, mixed(&Lit::steady), mixed(&Lit::sunny), mixed(&Lit::shadowAt), mixed(&Lit::uv), a.detail, mixed(&Lit::shade)};
        pixels[pixel] = shader.pixel(l, part);
      });
    });
  });

  Picture out{width, height, std::vector<u8>(size_t(width * height * 4), 255)};
  for (i32 y = 0; y < height; ++y)
    for (i32 x = 0; x < width; ++x) {
      vec3 sum(0);
      // Averages the 2 by 2 finer pixels after tone, so a very bright one cannot outweigh its
      // neighbours.
      for (i32 i = 0; i < kFiner * kFiner; ++i) sum += pixels[size_t((y * kFiner + i / kFiner) * target.width + x * kFiner + i % kFiner)];
      sum = clamp(sum / f32(kFiner * kFiner), 0.f, 1.f);
      for (i32 k = 0; k < 3; ++k) out.pixels[size_t((y * width + x) * 4 + k)] = u8(sum[k] * 255);
    }
  return out;
}

// Cuts off what passes the right or bottom border. The corner must not be negative, and x has to
// lie inside the sheet.
void put(Picture& onto, const Picture& p, i32 x, i32 y) {
  for (i32 row = 0; row < p.height && y + row < onto.height; ++row)
    std::memcpy(&onto.pixels[size_t(((y + row) * onto.width + x) * 4)], &p.pixels[size_t(row * p.width * 4)],
                size_t(std::min(p.width, onto.width - x) * 4));
}
