// Bows bend and their string follows the hand that draws it: each has a small skeleton and a clip beside the shooting one.
#pragma once
#include "clips/bake.h"
#include "gear/gear.h"

const Skeleton& bowSkeleton();
extern const std::vector<Gear> kBows;
ClipData bowShot(const Motion& shoot);  // as long as the archer's
ClipData bowAtRest();
