#include "realm/exchange.h"

#include "items/item_kind.h"
#include "realm/items.h"

using enum PacketCode;

namespace {
constexpr i32 kMostOnAPile = 255;

bool isPile(u16 id) {
  auto* facts = RealmTables::Get().item(id);
  return facts && facts->isPile;
}
bool isPlain(const RealmItem& i) { return isPile(i.id) && !i.expires && !i.returnPrice && !i.isBound; }

struct Changes {
  std::set<std::pair<u8, u8>> slots;  // each with its storage
  std::map<u8, i32> gained;           // pieces, by slot of the bag
};
bool take(RealmCharacter& c, const Exchange::Pile& pile, Changes& changes) {
  auto* storage = storageOf(c, pile.storage);
  const auto at = storage ? storage->find(pile.slot) : RealmStorage::iterator();
  if (!storage || at == storage->end() || pile.amount < 0 || pile.amount > countOf(at->second)) return false;
  if (!pile.amount || pile.amount == countOf(at->second)) storage->erase(at);
  else at->second = piecesOf(at->second, countOf(at->second) - pile.amount);
  changes.slots.emplace(pile.storage, pile.slot);
  return true;
}
bool use(RealmCharacter& c, u16 id, i32 amount, Changes& changes) {
  for (auto& [slot, item] : RealmStorage(c.bag)) {
    const i32 taken = item.id == id ? std::min(amount, countOf(item)) : 0;
    if (taken > 0 && take(c, {kBag, slot, taken}, changes)) amount -= taken;
  }
  return amount <= 0;
}
bool put(RealmCharacter& c, RealmItem item, Changes& changes) {
  i32 left = countOf(item);
  auto gain = [&](u8 slot, i32 pieces) {
    changes.slots.emplace(kBag, slot);
    changes.gained[slot] += pieces;
    left -= pieces;
  };
  for (auto& [slot, there] : c.bag) {
    const i32 pieces = std::min(left, roomOn(there, item));
    if (!pieces) continue;
    there.durability = u16(there.durability + pieces);
    gain(slot, pieces);
  }
  for (i32 slot = 0; slot < slotsOf(c, kBag) && left > 0; ++slot) {
    if (c.bag.contains(u8(slot))) continue;
    if (isPile(item.id)) item.durability = u16(std::min(left, kMostOnAPile));
    c.bag[u8(slot)] = item;
    gain(u8(slot), countOf(item));
  }
  return left <= 0;
}
Missing change(RealmCharacter& c, const Exchange& e, Changes& changes) {
  for (auto [purse, amount] : e.money)
    if (amount < 0 && (purseOf(c, purse) += amount) < 0) return Missing::Money;
  for (auto [purse, amount] : e.money)
    if (amount > 0) purseOf(c, purse) += amount;
  for (auto& pile : e.goes)
    if (!take(c, pile, changes)) return Missing::Thing;
  for (auto [id, amount] : e.uses)
    if (!use(c, id, amount, changes)) return Missing::Thing;
  for (auto& item : e.comes)
    if (!put(c, item, changes)) return Missing::Room;
  return Missing::Nothing;
}
void showPurse(Peer& p, Purse which) {  // others are told by whoever asked
  auto& c = *p.character;
  if (which == Purse::Gold) p.send(OutPacket(CURRENCY_UPDATE).AddUInt16(CURRENCY_TYPE::ZEN).AddInt64(c.gold).AddInt64(0));
  if (which == Purse::ChestGold) p.send(OutPacket(WAREHOUSE_MONEY).AddInt64(c.chestGold));
}
}  // namespace

Missing missingFor(RealmCharacter c, const Exchange& e) {
  Changes changes;
  return change(c, e, changes);
}
Missing exchange(Peer& p, const Exchange& e) {
  RealmCharacter after = *p.character;
  Changes changes;
  if (const Missing missing = change(after, e, changes); missing != Missing::Nothing) return missing;
  for (auto [number, slot] : changes.slots) {  // one by one: others may hold on to what lies beside
    auto &storage = *storageOf(*p.character, number), &now = *storageOf(after, number);
    if (now.contains(slot)) storage[slot] = std::move(now[slot]);
    else storage.erase(slot);
  }
  for (auto [purse, amount] : e.money) purseOf(*p.character, purse) = purseOf(after, purse);
  for (auto [number, slot] : changes.slots) showItem(p, number, slot);  // last: the link may end with any packet
  for (auto [slot, pieces] : changes.gained)
    p.send(OutPacket(ITEM_UPDATE_NOTIFICATION).AddUInt8(kBag).AddUInt8(slot).AddInt32(pieces));
  for (auto [purse, amount] : e.money) showPurse(p, purse);
  return Missing::Nothing;
}
bool giveOwed(Peer& p, const RealmItem& item) {
  constexpr i64 kWeek = 7 * 86400;
  if (exchange(p, {.comes = {item}}) == Missing::Nothing) return true;
  auto& waiting = p.character->rewards;
  waiting.push_back({waiting.empty() ? 1 : waiting.back().id + 1, item, kWeek});
  tellReward(p, waiting.back());
  return false;
}

void lend(Peer& p, const RealmItem& item) {
  const bool waits = std::ranges::any_of(p.character->rewards, [&](auto& r) { return r.item.id == item.id; });
  if (!waits && !owned(*p.character, item.id)) giveOwed(p, item);
}
void giveGold(Peer& p, i64 amount) {
  p.character->gold += amount;
  showPurse(p, Purse::Gold);
}

i64& purseOf(RealmCharacter& c, Purse which) {
  switch (which) {
    case Purse::Gold: break;
    case Purse::ChestGold: return c.chestGold;
    case Purse::OfferedGold: return c.offeredGold;
    case Purse::Shards: return c.shopper.shards;
    case Purse::Ribbons: return c.shopper.ribbons;
    case Purse::FairPoints: return c.fair.points;
  }
  return c.gold;
}
RealmStorage* storageOf(RealmCharacter& c, u8 number) {
  return number == kWorn    ? &c.worn
         : number == kBag   ? &c.bag
         : number == kChest ? &c.chest
         : number == kPets  ? &c.pets
         : number == kOffer ? &c.offer
                            : nullptr;
}
i32 slotsOf(const RealmCharacter& c, u8 storage) {
  constexpr i32 kAPage = 30, kPetsAtWork = 3;
  switch (storage) {
    case kWorn: return 16;
    case kBag: return kAPage * (1 + c.bagPages);
    case kChest: return kAPage * (1 + c.chestPages);
    case kPets: return kPetsAtWork + kAPage * (1 + c.petPages);
    default: return 12;
  }
}
i32 roomOn(const RealmItem& pile, const RealmItem& more) {
  const bool fits = pile.id == more.id && pile.level == more.level && isPlain(pile) && isPlain(more);
  return fits ? std::max(kMostOnAPile - pile.durability, 0) : 0;
}
i32 countOf(const RealmItem& i) { return isPile(i.id) ? i.durability : 1; }
RealmItem piecesOf(RealmItem i, i32 count) {
  i.returnPrice = i.returnPrice * count / i.durability;
  i.durability = u16(count);
  return i;
}
i32 owned(const RealmCharacter& c, u16 id) {
  i32 count = 0;
  for (auto& [slot, item] : c.bag) count += item.id == id ? countOf(item) : 0;
  return count;
}
