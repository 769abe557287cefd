// What the managers of the local player tell everybody: the<PlayerEvents>().
#pragma once
#include "engine/core/signal.h"

struct PlayerEvents {
  Signal<u8, f32> OnUpdatePower;  // 0 hit points, 2 shield; percent
  Signal<i32> OnUpdateLevel;
  Signal<> OnUpdateGear;                // what the player's unit wears, or rides
  Signal<i64, i64> OnUpdateExperience;  // now, needed
  Signal<u16, i64> OnUpdateCurrency;
  Signal<i32, i32> OnUpdateInventory;  // items held, slots
  Signal<bool> OnBlind, OnDizzy;       // how the world looks to the player
  Signal<> OnLeave;                    // dead, or taken elsewhere: nothing goes on by itself
};
