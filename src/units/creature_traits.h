// What the models of creatures are to the client: one table, in creature_traits.cpp.
#pragma once
#include "engine/core/types.h"

struct CreatureTraits {
  enum Body : u8 {
    Own,      // model and skeleton
    People,   // its own model moves like people do
    Dressed,  // looks like a player, with the gear that the tables name
  };
  enum Flag : u8 { NoShadow = 1, Flies = 2 };

  u16 model = 0;
  Body body = Own;
  u8 clothes = 0;  // the class whose clothes are below the gear
  f32 lift = 0;    // above the ground
  u8 flags = 0;

  bool Is(Flag f) const { return flags & f; }
};

const CreatureTraits& CreatureTraitsOf(u16 model);
