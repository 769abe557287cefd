/*
 * Turns a finished Map into the entries the game loads: meshes in squares, heights, tints, tile
 * bits, grass, ground textures, a minimap, a list of props and the scene. writeMap drives it and
 * its order matters. The Writer is made first and copies the blocked circles, bakePlace then puts
 * shade and lamp light on the solid mesh and creates the water, and the Writer's steps pass
 * results on through its fields: wild feeds tiles and groundLight, and ground and tiles feed the
 * minimap. Models and lamps use place coordinates, tiles and output use map coordinates, and onMap
 * and fromMap convert between them.
 */
#include "places/map.h"

#include "engine/core/log.h"
#include "engine/model/terrain.h"
#include "engine/render/webp.h"
#include "kit/write.h"
#include "places/map_picture.h"
#include "tools/parallel.h"

namespace {
constexpr i32 kCell = 4;                 // tiles
constexpr i32 kWeights = 4, kLight = 6;  // texels a tile
constexpr f32 kHalf = kMapSize / 2;
// Combined with the bits from map.tile, so those must keep these meanings.
enum TileBits : u8 { kBlocked = 4, kDeep = 16 };  // a wall; not to be walked, but no wall

vec3 normalAt(const Place& p, vec2 at, f32 wide = 0.25f) {
  vec2 x(wide, 0), z(0, wide);
  // The slope from heights on either side; a larger wide smooths out small bumps. Level ground
  // gives (0, 1, 0).
  return normalize(vec3(p.height(at - x) - p.height(at + x), 2 * wide, p.height(at - z) - p.height(at + z)));
}
vec3 tintAt(const Map& m, vec2 at) {  // light of half its strength leaves the ground as it is
  f32 a = clouds(at / 7.f + 50.f, 3) - 0.5f, b = clouds(at / 13.f + 90.f, 2) - 0.5f;
  vec3 tint = 0.5f * (1.f + m.tint * vec3(a * 1.1f + b * 0.5f, a * 0.7f, a * 0.4f - b * 0.7f));
  return m.groundTint ? tint * m.groundTint(at, m.place.height(at)) : tint;
}

// A square of the map as a mesh with its corner at the origin.
MeshData square(Model mesh, ivec2 corner, sv material) {
  MeshData m = engineMesh(mesh, Turned::Place, material);
  // Vertices become relative to the square's corner, which the prop or scene entry adds again. The
  // bounds are measured afterwards because the move changes them.
  for (Vertex& v : m.vertices) v.position += Vec3{kHalf - f32(corner.x), 0, kHalf - f32(corner.y)};
  m.measure();
  return m;
}

// Cut into squares, so that a camera draws only those it sees.
std::map<std::pair<i32, i32>, Model> cells(const Model& all, i32 tiles) {
  std::map<std::pair<i32, i32>, Model> out;
  std::map<std::pair<i32, i32>, std::unordered_map<u32, u32>> known;
  for (size_t i = 0; i < all.corners.size(); i += 3) {
    vec3 middle(0);
    for (size_t k = 0; k < 3; ++k) middle += all.points[all.corners[i + k]].at / 3.f;
    Vec3 at = onMap(middle);
    // A triangle goes whole to the square that holds its middle, so it may stick out over the
    // edge.
    std::pair cell(i32(at.x) / tiles, i32(at.z) / tiles);
    Model& mesh = out[cell];
    for (size_t k = 0; k < 3; ++k) {
      // Maps an index in the whole model to one in this square. Points shared inside a square are
      // stored once; those on a border are copied into each square that uses them.
      auto [place, fresh] = known[cell].try_emplace(all.corners[i + k], u32(mesh.points.size()));
      if (fresh) mesh.points.push_back(all.points[place->first]);
      mesh.corners.push_back(place->second);
    }
  }
  return out;
}

struct Writer {
  Output& out;
  Map& map;
  std::string bundle = str("world", map.world + 1);
  std::string props{};
  std::map<std::string, i32> kinds{};
  std::vector<Grown> grown{};
  std::vector<f32> heights{};  // at the corners of tiles
  Bytes allTiles{};
  // A copy, to which wild adds its trunks and stones while the Place keeps its own list.
  std::vector<Place::Blocked> blocked = map.place.blocked;
  std::vector<bool> builtUp = ::builtUp(map);

