// Things that stand like creatures: gates to break, weapons to carry home, a crown to hold. Their front is +z.
#pragma once
#include "clips/bake.h"
#include "places/place.h"

struct Standing {
  std::string name;
  void (*make)(Kit&);
};
extern const std::vector<Standing> kThings;
Model makeThing(const Standing&);

// A bar across a road that lifts itself.
const Skeleton& tollBarSkeleton();
Model makeTollBar();
ClipData bakeTollBar(bool opens);
