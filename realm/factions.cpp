// The roads that the Reedfolk and the Cairnfolk offer, each to whoever talks of them.
#include "realm/items.h"
#include "realm/world.h"

using enum PacketCode;

namespace {
struct Road {
  u16 id;
  const char* name;
  i64 price;
  i32 level;
  u16 world;
  f32 x, z;
  u32 flags;  // 1: nobody fights there
};
constexpr Road kRoads[2][3] = {{{1, "Ferry landing", 0, 1, 0, 165, 131, 0},
                                {2, "Hare Meadow", 500, 10, 0, 155, 105, 0},
                                {3, "The long ford", 900, 40, 2, 128, 120, 1}},
                               {{4, "Hill gate", 0, 1, 0, 124.5f, 130.5f, 0},
                                {5, "The cairns", 700, 30, 2, 128, 120, 0},
                                {6, "Winter road", 90'000, 250, 2, 131, 116, 0}}};

void showRoads(Peer& p, InPacket& in) {
  OutPacket list(FACTION_WARP_LIST);
  for (auto& r : kRoads[in.GetUInt16() % std::size(kRoads)])
    list.AddUInt16(r.id)
        .AddString(r.name)
        .AddInt64(r.price)
        .AddInt32(r.level)
        .AddUInt8(0)
        .AddUInt16(r.world)
        .AddUInt8(0)
        .AddUInt32(r.flags)
        .AddBool(true);
  p.send(list);
}
void travel(Peer& p, InPacket& in) {
  const u16 id = in.GetUInt16();
  if (!p.character) return;
  for (auto& people : kRoads)
    for (auto& r : people) {
      if (r.id != id) continue;
      if (p.character->level < r.level) return tell(p, str("The road is closed to you until level ", r.level, "."));
      if (p.character->gold < r.price) return tell(p, str("The way costs ", r.price, " gold."));
      if (r.price) takeGold(p, -r.price);
      return arrive(p, r.world, r.x, r.z);
    }
}
}  // namespace

void addFactions(Realm& realm) {
  realm.on(WARP_LIST, showRoads);
  realm.on(FACTION_WARP, travel);
}
