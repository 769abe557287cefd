#include "figure/figure.h"
#include "figure/parts.h"
#include "kit/shade.h"

namespace art {
static Shape floorBelow() {
  Shape floor;
  for (vec3 at : {vec3(-3, 0, -3), vec3(-3, 0, 3), vec3(3, 0, 3), vec3(3, 0, -3)}) floor.corners.emplace_back().at = at;
  floor.indices = {0, 1, 2, 0, 2, 3};
  return floor;
}
Shape figure(const Look& L) {
  Shape whole;
  for (auto* part : {head, armor, pants, gloves, boots, wings}) whole.add(part(L));
  for (auto& c : whole.corners)  // darker towards the feet: this alone lifts figures off the ground
    if (c.surface.y < .1f) c.color *= mix(.74f, 1.08f, clamp(c.at.y / 1.6f, 0.f, 1.f));
  Shape floor = floorBelow();
  Rays rays;
  rays.build({&whole, &floor});
  bakeShade(whole, rays, .5f, .75f);
  return whole;
}
}  // namespace art
