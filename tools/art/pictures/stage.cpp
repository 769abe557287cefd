/*
 * Sets up the engine without a game, so that made art can be shown and drawn to pictures. The
 * constructor packs the files into bundles in memory and opens the shared ones. Callers then show
 * meshes, templates or posed actors, add light and floor, and call draw, which renders and clears
 * them away again. Sheets gather such pictures in cells, and save writes them as PNG files.
 */
#include "pictures/stage.h"

#include <fstream>

#include "engine/core/frame.h"
#include "engine/core/log.h"
#include "engine/core/parse.h"
#include "engine/render/light.h"
#include "engine/text/layout.h"
#include "engine/ui/canvas.h"
#include "kit/output.h"

// Holds the frozen pose of one actor; Stage::show fills its world and skin matrices bone by bone.
COMPONENT(Posed, PoseSource)

namespace fs = std::filesystem;

Stage::Stage(const fs::path& made) {
  std::map<std::string, BundleWriter> writers;
  // Points into the map, which is allowed because a std::map does not move its elements when
  // others are added.
  BundleWriter* current = nullptr;
  std::ifstream list(made / "art.txt");
  for (std::string line; std::getline(list, line);) {
    auto w = split(line, ' ');
    if (w.size() >= 2 && w[0] == "bundle") current = &writers[std::string(w[1])];
    else if (auto type = w.size() == 3 && current ? entryTypeNamed(w[0]) : std::nullopt) {
      std::ifstream in(made / w[2], std::ios::binary);
      current->add(std::string(w[1]), *type, Bytes{std::istreambuf_iterator<char>(in), {}});
    }
  }
  for (auto& [name, writer] : writers) {
    bundles_.push_back(Bundle::read(writer.finish(), name));
    // World bundles stay closed so that drawPlaces can open them one at a time.
    if (!name.starts_with("world")) openContents(bundles_.back(), true);
  }
  if (!the<Graphics>().start()) throw std::runtime_error("pictures cannot be drawn here");
  the<Glyphs>().wait = true;
}
std::shared_ptr<Bundle> Stage::bundle(sv name) const {
  for (auto& b : bundles_)
    if (b->name() == name) return b;
  throw std::runtime_error(str("no bundle ", name));
}
const Bundle::Entry& Stage::entry(sv name, EntryType type) const {
  // Bundles were read in name order, so if two hold the same entry, the one whose name sorts first
  // answers.
  for (auto& b : bundles_)
    if (auto* e = b->find(name, type)) return *e;
  throw std::runtime_error(str(name, " was not made"));
}

SceneObject* Stage::object(Vec3 at, f32 yaw, f32 size, SceneObject* parent) {
  auto* o = new SceneObject("shown");
  o->setParent(parent ? parent : the<Scenes>().current());
  o->setLocalPosition(at);
  o->setLocalRotation(euler(yaw, 0, 0));
  o->setLocalScale({size, size, size});
  // Objects with a parent are not listed, as they belong to the one above them.
  if (!parent) shown_.push_back(o);
  return o;
}
SceneObject* Stage::show(sv mesh, Vec3 at, f32 yaw, f32 size) {
  auto* o = object(at, yaw, size);
  auto* r = o->add<MeshRenderer>();
  r->mesh = Mesh::find(mesh);
  if (!r->mesh) throw std::runtime_error(str("no mesh ", mesh));
  r->setStill(true);
  return o;
}
SceneObject* Stage::show(Template& t) { return shown_.emplace_back(t.make(the<Scenes>().current())).get(); }
SceneObject* Stage::show(MeshData data, Vec3 at) {
  auto* o = object(at, 0, 1);
  auto* r = o->add<MeshRenderer>();
  // The stage owns this mesh and the renderer gets a bare pointer, so own_ must outlast the
  // object.
  r->mesh = own_.emplace_back(Mesh::of(std::move(data))).get();
  r->setStill(true);
  return o;
}