  void prop(sv type, const std::string& name, vec3 at, f32 yaw, f32 size) {
    // The size is read before the insertion, so kinds are numbered from 0. A kind is declared the
    // first time it appears, ahead of the lines that refer to it by number.
    auto [kind, fresh] = kinds.try_emplace(str(type, " ", name), i32(kinds.size()));
    if (fresh) props += str("prop ", type, " ", kind->second, " ", name, "\n");
    Vec3 p = onMap(at);
    auto number = [](f32 v) {
      char text[24];
      // Two decimals without trailing zeros keep the text short: 12.3456 becomes 12.35 and 3.0
      // becomes 3.
      std::snprintf(text, sizeof text, "%.6g", f64(std::round(v * 100) / 100));
      return std::string(text);
    };
    props += str("at ", type, " ", kind->second, " ", number(p.x), " ", number(p.y), " ", number(p.z), " ", number(yaw), " ",
                 number(size), "\n");
  }

  void built() {
    for (auto& [cell, mesh] : cells(map.place.solid, kCell)) {
      ivec2 corner = ivec2(cell.first, cell.second) * kCell;
      std::string name = str("built-", cell.first, "-", cell.second);
      out.add(bundle, EntryType::Mesh, name, write(square(mesh, corner, "Scenery")));
      // prop takes place coordinates and turns them back with onMap, so the two conversions have
      // to stay inverse.
      vec2 local = fromMap(f32(corner.x), f32(corner.y));
      prop("Object", name, {local.x, 0, local.y}, 0, 1);
    }
  }
  void effects() {
    for (auto& e : map.place.effects) prop("Effect", e.name, e.at, 0, e.size);
    for (auto& p : map.place.props) prop("Object", p.name, {p.at.x, map.place.height(p.at), p.at.y}, p.yaw, 1);
  }
  void wild() {
    if (!map.wild) return;
    constexpr f32 kApart = 3.1f;
    Random r(map.world + 77);
    for (f32 x = -kHalf + 2; x < kHalf - 2; x += kApart)
      for (f32 z = -kHalf + 2; z < kHalf - 2; z += kApart) {
        // One try in each cell of a grid, moved at random within it: even cover without visible
        // rows.
        vec2 at(x + r.between(0, kApart), z + r.between(0, kApart));
        auto thing = map.wild(at, r);
        if (!thing) continue;
        prop("Object", thing->mesh, {at.x, map.place.height(at), at.y}, thing->yaw, thing->size);
        grown.push_back({at, thing->mesh, thing->shade * thing->size});
        // The radius grows with the size of the plant. This has to happen before tiles reads the
        // list.
        if (thing->radius > 0) blocked.push_back({at, thing->radius * thing->size});
      }
  }
  void grass() {
    if (!map.grass) return;
    Bytes tiles(kMapSize * kMapSize, 0);
    Random r(map.world + 5);
    for (i32 z = 0; z < kMapSize; ++z)
      for (i32 x = 0; x < kMapSize; ++x) {
        i32 count = 0, kind = 0;
        for (i32 i = 0; i < 4; ++i)
          if (auto tuft = map.grass(fromMap(f32(x) + r.unit(), f32(z) + r.unit()), r)) ++count, kind = i32(*tuft);
        // The low three bits count the tufts, at most 4, and the rest hold the kind of the last
        // one found: 3 tufts of kind 2 give 3 + 16 = 19. Zero means bare.
        if (count) tiles[size_t(z * kMapSize + x)] = u8(count | kind << 3);
      }
    out.add(bundle, EntryType::Data, "grass", tiles);
  }
  void ground() {
    // Corners, so one more than tiles in each direction. Each parallel row writes to its own part
    // of the arrays.
    constexpr size_t kCorners = kMapSize + 1;
    heights.resize(kCorners * kCorners);
    Picture tints{kCorners, kCorners, Bytes(heights.size() * 4, 255)};
    parallel(kCorners, [&](size_t z) {
      for (size_t x = 0; x < kCorners; ++x) {
        vec2 at = fromMap(f32(x), f32(z));
        heights[z * kCorners + x] = map.place.height(at);
        vec3 tint = toScreen(tintAt(map, at));
        for (i32 c = 0; c < 3; ++c) tints.pixels[(z * kCorners + x) * 4 + size_t(c)] = u8(std::lround(tint[c] * 255));
      }
    });
    out.add(bundle, EntryType::Data, "heights", packHeights(heights));
    // Without a tint of its own a map's picture depends on position alone, so such maps share one
    // entry instead of each storing the same pixels.
    bool asUsual = map.tint == Map{}.tint && !map.groundTint;  // the same on every such map
    out.add(asUsual ? "world" : bundle, EntryType::Texture, "tints", packPicture(tints));
  }
  void tiles() {
    // Three leading bytes come before the tiles. The index in close and the copy into allTiles
    // both skip them.
    Bytes all(3, 0);
    Rays solid({&map.place.solid});
    for (i32 z = 0; z < kMapSize; ++z)
      for (i32 x = 0; x < kMapSize; ++x) {
        vec2 middle = fromMap(f32(x) + 0.5f, f32(z) + 0.5f);
        u8 bits = map.tile(middle);
        f32 ground = map.place.height(middle);
        if (ground < map.water - 0.55f && map.hasWater(middle)) bits |= kDeep;
        // Below 0.74 the ground is steeper than about 42 degrees. Three tiles along each edge are
        // closed as well.
        if (normalAt(map.place, middle, 0.5f).y < 0.74f || x < 3 || z < 3 || x >= kMapSize - 3 || z >= kMapSize - 3)
          bits |= kBlocked;
        if (builtUp[size_t(z * kMapSize + x)]) {  // what stands there, from the knee to the head
          i32 hits = 0;
          for (f32 dx : {-0.33f, 0.f, 0.33f})
            for (f32 dz : {-0.33f, 0.f, 0.33f}) {
              vec2 at = middle + vec2(dx, dz);
              // The ray runs from 1.7 down to 0.45 above the ground, so low steps and high beams
              // don't count. Three hits of nine close the tile, which a thin wall across it
              // reaches with one row.
              hits += solid.hit({at.x, map.place.height(at) + 1.7f, at.y}, {0, -1, 0}, 1.25f);
            }
          if (hits > 2) bits |= kBlocked;
        }
        all.push_back(bits);
      }
    constexpr f32 kBesides = 0.5f;  // posts as near as that are a fence: nobody slips through between the corners of two tiles
    auto close = [&](i32 x, i32 z) { all[3 + size_t(std::clamp(z, 0, 255) * kMapSize + std::clamp(x, 0, 255))] |= kBlocked; };
    for (size_t i = 0; i < blocked.size(); ++i) {
      if (blocked[i].radius < 0.2f) continue;
      const Vec3 at = onMap({blocked[i].at.x, 0, blocked[i].at.y});
      close(i32(at.x), i32(at.z));
      // Just neighbours in the list are compared, so the posts of a fence must be entered in
      // order.
      if (i == 0 || blocked[i - 1].radius < 0.2f || distance(blocked[i].at, blocked[i - 1].at) > kBesides) continue;
      const Vec3 last = onMap({blocked[i - 1].at.x, 0, blocked[i - 1].at.y});
      // For posts in tiles (10, 20) and (11, 21) this closes (11, 20), the gap at the diagonal. In
      // a shared row or column it hits a tile that is closed already.
      close(i32(at.x), i32(last.z));
    }
    out.add(bundle, EntryType::Data, "tiles", all);
    allTiles.assign(all.begin() + 3, all.end());
  }
  void scene() {
    std::string xml = str("<o>\n  <MapLight ", map.light, "/>\n");
    for (auto& l : map.place.lamps) {
      Vec3 p = onMap(l.at);
      // The brightest channel becomes the power, so the colour stays within 1: light (3, 1.5, 0.6)
      // has power 3 and colour (1, 0.5, 0.2). The floor of 0.01 avoids dividing by zero for a dark
      // lamp.
      f32 power = std::max({l.light.x, l.light.y, l.light.z, 0.01f});
      vec3 c = toScreen(l.light / power);
      xml += str("  <o position=\"", p.x, " ", p.y, " ", p.z, "\"><Lamp color=\"#", Color{c.x, c.y, c.z, 1}.hex(false),
                 "\" power=\"", power, "\" reach=\"", l.reach, "\"/></o>\n");
    }
    constexpr i32 kWater = 16;  // tiles
    for (auto& [cell, mesh] : cells(map.place.water, kWater)) {
      ivec2 corner = ivec2(cell.first, cell.second) * kWater;
      std::string name = str("water-", cell.first, "-", cell.second);
      out.add(bundle, EntryType::Mesh, name, write(square(mesh, corner, "Water")));
      xml += str("  <o position=\"", corner.x, " 0 ", corner.y, "\"><MeshRenderer mesh=\"", name, "\"/></o>\n");
    }
    xml += "</o>\n";
    auto text = [&](EntryType type, sv name, const std::string& t) {
      out.add(bundle, type, name, {reinterpret_cast<const u8*>(t.data()), t.size()});
    };
    text(EntryType::Map, bundle, xml);
    // By now built, wild and effects must have added their lines.
    text(EntryType::Text, "props", props);
    text(EntryType::Material, "ground",
         str("Ground\n_Layers ", map.layers,
             "\n_Weights ground-weights\n_LightsMap ground-light\n_Area 0 0 256 0\nqueue 1\n"));  // behind all that hides it
  }
};
}  // namespace

