// Things that stand like creatures: gates to break, weapons to carry home, a crown to hold. Their front is +z.
#pragma once
#include "places/place.h"

struct Standing {
  std::string name;
  void (*make)(Kit&);
};
extern const std::vector<Standing> kThings;
Model makeThing(const Standing&);
