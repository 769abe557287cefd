#include "beasts/beast.h"
#include "beasts/flyers.h"
#include "beasts/stone.h"
#include "clips/library.h"
#include "kit/parallel.h"
#include "kit/write.h"
#include "pictures/actor.h"
#include "pictures/pictures.h"

Picture beastPictures(size_t first, size_t count) {
  constexpr i32 kWide = 250, kHigh = 210;
  const char* clips[] = {"stand", "look", "walk", "run", "butt", "rear", "fall"};
  f32 moments[] = {0.1f, 0.3f, 0.3f, 0.05f, 0.5f, 0.42f, 1};
  i32 columns = i32(std::size(clips));
  MeshData floor = floorOf(rgb(0x5F6B5A));
  Picture sheet{kWide * columns, kHigh * i32(count), std::vector<u8>(size_t(kWide * columns * kHigh) * count * 4, 255)};
  parallel(count, [&](size_t row) {
    const Beast& b = kBeasts[first + row];
    MeshData mesh = engineMesh(makeBeast(b), Turned::Figure, "Unit", true);
    SkeletonData bones = engineSkeleton(beastSkeleton(b));
    for (i32 i = 0; i < columns; ++i) {
      ClipData clip = bakeBeastClip(b, clips[i]);
      Scene s;
      s.shadowReach = 3;
      s.mood.toSun = normalize(vec3(-0.86f, 1.12f, 0.3f));
      s.things = {{&floor, {}, {}, false}, {&mesh, {}, poseAt(bones, clip, moments[i] * clip.seconds).skin}};
      f32 away = (b.leg + b.body + b.neck * 0.5f) / 2.2f;
      s.camera = {Vec3{0, b.leg * 0.7f, 0} + (i % 2 ? Vec3{-8, 6, 4} : Vec3{-6.5f, 5, 7}) * away, {0, b.leg * 0.7f, 0}, 15};
      put(sheet, draw(s, kWide, kHigh), i * kWide, i32(row) * kHigh);
    }
  });
  return sheet;
}

Picture otherCreaturePictures() {
  constexpr i32 kWide = 250, kHigh = 230;
  i32 columns = i32(std::max(kStoneFolk.size(), kFlyers.size()));
  Picture sheet{kWide * columns, kHigh * 4, std::vector<u8>(size_t(kWide * columns * kHigh) * 4 * 4, 255)};
  MeshData floor = floorOf(rgb(0x5F6B5A));
  auto show = [&](const MeshData& mesh, const Pose3D& pose, f32 high, f32 away, i32 x, i32 y) {
    Scene s;
    s.shadowReach = 3;
    s.mood.toSun = normalize(vec3(-0.86f, 1.12f, 0.3f));
    s.things = {{&floor, {}, {}, false}, {&mesh, {}, pose.skin}};
    s.camera = {Vec3{0, high, 0} + Vec3{-6.5f, 5, 7} * away, {0, high, 0}, 15};
    put(sheet, draw(s, kWide, kHigh), x * kWide, y * kHigh);
  };
  SkeletonData people = engineSkeleton(figureSkeleton());
  for (size_t i = 0; i < kStoneFolk.size(); ++i) {
    MeshData mesh = engineMesh(makeStoneFolk(kStoneFolk[i]), Turned::Figure, "Unit", true);
    ClipData stand = bakeFigureClip(figureMotions()[0]), fall;
    for (auto& m : figureMotions())
      if (m.name == "swing") fall = bakeFigureClip(m);
    show(mesh, poseAt(people, stand, 0.3f), 1, 1, i32(i), 0);
    show(mesh, poseAt(people, fall, 0.4f), 1, 1, i32(i), 1);
  }
  for (size_t i = 0; i < kFlyers.size(); ++i) {
    MeshData mesh = engineMesh(makeFlyer(kFlyers[i]), Turned::Figure, "Unit", true);
    SkeletonData bones = engineSkeleton(flyerSkeleton(kFlyers[i]));
    for (i32 row : {2, 3}) show(mesh, poseAt(bones, bakeFlyerClip(kFlyers[i], "fly"), f32(row) * 0.3f), 0.2f, 0.4f, i32(i), row);
  }
  return sheet;
}
