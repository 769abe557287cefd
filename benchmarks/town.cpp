#include "benchmarks/town.h"

#include "engine/bundle/contents.h"
#include "engine/core/client.h"
#include "engine/core/log.h"
#include "engine/core/scene.h"
#include "engine/model/pose.h"
#include "engine/model/skeleton.h"
#include "engine/render/camera.h"
#include "engine/render/ground_height.h"
#include "engine/render/marks.h"
#include "engine/template/template.h"

namespace {
constexpr f32 kInView = 24;  // tiles around the middle

struct StillPose : PoseSource {
  std::vector<Mat4> all;
  std::span<const Mat4> bones() const override { return all; }
};
COMPONENT(StillPose, PoseSource)

SceneObject* object(Vec3 at, SceneObject* parent = nullptr) {
  auto* o = new SceneObject;
  o->setParent(parent ? parent : the<Scenes>().current());
  o->setPosition(at);
  return o;
}
void stand(Mesh* m, Vec3 at, f32 yaw, f32 size) {
  auto* r = object(at)->add<MeshRenderer>();
  r->object->setRotation(euler(yaw, 0, 0));
  r->object->setLocalScale(Vec3{1, 1, 1} * size);
  r->mesh = m;
  r->setStill(true);
}
Mesh* meshOf(Contents& map, sv name) {
  auto* own = static_cast<Mesh*>(map.find(name, EntryType::Mesh));
  return own ? own : Mesh::find(name);
}

// Lines "prop TYPE ID MESH" and "at TYPE ID X Y Z YAW SIZE".
size_t placeProps(Contents& map, Vec3 middle) {
  auto text = map.bundle().find("props", EntryType::Text)->bytes;
  std::map<std::string, Mesh*> kinds;
  size_t count = 0;
  for (sv line : split({reinterpret_cast<const char*>(text.data()), text.size()}, '\n')) {
    auto w = split(line, ' ');
    if (w.size() < 4 || w[1] != "Object") continue;
    std::string kind(w[2]);
    if (w[0] == "prop") kinds[kind] = meshOf(map, w[3]);
    f32 n[5];
    bool ok = w[0] == "at" && w.size() == 8;
    for (size_t i = 0; ok && i < 5; ++i) ok = parse(w[i + 3], n[i]);
    if (!ok || std::abs(n[0] - middle.x) > kInView || std::abs(n[2] - middle.z) > kInView || !kinds[kind]) continue;
    stand(kinds[kind], {n[0], n[1], n[2]}, n[3], n[4]);
    ++count;
  }
  return count;
}

std::vector<Mat4> poseAt(const SkeletonData& s, const ClipData& c, size_t frame) {
  std::vector<Mat4> world(s.bones.size()), out;
  for (size_t i = 0; i < s.bones.size(); ++i) {
    auto& b = s.bones[i];
    Vec3 from = b.parent < 0 ? b.position : b.position - s.bones[size_t(b.parent)].position;
    Mat4 own = placement(from, i < c.bones ? c.turns[frame % c.frames * c.bones + i] : Quat(), {1, 1, 1});
    world[i] = b.parent < 0 ? own : world[size_t(b.parent)] * own;
    out.push_back(world[i] * placement(-b.position, {}, {1, 1, 1}));
  }
  return out;
}

void placePeople(const Bundle& figures, Vec3 middle, int count) {
  SkeletonData skeleton = readSkeleton(figures.find("people", EntryType::Skeleton)->bytes);
  ClipData walk = readClip(figures.find("walk", EntryType::Clip)->bytes);
  std::map<std::string, std::vector<Mesh*>> trades;  // "_Male_0": its five parts
  for (auto& e : figures.entries())
    if (e.type == EntryType::Mesh && e.name.starts_with("Base_"))
      trades[e.name.substr(e.name.find('_', 5))].push_back(Mesh::find(e.name));
  for (int i = 0; i < count; ++i) {
    f32 a = f32(i) * 2.4f, r = 1.9f + std::sqrt(f32(i)) * 0.85f;
    Vec3 at{middle.x + std::cos(a) * r, 0, middle.z + std::sin(a) * r};
    at.y = the<GroundHeight>().at(at.x, at.z);
    auto* o = object(at);
    o->setRotation(euler(f32(i) * 77, 0, 0));
    o->add<StillPose>()->all = poseAt(skeleton, walk, size_t(i) * 7);
    object(at, o)->add<UnitShadow>();
    for (Mesh* part : std::next(trades.begin(), i % int(trades.size()))->second) o->add<SkinnedRenderer>()->mesh = part;
  }
}
}  // namespace

Town::Town(int figures) {
  std::filesystem::path folder = BUNDLE_FOLDER;
  for (sv name : {"scenery", "gear"}) openContents(Bundle::open(folder / str(name, ".bundle")), true);
  auto people = Bundle::open(folder / "figures.bundle");
  openContents(people, true);
  Contents& map = *openContents(Bundle::open(folder / "content/world1"), false);

  constexpr int kCorners = 257;
  std::vector<f32> heights(kCorners * kCorners);
  std::memcpy(heights.data(), map.bundle().find("heights", EntryType::Data)->bytes.data(), heights.size() * sizeof(f32));
  the<GroundHeight>().at = [heights](f32 x, f32 z) {
    size_t i = size_t(std::clamp(x, 0.f, 255.f)), k = size_t(std::clamp(z, 0.f, 255.f));
    f32 u = x - f32(i), v = z - f32(k);
    auto at = [&](size_t a, size_t b) { return heights[b * kCorners + a]; };
    f32 corner = u > v ? at(i + 1, k) : at(i, k + 1), low = at(i, k), high = at(i + 1, k + 1);
    return u > v ? low + (corner - low) * u + (high - corner) * v : low + (corner - low) * v + (high - corner) * u;
  };
  Vec3 middle{128, the<GroundHeight>().at(128, 128), 128};
  map.findTemplate("world1")->make(the<Scenes>().current());
  constexpr int kChunk = 16;
  for (int z = 6; z < 10; ++z)
    for (int x = 6; x < 10; ++x) stand(meshOf(map, str("ground-", x, "-", z)), {f32(x * kChunk), 0, f32(z * kChunk)}, 0, 1);
  props = placeProps(map, middle);
  placePeople(*people, middle, figures);

  auto* eye = object(middle + Vec3{10, 14, -10});
  eye->lookAt(middle);
  camera = eye->add<Camera>();
}
