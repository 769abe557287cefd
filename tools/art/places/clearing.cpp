// A bend of the road near Thornwater, where figures stand while the player signs in and chooses. The road comes from the front.
#include "engine/core/log.h"
#include "engine/render/webp.h"
#include "kit/write.h"
#include "make.h"
#include "places/place.h"
#include "tools/parallel.h"

namespace {
constexpr i32 kHalf = 34, kWeights = 6;  // tiles from the middle to the edge; texels a tile
const vec2 kStone(-3.1f, 5.4f);          // the waystone, where windows leave it free
const vec2 kRoad[] = {{-6, -20}, {-2.6f, -7}, {0, 0}, {1.2f, 7}, {7, 17}, {9, 36}};  // x to the right, y away from the eye

vec2 local(vec2 seen) { return {-seen.y, -seen.x}; }  // as places are built
vec2 seen(vec2 at) { return {-at.y, -at.x}; }

f32 road(vec2 p) {
  f32 d = 1e9f;
  for (size_t i = 0; i + 1 < std::size(kRoad); ++i) d = std::min(d, toSegment(p, kRoad[i], kRoad[i + 1]));
  return d + (clouds(p / 2.f, 2) - 0.5f) * 1.1f;
}
f32 height(vec2 at) {
  vec2 p = seen(at);
  f32 far = smoothstep(5.f, 16.f, length(p)), h = (clouds(p / 7.f + 20.f, 3) - 0.45f) * 2.4f * far;
  return mix(h * 0.25f, h + 1.5f * smoothstep(12.f, 34.f, p.y), smoothstep(1.5f, 5.f, road(p))) * far;
}
vec4 ground(vec2 at) {
  vec2 p = seen(at);
  vec4 w = mix(vec4(1, 0, 0, 0), vec4(0, 1, 0, 0), 0.8f * smoothstep(0.6f, 0.72f, clouds(p / 6.f + 60.f, 3)));
  return rockWhereSteep(height, at, mix(w, vec4(0, 1, 0, 0), 1 - smoothstep(0.9f, 1.9f, road(p))));
}

// What grows: the same trees as on the maps, by name, as lines of a template.
std::string plants(const Place& place) {
  std::string lines;
  Random r(12);
  constexpr f32 apart = 2.3f;
  for (f32 y = -12; y < kHalf - 2; y += apart)
    for (f32 x = -kHalf + 2; x < kHalf - 2; x += apart) {
      vec2 p(x + r.between(0, apart), y + r.between(0, apart));
      f32 what = r.unit(), yaw = r.unit() * 360, large = r.between(0.85f, 1.2f);
      if (road(p) < 2.4f || length(p * vec2(1, 0.75f)) < 5.6f || (p.y < 2 && std::abs(p.x) < 7) || distance(p, kStone) < 3.6f)
        continue;
      f32 woods = smoothstep(4.f, 12.f, length(p)) * (0.35f + clouds(p / 9.f + 30.f, 2));
      std::string kind = what < 0.55f * woods ? clouds(p / 8.f + 80.f, 2) > 0.45f ? "Pine"
                                                : r.unit() < 0.5f                 ? "GreenTree"
                                                                                  : "RustTree"
                         : what < 0.62f       ? "Bush"
                         : what < 0.68f       ? "Rock"
                                              : "";
      if (kind.empty()) continue;
      lines += str("  <o position=\"", p.x, " ", place.height(local(p)), " ", p.y, "\" rotation=\"", yaw, " 0 0\" scale=\"",
                   large, " ", large, " ", large, "\"><MeshRenderer mesh=\"", kind,
                   kind == "Rock" || kind == "Bush" ? i32(r.unit() * 2) : 2, "\" still=\"true\"/></o>\n");
    }
  return lines;
}
void build(Place& place) {
  auto at = [&](f32 x, f32 y, f32 yaw) { return place.at(-y, -x, yaw); };
  addWaystone(place, place.at(-kStone.y, -kStone.x, 70, 0.6f));  // small: its ring is seen below the edge of the picture
  addLampPost(place, at(4.4f, 5.2f, 0));
  addFence(place, local({3.2f, 8}), local({8.4f, 15}), 4);
}
std::vector<Model> grass(const Place& place) {
  constexpr i32 kStrips = 24;
  Random r(5);
  std::vector<Model> strips(kStrips);
  for (i32 i = 0; i < 5200; ++i) {
    vec2 p(r.between(-18, 18), r.between(-9, 24));
    if (road(p) < 1.9f || clouds(p / 2.5f, 2) < 0.42f) continue;
    vec2 at = local(p);
    strips[size_t((p.y + 9) / 33 * kStrips)].add(
        tuftKit(r.unit() < 0.05f ? Tuft::Flowers : r.pick({Tuft::Dark, Tuft::Green, Tuft::Pale}), i32(r.unit() * 9)).finish(),
        place.at(at.x, at.y, r.unit() * 360, r.between(0.8f, 1.3f)));
  }
  return strips;
}
Model floorOf(const Place& place) {
  Kit k;
  constexpr i32 cells = kHalf * 2;
  k.sheet(cells, cells, Kit::Front, [&](f32 u, f32 v, ivec2) {
    vec2 at = (vec2(v, u) - 0.5f) * f32(cells);
    Point p = k.point({at.x, place.height(at), at.y});
    f32 warm = clouds(at / 7.f + 50.f, 3) - 0.5f;
    p.paint.color = 0.5f * (1.f + vec3(0.6f, 0.4f, 0.2f) * warm);  // half the light leaves the layers as they are
    return p;
  });
  return k.finish();
}
}  // namespace

