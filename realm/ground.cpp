// What lies and stands around Ringwell Square for everybody: things to pick up, and one to be used.
#include "realm/items.h"

using enum PacketCode;

namespace {
struct Lying {
  u16 item;
  f32 x, z;
  u8 level, excellent, ancient;
  i64 amount;  // of coins; else 0
  u8 shine;    // 1 glows, 2 sparkles
};
constexpr Lying kLying[] = {
    {24, 131, 123, 7, 1, 0, 0, 3},    {7181, 129, 121, 0, 0, 0, 0, 1}, {7183, 126, 122, 0, 0, 0, 1250, 0},
    {3585, 122, 125, 9, 0, 17, 0, 1}, {7170, 133, 126, 0, 0, 0, 0, 0}, {6146, 135, 122, 3, 0, 0, 0, 0},
};
constexpr u32 kFirstItem = 500000, kStand = 600000;
constexpr f64 kBackAfter = 10;  // seconds

void addItem(OutPacket& p, const Lying& l) {
  p.AddUInt16(l.item).AddUInt8(l.level).AddUInt16(1).AddUInt8(0).AddUInt8(0).AddUInt8(l.excellent).AddUInt8(l.ancient);
  for (u8 v : {0, 0, 255}) p.AddUInt8(v);
  if (l.amount) p.AddUInt8(1).AddUInt8(1).AddUInt32(4).AddInt64(l.amount);  // one word of flags: it has an amount
  else p.AddUInt8(0);
  for (u8 v : {0, 0, 0, 255, 0, 0, 0, 0, 0}) p.AddUInt8(v);
}
void showItem(Peer& to, u32 which, bool falls) {
  const Lying& l = kLying[which];
  OutPacket p(VIEWPORT_ITEM);
  p.AddUInt32(kFirstItem + which).AddFloat(l.x).AddFloat(l.z).AddBool(falls);
  addItem(p, l);
  to.send(p.AddUInt8(l.shine));
}
void take(Peer& p, InPacket& in) {
  u32 index = in.GetUInt32(), which = index - kFirstItem;
  if (!p.character || which >= std::size(kLying)) return p.send(OutPacket(ITEM_LOOT).AddUInt8(4));
  const Lying& l = kLying[which];
  constexpr u8 kFull = 3;
  if (l.amount) takeGold(p, l.amount);
  else if (!takeItem(p, {.id = l.item, .level = l.level, .excellent = l.excellent, .ancient = l.ancient}))
    return p.send(OutPacket(ITEM_LOOT).AddUInt8(kFull));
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
