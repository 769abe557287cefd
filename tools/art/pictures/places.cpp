// A map as the game's camera sees it, read from the files that were written.
#include <fstream>

#include "engine/core/log.h"
#include "engine/core/parse.h"
#include "engine/model/grass.h"
#include "pictures/pictures.h"
#include "pictures/raster.h"

namespace fs = std::filesystem;
static Bytes read(const fs::path& p) {
  std::ifstream in(p, std::ios::binary);
  if (!in) throw std::runtime_error(str(p.string(), ": cannot be read"));
  return {std::istreambuf_iterator<char>(in), {}};
}

Picture placePicture(const fs::path& made, const std::string& world, Vec2 at, i32 width, i32 height, f32 away, const Mood& mood) {
  fs::path folder = made / world, scenery = made / "scenery";
  std::deque<MeshData> meshes;
  std::map<std::string, const MeshData*> known;
  auto mesh = [&](const fs::path& file) -> const MeshData* {
    auto& m = known[file.string()];
    if (!m) m = &meshes.emplace_back(readMesh(read(file)));
    return m;
  };
  Bytes heightBytes = read(folder / "heights.data"), grassTiles = fs::exists(folder / "grass.data") ? read(folder / "grass.data") : Bytes{};
  std::vector<f32> heights(heightBytes.size() / 4);
  std::memcpy(heights.data(), heightBytes.data(), heightBytes.size());
  auto ground = [&](f32 x, f32 z) {
    i32 ix = std::clamp(i32(x), 0, 255), iz = std::clamp(i32(z), 0, 255);
    f32 fx = x - f32(ix), fz = z - f32(iz);
    auto h = [&](i32 dx, i32 dz) { return heights[size_t((iz + dz) * 257 + ix + dx)]; };
    return (h(0, 0) * (1 - fx) + h(1, 0) * fx) * (1 - fz) + (h(0, 1) * (1 - fx) + h(1, 1) * fx) * fz;
  };

  GroundLayers layers;
  Picture all = readPicture(read(scenery / "ground-layers.png")), detail = readPicture(read(scenery / "detail.png"));
  for (i32 i = 0; i < 4; ++i) {
    size_t size = all.pixels.size() / 4;
    layers.layers.push_back({all.width, all.width, {all.pixels.begin() + i64(size_t(i) * size), all.pixels.begin() + i64(size_t(i + 1) * size)}});
  }
  layers.weights = readPicture(read(folder / "ground-weights.png"));
  layers.light = readPicture(read(folder / "ground-light.png"));
  layers.size = 256;

  Scene s;
  s.mood = mood;
  s.ground = &layers;
  s.detail = &detail;
  s.shadowReach = 13 * std::max(1.f, away * 0.8f);
  s.camera.at = {at.x, ground(at.x, at.y) + 0.9f, at.y};
  s.camera.eye = s.camera.at + Vec3{10, 14, -10} * away;
  f32 reach = 24 * away;
  auto near = [&](f32 x, f32 z) { return std::abs(x - at.x) < reach && std::abs(z - at.y) < reach; };
  auto add = [&](const MeshData* m, Vec3 p, f32 yaw = 0, f32 size = 1) { s.things.push_back({m, placement(p, euler(yaw, 0, 0), {size, size, size}), {}, false}); };

  std::vector<std::vector<MeshData>> tufts;
  for (i32 kind = 0; fs::exists(scenery / str("Tuft", kind, "-0.mesh")); ++kind) {
    tufts.emplace_back();
    for (i32 v = 0; fs::exists(scenery / str("Tuft", kind, "-", v, ".mesh")); ++v) tufts.back().push_back(readMesh(read(scenery / str("Tuft", kind, "-", v, ".mesh"))));
  }
  std::vector<std::span<const MeshData>> tuftSpans(tufts.begin(), tufts.end());
  for (i32 z = 0; z < 16; ++z)
    for (i32 x = 0; x < 16; ++x) {
      if (!near(f32(x * 16 + 8), f32(z * 16 + 8)) && std::max(std::abs(f32(x * 16 + 8) - at.x), std::abs(f32(z * 16 + 8) - at.y)) > reach + 8) continue;
      add(mesh(folder / str("ground-", x, "-", z, ".mesh")), {f32(x * 16), 0, f32(z * 16)});
      if (!grassTiles.empty()) add(&meshes.emplace_back(growGrass({grassTiles, ground, tuftSpans}, {x * 16, z * 16}, 16)), {f32(x * 16), 0, f32(z * 16)});
    }
  std::map<std::string, std::string> kinds;
  std::ifstream props(folder / "props.txt");
  for (std::string line; std::getline(props, line);) {
    auto w = split(line, ' ');
    if (w.size() == 4 && w[0] == "prop") kinds[std::string(w[2])] = w[3];
    f32 x, y, z, yaw, size;
    if (w.size() != 8 || w[1] != "Object" || !parse(w[3], x) || !parse(w[4], y) || !parse(w[5], z) || !parse(w[6], yaw) || !parse(w[7], size) || !near(x, z)) continue;
    const std::string& name = kinds[std::string(w[2])];
    add(mesh(name.starts_with("built") ? folder / (name + ".mesh") : scenery / (name + ".mesh")), {x, y, z}, yaw, size);
  }
  if (fs::exists(folder / "water.mesh")) add(mesh(folder / "water.mesh"), {});
  size_t triangles = 0;
  Picture p = draw(s, width, height, &triangles);
  std::printf("%s at %.0f, %.0f: %zu triangles in view\n", world.c_str(), f64(at.x), f64(at.y), triangles);
  return p;
}
