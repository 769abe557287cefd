/*
 * Builds whole figures from the body parts of a class and draws them from outside: front above
 * back for a range of classes, and close up for the faces. For each figure the parts are joined,
 * shade is baked on the joined mesh, and the result is turned into engine data before a scene
 * points at it. The floor made here also serves the clip pictures.
 */
#include "pictures/pictures.h"

#include "figure/classes.h"
#include "kit/bake.h"
#include "kit/write.h"
#include "pictures/raster.h"

MeshData floorOf(vec3 color) {
  Kit k;
  k.paint = color;
  // The unit square becomes 20 by 20 around the origin at height 0, with u along z and v along x,
  // so each of the 40 steps is half a unit.
  k.sheet(40, 40, Kit::Front, [&](f32 u, f32 v, ivec2) { return k.point({v * 20 - 10, 0, u * 20 - 10}); });
  return engineMesh(k.finish(), Turned::Figure, "scenery");
}

Picture figurePictures(size_t first, size_t count) {
  constexpr i32 kWide = 220, kHigh = 400;
  auto& looks = classLooks();
  Picture sheet{kWide * i32(count), kHigh * 2, std::vector<u8>(size_t(kWide * i32(count) * kHigh * 2 * 4), 255)};
  MeshData floor = floorOf(rgb(0x5F6B5A));
  for (size_t i = first; i < first + count; ++i) {
    Mesh m;
    for (auto& part : kBodyParts) {
      Mesh one = part.make(looks[i]);
      m.add(one);
    }
    bakeFigureShade(m);
    MeshData figure = engineMesh(m, Turned::Figure, "unit", true);
    Scene s;
    s.shadowReach = 3;
    s.mood.toSun = normalize(vec3(-0.86f, 1.12f, 0.3f));
    s.things = {{&floor, {}, {}, false}, {&figure, {}, {}}};
    for (i32 back = 0; back < 2; ++back) {
      s.camera = {back ? Vec3{1.9f, 3.4f, -4.7f} : Vec3{-2.3f, 2.1f, 5.0f}, {0, 1.07f, 0}, 25};
      put(sheet, draw(s, kWide, kHigh), i32(i - first) * kWide, back * kHigh);
    }
  }
  return sheet;
}

// Heads and shoulders, as windows show them.
Picture facePictures() {
  constexpr i32 kWide = 300, kHigh = 300;
  auto& looks = classLooks();
  Picture sheet{kWide * 5, kHigh * 3, std::vector<u8>(size_t(kWide * 5 * kHigh * 3 * 4), 255)};
  for (size_t i = 0; i < looks.size(); ++i) {
    Mesh m;
    for (auto& part : kBodyParts) m.add(part.make(looks[i]));
    liftOffGround(m);
    bakeFigureShade(m);
    MeshData figure = engineMesh(m, Turned::Figure, "Unit", true);
    Scene s;
    s.shadowReach = 2;
    s.mood.toSun = normalize(vec3(-0.86f, 1.12f, 0.9f));
    s.things = {{&figure, {}, {}}};
    s.camera = {{-1.5f, 2.1f, 4.2f}, {0, 1.58f, 0}, 13};
    // Five to a row: figure 7 goes to column 2, row 1, at pixel 600, 300. The sheet has room for
    // 15.
    put(sheet, draw(s, kWide, kHigh), i32(i) % 5 * kWide, i32(i) / 5 * kHigh);
  }
  return sheet;
}
