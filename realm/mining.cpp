// Two rocks in the town, for whoever wears a pickaxe. The first gives all it has; the other one crumbles at its third pass.
#include "realm/items.h"

using enum PacketCode;

namespace {
struct Rock {
  u16 index;
  u8 kind;
  f32 x, z;
  u8 crumblesAt;  // stage; 0: never
  RealmItem yield;
};
const std::array kRocks{Rock{1, 0, 117, 127, 0, {.id = 7169, .durability = 4}},
                        Rock{2, 1, 131, 138, 3, {.id = 7172, .durability = 6}}};
constexpr u8 kStages = 5;

const Rock* rock(u16 index) {
  auto i = std::ranges::find(kRocks, index, &Rock::index);
  return i == kRocks.end() ? nullptr : &*i;
}
OutPacket& addRock(OutPacket& p, const Rock& r, u8 stage) {
  return p.AddUInt16(r.index).AddUInt8(r.kind).AddFloat(r.x).AddFloat(r.z).AddUInt8(stage);
}
void end(Peer& p, const Rock& r, u8 status) {  // it is gone; a new one grows in its place
  p.character->rocks.erase(r.index);
  p.send(OutPacket(MINING_STATUS).AddUInt16(r.index).AddUInt8(status));
  p.after(15, [&r](Peer& q) {
    OutPacket one(MINING_ZONE);
    q.send(addRock(one.AddBool(false), r, 0));
  });
}
void take(Peer& p, const Rock& r) {
  for (u8 i = 0; i < p.character->rocks[r.index]; ++i) takeItem(p, r.yield);
}
}  // namespace

void showRocks(Peer& p) {
  OutPacket all(MINING_ZONE);
  all.AddBool(true);
  for (auto& r : kRocks) addRock(all, r, p.character->rocks[r.index]);
  p.send(all);
}
void addMining(Realm& realm) {
  auto on = [&realm](PacketCode code, auto f) {
    realm.on(code, [f](Peer& p, InPacket& in) {
      if (auto* r = p.character ? rock(in.GetUInt16()) : nullptr) f(p, *r, p.character->rocks[r->index]);
    });
  };
  on(MINING_DATA, [](Peer& p, const Rock& r, u8 stage) {
    p.send(OutPacket(MINING_DATA)
               .AddUInt16(r.index)
               .AddUInt8(stage)
               .AddUInt8(1)
               .AddUInt16(r.yield.id)
               .AddInt32(r.yield.durability)
               .AddUInt16(0)
               .AddInt32(0)
               .AddUInt16(r.yield.id)
               .AddInt32(stage * r.yield.durability)
               .AddUInt8(kStages)
               .AddBool(false));
  });
  on(MINING_STATUS, [](Peer& p, const Rock& r, u8& stage) {
    if (++stage == r.crumblesAt) return end(p, r, 6);
    if (stage < kStages) return p.send(OutPacket(MINING_STATUS).AddUInt16(r.index).AddUInt8(stage));
    take(p, r);
    end(p, r, 5);
  });
  on(MINING_TAKE, [](Peer& p, const Rock& r, u8) {
    take(p, r);
    end(p, r, 7);
  });
}
