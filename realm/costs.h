// What it takes to upgrade or to make something, and how it goes.
#pragma once
#include "realm/items.h"

constexpr u16 itemId(u16 group, u16 index) { return u16(group * 512 + index); }
constexpr u16 kDuskStone = itemId(14, 13), kSteadyStone = itemId(14, 14), kRiverstone = itemId(14, 16), kHusk = itemId(12, 60);
constexpr u16 kLuckyKnot = itemId(14, 53), kFirstSeed = itemId(12, 100), kSeedKinds = 6, kSeedLevels = 2;

struct Costs {
  enum Result : u8 { kDone, kFailed, kImpossible, kGone, kHighest, kWrongItem, kTooExpensive, kNoMaterials, kRunsOut, kNoRoom };
  i64 gold = 0;
  u8 chance = 0;  // percent; 0: impossible
  std::vector<std::pair<u16, i32>> things = {};
  i32 points = 0;  // for the cash shop, that whoever succeeds gets

  u8 pay(Peer&, i32 times = 1, Exchange gain = {}) const;  // gain: what else goes, and what comes of success
  Costs withKnot(bool used) const;                         // for better luck
};
OutPacket& addThings(OutPacket&, const Costs&);
OutPacket& addMaterials(OutPacket&, const Costs&, i32 open = 0);  // with their number; open: places for things that are chosen
void setLevel(RealmItem&, i32 level);                             // it is worn as much as before
bool isFull(const Peer&);                                         // of points
bool isSeed(u16 id);
u8 refusalFor(const RealmItem*);  // a Costs::Result; kDone: nothing speaks against an upgrade of it

struct Place {
  u8 storage = 0, slot = 0;
  explicit Place(InPacket& in) : storage(in.GetUInt8()), slot(in.GetUInt8()) {}
  RealmItem* item(Peer& p) const { return itemAt(p, storage, slot); }
};
