// What characters own. Any item goes anywhere; only what is worn has to fit its slot.
#include "realm/items.h"

#include "engine/core/lookup.h"
#include "items/item_kind.h"
#include "map/tile_grid.h"
#include "net/chained_flags.h"
#include "realm/world.h"

using enum PacketCode;

namespace {
constexpr u16 kGold = CURRENCY_TYPE::ZEN;
constexpr u16 kPickaxe = 41;

constexpr u8 kMount = 12;  // where one is worn
bool isPet(u16 id) { return id >= 16 * 512 && id != 0xFFFF; }
bool fits(const Peer& p, u16 id, u8 slot) {  // and its character may wear it
  auto* facts = p.realm.tables.item(id);
  return facts && facts->goesTo(slot) && facts->isFor(p.character->classId, p.character->level);
}

void sendSlot(Peer& p, u8 storage, u8 slot) {
  auto& all = *storageOf(*p.character, storage);
  auto at = all.find(slot);
  if (at == all.end()) return p.send(OutPacket(STORAGE_ITEM_REMOVE).AddUInt8(storage).AddUInt8(slot));
  OutPacket update(STORAGE_ITEM_UPDATE);
  update.AddUInt8(storage).AddUInt8(slot);
  p.send(addRecord(update, at->second));
}

void sendStorage(Peer& p, u8 storage) {
  OutPacket all(STORAGE_ITEMS);
  all.AddUInt8(storage);
  for (auto& [slot, item] : *storageOf(*p.character, storage)) addRecord(all.AddUInt8(slot), item);
  p.send(all);
}

u8 previewByte(const RealmItem& i) { return u8(i.level | (i.excellent ? 32 : 0) | (i.ancient ? 64 : 0)); }
void showSlot(Peer& p, u8 slot) {  // to everybody there
  constexpr u8 kShown = 8;
  sendStats(p);
  if (slot == kMount) return tellWorld(p, mountOf(p));
  if (slot > kShown) return;
  auto at = p.character->worn.find(slot);
  const bool empty = at == p.character->worn.end();
  OutPacket change(empty ? EQUIPMENT_ITEM_REMOVE : EQUIPMENT_ITEM_UPDATE);
  change.AddUInt32(p.account->unitIndex()).AddBool(false).AddUInt8(slot);
  if (!empty) change.AddUInt16(at->second.id).AddUInt8(previewByte(at->second));
  tellWorld(p, change);
}

bool join(RealmCharacter& c, u8 fromStorage, u8 from, u8 toStorage, u8 to) {  // as far as there is room on the pile
  auto &source = *storageOf(c, fromStorage), &target = *storageOf(c, toStorage);
  const bool isItself = fromStorage == toStorage && from == to, isWorn = fromStorage == kWorn || toStorage == kWorn;
  if (!target.contains(to) || isItself || isWorn) return false;
  auto &less = source.at(from), &more = target.at(to);
  const i32 pieces = std::min(countOf(less), roomOn(more, less)), left = countOf(less) - pieces;
  if (!pieces) return false;
  more.durability = u16(more.durability + pieces);
  if (left) less.durability = u16(left);
  else source.erase(from);
  return true;
}
void move(Peer& p, InPacket& in) {
  const u8 fromStorage = in.GetUInt8(), from = in.GetUInt8(), toStorage = in.GetUInt8(), to = in.GetUInt8();
  if (!p.character) return;
  auto *source = storageOf(*p.character, fromStorage), *target = storageOf(*p.character, toStorage);
  enum Result : u8 { kRefused, kMoved, kSwapped };
  u8 result = kRefused;
  const bool isOpen = toStorage != kOffer || p.character->trade;
  const bool isPossible = source && target && isOpen && source->contains(from) && to < slotsOf(*p.character, toStorage);
  const bool isJoined = isPossible && join(*p.character, fromStorage, from, toStorage, to);
  if (isPossible && !isJoined) {
    const RealmItem moved = source->at(from);
    const bool swap = target->contains(to);
    auto mayLie = [&p](const RealmItem& i, u8 storage, u8 slot) {
      return storage == kWorn ? fits(p, i.id, slot) : storage != kPets || isPet(i.id);
    };
    const bool allowed = mayLie(moved, toStorage, to) && (!swap || mayLie(target->at(to), fromStorage, from));
    if (allowed) {
      result = swap ? kSwapped : kMoved;
      if (swap) std::swap(source->at(from), target->at(to));
      else source->erase(from), (*target)[to] = moved;
    }
  }
  p.send(OutPacket(STORAGE_ITEM_MOVE).AddUInt8(result).AddUInt8(fromStorage).AddUInt8(from).AddUInt8(toStorage).AddUInt8(to));
  if (isJoined) sendSlot(p, fromStorage, from), sendSlot(p, toStorage, to);
  if (result && fromStorage == kWorn) showSlot(p, from);
  if (result && toStorage == kWorn) showSlot(p, to);
  auto isRing = [](u8 storage, u8 slot) { return storage == kWorn && (slot == 10 || slot == 11); };
  if (result && (fromStorage == kPets || toStorage == kPets || isRing(fromStorage, from) || isRing(toStorage, to)))
    showCompany(p);
}
RealmItem* asked(Peer& p, u8 storage, u8 slot) {  // what lies in an offer can only be taken back
  auto* all = p.character && storage != kOffer ? storageOf(*p.character, storage) : nullptr;
  return all && all->contains(slot) ? &all->at(slot) : nullptr;
}
i32 freeSlot(Peer& p, u8 storage) {
  for (i32 slot = 0; slot < slotsOf(*p.character, storage); ++slot)
    if (!asked(p, storage, u8(slot))) return slot;
  return -1;
}
void drop(Peer& p, InPacket& in) {
  const u8 storage = in.GetUInt8(), slot = in.GetUInt8();
  const f32 x = in.GetFloat(), z = in.GetFloat();
  enum Result : u8 { kDropped, kNotHere = 5, kGone, kNoSpot = 9 };
  const auto* there = asked(p, storage, slot);
  const RealmItem item = there ? *there : RealmItem();
  const Result result = !there                                                         ? kGone
                        : p.character->world != 0                                      ? kNotHere
                        : !p.realm.ground(0).IsWalkZone(x, z)                          ? kNoSpot
                        : exchange(p, {.goes = {{storage, slot}}}) == Missing::Nothing ? kDropped
                                                                                       : kGone;
  if (result == kDropped) layDown(p, item, 0, x, z);
  p.send(OutPacket(ITEM_DROP).AddUInt8(storage).AddUInt8(slot).AddFloat(x).AddFloat(z).AddUInt8(result));
}
void splitPile(Peer& p, InPacket& in) {
  const u8 storage = in.GetUInt8(), slot = in.GetUInt8();
  const u16 amount = in.GetUInt16();
  auto* item = asked(p, storage, slot);
  const i32 free = item ? freeSlot(p, storage) : -1;
  enum Result : u8 { kSplit, kNotNow, kNoRoom = 9 };
  const Result result = !item || !amount || amount >= countOf(*item) ? kNotNow : free < 0 ? kNoRoom : kSplit;
  p.send(OutPacket(ITEM_SPLIT).AddUInt8(result).AddUInt8(storage).AddUInt8(slot));
  if (result != kSplit) return;
  (*storageOf(*p.character, storage))[u8(free)] = piecesOf(*item, amount);
  *item = piecesOf(*item, countOf(*item) - amount);
  sendSlot(p, storage, slot);
  sendSlot(p, storage, u8(free));
}
u16 greatestDurability(const RealmItem& i) {
  auto* facts = RealmTables::Get().item(i.id);
  return facts ? facts->greatestDurability(i) : u16(0);
}
i64 repairPriceOf(const RealmItem& i) {  // 0: nothing is missing
  const i64 greatest = greatestDurability(i), missing = greatest - i.durability;
  return missing > 0 ? std::max<i64>((20 + 15 * i.level) * missing / greatest, 1) : 0;
}
void repair(Peer& p, InPacket& in) {
  constexpr u8 kAll = 255;
  const u8 storage = in.GetUInt8(), asked = in.GetUInt8();
  auto* all = p.character && storage != kOffer ? storageOf(*p.character, storage) : nullptr;
  const bool there = all && (asked == kAll || all->contains(asked));
  p.send(OutPacket(ITEM_REPAIR).AddUInt8(there ? 0 : 1));
  if (!there) return;
  for (auto& [slot, item] : *all) {
    const i64 price = asked == kAll || asked == slot ? repairPriceOf(item) : 0;
    if (!price || exchange(p, {.money = {{Purse::Gold, -price}}}) != Missing::Nothing) continue;
    item.durability = greatestDurability(item);
    sendSlot(p, storage, slot);
  }
}

void restore(Peer& p, InPacket& in) {  // what a failed upgrade has broken
  enum Result : u8 { kRestored, kGone = 2, kTooPoor = 4 };
  constexpr i64 kPrice = 5000;
  const u8 storage = in.GetUInt8(), slot = in.GetUInt8();
  auto* item = asked(p, storage, slot);
  const Result result = !item || !item->broken                                                 ? kGone
                        : exchange(p, {.money = {{Purse::Gold, -kPrice}}}) == Missing::Nothing ? kRestored
                                                                                               : kTooPoor;
  if (result == kRestored) {
    item->broken = 0;
    sendSlot(p, storage, slot);
  }
  p.send(OutPacket(BROKEN_ITEM_RESTORE).AddUInt8(storage).AddUInt8(slot).AddUInt8(result));
}
void destroyItem(Peer& p, InPacket& in) {
  const u8 storage = in.GetUInt8(), slot = in.GetUInt8();
  if (asked(p, storage, slot) && exchange(p, {.goes = {{storage, slot}}}) != Missing::Nothing) return;
  p.send(OutPacket(ITEM_DESTROY).AddUInt8(storage).AddUInt8(slot));
}
void takeApart(Peer& p, InPacket& in) {  // gear gives riverstones, and dusk stones when it was worked on
  constexpr u16 kRiverstone = 14 * 512 + 16, kDuskStone = 14 * 512 + 13;
  enum Step : u8 { kPreview, kResult };
  enum Refusal : u8 { kNotNow = 1, kNoRoom = 7 };
  const u8 storage = in.GetUInt8(), slot = in.GetUInt8(), step = in.GetUInt8();
  auto* item = asked(p, storage, slot);
  OutPacket answer(ITEM_DISASSEMBLE);
  answer.AddUInt8(storage).AddUInt8(slot).AddUInt8(step);
  if (!item || !isGear(item->id)) return p.send(answer.AddUInt8(kNotNow));
  const u16 most = u16(1 + item->level / 3);
  if (step == kPreview) {
    answer.AddUInt8(0).AddUInt8(100).AddUInt16(kRiverstone).AddInt32(1).AddInt32(most);
    if (item->level >= 6) answer.AddUInt16(kDuskStone).AddInt32(1).AddInt32(1);
    return p.send(answer);
  }
  Exchange parts{.goes = {{storage, slot}}, .comes = {{.id = kRiverstone, .durability = most}}};
  if (item->level >= 6) parts.comes.push_back({.id = kDuskStone});
  const bool done = exchange(p, parts) == Missing::Nothing;
  p.send(done ? answer.AddUInt8(0).AddBool(true) : answer.AddUInt8(kNoRoom));
}
void moveGold(Peer& p, InPacket& in) {
  enum Direction : u8 { kDeposit, kWithdraw };
  const u8 direction = in.GetUInt8();
  const i64 amount = in.GetInt64();
  if (!p.character) return;
  enum Result : u8 { kMoved, kNotPossible = 3, kNotCarried = 10, kNotKept = 12 };
  const Purse from = direction == kDeposit ? Purse::Gold : Purse::ChestGold;
  const Purse to = direction == kDeposit ? Purse::ChestGold : Purse::Gold;
  const Result result = direction > kWithdraw || amount <= 0                                          ? kNotPossible
                        : exchange(p, {.money = {{from, -amount}, {to, amount}}}) == Missing::Nothing ? kMoved
                        : direction == kDeposit                                                       ? kNotCarried
                                                                                                      : kNotKept;
  p.send(OutPacket(WAREHOUSE_MONEY_TRANSACTION).AddUInt8(result));
}

// ---- pets: each request names its slot, each answer the result and the slot
template <class F>
Realm::Handler aboutPet(PacketCode code, F allowed) {  // changes it and tells 0, or why not
  return [=](Peer& p, InPacket& in) {
    const u8 slot = in.GetUInt8();
    auto* pet = asked(p, kPets, slot);
    const u8 result = pet ? allowed(p, *pet) : 2;
    p.send(OutPacket(code).AddUInt8(result).AddUInt8(slot));
    if (result) return;
    if (pet->id == 0xFFFF) p.character->pets.erase(slot);
    sendSlot(p, kPets, slot);
  };
}
enum PetAnswer : u8 { kTended, kNotNeeded = 6, kUnpaid };
constexpr u8 kGrown = 5;
constexpr u16 kHoneyOats = 6896, kSecondName = 6867;
u8 feed(Peer& p, RealmItem& pet) {
  if (pet.level >= kGrown) return kNotNeeded;
  return exchange(p, {.uses = {{kHoneyOats, 1}}}) == Missing::Nothing ? ++pet.level, kTended : kUnpaid;
}
u8 evolve(Peer& p, RealmItem& pet) {
  if (pet.id != 8192 || pet.level < kGrown) return kNotNeeded;
  return exchange(p, {.uses = {{kSecondName, 1}}}) == Missing::Nothing ? ++pet.id, pet.level = 0, kTended : kUnpaid;
}
u8 tend(Peer& p, RealmItem& pet) {
  const i64 price = repairPriceOf(pet);
  if (!price) return kNotNeeded;
  if (exchange(p, {.money = {{Purse::Gold, -price}}}) != Missing::Nothing) return kUnpaid;
  return pet.durability = greatestDurability(pet), kTended;
}
u8 release(Peer&, RealmItem& pet) { return pet.id = 0xFFFF, kTended; }

u8* pagesOf(RealmCharacter& c, u8 storage) {  // besides the first; none: it has one for good
  return storage == kBag ? &c.bagPages : storage == kChest ? &c.chestPages : storage == kPets ? &c.petPages : nullptr;
}
void sendPages(Peer& p, u8 storage) {
  p.send(OutPacket(STORAGE_EXPANSIONS).AddUInt8(storage).AddUInt8(*pagesOf(*p.character, storage)));
}
void buyPage(Peer& p, InPacket& in) {
  constexpr u8 kMostPages = 5;
  const u8 storage = in.GetUInt8();
  enum Result : u8 { kBought, kHasAll };
  u8* pages = p.character ? pagesOf(*p.character, storage) : nullptr;
  if (!pages) return;
  const Result result = *pages < kMostPages ? kBought : kHasAll;
  if (result == kBought) ++*pages;
  p.send(OutPacket(PURCHASE_EXPANSION).AddUInt8(result).AddUInt8(storage));
  sendPages(p, storage);
}
void price(Peer& p, InPacket& in) {
  const u8 storage = in.GetUInt8(), slot = in.GetUInt8();
  auto* all = p.character ? storageOf(*p.character, storage) : nullptr;
  if (auto* item = all ? valueIn(*all, slot) : nullptr)
    p.send(OutPacket(GET_ITEM_PRICE).AddUInt8(storage).AddUInt8(slot).AddInt64(priceOf(p.realm.tables, *item)));
}

void lookAtTimes(Peer& p) {  // some things are kept for a while, and broken ones can be restored for a while
  if (!p.character) return;
  auto& c = *p.character;
  if (!c.aged) c.aged = p.realm.now();
  const i32 passed = i32(p.realm.now() - c.aged);
  if (passed <= 0) return;
  c.aged += passed;
  for (u8 storage : {kWorn, kBag, kChest, kPets, kOffer}) {
    std::vector<u8> over;
    for (auto& [slot, item] : *storageOf(c, storage)) {
      if (item.broken) item.broken = std::max(item.broken - passed, 1);
      if (item.expires && (item.expires -= passed) <= 0) over.push_back(slot);
    }
    for (u8 slot : over) {
      storageOf(c, storage)->erase(slot);
      showItem(p, storage, slot);
    }
  }
}

void addUpgrades(ChainedFlags& flags, const RealmItem& i) {
  constexpr u8 kHighest = 15, kMostSockets = 3;
  auto can = [&](u32 flag) {
    flags.Add(ItemChainedFlag::UPGRADE_AVAILABLE);
    flags.Add(flag);
  };
  allowUpgrades(flags, i);
  if (i.isGem()) can(ItemChainedFlag::UPGRADE_QUELT);
  if (!isGear(i.id)) return;
  if (i.level < kHighest) can(ItemChainedFlag::UPGRADE_LEVEL);
  can(ItemChainedFlag::UPGRADE_OPTION);
  if (i.sockets) can(ItemChainedFlag::UPGRADE_SEED);
  if (i.sockets < kMostSockets) can(ItemChainedFlag::UPGRADE_SOCKET_EXPANSION);
}
}  // namespace

