// One row a clip: what the game calls it, how loud it is, its room, and the recipe.
#pragma once
#include "engine/core/log.h"
#include "kit/take.h"

struct Clip {
  std::string name;  // with the folder that the game names
  f64 level;         // LUFS: the loudest 200 ms; of loops the whole
  f64 room;          // seconds of echo; 0: none, or part of the recipe
  std::function<void(Take&)> make;
  f64 loop = 0;     // seconds; loops are stereo
  f64 longest = 0;  // seconds; 0: as long as it takes
};
using Clips = std::vector<Clip>;
Clips interfaceClips();  // felt, wood, linen, a little brass
Clips goodsClips();      // items, crafts, news
Clips signalClips();     // of war; weather and gates
Clips stepClips();
Clips fightClips();
Clips skillClips();
Clips beastClips();  // and people
Clips placeClips();
Clips musicClips();
