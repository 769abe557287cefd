// The people of the town that one can talk to, and what they sell.
#include "items/item_kind.h"
#include "net/chained_flags.h"
#include "realm/items.h"
#include "realm/world.h"

using enum PacketCode;

namespace {
constexpr u16 item(u16 group, u16 index) { return u16(group * 512 + index); }
constexpr u16 kGold = CURRENCY_TYPE::ZEN;

// ---- Oda Ferrin's store, and Larkin Lightfoot's odd things
struct Goods {
  RealmItem item;
  i64 price;
};
const Goods kStore[] = {
    {{.id = item(14, 1), .durability = 1}, 120},
    {{.id = item(14, 4), .durability = 1}, 180},
    {{.id = item(14, 35), .durability = 1}, 260},
    {{.id = item(15, 0), .durability = 1}, 1500},
    {{.id = item(15, 3), .durability = 1}, 900},
    {{.id = item(0, 41), .durability = 100}, 3200},
    {{.id = item(0, 3), .durability = 60}, 24000},
    {{.id = item(6, 0), .durability = 50, .level = 2}, 18500},
    {{.id = item(11, 2), .durability = 40}, 12000},
    {{.id = item(4, 0), .durability = 48, .level = 1}, 21000},
    {{.id = item(8, 40), .durability = 80, .level = 7}, 4'000'000},
};
i64 soldFor(const RealmItem& i) { return 60 + 200 * i.level; }

void addOffer(OutPacket& list, size_t slot, const RealmItem& item, i64 price) {
  addRecord(list.AddUInt8(u8(slot)).AddUInt16(kGold).AddInt64(price), item);
}
void openStore(Peer& p) {
  OutPacket list(NPC_ITEM_LIST);
  list.AddUInt8(0).AddUInt8(u8(std::size(kStore)));
  for (size_t i = 0; i < std::size(kStore); ++i) addOffer(list, i, kStore[i].item, kStore[i].price);
  p.send(list);
}
void buy(Peer& p, InPacket& in) {
  enum Result : u8 { kBought, kImpossible, kTooExpensive, kBagFull, kGone };
  const size_t i = in.GetUInt8();
  auto result = !p.character                          ? kImpossible
                : i >= std::size(kStore)              ? kGone
                : p.character->gold < kStore[i].price ? kTooExpensive
                : takeItem(p, kStore[i].item)         ? kBought
                                                      : kBagFull;
  if (result == kBought) takeGold(p, -kStore[i].price);
  p.send(OutPacket(NPC_ITEM_BUY).AddUInt8(result));
}
void sell(Peer& p, InPacket& in) {
  const u8 storage = in.GetUInt8(), slot = in.GetUInt8();
  auto sold = p.character ? giveItem(p, slot) : std::nullopt;
  p.send(OutPacket(NPC_ITEM_SELL).AddUInt8(storage).AddUInt8(slot).AddUInt8(sold ? 0 : 1));
  if (!sold) return;
  takeGold(p, soldFor(*sold));
  p.character->sold.push_back(*sold);
}
void showSold(Peer& p, InPacket&) {
  if (!p.character) return;
  auto& all = p.character->sold;
  OutPacket list(ITEM_RECOVERY_LIST);
  list.AddUInt8(u8(all.size()));
  for (size_t i = 0; i < all.size(); ++i) addOffer(list, i, all[i], soldFor(all[i]) * 2);
  p.send(list);
}
void buyBack(Peer& p, InPacket& in) {
  enum Result : u8 { kBought, kGone, kTooExpensive, kBagFull };
  if (!p.character) return;
  auto& all = p.character->sold;
  const size_t i = in.GetUInt8();
  auto result = i >= all.size()                           ? kGone
                : p.character->gold < soldFor(all[i]) * 2 ? kTooExpensive
                : takeItem(p, all[i])                     ? kBought
                                                          : kBagFull;
  p.send(OutPacket(ITEM_RECOVERY_GET).AddUInt8(result).AddUInt8(u8(i)));
  if (result != kBought) return;
  takeGold(p, -soldFor(all[i]) * 2);
  all.erase(all.begin() + i64(i));
  InPacket again(u16(ITEM_RECOVERY_LIST), {});  // the others have other numbers now
  showSold(p, again);
}

struct Section {
  const char* name;
  std::vector<Goods> goods;
};
const std::vector<Section> kOddThings = {
    {"Everyday things",
     {{{.id = item(14, 0), .durability = 9}, 400},
      {{.id = item(14, 53), .durability = 1}, 6500},
      {{.id = item(14, 54), .durability = 1}, 2500},
      {{.id = item(14, 58), .durability = 1}, 1800},
      {{.id = item(14, 96), .durability = 1}, 4200},
      {{.id = item(14, 133), .durability = 5}, 9000},
      {{.id = item(15, 1), .durability = 1}, 12000},
      {{.id = item(15, 2), .durability = 1}, 800},
      {{.id = item(14, 113), .durability = 1}, 35000}}},
    {"Weapons", {{{.id = item(0, 10), .durability = 40, .level = 4}, 48000}, {{.id = item(5, 14), .durability = 40}, 52000}}},
    {"Armour", {{{.id = item(12, 49), .durability = 60}, 640000}, {{.id = item(7, 20), .durability = 50, .level = 3}, 30000}}},
    {"Stones and seeds",
     {{{.id = item(14, 13), .durability = 1}, 15000},
      {{.id = item(14, 14), .durability = 1}, 22000},
      {{.id = item(14, 16), .durability = 10}, 9000},
      {{.id = item(12, 60), .durability = 10}, 12000},
      {{.id = item(12, 221)}, 60000}}},
    {"Made of nothing", {}},
};
void openOddThings(Peer& p) {
  OutPacket all(VENDOR_EXTENSION_OPEN), goods(VENDOR_EXTENSION_OPEN);
  all.AddUInt8(u8(kOddThings.size()));
  i32 count = 0;
  for (u8 section = 0; auto& s : kOddThings) {
    all.AddUInt8(section).AddString(s.name);
    for (u8 slot = 0; auto& g : s.goods) {
      addRecord(goods.AddUInt8(section).AddUInt8(slot++), g.item).AddUInt16(kGold).AddInt64(g.price);
      ++count;
    }
    ++section;
  }
  p.send(all.AddInt32(count).AddArray(goods.Payload()));
}
void buyOddThing(Peer& p, InPacket& in) {
  enum Result : u8 { kBought, kGone, kTooExpensive, kBagFull };
  const size_t section = in.GetUInt8(), slot = in.GetUInt8();
  if (!p.character) return;
  auto answer = [&p](Result r) { p.send(OutPacket(VENDOR_EXTENSION_PURCHASE).AddUInt8(r)); };
  if (section >= kOddThings.size() || slot >= kOddThings[section].goods.size()) return answer(kGone);
  const Goods& goods = kOddThings[section].goods[slot];
  if (p.character->gold < goods.price) return answer(kTooExpensive);
  RealmItem bought = goods.item;
  bought.returnPrice = goods.price / 2;
  if (!takeItem(p, bought)) return answer(kBagFull);
  takeGold(p, -goods.price);
  answer(kBought);
}
void takeBack(Peer& p, InPacket& in) {
  enum Result : u8 { kReturned, kImpossible };
  const u8 slot = in.GetUInt8();
  if (!p.character) return;
  auto& bag = p.character->bag;
  const i64 price = bag.contains(slot) ? bag[slot].returnPrice : 0;
  if (price) {
    giveItem(p, slot);
    takeGold(p, price);
  }
  p.send(OutPacket(VENDOR_EXTENSION_REFUND).AddUInt8(slot).AddUInt8(price ? kReturned : kImpossible));
}
}  // namespace

void talkTo(Peer& p, u16 creature) {
  enum Window : u16 { kShop = 1, kWarehouse = 2, kTrainer = 8 };
  auto open = [&p](Window w) { p.send(OutPacket(NPC_TALK).AddUInt16(w)); };
  switch (creature) {
    case 229: return open(kShop), openStore(p);
    case 247: return open(kWarehouse), sendWarehouse(p);
    case 249: return open(kTrainer);
    case 257: return openOddThings(p);
    case 258: return openSeedMaster(p);
    case 371: return openMixer(p);
    case 372: return openTesseract(p);
    case 375: return openPetTrainer(p);
    default: return talkOfWars(p, creature);
  }
}

void addShops(Realm& realm) {
  realm.on(NPC_ITEM_BUY, buy);
  realm.on(NPC_ITEM_SELL, sell);
  realm.on(ITEM_RECOVERY_LIST, showSold);
  realm.on(ITEM_RECOVERY_GET, buyBack);
  realm.on(VENDOR_EXTENSION_PURCHASE, buyOddThing);
  realm.on(VENDOR_EXTENSION_REFUND, takeBack);
}
