// What lies and stands around Ringwell Square for everybody: things to pick up, and one to be used.
#include "realm/items.h"

using enum PacketCode;

namespace {
struct Lying {
  RealmItem item;
  f32 x, z;
  u8 shine;        // 1 glows, 2 sparkles
  i64 amount = 0;  // of coins
};
constexpr Lying kLying[] = {
    {{.id = 24, .level = 7, .excellent = 1}, 131, 123, 3},  {{.id = 7181}, 129, 121, 1}, {{.id = 7183}, 126, 122, 0, 1250},
    {{.id = 3585, .level = 9, .ancient = 17}, 122, 125, 1}, {{.id = 7170}, 133, 126, 0}, {{.id = 6146, .level = 3}, 135, 122, 0},
};
constexpr u32 kFirstItem = 500000, kStand = 600000;
constexpr f64 kBackAfter = 10;  // seconds

void showItem(Peer& to, u32 which, bool falls) {
  const Lying& l = kLying[which];
  OutPacket p(VIEWPORT_ITEM);
  p.AddUInt32(kFirstItem + which).AddFloat(l.x).AddFloat(l.z).AddBool(falls);
  to.send(addRecord(p, l.item, l.amount).AddUInt8(l.shine));
}
void take(Peer& p, InPacket& in) {
  u32 index = in.GetUInt32(), which = index - kFirstItem;
  if (!p.character || which >= std::size(kLying)) return p.send(OutPacket(ITEM_LOOT).AddUInt8(4));
  const Lying& l = kLying[which];
  constexpr u8 kFull = 3;
  if (l.amount) takeGold(p, l.amount);
  else if (!takeItem(p, l.item)) return p.send(OutPacket(ITEM_LOOT).AddUInt8(kFull));
  p.send(OutPacket(ITEM_LOOT).AddUInt8(0).AddUInt32(index));
  p.after(kBackAfter, [which](Peer& later) { showItem(later, which, true); });
}
void use(Peer& p, InPacket& in) {
  u32 index = in.GetUInt32();
  constexpr i32 kQuestion = 200171;
  if (in.GetUInt8() == 0) p.send(OutPacket(OBJECT_INTERACT).AddUInt8(0).AddUInt32(index).AddUInt8(0).AddInt32(kQuestion));
}
}  // namespace

void showGround(Peer& to) {
  for (u32 i = 0; i < std::size(kLying); ++i) showItem(to, i, false);
  to.send(OutPacket(OBJECT_VIEWPORT)
              .AddUInt32(kStand)
              .AddBool(true)
              .AddUInt16(1)
              .AddBool(true)
              .AddFloat(120)
              .AddFloat(127)
              .AddFloat(90));
}
void addGround(Realm& realm) {
  realm.on(ITEM_LOOT, take);
  realm.on(OBJECT_INTERACT, use);
}
