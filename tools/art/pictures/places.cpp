/*
 * Draws fixed views of the made worlds through the engine. For each view it opens the bundle of
 * the world, builds the terrain from its entries, shows the light, the nearby ground, grass and
 * objects, and in one world a group of people, then saves the picture. The contents and the ground
 * height lookup belong to one view and are taken down before the next, because both refer to data
 * of that world.
 */
#include "pictures/places.h"

#include "engine/core/log.h"
#include "engine/core/parse.h"
#include "engine/model/terrain.h"
#include "engine/render/ground_height.h"
#include "engine/render/light.h"
#include "engine/template/template.h"

namespace {
struct View {
  const char* name;
  const char* world;
  // The point looked at, and a factor that stretches camera distance, fog and the reach of the
  // shown map together.
  f32 x, z, away;
};
constexpr View kViews[] = {{"town", "world1", 128.6f, 128, 1},        {"town-gate", "world1", 137, 130, 1},
                           {"town-pond", "world1", 123, 121, 1},      {"town-wide", "world1", 128, 128, 2.25f},
                           {"ford", "world1", 169, 125, 1.5f},        {"farm", "world1", 113, 90, 1.6f},
                           {"ring", "world1", 76, 58, 1.5f},          {"woods", "world1", 84, 100, 1.5f},
                           {"vault", "world124", 128.2f, 128.4f, 1},  {"snow", "world3", 128, 128, 1.5f},
                           {"deep", "world8", 128, 128, 1.3f},        {"sky", "world11", 128, 128, 1.6f},
                           {"gate-arena", "world12", 126, 128, 1.2f}, {"ring-arena", "world19", 122, 137, 1.5f},
                           {"castle", "world31", 174, 203, 2.2f},     {"castle-gate", "world31", 174, 186, 1.5f},
                           {"fort", "world32", 132, 128, 1.9f}};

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

void showMap(Stage& stage, const Bundle& world, const Terrain& ground, f32 atX, f32 atZ, f32 reach) {
  // Meshes are found by counting up names: Tuft0-0, Tuft0-1 and Tuft1-0 give kinds of 2 and 1,
  // followed by an empty one. A gap in the numbers ends the search, so the names must run without
  // holes.
  std::vector<std::vector<MeshData>> tufts(1);
  while (auto* m = Mesh::find(str("Tuft", tufts.size() - 1, "-", tufts.back().size()))) {
    tufts.back().push_back(m->data);
    if (!Mesh::find(str("Tuft", tufts.size() - 1, "-", tufts.back().size()))) tufts.emplace_back();
  }
  std::vector<std::span<const MeshData>> kinds(tufts.begin(), tufts.end());
  // Ground comes in squares of 16. Around 128 with a reach of 14, 114 / 16 and 142 / 16 give
  // squares 7 and 8, which cover 112 up to 144.
  for (i32 z = i32(atZ - reach) / 16; z <= i32(atZ + reach) / 16; ++z)
    for (i32 x = i32(atX - reach) / 16; x <= i32(atX + reach) / 16; ++x) {
      Vec3 corner{f32(x * 16), 0, f32(z * 16)};
      stage.show(ground.ground({x * 16, z * 16}, 16, "ground"), corner);
      if (MeshData grass = ground.grass({x * 16, z * 16}, 16, kinds); !grass.indices.empty())
        stage.show(std::move(grass), corner);
    }
  std::map<std::string, std::string> names;
  auto props = world.find("props", EntryType::Text)->bytes;
  for (sv line : split(sv(reinterpret_cast<const char*>(props.data()), props.size()), '\n')) {
    auto w = split(line, ' ');
    // A prop line ties an id to a mesh name. The object lines look that id up as they are read, so
    // a prop has to stand before the objects that use it.
    if (w[0] == "prop") names[std::string(w[2])] = w[3];
    f32 x, y, z, yaw, size;
    if (w.size() != 8 || w[1] != "Object" || !parse(w[3], x) || !parse(w[4], y) || !parse(w[5], z) || !parse(w[6], yaw) ||
        !parse(w[7], size))
      continue;
    // Objects are taken from 4 further out than the reach, as their origin may lie outside while
    // their mesh extends inwards.
    if (std::abs(x - atX) < reach + 4 && std::abs(z - atZ) < reach + 4)
      stage.show(names[std::string(w[2])], {x, y, z}, yaw, size);
  }
}
}  // namespace

void drawPlaces(Stage& stage, const std::filesystem::path& to) {
  for (auto& v : kViews) {
    auto world = stage.bundle(v.world);
    // The stage leaves world bundles closed when it loads, so the one needed is opened here and
    // closed again after the picture.
    Contents* open = openContents(world, true);
    auto data = [&](sv name) {
      auto* e = world->find(name, EntryType::Data);
      return e ? e->bytes : std::span<const u8>{};
    };
    // A world may bring its own tints; otherwise the first entry of that name in the loaded
    // bundles serves.
    auto* tints = world->find("tints", EntryType::Texture);
    Terrain ground(data("heights"), readPicture((tints ? *tints : stage.entry("tints", EntryType::Texture)).bytes).pixels,
                   data("grass"));
    // This holds a reference to the local terrain, so it must be reset before the iteration ends,
    // yet stay in place while Stage::draw runs its frames.
    the<GroundHeight>().at = [&](f32 x, f32 z) { return ground.height(x, z); };
    // The fog moves out with the camera. At 2.25 the eye is about 45 away instead of 20, and
    // unscaled fog would cover far more of the view.
    if (auto* light = stage.show(*Template::find(v.world))->get<MapLight>()) light->fogNear *= v.away, light->fogFar *= v.away;
    showMap(stage, *world, ground, v.x, v.z, 14 * v.away);
    // Compared as text, since two equal literals need not share an address.
    if (sv(v.world) == "world1")
      for (auto& b : kTown)
        stage.show(Actor{tradeParts(b.trade), "people", b.clip, b.part, {b.x, ground.height(b.x, b.z), b.z}, b.yaw, 1, b.weapon});
    Vec3 at{v.x, ground.height(v.x, v.z) + 0.9f, v.z};
    save(to / (v.name + std::string(".png")), stage.draw(at + Vec3{10, 14, -10} * v.away, at, 25, 1280, 720));
    the<GroundHeight>() = {};
    closeContents(open);
  }
}
