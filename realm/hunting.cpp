// Keeps what players have set for hunting and drinking by itself.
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

void sendHunting(Peer& p) {
  auto& c = *p.character;
  if (!c.hunting.empty()) {
    const std::span all(c.hunting);
    constexpr u16 offered[] = {24, 7181, 7183};
    OutPacket settings(AUTOATTACK_DATA);
    settings.AddArray(all.first(kSettings)).AddInt32(i32((all.size() - kSettings) / 2)).AddArray(all.subspan(kSettings));
    settings.AddInt32(i32(std::size(offered)));
    for (u16 item : offered) settings.AddUInt16(item);
    p.send(settings);
  }
  OutPacket potions(AUTO_POTION);
  for (u8 channel = 0; auto& values : c.autoPotion) potions.AddUInt8(channel++).AddArray(values);
  p.send(potions);
}
void addHunting(Realm& realm) {
  realm.on(AUTOATTACK_DATA, keepSettings);
  realm.on(AUTO_POTION, keepPotions);
  realm.on(AUTOATTACK_STATE, [](Peer&, InPacket&) {});  // hunting is the client's
  realm.on(AUTO_ATTACK_MANAGER, [](Peer& p, InPacket&) { p.send(OutPacket(AUTO_ATTACK_MANAGER).AddUInt8(2)); });
}
