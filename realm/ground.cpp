// What lies and stands around Ringwell Square for everybody: things to pick up, and one to be used.
#include "realm/items.h"
#include "realm/world.h"

using enum PacketCode;

namespace {
constexpr RealmLying kForNewcomers[] = {
    {{.id = 7169, .durability = 5}, 131, 123, 0},  {{.id = 7168, .durability = 3}, 129, 121, 1}, {{.id = 7183}, 126, 122, 0, 40},
    {{.id = 3584, .durability = 24}, 122, 125, 1}, {{.id = 7172, .durability = 5}, 133, 126, 0},
};
constexpr u32 kFirstItem = 500000, kStand = 600000;
constexpr f64 kLiesFor = 60;            // seconds
constexpr f32 kComes = 10, kGoes = 13;  // tiles; hunters pick up what lies within eight

f32 distanceTo(const Peer& p, const RealmLying& l) { return std::hypot(p.character->x - l.x, p.character->z - l.z); }
void showLying(Peer& to, u32 index, bool falls) {
  const auto& l = to.realm.state.lying[index];
  to.lying.insert(index);
  OutPacket p(VIEWPORT_ITEM);
  p.AddUInt32(index).AddFloat(l.x).AddFloat(l.z).AddBool(falls);
  to.send(addRecord(p, l.item, l.amount).AddUInt8(l.shine));
}
void take(Peer& p, InPacket& in) {
  enum Result : u8 { kTaken, kFull = 3, kGone = 4 };
  const u32 index = in.GetUInt32();
  auto& all = p.realm.state.lying;
  if (!p.character || !all.contains(index) || p.character->picked.contains(index))
    return p.send(OutPacket(ITEM_LOOT).AddUInt8(kGone));
  const RealmLying l = all[index];
  if (l.amount) giveGold(p, l.amount);
  else if (exchange(p, {.comes = {l.item}}) != Missing::Nothing) return p.send(OutPacket(ITEM_LOOT).AddUInt8(kFull));
  p.send(OutPacket(ITEM_LOOT).AddUInt8(kTaken).AddUInt32(index));
  tellGain(p, l.item, l.amount);
  p.lying.erase(index);
  if (!l.until) return void(p.character->picked.insert(index));
  all.erase(index);
  for (auto& other : std::vector(p.realm.peers)) lookAtGround(*other);
}
void use(Peer& p, InPacket& in) {
  u32 index = in.GetUInt32();
  constexpr i32 kQuestion = 200171;
  if (in.GetUInt8() == 0) p.send(OutPacket(OBJECT_INTERACT).AddUInt8(0).AddUInt32(index).AddUInt8(0).AddInt32(kQuestion));
}
}  // namespace

void layDown(Peer& near, RealmItem item, i64 amount, f32 x, f32 z) {
  constexpr u8 kGlows = 1;
  auto& all = near.realm.state.lying;
  const u32 index = all.empty() ? kFirstItem : all.rbegin()->first + 1;
  const auto& lies = all[index] = {item, x, z, item.luck || item.excellent ? kGlows : u8(0), amount, near.realm.now() + kLiesFor};
  for (auto& peer : std::vector(near.realm.peers))
    if (peer->character && peer->character->world == 0 && distanceTo(*peer, lies) < kComes) showLying(*peer, index, true);
}
void lookAtGround(Peer& p) {
  if (!p.character || p.character->world != 0) return;
  auto& all = p.realm.state.lying;
  std::erase_if(all, [&](auto& l) { return l.second.until && l.second.until <= p.realm.now(); });
  std::erase_if(p.lying, [&](u32 index) {
    const bool stays = all.contains(index) && distanceTo(p, all[index]) <= kGoes;
    if (!stays) p.send(OutPacket(VIEWPORT_REMOVE).AddUInt8(1).AddUInt32(index));
    return !stays;
  });
  for (auto& [index, l] : all)
    if (!p.lying.contains(index) && !p.character->picked.contains(index) && distanceTo(p, l) < kComes) showLying(p, index, false);
}
void forgetGround(Peer& p) {
  for (u32 index : std::exchange(p.lying, {})) p.send(OutPacket(VIEWPORT_REMOVE).AddUInt8(1).AddUInt32(index));
  p.send(OutPacket(OBJECT_VIEWPORT).AddUInt32(kStand).AddBool(false));
}
void showGround(Peer& to) {
  to.lying.clear();
  lookAtGround(to);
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
  for (u32 i = 0; i < std::size(kForNewcomers); ++i) realm.state.lying[kFirstItem + i] = kForNewcomers[i];
  realm.on(ITEM_LOOT, take);
  realm.on(OBJECT_INTERACT, use);
}
