// Keeps what players have set for hunting and drinking by itself, and has a log of their hunting.
#include "realm/realm.h"

using enum PacketCode;

static constexpr size_t kSettings = 56;  // bytes before the items to pick up

static void keepSettings(Peer& p, InPacket& in) {
  if (p.character && in.Payload().size() >= kSettings) p.character->hunting = in.Payload();
}
static void keepPotions(Peer& p, InPacket& in) {
  const u8 channel = in.GetUInt8();
  if (!p.character || channel >= p.character->autoPotion.size()) return;
  for (u8& value : p.character->autoPotion[channel]) value = in.GetUInt8();
}

// ---- the log: every player has the same May behind them
static void sendLog(Peer& p, InPacket& in) { p.send(OutPacket(HUNTING_LOG).AddUInt8(0).AddUInt32(in.GetUInt32()).AddBool(true)); }
static void sendLogMaps(Peer& p, InPacket&) {
  p.send(OutPacket(HUNTING_LOG_MAPS).AddInt32(3).AddUInt16(0).AddUInt16(1).AddUInt16(2));
}
static void sendLogOfMap(Peer& p, InPacket& in) {
  constexpr u8 days = 31, today = 19;
  const u32 player = in.GetUInt32();
  const u16 map = in.GetUInt16();
  OutPacket log(HUNTING_LOG_GET_MAP);
  log.AddUInt8(0).AddUInt32(player).AddUInt16(map).AddUInt8(days).AddUInt16(2026).AddUInt8(5).AddUInt8(today);
  for (u8 day = 1; day <= today; ++day) {
    const i32 seconds = 1800 + (day * 7 + map * 5) % 11 * 900;
    if (day % 6 == 0) continue;  // a day off
    log.AddUInt8(day).AddUInt32(195u + day).AddInt32(seconds);
    log.AddInt64(seconds * (900 + day * 20)).AddInt64(seconds * 120).AddInt64(seconds * (day % 4) * 15);
    log.AddInt32(seconds / 9).AddInt64(i64(seconds) * 4200);
  }
  p.send(log);
}

static Bytes firstSettings() {  // of somebody who has changed none
  constexpr u32 everything = 1, plainAttack = 0x10000;
  OutPacket p(AUTOATTACK_DATA);
  for (u8 number : {7, 2, 0, 50, 50, 50, 50, 50, 7}) p.AddUInt8(number);
  p.AddUInt32(everything);
  for (i32 skill = 0; skill < 9; ++skill) p.AddUInt16(0);  // and how long each waits
  p.AddUInt32(plainAttack);
  for (u16 none : {0, 0xFFFF})  // skills and things that help
    for (i32 place = 0; place < 5; ++place) p.AddUInt16(none);
  p.AddUInt8(0);
  return p.Payload();
}
void sendHunting(Peer& p) {
  auto& c = *p.character;
  if (c.hunting.empty()) c.hunting = firstSettings();
  const std::span all(c.hunting);
  constexpr u16 offered[] = {24, 7181, 7183};
  OutPacket settings(AUTOATTACK_DATA);
  settings.AddArray(all.first(kSettings)).AddInt32(i32((all.size() - kSettings) / 2)).AddArray(all.subspan(kSettings));
  settings.AddInt32(i32(std::size(offered)));
  for (u16 item : offered) settings.AddUInt16(item);
  p.send(settings);
  OutPacket potions(AUTO_POTION);
  for (u8 channel = 0; auto& values : c.autoPotion) potions.AddUInt8(channel++).AddArray(values);
  p.send(potions);
}
void addHunting(Realm& realm) {
  realm.on(AUTOATTACK_DATA, keepSettings);
  realm.on(AUTO_POTION, keepPotions);
  realm.on(HUNTING_LOG, sendLog);
  realm.on(HUNTING_LOG_PRIVACY, [](Peer&, InPacket&) {});
  realm.on(HUNTING_LOG_MAPS, sendLogMaps);
  realm.on(HUNTING_LOG_GET_MAP, sendLogOfMap);
  realm.on(AUTOATTACK_STATE, [](Peer&, InPacket&) {});  // hunting is the client's
  realm.on(AUTO_ATTACK_MANAGER, [](Peer& p, InPacket&) { p.send(OutPacket(AUTO_ATTACK_MANAGER).AddUInt8(0)); });
}
