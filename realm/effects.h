// What stays with a character for a while. Its client counts the time, the realm lets it work.
#pragma once
#include "realm/realm.h"

enum Effect : u16 {
  kWhettedEdge = 1,
  kWillowWard = 2,
  kHoldTheFord = 4,
  kWayHome = 28,
  kOathOfGrowth = 29,
  kLightFeet = 34,
  kWantsToSpeak = 35
};

void giveEffect(Peer&, Effect, f32 strength, f64 seconds);  // or it lasts so much longer
bool isUnder(const Peer&, Effect);
f32 gainBy(const Peer&, Effect);  // as its description has it; 0: it isn't there
f32 speedOf(const Peer&);         // on foot, in tiles a second
void showEffects(Peer&);          // to whoever plays the character