Vec3 onMap(vec3 local) {
  Vec3 p = engineVector(local, Turned::Place);
  return {p.x + kHalf, p.y, p.z + kHalf};
}
// Swaps the axes as well as shifting them: with a map of 256 tiles, (10, 30) becomes (98, 118).
vec2 fromMap(f32 x, f32 z) { return {kHalf - z, kHalf - x}; }

std::vector<bool> builtUp(const Map& m) {
  std::vector<bool> tiles(kMapSize * kMapSize);
  // Marks a square of tiles around a point, cut off at the edges of the map. It spares the costly
  // rays in tiles and groundLight wherever nothing built or lit is near.
  auto mark = [&](vec3 local, i32 reach) {
    Vec3 p = onMap(local);
    for (i32 z = std::max(0, i32(p.z) - reach); z <= std::min(kMapSize - 1, i32(p.z) + reach); ++z)
      for (i32 x = std::max(0, i32(p.x) - reach); x <= std::min(kMapSize - 1, i32(p.x) + reach); ++x)
        tiles[size_t(z * kMapSize + x)] = true;
  };
  for (const Point& p : m.place.solid.points) mark(p.at, 2);
  for (const BakedLamp& l : m.place.lamps) mark(l.at, i32(l.reach) + 1);
  return tiles;
}