OutPacket& addRecord(OutPacket& p, const RealmItem& i, i64 amount) {
  p.AddUInt16(i.id).AddUInt8(i.level).AddUInt16(i.durability).AddUInt8(i.luck).AddUInt8(i.option).AddUInt8(i.excellent);
  p.AddUInt8(i.ancient).AddUInt8(0).AddBool(i.options.pvp).AddUInt8(255);
  ChainedFlags flags;
  flags.Add(ItemChainedFlag::DROP);
  flags.Add(ItemChainedFlag::DESTROY);
  const i64 repairPrice = repairPriceOf(i);
  const Chest* chest = RealmTables::Get().chest(i.id);
  if (repairPrice) flags.Add(ItemChainedFlag::REPAIR);
  if (isGear(i.id)) flags.Add(ItemChainedFlag::DISASSEMBLE);
  addUpgrades(flags, i);
  if (isUsable(i.id)) flags.Add(ItemChainedFlag::USABLE);
  if (isPotion(i.id)) flags.Add(ItemChainedFlag::MULTIUSE);
  if (chest) flags.Add(ItemChainedFlag::ITEM_BAG);
  if (i.quality) flags.Add(ItemChainedFlag::QUALITY);
  if (amount) flags.Add(ItemChainedFlag::CURRENCY_AMOUNT);
  else flags.Add(ItemChainedFlag::AUCTION);
  if (i.returnPrice) flags.Add(ItemChainedFlag::RETURN_NPC);
  if (i.expires) flags.Add(ItemChainedFlag::EXPIRE);
  if (i.broken) flags.Add(ItemChainedFlag::BROKEN);
  if (i.isBound) flags.Add(ItemChainedFlag::BIND);
  flags.Write(p);
  if (amount) p.AddInt64(amount);
  if (i.quality) p.AddUInt8(i.quality);
  if (chest) {
    constexpr u16 kHasAmount = 1;
    p.AddInt32(i32(chest->things.size()));
    for (auto& t : chest->things) p.AddUInt16(t.id).AddUInt16(kHasAmount).AddInt32(t.least).AddInt32(t.most);
  }
  if (repairPrice) p.AddUInt16(kGold).AddInt64(repairPrice);
  if (i.returnPrice || i.expires) p.AddInt32(i.expires);
  if (i.broken) p.AddInt32(i.broken);
  constexpr u16 kFerryHorse = 6660, kRaven = 6661;  // they learn
  if (i.id == kFerryHorse || i.id == kRaven) p.AddInt32(0).AddInt32(1000).AddInt32(i.level);
  if (i.isPentagram()) {
    p.AddUInt8(u8(std::count_if(i.gems.begin(), i.gems.end(), [](auto& g) { return g.isOpen; })));
    for (u8 socket = 0; socket < i.gems.size(); ++socket) {
      auto& gem = i.gems[socket];
      if (!gem.isOpen) continue;
      p.AddUInt8(socket).AddUInt8(gem.ranks);
      for (u8 r = 0; r < gem.ranks; ++r)  // with its row in the table: two options a rank, three ranks a gem
        p.AddUInt8(r).AddUInt8(u8(6 * socket + 2 * r + gem.options[r].option)).AddUInt8(gem.options[r].level);
    }
  }
  if (isPet(i.id)) p.AddInt32(0);  // no bonus runs
  if (i.returnPrice) p.AddUInt16(kGold).AddInt64(i.returnPrice);
  if (i.isMount()) p.AddUInt8(i.changes).AddUInt8(RealmItem::kMostChanges);
  auto& o = i.options;
  auto addGraded = [&p](const std::vector<RealmItem::Socket>& all) {
    p.AddUInt8(u8(all.size()));
    for (auto [id, grade] : all) p.AddUInt8(id).AddUInt8(grade);
  };
  addGraded(o.harmony);
  if (!o.harmony.empty()) p.AddUInt8(o.harmonyBonus).AddBool(true);  // they work
  addGraded(o.wings);
  p.AddUInt8(u8(o.elemental.size())).AddArray(o.elemental);
  if (!o.elemental.empty()) p.AddUInt8(o.elementalLevel);
  p.AddUInt8(o.mastery);
  addGraded(o.earring);
  p.AddUInt8(u8(i.mountOptions.size())).AddArray(i.mountOptions);
  if (!i.mountOptions.empty()) p.AddUInt8(o.elite);
  p.AddUInt8(o.element);
  if (!i.isGem()) p.AddUInt8(0);
  p.AddUInt8(i.sockets);
  for (u8 s = 0; s < i.sockets; ++s) p.AddUInt8(i.inSockets[s].option).AddUInt8(i.inSockets[s].level);
  if (i.isGem()) p.AddUInt8(0);
  if (i.id == kPickaxe) p.AddUInt8(0);  // works everywhere
  return p;
}

