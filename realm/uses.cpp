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
Result open(Peer& p, Exchange opened, const Chest& chest) {
  OutPacket found(GENERIC_WINDOW_REWARDS);
  found.AddInt32(i32(chest.things.size()));
  for (auto& thing : chest.things) {
    opened.comes.push_back(p.realm.tables.fresh(thing.id, u16(roll(thing.least, thing.most))));
    addRecord(found, opened.comes.back());
  }
  if (exchange(p, opened) == Missing::Nothing) return p.send(found), kUsed;
  constexpr i32 kItem = 871, kBagIsFull = 870;  // texts
  return p.send(OutPacket(MESSAGE_BOX_ID).AddInt32(kItem).AddInt32(kBagIsFull)), kTold;
}
Result goBack(Peer& p, const Exchange& used) {
  if (p.arena) return kNotHere;
  const auto to = p.character->leftFrom;
  if (!to || exchange(p, used) != Missing::Nothing) return kNotNow;
  return arrive(p, to->world, to->x, to->z), kUsed;
}
Result use(Peer& p, u16 id, const Exchange& used) {
  if (p.character->powers[kLife] <= 0) return kNotNow;
  if (auto* chest = p.realm.tables.chest(id)) return open(p, used, *chest);
  if (id == kWayFeather) return goBack(p, used);
  if (isFruit(id)) return eatFruit(p, used, id == kLoweringFruit) ? kUsed : kTold;
  if (isPotion(id) && !draughtsThatHelp(p, id)) return kTold;
  auto* s = scroll(id);
  if ((!s && !isPotion(id)) || exchange(p, used) != Missing::Nothing) return kNotNow;
  if (s) giveEffect(p, s->effect, s->strength, s->seconds);
  else drink(p, id);
  return kUsed;
}

void useOne(Peer& p, InPacket& in) {
  const u8 storage = in.GetUInt8(), slot = in.GetUInt8();
  auto* item = itemAt(p, storage, slot);
  const u16 id = item ? item->id : u16(0xFFFF);
  const Result result = item ? use(p, id, {.goes = {{storage, slot, 1}}}) : kNotNow;
  OutPacket answer(ITEM_USE);
  answer.AddUInt8(storage).AddUInt8(slot).AddUInt8(result);
  p.send(result == kUsed ? answer.AddUInt16(id) : answer);
}
void useSeveral(Peer& p, InPacket& in) {  // as many as do any good
  const u8 storage = in.GetUInt8(), slot = in.GetUInt8();
  const i32 amount = in.GetUInt16();
  auto* item = itemAt(p, storage, slot);
  const u16 id = item ? item->id : u16(0xFFFF);
  const bool may = isPotion(id) && amount <= countOf(*item) && p.character->powers[kLife] > 0;
  const i32 drunk = may ? std::min(amount, draughtsThatHelp(p, id)) : 0;
  const bool used = drunk > 0 && exchange(p, {.goes = {{storage, slot, drunk}}}) == Missing::Nothing;
  for (i32 i = 0; used && i < drunk; ++i) drink(p, id);
  OutPacket answer(ITEM_MULTIUSE);
  answer.AddUInt8(storage).AddUInt8(slot).AddUInt8(used ? kUsed : kTold);
  p.send(used ? answer.AddUInt16(id) : answer);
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
