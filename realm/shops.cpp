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
    {{.id = item(14, 1), .durability = 5}, 60},     {{.id = item(14, 2), .durability = 5}, 240},
    {{.id = item(14, 3), .durability = 5}, 700},    {{.id = item(14, 4), .durability = 5}, 80},
    {{.id = item(14, 5), .durability = 5}, 300},    {{.id = item(14, 35), .durability = 5}, 260},
    {{.id = item(15, 0), .durability = 1}, 1500},   {{.id = item(15, 3), .durability = 1}, 900},
    {{.id = item(0, 41), .durability = 100}, 3200}, {{.id = item(4, 15), .durability = 250}, 50},
    {{.id = item(13, 5), .durability = 250}, 900},
};
i64 soldFor(const Peer& p, const RealmItem& i) { return priceOf(p.realm.tables, i) / 3; }

std::vector<Goods> storeFor(const Peer& p) {  // what this class needs, then all that it can wear up to the last tier
  constexpr i32 kAnyLevel = 400;
  std::vector<Goods> all;
  const u8 classByte = p.character->classId;
  for (auto& g : kStore)
    if (auto* facts = p.realm.tables.item(g.item.id); facts && facts->isFor(classByte, kAnyLevel)) all.push_back(g);
  auto gear = p.realm.tables.gearFor(classByte, kAnyLevel);
  std::ranges::stable_sort(gear, {}, &ItemFacts::level);
  for (auto* g : gear) {
    const RealmItem offered{.id = g->id, .durability = g->durability};
    all.push_back({offered, priceOf(p.realm.tables, offered)});
  }
  return all;
}

[[nodiscard]] Missing pay(Peer& p, const RealmItem& item, i64 price) {
  return exchange(p, {.comes = {item}, .money = {{Purse::Gold, -price}}});
}
void addOffer(OutPacket& list, size_t slot, const RealmItem& item, i64 price) {
  addRecord(list.AddUInt8(u8(slot)).AddUInt16(kGold).AddInt64(price), item);
}
void openStore(Peer& p) {
  const auto all = storeFor(p);
  OutPacket list(NPC_ITEM_LIST);
  list.AddUInt8(0).AddUInt8(u8(all.size()));
  for (size_t i = 0; i < all.size(); ++i) addOffer(list, i, all[i].item, all[i].price);
  p.send(list);
  showPrices(p);
}
void buy(Peer& p, InPacket& in) {
  enum Result : u8 { kBought, kImpossible, kTooExpensive, kBagFull, kGone };
  if (!p.character) return p.send(OutPacket(NPC_ITEM_BUY).AddUInt8(kImpossible));
  const size_t i = in.GetUInt8();
  const auto all = storeFor(p);
  const Result result =
      i < all.size() ? codeFor(pay(p, all[i].item, all[i].price), {kBought, kTooExpensive, kImpossible, kBagFull}) : kGone;
  p.send(OutPacket(NPC_ITEM_BUY).AddUInt8(result));
  showPrices(p);
}
void sell(Peer& p, InPacket& in) {
  const u8 storage = in.GetUInt8(), slot = in.GetUInt8();
  const auto* there = itemAt(p, kBag, slot);
  const RealmItem item = there ? *there : RealmItem();
  const bool sold =
      there && exchange(p, {.goes = {{kBag, slot}}, .money = {{Purse::Gold, soldFor(p, item)}}}) == Missing::Nothing;
  if (sold) {
    constexpr size_t kRemembered = 60;
    auto& all = p.character->sold;
    all.push_back(item);
    if (all.size() > kRemembered) all.erase(all.begin());
  }
  p.send(OutPacket(NPC_ITEM_SELL).AddUInt8(storage).AddUInt8(slot).AddUInt8(!sold));
}
void showSold(Peer& p, InPacket&) {
  if (!p.character) return;
  auto& all = p.character->sold;
  OutPacket list(ITEM_RECOVERY_LIST);
  list.AddUInt8(u8(all.size()));
  for (size_t i = 0; i < all.size(); ++i) addOffer(list, i, all[i], soldFor(p, all[i]) * 2);
  p.send(list);
}
void buyBack(Peer& p, InPacket& in) {
  enum Result : u8 { kBought, kGone, kTooExpensive, kBagFull };
  if (!p.character) return;
  auto& all = p.character->sold;
  const size_t i = in.GetUInt8();
  const Result result =
      i < all.size() ? codeFor(pay(p, all[i], soldFor(p, all[i]) * 2), {kBought, kTooExpensive, kGone, kBagFull}) : kGone;
  p.send(OutPacket(ITEM_RECOVERY_GET).AddUInt8(result).AddUInt8(u8(i)));
  if (result != kBought) return;
  all.erase(all.begin() + i64(i));
  InPacket again(u16(ITEM_RECOVERY_LIST), {});  // the others have other numbers now
  showSold(p, again);
}

