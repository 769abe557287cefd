#include "realm/effects.h"

#include "realm/world.h"

using enum PacketCode;

namespace {
const RealmEffect* find(const Peer& p, u16 effect) {
  if (!p.character) return nullptr;
  auto e = p.character->effects.find(effect);
  return e != p.character->effects.end() && e->second.until > p.realm.now() ? &e->second : nullptr;
}
OutPacket& add(OutPacket& to, const Peer& p, const RealmEffect& e) {
  return to.AddFloat(e.strength).AddFloat(0).AddFloat(0).AddInt64(i64(e.until - p.realm.now())).AddInt32(0);
}
void showSpeed(Peer& p) {
  tellWorld(p, OutPacket(VIEWPORT_MOVEMENT_SPEED).AddUInt32(p.account->unitIndex()).AddFloat(speedOf(p)));
}
void endThoseThatAreOver(Peer& p) {
  if (!p.character) return;
  const bool wasFast = p.character->effects.contains(kLightFeet);
  const auto ended = std::erase_if(p.character->effects, [&](auto& e) {
    if (find(p, e.first)) return false;
    p.send(OutPacket(BUFF_UPDATE).AddUInt16(e.first).AddBool(true));
    tellWorld(p, OutPacket(VIEWPORT_BUFF_UPDATE).AddUInt32(p.account->unitIndex()).AddUInt16(e.first).AddBool(true));
    return true;
  });
  if (wasFast && !isUnder(p, kLightFeet)) showSpeed(p);
  if (ended) sendStats(p);
}
}  // namespace

bool isUnder(const Peer& p, Effect effect) { return find(p, effect); }
f32 gainBy(const Peer& p, Effect effect) {
  auto* e = find(p, effect);
  return e ? e->strength : 0;
}
f32 speedOf(const Peer& p) { return kRunning * (1 + gainBy(p, kLightFeet) / 100); }
void giveEffect(Peer& p, Effect effect, f32 strength, f64 seconds) {
  auto& e = p.character->effects[effect];
  e = {.strength = strength, .until = std::max(e.until, p.realm.now()) + seconds};
  OutPacket own(BUFF_UPDATE);
  p.send(add(own.AddUInt16(effect).AddBool(false), p, e));
  tellWorld(p, OutPacket(VIEWPORT_BUFF_UPDATE).AddUInt32(p.account->unitIndex()).AddUInt16(effect).AddBool(false));
  if (effect == kLightFeet) showSpeed(p);
  sendStats(p);
  p.after(e.until - p.realm.now(), endThoseThatAreOver);
}
void showEffects(Peer& p) {
  auto& all = p.character->effects;
  std::erase_if(all, [&](auto& e) { return !find(p, e.first); });
  OutPacket list(BUFF_LIST);
  list.AddUInt8(u8(all.size()));
  for (auto& [id, e] : all) {
    add(list.AddUInt16(id), p, e);
    p.after(e.until - p.realm.now(), endThoseThatAreOver);
  }
  p.send(list);
}
