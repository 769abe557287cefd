// Two rocks in the town, for whoever wears a pickaxe. The first gives all it has; the other one crumbles at its third pass. A
// neighbour goes to the rock that the player isn't at: whoever makes the last pass has what is in it.
#include "realm/items.h"
#include "realm/world.h"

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
  if (p.rivalAt == r.index) p.rivalAt = 0;
  p.character->rocks.erase(r.index);
  p.send(OutPacket(MINING_STATUS).AddUInt16(r.index).AddUInt8(status));
  p.after(15, [&r](Peer& q) {
    OutPacket one(MINING_ZONE);
    if (q.character->world == 0) q.send(addRock(one.AddBool(false), r, 0));
  });
}
void take(Peer& p, const Rock& r) {
  const u8 stage = p.character->rocks[r.index];
  if (!stage) return;
  const RealmItem found = p.realm.tables.fresh(r.yield.id, u16(stage * r.yield.durability));
  if (giveOwed(p, found)) tellGain(p, found);
}

// ---- the neighbour
constexpr u32 kRival = kFirstNeighbour + 3;
void swing(Peer& p, const Rock& r) {
  constexpr u16 kMining = 1;
  constexpr f64 kPass = 8;  // seconds
  constexpr u8 kNobodys = 7;
  tellWorld(p, OutPacket(ACTION).AddUInt32(kRival).AddUInt16(kMining).AddFloat(90).AddUInt32(0));
  p.after(kPass, [&r](Peer& q) {
    if (q.rivalAt != r.index || !q.character) return;  // somebody else has it
    if (q.character->world != 0) return void(q.rivalAt = 0);
    const u8 stage = ++q.character->rocks[r.index];
    if (stage < kStages) {
      OutPacket one(MINING_ZONE);  // it would end a pass of the player's
      if (q.minesAt != r.index) q.send(addRock(one.AddBool(false), r, stage));
      return swing(q, r);
    }
    end(q, r, kNobodys);
    q.send(OutPacket(TALK).AddUInt8(0).AddUInt32(kRival).AddString(neighbourName(kRival)).AddString(inWords(q, 205315)));
  });
}
void compete(Peer& p, const Rock& notAt) {
  constexpr f64 kOnHerWay = 4;
  const Rock& r = kRocks[0].index == notAt.index ? kRocks[1] : kRocks[0];
  p.minesAt = notAt.index;
  if (p.rivalAt) return;
  p.rivalAt = r.index;
  tellWorld(p, OutPacket(WALK).AddUInt32(kRival).AddUInt8(1).AddFloat(r.x - 1).AddFloat(r.z));
  p.after(kOnHerWay, [&r](Peer& q) { swing(q, r); });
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
    compete(p, r);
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
