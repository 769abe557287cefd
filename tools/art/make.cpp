#include "make.h"

#include "clips/bake.h"
#include "clips/library.h"
#include "engine/core/log.h"
#include "figure/classes.h"
#include "figure/outfits.h"
#include "gear/gear.h"
#include "kit/bake.h"
#include "kit/parallel.h"
#include "kit/write.h"

// Parts are shaded as they hang on the whole figure, then written one by one.
static void writeParts(Output& out, const Look& l, const std::function<std::string(const BodyPart&)>& name) {
  std::vector<Mesh> parts;
  Mesh all;
  for (auto& p : kBodyParts) all.add(parts.emplace_back(p.make(l)));
  bakeFigureShade(all);
  size_t at = 0;
  for (size_t i = 0; i < parts.size(); ++i) {
    for (Point& p : parts[i].points) p.shade = all.points[at++].shade;
    out.add("figures", EntryType::Mesh, name(kBodyParts[i]), write(engineMesh(parts[i], Turned::Figure, "Unit", true)));
  }
}

void makeFigures(Output& out) {
  out.add("figures", EntryType::Skeleton, "people", write(engineSkeleton(figureSkeleton())));
  auto& looks = classLooks();
  parallel(looks.size(), [&](size_t i) {
    writeParts(out, looks[i], [&](auto& part) { return str("Base_", part.name, looks[i].woman ? "_Female_" : "_Male_", i); });
  });
  auto outfits = makeOutfits();
  parallel(outfits.size(), [&](size_t i) {
    bakeFigureShade(outfits[i].mesh);
    out.add("gear", EntryType::Mesh, outfits[i].name, write(engineMesh(outfits[i].mesh, Turned::Figure, "UnitLevel", true)));
  });
  Kit lamp = figureKit();
  addBeltLamp(lamp);
  out.add("figures", EntryType::Mesh, "BeltLamp", write(engineMesh(lamp.finish(), Turned::Figure, "Unit", true)));
}

void makeClips(Output& out) {
  auto& motions = figureMotions();
  parallel(motions.size(), [&](size_t i) { out.add("figures", EntryType::Clip, motions[i].name, write(bakeFigureClip(motions[i]))); });
}

void makeGear(Output& out) {
  parallel(kWeapons.size(), [&](size_t i) {
    out.add("gear", EntryType::Mesh, kWeapons[i].name, write(engineMesh(makeWeapon(kWeapons[i].name), Turned::Figure, "UnitLevel")));
  });
}