SceneObject* Stage::show(const Actor& a) {
  SkeletonData s = readSkeleton(entry(a.skeleton, EntryType::Skeleton).bytes);
  std::optional<ClipData> clip;
  if (!a.clip.empty()) clip = readClip(entry(a.clip, EntryType::Clip).bytes);
  // Part runs from 0 to 1: 0.45 of 20 frames is frame 9, and 1 would be frame 20, so it is held at
  // 19.
  size_t frame = clip ? std::min(size_t(a.part * f32(clip->frames)), size_t(clip->frames - 1)) : 0;
  auto* o = object(a.at, a.yaw, a.size);
  auto* pose = o->add<Posed>();
  for (size_t i = 0; i < s.bones.size(); ++i) {
    i32 parent = s.bones[i].parent;
    // Bone positions are stored in the space of the whole figure, so the parent's is taken off to
    // get the local step. Parents must come before their children in the list, since their world
    // matrix is read here.
    Vec3 at = s.bones[i].position - (parent < 0 ? Vec3{} : s.bones[size_t(parent)].position);
    // Besides turning, bone 1 is the one that a clip can shift.
    if (clip && i == 1) at += clip->offsets[frame];
    Mat4 own = placement(at, clip ? clip->turns[frame * clip->bones + i] : Quat{}, {1, 1, 1});
    pose->world.push_back(parent < 0 ? own : pose->world[size_t(parent)] * own);
    // The bind pose has no turns, so moving back by the bone's position undoes it. Without a clip
    // the skin matrices come out as identity.
    pose->skin.push_back(pose->world.back() * placement(-s.bones[i].position, {}, {1, 1, 1}));
  }
  for (auto& part : a.parts) {
    auto* r = object({}, 0, 1, o)->add<SkinnedRenderer>();
    r->mesh = Mesh::find(part);
    if (!r->mesh) throw std::runtime_error(str("no mesh ", part));
  }
  for (bool right : {true, false}) {
    const std::string& held = right ? a.right : a.left;
    if (held.empty()) continue;
    Mat4 grip = pose->world[size_t(s.find(right ? "GripRight" : "GripLeft"))];
    Quat hanging = aroundAxis({0, 0, 1}, right ? 38 : -38);  // arms hang that far off the body in the bind pose
    Quat turn = held.ends_with("Shield") ? lookRotation({-1, 0, 0}, {0, 0.34f, 0.94f}) : euler(0, 90, 0);
    SceneObject* item = object(grip.offset(), 0, 1, o);
    // Read from right to left: first the turn for this kind of item, then the slant of the hanging
    // arm, then the direction of the grip.
    item->setLocalRotation(lookRotation(grip.direction({0, 0, 1}), grip.direction({0, 1, 0})) * hanging * turn);
    if (held.ends_with("Bow")) {
      // A bow is an actor with its own skeleton, shown at the same part as the body so that both
      // keep time: shoot-high pairs with bow-shoot-high. It holds nothing itself, which ends the
      // recursion.
      bool draws = a.clip.starts_with("shoot") || a.clip == "ride-shoot";
      show(Actor{{held}, "bow", draws ? "bow-" + a.clip : "bow-rest", a.part})->setParent(item);
    } else {
      item->add<MeshRenderer>()->mesh = Mesh::find(held);
    }
  }
  return o;
}
std::vector<std::string> tradeParts(i32 trade) {
  // Each bit stands for one trade, with trade 0 lowest. Bit 2 is 0, so trade 2 gets
  // Base_Helm_Female_2, while trade 1 gets the male parts.
  bool man = 0x2C5B >> trade & 1;  // as the game has it
  std::vector<std::string> parts{"BeltLamp"};
  for (sv part : {"Helm", "Armor", "Pant", "Glove", "Boot"})
    parts.push_back(str("Base_", part, man ? "_Male_" : "_Female_", trade));
  return parts;
}

void Stage::floor(Color c) {
  MeshData m;
  for (f32 z = -12; z <= 12; ++z)
    for (f32 x = -12; x <= 12; ++x) {
      Vertex& v = m.vertices.emplace_back();
      v.position = {x, 0, z};
      u32 bytes = c.rgba();
      // Takes red from the top byte, then green and blue: 0x5F6B5AFF gives 5F, 6B and 5A.
      for (i32 i = 0; i < 3; ++i) v.color[i] = u8(bytes >> (24 - 8 * i));
    }
  for (u32 z = 0; z < 24; ++z)
    for (u32 x = 0; x < 24; ++x) {
      // There are 25 points in a row, so b lies one row further in z. The first square becomes 0,
      // 25, 26 and 0, 26, 1.
      u32 a = z * 25 + x, b = a + 25;
      m.indices.insert(m.indices.end(), {a, b, b + 1, a, b + 1, a + 1});
    }
  m.parts = {{"Lit", 0, u32(m.indices.size())}};
  m.measure();
  show(std::move(m), {});
}
void Stage::light(Vec3 toSun) {
  auto* l = object({}, 0, 1)->add<MapLight>();
  l->toSun = toSun;
  l->vignette = 0;
  // Puts fog and mist outside the small scenes shown, so colours are judged without haze over
  // them.
  l->fogNear = 100, l->fogFar = 200, l->mistFull = -30, l->mistGone = -20;
}

Picture Stage::draw(Vec3 eye, Vec3 at, f32 fieldOfView, i32 width, i32 height) {
  auto* o = object(eye, 0, 1);
  o->lookAt(at);
  auto* camera = o->add<Camera>();
  camera->fieldOfView = fieldOfView;
  camera->background = background;
  the<Cameras>().effects.bloom.active = true;
  Vec2 size{f32(width), f32(height)};
  the<Canvases>().setDisplay(size, {{}, size}, false);
  RenderTarget screen(width, height, true);
  if (background.a == 0) camera->target = &screen;  // as in windows: clear where nothing stands
  // One frame runs first so that the newly shown objects are up to date when the camera draws.
  the<Frame>().run(1 / 60.0);
  the<Cameras>().draw(&screen, 0, 0);
  Picture p = the<Graphics>().read();
  for (auto& s : shown_)
    if (s) destroy(s.get());
  shown_.clear();
  // A second frame lets the destroyed objects go before own_ frees the meshes that their renderers
  // point to.
  the<Frame>().run(1 / 60.0);
  own_.clear();
  return p;
}

Sheet::Sheet(i32 columns, i32 rows, i32 w, i32 h) : cellWidth(w), cellHeight(h) {
  width = columns * w, height = rows * h;
  // Starts opaque white, which is what unused cells show.
  pixels.resize(size_t(width * height * 4), 255);
}
void Sheet::put(i32 column, i32 row, const Picture& p) {
  // A picture larger than its cell is cut at the right and bottom, so it cannot run into the next
  // one.
  for (i32 y = 0; y < std::min(p.height, cellHeight); ++y)
    std::memcpy(&pixels[size_t(((row * cellHeight + y) * width + column * cellWidth) * 4)], &p.pixels[size_t(y * p.width * 4)],
                size_t(std::min(p.width, cellWidth) * 4));
}
void save(const fs::path& to, const Picture& p) {
  fs::create_directories(to.parent_path());
  auto png = writePng(p);
  std::ofstream(to, std::ios::binary).write(reinterpret_cast<const char*>(png.data()), i64(png.size()));
}