void bakePlace(Map& m) {
  Rays around({&m.place.solid});
  bakeShade(m.place.solid, around, 1.2f, 0.85f, 40);
  bakeLamps(m.place.solid, around, m.place.lamps);
  // A level below -99 stands for a map without water.
  if (m.water < -99) return;
  // Water where the ground lies below it, with its depth at each corner, two a tile.
  constexpr i32 kCorners = kMapSize * 2 + 1;
  std::vector<f32> depth(kCorners * kCorners);
  parallel(kCorners, [&](size_t z) {
    for (size_t x = 0; x < kCorners; ++x) depth[z * kCorners + x] = m.water - m.place.height((vec2(x, z) - f32(kMapSize)) * 0.5f);
  });
  std::vector<u32> places(depth.size(), UINT32_MAX);
  // Leaves out 8 half tiles, that is 4 tiles, along each edge.
  for (size_t z = 8; z + 9 < kCorners; ++z)
    for (size_t x = 8; x + 9 < kCorners; ++x) {
      size_t a = z * kCorners + x, d = a + kCorners;
      // One corner below the surface is enough, so the water runs on under the shore and leaves no
      // gap.
      if (std::max({depth[a], depth[a + 1], depth[d], depth[d + 1]}) <= 0 || !m.hasWater((vec2(x, z) - f32(kMapSize)) * 0.5f))
        continue;
      for (size_t c : {a, d, d + 1, a, d + 1, a + 1}) {
        // Corners are made when first needed and then shared by the squares around them;
        // UINT32_MAX marks one not made yet.
        if (places[c] == UINT32_MAX) {
          places[c] = u32(m.place.water.points.size());
          Point p;
          p.at = {f32(c % kCorners) * 0.5f - kHalf, m.water, f32(c / kCorners) * 0.5f - kHalf};
          p.paint = m.waterPaint;
          // For water, shade carries the depth: 0 at or above the surface, 1 from one unit down.
          p.shade = std::clamp(depth[c], 0.f, 1.f);
          m.place.water.points.push_back(p);
        }
        m.place.water.corners.push_back(places[c]);
      }
    }
}

