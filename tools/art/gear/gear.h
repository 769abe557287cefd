// What is held or worn on the back, each under the name of its model in the item table. Weapons stand along +y with the
// grip at the origin; shields face +z; wings, capes and quivers are skinned to the skeleton of people.
#pragma once
#include "figure/look.h"

struct Gear {
  std::string name;
  void (*make)(Kit&);
};
extern const std::vector<Gear> kWeapons;
extern const std::vector<Gear> kBackGear;
Model makeGear(const Gear&);  // with its shade baked
Model makeGear(const std::vector<Gear>&, sv name);
