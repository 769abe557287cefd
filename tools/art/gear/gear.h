// What is held or worn on the back, each under the name of its model in the item table. Weapons stand along +y with the
// grip at the origin; shields face +z; wings, capes and quivers are skinned to the skeleton of people.
#pragma once
#include "figure/look.h"

struct Gear {
  const char* name;
  void (*make)(Kit&);
};
extern const std::vector<Gear> kWeapons;
extern const std::vector<Gear> kBackGear;
Mesh makeWeapon(sv name);
Mesh finishWeapon(const Kit&);  // with its shade baked
