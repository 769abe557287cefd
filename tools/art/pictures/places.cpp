#include "pictures/places.h"

#include "engine/core/log.h"
#include "engine/core/parse.h"
#include "engine/model/grass.h"
#include "engine/render/ground_height.h"
#include "engine/template/template.h"

namespace {
struct View {
  const char* name;
  const char* world;
  f32 x, z, away;
};
constexpr View kViews[] = {
    {"town", "world1", 128.6f, 128, 1},       {"town-gate", "world1", 137, 130, 1}, {"town-pond", "world1", 123, 121, 1},
    {"town-wide", "world1", 128, 128, 2.25f}, {"ford", "world1", 169, 125, 1.5f},   {"farm", "world1", 113, 90, 1.6f},
    {"ring", "world1", 76, 58, 1.5f},         {"woods", "world1", 84, 100, 1.5f},   {"vault", "world124", 128.2f, 128.4f, 1}};

struct Bystander {
  i32 trade;
  f32 x, z, yaw;
  const char *clip, *weapon;
  f32 part;
};
constexpr Bystander kTown[] = {{1, 128.6f, 125.5f, 80, "run-blade", "FerrymansBlade", 0.1f},
                               {0, 126.4f, 130.9f, 160, "stand", "CandleStaff", 0.8f},
                               {2, 125, 124.6f, 70, "greet", "", 0.3f},
                               {4, 131.3f, 129.6f, 140, "stride-great", "MasterworkBlade", 0.3f},
                               {6, 124.6f, 127.8f, 120, "stand", "", 0.6f},
                               {10, 129, 132.3f, 170, "stride-gun", "FowlingPieceRight", 0.5f},
                               {5, 125.4f, 131.6f, 130, "stand", "BellRod", 0.3f},
                               {7, 131.8f, 126.8f, 210, "stand-easy", "LampPole", 0.2f},
                               {8, 133, 131, 250, "walk-easy", "ClapperMace", 0.5f},
                               {9, 130.4f, 124.2f, 20, "wave", "", 0.35f},
                               {12, 122.8f, 129.4f, 95, "bless", "", 0.6f},
                               {13, 134.5f, 127, 280, "stand", "TwoManSaw", 0.45f}};

struct Ground {
  std::vector<f32> heights = std::vector<f32>(257 * 257);
  f32 operator()(f32 x, f32 z) const {
    i32 ix = std::clamp(i32(x), 0, 255), iz = std::clamp(i32(z), 0, 255);
    auto h = [&](i32 dx, i32 dz) { return heights[size_t((iz + dz) * 257 + ix + dx)]; };
    return mix(mix(h(0, 0), h(1, 0), x - f32(ix)), mix(h(0, 1), h(1, 1), x - f32(ix)), z - f32(iz));
  }
};

void showMap(Stage& stage, const Bundle& world, const Ground& ground, f32 atX, f32 atZ, f32 reach) {
  std::vector<std::vector<MeshData>> tufts(1);
  while (auto* m = Mesh::find(str("Tuft", tufts.size() - 1, "-", tufts.back().size()))) {
    tufts.back().push_back(m->data);
    if (!Mesh::find(str("Tuft", tufts.size() - 1, "-", tufts.back().size()))) tufts.emplace_back();
  }
  std::vector<std::span<const MeshData>> kinds(tufts.begin(), tufts.end());
  auto* grass = world.find("grass", EntryType::Data);
  for (i32 z = i32(atZ - reach) / 16; z <= i32(atZ + reach) / 16; ++z)
    for (i32 x = i32(atX - reach) / 16; x <= i32(atX + reach) / 16; ++x) {
      Vec3 corner{f32(x * 16), 0, f32(z * 16)};
      stage.show(str("ground-", x, "-", z), corner);
      if (grass) stage.show(growGrass({grass->bytes, ground, kinds}, {x * 16, z * 16}, 16), corner);
    }
  std::map<std::string, std::string> names;
  auto props = world.find("props", EntryType::Text)->bytes;
  for (sv line : split(sv(reinterpret_cast<const char*>(props.data()), props.size()), '\n')) {
    auto w = split(line, ' ');
    if (w[0] == "prop") names[std::string(w[2])] = w[3];
    f32 x, y, z, yaw, size;
    if (w.size() != 8 || w[1] != "Object" || !parse(w[3], x) || !parse(w[4], y) || !parse(w[5], z) || !parse(w[6], yaw) ||
        !parse(w[7], size))
      continue;
    if (std::abs(x - atX) < reach + 4 && std::abs(z - atZ) < reach + 4)
      stage.show(names[std::string(w[2])], {x, y, z}, yaw, size);
  }
}
}  // namespace

void drawPlaces(Stage& stage, const std::filesystem::path& to) {
  for (auto& v : kViews) {
    auto world = stage.bundle(v.world);
    Contents* open = openContents(world, true);
    Ground ground;
    auto heights = world->find("heights", EntryType::Data)->bytes;
    std::memcpy(ground.heights.data(), heights.data(), std::min(heights.size(), ground.heights.size() * sizeof(f32)));
    the<GroundHeight>().at = ground;
    stage.show(*Template::find(v.world));
    showMap(stage, *world, ground, v.x, v.z, 14 * v.away);
    if (sv(v.world) == "world1")
      for (auto& b : kTown)
        stage.show(Actor{tradeParts(b.trade), "people", b.clip, b.part, {b.x, ground(b.x, b.z), b.z}, b.yaw, 1, b.weapon});
    Vec3 at{v.x, ground(v.x, v.z) + 0.9f, v.z};
    save(to / (v.name + std::string(".png")), stage.draw(at + Vec3{10, 14, -10} * v.away, at, 25, 1280, 720));
    closeContents(open);
  }
}