struct Section {
  i32 name;  // a text
  std::vector<Goods> goods;
};
const std::vector<Section> kOddThings = {
    {205375,
     {{{.id = item(14, 0), .durability = 9}, 400},
      {{.id = item(14, 53), .durability = 1}, 6500},
      {{.id = item(14, 54), .durability = 1}, 2500},
      {{.id = item(14, 58), .durability = 1}, 1800},
      {{.id = item(14, 18), .durability = 1}, 30000},
      {{.id = item(14, 96), .durability = 1}, 4200},
      {{.id = item(14, 133), .durability = 5}, 9000},
      {{.id = item(15, 1), .durability = 1}, 12000},
      {{.id = item(15, 2), .durability = 1}, 800},
      {{.id = item(14, 113), .durability = 1}, 35000},
      {{.id = item(14, 60), .durability = 3}, 12000},
      {{.id = item(14, 61), .durability = 3}, 6000},
      {{.id = item(13, 10), .durability = 100}, 9000}}},
    {205376,
     {{{.id = item(0, 10), .durability = 46, .level = 4}, 48000},
      {{.id = item(5, 14), .durability = 44}, 52000},
      {{.id = item(14, 210)}, 16000}}},
    {205377,
     {{{.id = item(12, 49), .durability = 200}, 640000},
      {{.id = item(7, 20), .durability = 43, .level = 3}, 30000},
      {{.id = item(8, 40), .durability = 105, .excellent = 9}, 24000},
      {{.id = item(13, 450), .durability = 100, .options = {.earring = {{1, 10}, {30, 70}}}}, 18000}}},
    {205378,
     {{{.id = item(14, 13), .durability = 1}, 15000},
      {{.id = item(14, 14), .durability = 1}, 22000},
      {{.id = item(14, 16), .durability = 10}, 9000},
      {{.id = item(12, 60), .durability = 10}, 12000},
      {{.id = item(14, 41), .durability = 5}, 8000},
      {{.id = item(14, 42), .durability = 5}, 11000},
      {{.id = item(12, 221)}, 60000}}},
    {205379,
     {{{.id = item(13, 240), .durability = 10}, 3000},
      {{.id = item(13, 211), .durability = 1}, 20000},
      {{.id = item(13, 380), .durability = 255, .mountOptions = {1, 2}}, 28000}}},
};
void openOddThings(Peer& p) {
  OutPacket all(VENDOR_EXTENSION_OPEN), goods(VENDOR_EXTENSION_OPEN);
  all.AddUInt8(u8(kOddThings.size()));
  i32 count = 0;
  for (u8 section = 0; auto& s : kOddThings) {
    all.AddUInt8(section).AddString(inWords(p, s.name));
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
  RealmItem bought = goods.item;
  bought.returnPrice = goods.price / 2;
  answer(codeFor(pay(p, bought, goods.price), {kBought, kTooExpensive, kGone, kBagFull}));
}
void takeBack(Peer& p, InPacket& in) {
  enum Result : u8 { kReturned, kImpossible };
  const u8 slot = in.GetUInt8();
  if (!p.character) return;
  const auto* item = itemAt(p, kBag, slot);
  const i64 price = item ? item->returnPrice : 0;
  const bool returned = price && exchange(p, {.goes = {{kBag, slot}}, .money = {{Purse::Gold, price}}}) == Missing::Nothing;
  p.send(OutPacket(VENDOR_EXTENSION_REFUND).AddUInt8(slot).AddUInt8(returned ? kReturned : kImpossible));
}
}  // namespace

i64 priceOf(const RealmTables& tables, const RealmItem& i) {
  constexpr i64 kAPiece = 15;
  auto* facts = tables.item(i.id);
  for (auto& g : kStore)
    if (g.item.id == i.id) return std::max<i64>(g.price * i.durability / g.item.durability, 1);
  if (!facts || !facts->isGear()) return kAPiece * i.durability;
  const i64 tier = std::min(facts->level, kHighestTier);  // else it would bring more than it takes to make it
  i64 plain = 40 + tier * tier * 4 + facts->worth * 6;    // without levels
  for (auto& section : kOddThings)
    for (auto& g : section.goods)  // nobody gives more for it than Larkin asks
      if (g.item.id == i.id) plain = std::min(plain, 2 * g.price / (2 + g.item.level));
  return plain * (2 + i.level) / 2;
}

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
