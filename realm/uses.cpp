// What comes of using a thing: salves and fruits are taken, chests are opened, scrolls and feathers read and waved.
#include "realm/effects.h"
#include "realm/fights.h"
#include "realm/items.h"

using enum PacketCode;

namespace {
enum Result : u8 { kUsed, kTold, kNotNow, kNotHere = 4 };
constexpr u16 kRaisingFruit = 7228, kLoweringFruit = 7229, kWayFeather = 7683;

bool isFruit(u16 id) { return id == kRaisingFruit || id == kLoweringFruit; }
struct Scroll {
  u16 id;
  Effect effect;
  f32 strength;
  f64 seconds;
};
constexpr Scroll kScrolls[] = {{7680, kLightFeet, 25, 900}, {7681, kOathOfGrowth, 50, 86400}, {7682, kWayHome, 0, 3600}};
const Scroll* scroll(u16 id) {
  auto* s = std::ranges::find(kScrolls, id, &Scroll::id);
  return s == std::end(kScrolls) ? nullptr : s;
}
Result open(Peer& p, const Chest& chest) {
  if (!hasRoom(p, i32(chest.things.size()))) {
    constexpr i32 kItem = 871, kBagIsFull = 870;  // texts
    return p.send(OutPacket(MESSAGE_BOX_ID).AddInt32(kItem).AddInt32(kBagIsFull)), kTold;
  }
  OutPacket found(GENERIC_WINDOW_REWARDS);
  found.AddInt32(i32(chest.things.size()));
  for (auto& thing : chest.things) {
    const RealmItem item = p.realm.tables.fresh(thing.id, u16(roll(thing.least, thing.most)));
    takeItem(p, item);
    addRecord(found, item);
  }
  return p.send(found), kUsed;
}
Result goBack(Peer& p) {
  if (p.arena) return kNotHere;
  const auto to = p.character->leftFrom;
  return to ? arrive(p, to->world, to->x, to->z), kUsed : kNotNow;
}
Result use(Peer& p, u16 id) {
  if (p.character->powers[kLife] <= 0) return kNotNow;
  if (isPotion(id)) return drink(p, id), kUsed;
  if (isFruit(id)) return eatFruit(p, id == kLoweringFruit), kUsed;
  if (auto* chest = p.realm.tables.chest(id)) return open(p, *chest);
  if (auto* s = scroll(id)) return giveEffect(p, s->effect, s->strength, s->seconds), kUsed;
  return id == kWayFeather ? goBack(p) : kNotNow;
}

void useOne(Peer& p, InPacket& in) {
  const u8 storage = in.GetUInt8(), slot = in.GetUInt8();
  auto* item = itemAt(p, storage, slot);
  const u16 id = item ? item->id : u16(0xFFFF);
  const Result result = item ? use(p, id) : kNotNow;
  OutPacket answer(ITEM_USE);
  answer.AddUInt8(storage).AddUInt8(slot).AddUInt8(result);
  p.send(result == kUsed ? answer.AddUInt16(id) : answer);
  if (result == kUsed) spend(p, storage, slot, 1);
}
void useSeveral(Peer& p, InPacket& in) {
  const u8 storage = in.GetUInt8(), slot = in.GetUInt8();
  const u16 amount = in.GetUInt16();
  auto* item = itemAt(p, storage, slot);
  const bool possible = item && isPotion(item->id) && amount && amount <= item->durability;
  OutPacket answer(ITEM_MULTIUSE);
  answer.AddUInt8(storage).AddUInt8(slot).AddUInt8(possible ? kUsed : kNotNow);
  if (!possible) return p.send(answer);
  p.send(answer.AddUInt16(item->id));
  for (u16 i = 0; i < std::min<u16>(amount, 5); ++i) drink(p, item->id);  // nobody holds more
  spend(p, storage, slot, amount);
}
}  // namespace

bool isPotion(u16 id) {
  constexpr u16 first = 14 * 512;
  return (id >= first && id <= first + 6) || (id >= first + 35 && id <= first + 40) || id == 7238 || id == 7239 || id == 7301;
}
bool isUsable(u16 id) {
  constexpr u16 kPassage = 7186, kNameSlip = 7222, kClassTicket = 7223, kFirstLight = 7226;  // their windows ask for more
  for (u16 letter : {kPassage, kNameSlip, kClassTicket, kFirstLight})
    if (id == letter) return true;
  return isPotion(id) || isFruit(id) || scroll(id) || id == kWayFeather || RealmTables::Get().chest(id);
}

void addUses(Realm& realm) {
  realm.on(ITEM_USE, useOne);
  realm.on(ITEM_MULTIUSE, useSeveral);
}
