// What a player has achieved while hunting, day by day: sums, rates, orders, and the scale they are drawn on.
#pragma once
#include "engine/core/types.h"

class InPacket;

struct HuntingDay {
  enum Value : u8 { Damage, ElementalDamage, Healing, Kills, Experience, Values };
  enum Column : i32 { Date, Level, Time, FirstValue, Columns = FirstValue + Values };
  i32 Year = 0, Month = 0, Day = 0;
  u32 lvl = 0;
  i32 timeInSec = 0;
  std::array<i64, Values> totals{};
  bool isNull = true;  // nothing was recorded

  f32 PerSecond(u8 value) const { return timeInSec ? f32(totals[value]) / f32(timeInSec) : 0; }
  f32 Shown(u8 value, bool accumulated) const { return accumulated ? f32(totals[value]) : PerSecond(value); }
  std::string ToString(i32 column, bool accumulated) const;
  i64 Key(i32 column) const;  // what a column is sorted by: totals, also while rates are shown
};

struct HuntingMonth {
  std::vector<HuntingDay> days;  // all of them, in order
  i32 lastDay = 0;               // that can have data

  static HuntingMonth Read(InPacket&);                                       // from its number of days on
  std::vector<const HuntingDay*> Sorted(i32 column, bool descending) const;  // those with data; column -1: by day
  f32 Top(u8 value, bool accumulated) const;                                 // of the scale
};

// The smallest step that holds the value: 100, 250, 500, 750, 1000, 2500 …
f32 ClosestPowerOfTen(f32);