void makeClearing(Output& out) {
  Place place;
  place.height = height;
  place.ground = ground;
  build(place);
  Model floor = floorOf(place);
  Rays around({&place.solid});
  for (Model* m : {&place.solid, &floor}) {
    bakeShade(*m, around, 1.2f, 0.85f, 40);
    bakeLamps(*m, around, place.lamps);
  }
  std::string lines;
  auto add = [&](const std::string& name, const Model& mesh, sv material, bool still) {
    out.add("scenery", EntryType::Mesh, name, write(engineMesh(mesh, Turned::Place, material)));
    lines += str("  <o><MeshRenderer mesh=\"", name, still ? "\" still=\"true" : "", "\"/></o>\n");
  };
  add("Clearing", place.solid, "Scenery", true);
  add("ClearingFloor", floor, "ClearingFloor", true);
  for (auto& e : place.effects) {
    Vec3 at = engineVector(e.at, Turned::Place);
    lines += str("  <", e.name, " position=\"", at.x, " ", at.y, " ", at.z, "\"/>\n");
  }
  auto strips = grass(place);
  for (size_t i = 0; i < strips.size(); ++i) add(str("ClearingGrass", i), strips[i], "Grass", false);

  constexpr i32 wide = kHalf * 2 * kWeights;
  Picture weights{wide, wide, Bytes(size_t(wide * wide * 4))};
  parallel(size_t(wide), [&](size_t y) {
    for (i32 x = 0; x < wide; ++x) {
      vec4 w = max(ground(local((vec2(x, y) + 0.5f) / f32(kWeights) - f32(kHalf))), 0.f);
      w /= dot(w, vec4(1));
      for (i32 c = 0; c < 4; ++c) weights.pixels[(y * size_t(wide) + size_t(x)) * 4 + size_t(c)] = u8(std::lround(w[c] * 255));
    }
  });
  out.add("scenery", EntryType::Texture, "clearing-weights", packPicture(weights));
  auto text = [&](EntryType type, sv name, const std::string& t) {
    out.add("scenery", type, name, {reinterpret_cast<const u8*>(t.data()), t.size()});
  };
  text(EntryType::Material, "ClearingFloor",
       str("Ground\n_Layers ground-layers\n_Weights clearing-weights\n_Area ", -kHalf, " ", -kHalf, " ", kHalf * 2, " 0\n"));
  text(EntryType::Template, "clearing-ground", str("<o>\n", lines, plants(place), "</o>\n"));
}