GroundLight groundLight(const Map& m, const std::vector<bool>& builtUp, const std::vector<Grown>& grown) {
  const Place& p = m.place;
  GroundLight g;
  i32 w = kMapSize * kWeights, l = kMapSize * kLight;
  g.weights = {w, w, Bytes(size_t(w * w * 4))};
  parallel(size_t(w), [&](size_t y) {
    for (i32 x = 0; x < w; ++x) {
      vec4 weights = max(p.ground(fromMap((f32(x) + 0.5f) / kWeights, (f32(y) + 0.5f) / kWeights)), 0.f);
      // Makes the four weights add up to 1, so at least one must be above zero.
      weights /= dot(weights, vec4(1));
      for (i32 c = 0; c < 4; ++c)
        g.weights.pixels[(y * size_t(w) + size_t(x)) * 4 + size_t(c)] = u8(std::lround(weights[c] * 255));
    }
  });

  // The first three parts hold lamp light, the fourth how open the ground is, from 1 for free
  // ground downward.
  std::vector<vec4> light(size_t(l * l), vec4(0, 0, 0, 1));
  for (auto& plant : grown) {  // below what grows in the wild
    Vec3 at = onMap({plant.at.x, 0, plant.at.y});
    i32 reach = i32(plant.radius * 1.3f * kLight) + 1;
    ivec2 c(i32(at.x * kLight), i32(at.z * kLight));
    for (i32 y = std::max(0, c.y - reach); y < std::min(l, c.y + reach); ++y)
      for (i32 x = std::max(0, c.x - reach); x < std::min(l, c.x + reach); ++x)
        light[size_t(y * l + x)].w *=
            1 - 0.5f * (1 - smoothstep(0.2f, 1.3f, distance(vec2(x, y), vec2(c)) / kLight / plant.radius));
  }
  Rays around({&p.solid});
  parallel(size_t(l), [&](size_t y) {
    for (i32 x = 0; x < l; ++x) {
      if (!builtUp[y / kLight * kMapSize + size_t(x / kLight)]) continue;
      vec2 at = fromMap((f32(x) + 0.5f) / kLight, (f32(y) + 0.5f) / kLight);
      vec3 o(at.x, p.height(at) + 0.06f, at.y);
      constexpr i32 kRays = 40;
      i32 hits = 0;
      for (i32 r = 0; r < kRays; ++r) {
        f32 part = (f32(r) + 0.5f) / kRays;
        // Spreads the rays evenly over a disc and lifts them onto the hemisphere, so more of them
        // point up than sideways. The turn by chance differs for each texel and trades bands for
        // noise, which the blur below softens.
        vec2 c = onCircle(f32(r) * 2.4f + chance(x, i32(y)) * 2 * kPi) * std::sqrt(part);
        hits += around.hit(o, {c.x, std::sqrt(1 - part), c.y}, 1.8f);
      }
      vec4& q = light[y * size_t(l) + size_t(x)];
      // Lamp light is stored at a quarter, so values up to 4 fit a byte. With all 40 rays blocked
      // a fifth of the openness is left, with half of them 0.6, on top of the shade from plants.
      q = vec4(lampLight(p.lamps, o, {0, 1, 0}, around) / 4.f, q.w * (1 - 0.8f * f32(hits) / kRays));
    }
  });
  g.light = {l, l, Bytes(size_t(l * l * 4))};
  parallel(size_t(l), [&](size_t y) {
    for (i32 x = 0; x < l; ++x) {
      // A mean over 3 by 3 texels, read from light and written elsewhere so that rows don't
      // disturb each other. Texels beyond the edge repeat the last one.
      vec4 sum(0);
      for (i32 dy = -1; dy <= 1; ++dy)
        for (i32 dx = -1; dx <= 1; ++dx)
          sum += light[size_t(std::clamp(i32(y) + dy, 0, l - 1) * l + std::clamp(x + dx, 0, l - 1))];
      for (i32 c = 0; c < 4; ++c)
        g.light.pixels[(y * size_t(l) + size_t(x)) * 4 + size_t(c)] = u8(std::lround(std::clamp(sum[c] / 9, 0.f, 1.f) * 255));
    }
  });
  return g;
}

void writeMap(Output& out, Map& m) {
  Writer w{out, m};
  // Has to come before built and scene, which write the shaded solid mesh and the water it makes.
  bakePlace(m);
  w.ground();
  w.built();
  w.wild();
  w.effects();
  w.grass();
  w.tiles();
  // Needs the plants from wild; without them the ground below would stay unshaded.
  GroundLight g = groundLight(m, w.builtUp, w.grown);
  const std::pair<sv, const Picture*> pictures[] = {{"ground-weights", &g.weights}, {"ground-light", &g.light}};
  // The pictures are packed side by side, so out.add can be called from two threads at once.
  parallel(2, [&](size_t i) { out.add(w.bundle, EntryType::Texture, pictures[i].first, packPicture(*pictures[i].second)); });
  out.add("world", EntryType::Sprite, str("MiniMap_", m.world + 1),
          packPicture(drawMap({m, w.heights, w.allTiles, g.weights, w.grown})));
  w.scene();
}
