/*
 * Draws gear and scenery outside the engine, as sheets with one cell for each piece. The meshes
 * are all built first, since the scenes hold pointers into their vector and are made inside
 * parallel work. A shared helper lays out the cells and asks a callback for the scene of each
 * number.
 */
#include "clips/library.h"
#include "figure/classes.h"
#include "gear/bows.h"
#include "kit/bake.h"
#include "kit/parallel.h"
#include "kit/write.h"
#include "pictures/actor.h"
#include "pictures/pictures.h"
#include "places/things.h"

static Picture grid(i32 columns, i32 wide, i32 high, size_t count, const std::function<Scene(size_t)>& scene) {
  // Rounds up, so 28 pieces in 14 columns take 2 rows and 29 take 3.
  i32 rows = (i32(count) + columns - 1) / columns;
  Picture sheet{wide * columns, high * rows, std::vector<u8>(size_t(wide * columns * high * rows * 4), 255)};
  parallel(count, [&](size_t i) { put(sheet, draw(scene(i), wide, high), i32(i) % columns * wide, i32(i) / columns * high); });
  return sheet;
}

Picture weaponPictures() {
  std::vector<MeshData> meshes;
  for (auto* all : {&kWeapons, &kBows})
    for (auto& g : *all) meshes.push_back(engineMesh(makeGear(g), Turned::Figure, "UnitLevel"));
  return grid(14, 110, 200, meshes.size(), [&](size_t i) {
    Scene s;
    s.mood.toSun = normalize(vec3(-0.86f, 1.12f, -0.9f));
    s.things = {{&meshes[i], {}, {}}};
    Vec3 middle = meshes[i].bounds.center(), size = meshes[i].bounds.max - meshes[i].bounds.min;
    // The larger need of height and width sets the distance: a piece 2 high and 0.5 wide gives
    // 1.24. The lower limit of 0.3 still leaves the eye 1.3 away from a tiny piece, beyond the
    // near distance of 1 that draw uses.
    f32 away = std::max({size.y * 0.62f, size.x * 1.1f, 0.3f});
    s.camera = {middle + Vec3{-1.2f, 1.2f, -4} * away, middle, 24};
    return s;
  });
}

Picture thingPictures() {
  std::vector<MeshData> meshes;
  for (auto& t : kThings) meshes.push_back(engineMesh(makeThing(t), Turned::Figure, "Scenery"));
  return grid(5, 300, 300, meshes.size(), [&](size_t i) {
    Scene s;
    s.mood.toSun = normalize(vec3(-0.86f, 1.12f, 0.9f));
    s.things = {{&meshes[i], {}, {}, false}};
    Vec3 middle = meshes[i].bounds.center(), size = meshes[i].bounds.max - meshes[i].bounds.min;
    // The narrower field enlarges the third thing. It goes by position, so reordering kThings
    // passes the close view to another one.
    s.camera = {middle + Vec3{-1.6f, 1.8f, 4} * (std::max(size.y, size.x) * 0.7f), middle, i == 2 ? 14.f : 24.f};
    return s;
  });
}

Picture backPictures() {  // folded, then spread
  Mesh body;
  for (auto& part : kBodyParts) body.add(part.make(classLooks()[3]));
  MeshData figure = engineMesh(body, Turned::Figure, "Unit", true);
  SkeletonData bones = engineSkeleton(figureSkeleton());
  std::vector<MeshData> meshes;
  for (auto& g : kBackGear) meshes.push_back(engineMesh(makeGear(g), Turned::Figure, "UnitLevel", true));
  auto clip = [](sv name) {
    for (auto& m : figureMotions())
      if (m.name == name) return bakeFigureClip(m);
    return ClipData{};
  };
  ClipData stand = clip("stand"), fly = clip("fly");
  // There is a column for each piece, so the first half of the numbers fills the standing row and
  // the second half the flying row. With 6 pieces, number 8 is piece 2 in flight. The gear takes
  // the same skin matrices as the body.
  return grid(i32(meshes.size()), 190, 230, meshes.size() * 2, [&](size_t i) {
    Pose3D pose = poseAt(bones, i < meshes.size() ? stand : fly, 0.1f);
    Scene s;
    s.mood.toSun = normalize(vec3(-0.86f, 1.12f, -0.9f));
    s.things = {{&figure, {}, pose.skin}, {&meshes[i % meshes.size()], {}, pose.skin}};
    s.camera = {{1.9f, 3.4f, -4.7f}, {0, i < meshes.size() ? 1.07f : 1.4f, 0}, 26};
    return s;
  });
}
