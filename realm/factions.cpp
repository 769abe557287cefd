// The roads that the Reedfolk and the Cairnfolk offer, each to whoever talks of them.
#include "realm/items.h"
#include "realm/world.h"

using enum PacketCode;

namespace {
constexpr u16 kEach = 3;  // roads of a people; their numbers go on from one to the next
constexpr Road kRoads[][kEach] = {
    {{0, 165, 131, 0, 1, 0, 205500}, {0, 152, 101, 500, 10, 0, 205501}, {2, 128, 120, 900, 40, 1, 205502}},
    {{0, 124.5f, 130.5f, 0, 1, 0, 205503}, {2, 128, 120, 700, 30, 0, 205504}, {2, 131, 116, 90'000, 250, 0, 205505}}};

void showRoads(Peer& p, InPacket& in) {
  const u16 people = in.GetUInt16() % std::size(kRoads);
  OutPacket list(FACTION_WARP_LIST);
  for (u16 id = people * kEach; auto& r : kRoads[people]) addRoad(list, p, ++id, r);
  p.send(list);
}
void travel(Peer& p, InPacket& in) {
  const size_t road = size_t(in.GetUInt16()) - 1;
  if (p.character && road < std::size(kRoads) * kEach) travelOn(p, kRoads[road / kEach][road % kEach]);
}
}  // namespace

void addFactions(Realm& realm) {
  realm.on(WARP_LIST, showRoads);
  realm.on(FACTION_WARP, travel);
}