OutPacket mountOf(const Peer& p) {
  auto& worn = p.character->worn;
  return OutPacket(MOUNT_VIEWPORT)
      .AddUInt32(p.account->unitIndex())
      .AddUInt16(worn.contains(kMount) ? worn.at(kMount).id : 0xFFFF);
}
Bytes previewsOf(const RealmCharacter& c) {
  OutPacket all(EQUIPMENT_ITEMS);
  for (auto& [slot, item] : c.worn)
    if (slot <= 8) all.AddUInt8(slot).AddUInt16(item.id).AddUInt8(previewByte(item));
  return all.Payload();
}

void sendItems(Peer& p) {
  auto& c = *p.character;
  for (u8 storage : {kBag, kChest, kPets}) sendPages(p, storage);
  for (u8 storage : {kWorn, kBag, kChest, kPets}) sendStorage(p, storage);
  p.send(OutPacket(CURRENCY_LIST).AddUInt8(1).AddUInt16(kGold).AddInt64(c.gold).AddInt64(0));
  p.send(OutPacket(WAREHOUSE_MONEY).AddInt64(c.chestGold));
}

void sendWarehouse(Peer& p) { sendStorage(p, kChest); }

void tellGain(Peer& p, const RealmItem& item, i64 amount) {
  OutPacket notice(ITEM_NOTIFICATION);
  p.send(addRecord(notice, item, amount));
}
RealmItem* itemAt(Peer& p, u8 storage, u8 slot) { return asked(p, storage, slot); }
bool isGear(u16 item) {
  auto* facts = RealmTables::Get().item(item);
  return facts && facts->isGear();
}
void showItem(Peer& p, u8 storage, u8 slot) {
  sendSlot(p, storage, slot);
  if (storage == kWorn) showSlot(p, slot);
}
void showPrices(Peer& p) {
  OutPacket all(ITEM_PRICE);
  all.AddUInt8(kBag);
  for (auto& [slot, item] : p.character->bag) all.AddUInt8(slot).AddInt64(priceOf(p.realm.tables, item));
  p.send(all);
}
void addItems(Realm& realm) {
  realm.dues.push_back(lookAtTimes);
  realm.on(STORAGE_ITEM_MOVE, move);
  realm.on(BROKEN_ITEM_RESTORE, restore);
  realm.on(ITEM_DROP, drop);
  realm.on(ITEM_SPLIT, splitPile);
  realm.on(ITEM_REPAIR, repair);
  realm.on(ITEM_DESTROY, destroyItem);
  realm.on(ITEM_DISASSEMBLE, takeApart);
  realm.on(WAREHOUSE_MONEY_TRANSACTION, moveGold);
  realm.on(PET_REPAIR, aboutPet(PET_REPAIR, tend));
  realm.on(PET_UPGRADE, aboutPet(PET_UPGRADE, feed));
  realm.on(PET_EVOLVE, aboutPet(PET_EVOLVE, evolve));
  realm.on(PET_DESTROY, aboutPet(PET_DESTROY, release));
  realm.on(PURCHASE_EXPANSION, buyPage);
  realm.on(GET_ITEM_PRICE, price);
}
