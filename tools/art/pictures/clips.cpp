/*
 * Draws a sheet of figure clips, one row for each named clip and nine moments across. The body of
 * one trade, the floor and the held gear are built once and then only read, while the rows are
 * worked out in parallel, each writing its own band of the sheet. For each moment the clip gives a
 * pose, the pose places the gear in the hands, and draw renders the scene into its cell.
 */
#include "clips/bake.h"
#include "clips/library.h"
#include "figure/classes.h"
#include "gear/bows.h"
#include "kit/bake.h"
#include "kit/parallel.h"
#include "kit/write.h"
#include "pictures/actor.h"
#include "pictures/pictures.h"

Picture clipPictures(const std::vector<std::string>& names, i32 trade, sv right, sv left) {
  constexpr i32 kWide = 165, kHigh = 175, kMoments = 9;
  Mesh m;
  for (auto& part : kBodyParts) m.add(part.make(classLooks()[size_t(trade)]));
  bakeFigureShade(m);
  MeshData figure = engineMesh(m, Turned::Figure, "unit", true), floor = floorOf(rgb(0x66705C)), hands[2];
  if (!right.empty()) hands[1] = engineMesh(makeGear(kWeapons, right), Turned::Figure, "unit");
  bool bow = left.ends_with("Bow");
  // A bow is meshed with the same last flag as the body, because it bends by bones of its own;
  // other gear just follows the hand.
  if (!left.empty()) hands[0] = engineMesh(bow ? makeGear(kBows, left) : makeGear(kWeapons, left), Turned::Figure, "unit", bow);
  SkeletonData skeleton = engineSkeleton(figureSkeleton()), bowBones = engineSkeleton(bowSkeleton());
  Picture sheet{kWide * kMoments, kHigh * i32(names.size()), std::vector<u8>(size_t(kWide * kMoments * kHigh) * names.size() * 4, 255)};
  parallel(names.size(), [&](size_t row) {
    auto& all = figureMotions();
    auto motion = std::find_if(all.begin(), all.end(), [&](auto& x) { return x.name == names[row]; });
    ClipData clip = readClip(write(bakeFigureClip(*motion)));
    for (i32 i = 0; i < kMoments; ++i) {
      // A looping clip is divided by nine so that its end, which equals its start, is not shown
      // twice. At 1.8 seconds a loop steps by 0.2 and stops at 1.6, while a clip that ends steps
      // by 0.225 and reaches 1.8.
      Pose3D pose = poseAt(skeleton, clip, clip.seconds * f32(i) / f32(clip.loop ? kMoments : kMoments - 1));
      Scene s;
      s.shadowReach = 3;
      s.mood.toSun = normalize(vec3(-0.86f, 1.12f, 0.3f));
      s.things = {{&floor, {}, {}, false}, {&figure, {}, pose.skin}};
      if (!right.empty()) s.things.push_back({&hands[1], handOf(pose, skeleton, "Right"), {}});
      if (bow) {
        ClipData shot = names[row].starts_with("shoot") ? bowShot(*motion) : bowAtRest();
        s.things.push_back({&hands[0], handOf(pose, skeleton, "Left"), poseAt(bowBones, shot, shot.seconds * f32(i) / (kMoments - 1)).skin});
      } else if (!left.empty()) s.things.push_back({&hands[0], left.ends_with("Shield") ? shieldOf(pose, skeleton) : handOf(pose, skeleton, "Left"), {}});
      s.camera = {{-4.4f, 2.45f, 3.6f}, {0, 0.95f, 0}, 26};
      put(sheet, draw(s, kWide, kHigh), i * kWide, i32(row) * kHigh);
    }
  });
  return sheet;
}
