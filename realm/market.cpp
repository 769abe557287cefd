// The market where players sell things to each other, trades with the neighbours, and rewards that wait.
#include "items/item_kind.h"
#include "realm/fights.h"
#include "realm/items.h"
#include "realm/world.h"

using enum PacketCode;

namespace {
constexpr u16 item(u16 group, u16 index) { return u16(group * 512 + index); }
constexpr u16 kGold = CURRENCY_TYPE::ZEN;

// ---- the market
using Listing = RealmListing;
constexpr i32 kRowsAPage = 6, kFee = 5;  // percent

i64 usualPrice(const RealmItem& i) {  // more than merchants give for it, and less than they ask
  return priceOf(RealmTables::Get(), i) * 2 / 3;
}

void sendPage(Peer& p, PacketCode code, i32 page, const std::vector<const Listing*>& found, bool withSeller) {
  OutPacket rows(code);
  u16 shown = 0;
  for (i32 i = 0; auto* l : found) {
    if (i++ / kRowsAPage + 1 != page) continue;
    addRecord(rows.AddUInt32(l->id), l->item).AddUInt16(kGold).AddInt64(l->price).AddInt64(l->left(p.realm.now()));
    if (withSeller) rows.AddString(l->seller);
    ++shown;
  }
  const i32 pages = (i32(found.size()) + kRowsAPage - 1) / kRowsAPage;
  p.send(OutPacket(code).AddUInt16(shown).AddInt32(page).AddInt32(pages).AddArray(rows.Payload()));
}
bool isOver(const Listing& l, f64 now) { return l.left(now) <= 0 || (l.bargain && now >= l.bargain); }
template <class F>
std::vector<const Listing*> listingsThat(const Peer& p, F fits) {
  std::vector<const Listing*> found;
  for (auto& l : p.realm.state.market)
    if (!isOver(l, p.realm.now()) && fits(l)) found.push_back(&l);
  return found;
}

// ---- searching
enum Flag : u64 { kLuck = 1, kExcellent = 2, kAncient = 4, kHarmony = 8, kPvp = 16, kOwnClass = 32, kAnyKind = u64(1) << 31 };
auto& searchOf(Peer& p) { return p.realm.state.searches[p.account ? p.account->id : 0]; }

Bytes firstForm() {  // whatever one's own trade can wear
  OutPacket form(AUCTION_HOUSE_SEARCH);
  for (u8 most : {15, 4, 5}) form.AddUInt8(0).AddUInt8(most);  // level, option, sockets
  form.AddUInt64(kOwnClass | kAnyKind).AddUInt8(0).AddInt32(0).AddUInt8(0);
  return form.Payload();
}
void openMarket(Peer& p, InPacket& in) {
  if (in.GetUInt8() != 0) return;
  std::set<u16> ids;
  if (in.GetBool())
    for (auto* l : listingsThat(p, [](auto&) { return true; })) ids.insert(l->item.id);
  OutPacket answer(AUCTION_HOUSE_OPEN_CLOSE);
  answer.AddUInt8(0).AddInt32(i32(ids.size()));
  for (u16 id : ids) answer.AddUInt16(id);
  p.send(answer);
  constexpr u8 kLastOne = 255;
  const Bytes& last = searchOf(p).form;
  p.send(OutPacket(AUCTION_HOUSE_SEARCH).AddUInt8(kLastOne).AddArray(last.empty() ? firstForm() : last));
}
void search(Peer& p, InPacket& in) {
  constexpr size_t kOrder = 2;  // bytes behind the form
  auto& s = searchOf(p);
  s = {};
  for (auto* range : {&s.level, &s.option, &s.sockets}) range->least = in.GetUInt8(), range->most = in.GetUInt8();
  s.flags = in.GetUInt64();
  s.elements = in.GetUInt8();
  auto readId = [](InPacket& e) { return e.GetUInt16(); };
  s.items = in.GetList(in.GetInt32(), readId);
  s.currencies = in.GetList(in.GetUInt8(), readId);
  s.sort = in.GetUInt8(), s.ascending = in.GetBool();
  const auto& all = in.Payload();
  s.form.assign(all.begin(), all.end() - std::ptrdiff_t(std::min(all.size(), kOrder)));
  p.send(OutPacket(AUCTION_HOUSE_SEARCH).AddUInt8(0));
}
i32 kindOf(const ItemFacts& item) {  // its bit in a search; 0: none of those that can be asked for
  enum : u8 { kWings = 6 };
  constexpr struct {
    u8 from, to;  // families
    i32 bit;      // of the first one; the others follow
  } kinds[] = {{1, 9, 6},    {12, 14, 16}, {15, 20, 20}, {43, 44, 32}, {65, 65, 39}, {77, 77, 34}, {78, 78, 19},
               {81, 81, 38}, {84, 84, 35}, {89, 90, 36}, {10, 10, 15}, {11, 11, 15}, {75, 75, 15}, {29, 29, 28},
               {30, 31, 28}, {45, 45, 27}, {46, 46, 27}, {64, 64, 27}, {79, 79, 27}, {47, 47, 30}, {63, 63, 30}};
  if (item.kind == kWings) return 26;
  for (auto& k : kinds)
    if (item.family >= k.from && item.family <= k.to) return k.bit + item.family - k.from;
  return 0;
}
bool isAsked(Peer& p, const RealmState::Search& s, const Listing& l) {
  auto has = [](auto& ids, u16 id) { return ids.empty() || std::ranges::find(ids, id) != ids.end(); };
  const RealmItem& i = l.item;
  const ItemFacts* facts = p.realm.tables.item(i.id);
  if (!facts || !has(s.items, i.id) || !has(s.currencies, kGold)) return false;
  if (!s.level.Has(i.level) || !s.option.Has(i.option) || !s.sockets.Has(i.sockets)) return false;
  const bool isOfClass = p.character && facts->isFor(p.character->classId, INT32_MAX);
  const std::pair<u64, bool> attributes[] = {
      {kLuck, i.luck},       {kExcellent, i.excellent},
      {kAncient, i.ancient}, {kHarmony, !i.options.harmony.empty() || i.options.harmonyBonus},
      {kPvp, i.options.pvp}, {kOwnClass, isOfClass}};
  for (auto& [flag, is] : attributes)
    if (s.flags & flag && !is) return false;
  if (s.elements && !(s.elements >> i.options.element & 1)) return false;
  return s.flags & kAnyKind || (kindOf(*facts) && s.flags >> kindOf(*facts) & 1);
}
void showFound(Peer& p, InPacket& in) {
  enum Sort : u8 { kTime, kPriceOfOne, kPrice };
  const auto& s = searchOf(p);
  auto found = listingsThat(p, [&](const Listing& l) { return isAsked(p, s, l); });
  auto key = [&s](const Listing* l) {
    const bool isPile = l->item.id >= item(14, 0);
    if (s.sort == kTime) return l->left(0);
    return s.sort == kPriceOfOne && isPile ? l->price / std::max<i64>(l->item.durability, 1) : l->price;
  };
  std::ranges::stable_sort(found, [&](auto* a, auto* b) { return s.ascending ? key(a) < key(b) : key(b) < key(a); });
  sendPage(p, AUCTION_HOUSE_SEARCH_LIST_NEW, in.GetInt32(), found, true);
}

// ---- buying and selling
void showOwn(Peer& p, InPacket& in) {
  if (!p.character) return;
  const auto own = listingsThat(p, [&p](const Listing& l) { return l.owner == p.character->id; });
  sendPage(p, AUCTION_HOUSE_SELL_LIST, in.GetInt32(), own, false);
}
void tellGone(Realm& realm, u32 id) { realm.sendAll(OutPacket(AUCTION_HOUSE_UPDATE).AddUInt8(1).AddUInt32(id).AddInt64(0)); }
void remove(Peer& p, u32 id) {
  std::erase_if(p.realm.state.market, [id](auto& l) { return l.id == id; });
  tellGone(p.realm, id);
}
const Listing* find(Peer& p, u32 id) {
  const auto found = listingsThat(p, [id](auto& l) { return l.id == id; });
  return found.empty() ? nullptr : found[0];
}
void buy(Peer& p, InPacket& in) {
  enum Result : u8 { kBought, kGone, kOwn, kTooExpensive = 5, kBagFull };
  if (!p.character) return;
  auto* l = find(p, in.GetUInt32());
  const Result result = !l ? kGone
                        : l->owner == p.character->id
                            ? kOwn
                            : codeFor(exchange(p, {.comes = {l->item}, .money = {{Purse::Gold, -l->price}}}),
                                      {kBought, kTooExpensive, kGone, kBagFull});
  p.send(OutPacket(AUCTION_HOUSE_BUY).AddUInt8(result));
  if (result != kBought) return;
  const u32 id = l->id;
  if (!l->owner) return remove(p, id);
  std::ranges::find(p.realm.state.market, id, &Listing::id)->bargain = p.realm.now();  // its seller still gets the price
  tellGone(p.realm, id);
}
void sell(Peer& p, InPacket& in) {
  constexpr i64 kThreeDays = 3 * 86400;
  enum Result : u8 { kListed, kWrongPrice = 3, kGone = 6, kRunsOut = 9 };
  const u8 slot = in.GetUInt8();
  in.GetUInt16();
  const i64 price = in.GetInt64();
  if (price <= 0) return p.send(OutPacket(AUCTION_HOUSE_SELL).AddUInt8(kWrongPrice));
  const auto* offered = itemAt(p, kBag, slot);
  const RealmItem sold = offered ? *offered : RealmItem();
  if (sold.expires) return p.send(OutPacket(AUCTION_HOUSE_SELL).AddUInt8(kRunsOut));
  if (!offered || exchange(p, {.goes = {{kBag, slot}}}) != Missing::Nothing)
    return p.send(OutPacket(AUCTION_HOUSE_SELL).AddUInt8(kGone));
  auto& state = p.realm.state;
  const f64 now = p.realm.now();
  const bool isCheap = price <= usualPrice(sold);
  state.market.push_back(
      {++state.lastListing, sold, price, kThreeDays, p.character->name, p.character->id, now, isCheap ? now + 60 : 0});
  p.send(OutPacket(AUCTION_HOUSE_SELL).AddUInt8(kListed).AddInt64(kThreeDays));
}
void settleListings(Peer& p) {  // its own that are over, and those of the town
  enum Notice : u8 { kEnded = 2, kSold };
  const f64 now = p.realm.now();
  const auto& all = p.realm.state.market;
  auto isDue = [&](auto& l) { return isOver(l, now) && (!l.owner || (p.isThere && l.owner == p.character->id)); };
  for (auto at = std::ranges::find_if(all, isDue); at != all.end(); at = std::ranges::find_if(all, isDue)) {
    const Listing l = *at;
    remove(p, l.id);
    if (!l.owner) continue;
    const bool isSold = l.bargain && now >= l.bargain;
    if (isSold) giveGold(p, l.price - l.price * kFee / 100);
    else giveOwed(p, l.item);
    p.send(OutPacket(AUCTION_HOUSE_NOTIFICATION).AddUInt8(isSold ? kSold : kEnded));
  }
}
void cancel(Peer& p, InPacket& in) {
  enum Result : u8 { kDone, kEnded = 3, kBagFull = 5 };
  auto* l = find(p, in.GetUInt32());
  if (!l || !p.character || l->owner != p.character->id) return p.send(OutPacket(AUCTION_HOUSE_CANCEL).AddUInt8(kEnded));
  if (exchange(p, {.comes = {l->item}}) != Missing::Nothing) return p.send(OutPacket(AUCTION_HOUSE_CANCEL).AddUInt8(kBagFull));
  p.send(OutPacket(AUCTION_HOUSE_CANCEL).AddUInt8(kDone));
  remove(p, l->id);
}

// ---- trade
const RealmStorage kPartnersOffer = {{0, {.id = item(14, 16), .durability = 3}},
                                     {1, {.id = item(13, 8), .durability = 50, .level = 2}}};

template <class F>
void during(Peer& p, f64 seconds, F f) {  // unless its trade ends before
  p.after(seconds, [f, trade = p.character->trade](Peer& q) {
    if (q.character && q.character->trade == trade) f(q);
  });
}
void beginTrade(Peer& p, const char* name) {
  static u32 last = 0;
  p.character->trade = ++last;
  during(p, 1, [name](Peer& q) { q.send(OutPacket(TRADE_OPEN).AddString(name)); });
  auto offer = [&p](f64 seconds, u8 slot, const RealmItem& i) {
    during(p, seconds, [slot, i](Peer& q) {
      OutPacket add(TRADE_ITEM_ADD);
      q.send(addRecord(add.AddUInt8(slot), i));
    });
  };
  constexpr u8 kSecondThoughts = 4;  // a slot: it takes back what it put there
  offer(2, kSecondThoughts, {.id = item(0, 3), .durability = 60, .level = 5});
  for (auto& [slot, i] : kPartnersOffer) offer(3 + 2 * slot, slot, i);
  during(p, 7, [](Peer& q) { q.send(OutPacket(TRADE_ITEM_REMOVE).AddUInt8(kSecondThoughts)); });
}
void requestTrade(Peer& p, InPacket& in) {
  enum Result : u8 { kOpened, kNobody, kNotNow = 3, kTradesAlready, kNotHere = 11 };
  const char* name = neighbourName(in.GetUInt32());
  const Result result = !p.character || !name                ? kNobody
                        : p.character->trade                 ? kTradesAlready
                        : p.arena || p.character->world != 0 ? kNotHere
                        : p.character->powers[kLife] <= 0    ? kNotNow
                                                             : kOpened;
  p.send(OutPacket(TRADE_REQUEST).AddUInt8(result));
  if (result == kOpened) beginTrade(p, name);
}
void offerGold(Peer& p, InPacket& in) {
  enum Kind : u8 { kOwn, kPartner, kTooMuch };
  if (!p.character || !p.character->trade) return;
  const i64 amount = in.GetInt64(), more = std::max<i64>(amount, 0) - p.character->offeredGold;
  const bool possible =
      amount >= 0 && exchange(p, {.money = {{Purse::Gold, -more}, {Purse::OfferedGold, more}}}) == Missing::Nothing;
  p.send(OutPacket(TRADE_MONEY_SET).AddUInt8(possible ? kOwn : kTooMuch).AddInt64(amount));
}
void conclude(Peer& p) {
  enum Reason : u8 { kDone = 1, kBagFull = 4 };
  auto& c = *p.character;
  Exchange offers{.money = {{Purse::OfferedGold, -c.offeredGold}}};
  for (auto& [slot, i] : c.offer) offers.goes.push_back({kOffer, slot});
  for (auto& [slot, i] : kPartnersOffer) offers.comes.push_back(i);
  const Reason reason = exchange(p, offers) == Missing::Nothing ? kDone : kBagFull;
  endTrade(p);
  p.send(OutPacket(TRADE_CLOSE).AddUInt8(reason));
}
void proceed(Peer& p, InPacket& in) {
  enum Step : u8 { kCancel, kAccept, kWithdraw };
  enum State : u8 { kIWithdrew, kIAccepted = 3, kPartnerAccepted };
  if (!p.character || !p.character->trade) return;
  const u8 step = in.GetUInt8();
  if (step == kCancel) return endTrade(p);
  p.character->accepted = step == kAccept;
  p.send(OutPacket(TRADE_PROCESS).AddUInt8(step == kAccept ? kIAccepted : kIWithdrew));
  if (step == kAccept)
    during(p, 1.5, [](Peer& q) {
      if (!q.character->accepted) return;
      q.send(OutPacket(TRADE_PROCESS).AddUInt8(kPartnerAccepted));
      conclude(q);
    });
}

// ---- rewards
void addReward(OutPacket& out, const Peer& p, RealmReward& r) {
  if (!r.ends) r.ends = p.realm.now() + f64(r.seconds);
  addRecord(out.AddUInt32(r.id), r.item).AddUInt8(0).AddInt64(i64(r.ends - p.realm.now())).AddInt32(2401);
}
void lookAtRewards(Peer& p) {  // nobody keeps them for ever
  if (!p.isThere) return;
  std::erase_if(p.character->rewards, [&](auto& r) {
    const bool isOver = r.ends && r.ends <= p.realm.now();
    if (isOver) p.send(OutPacket(VELMORA_ITEM_REMOVE).AddUInt32(r.id));
    return isOver;
  });
}
void showRewards(Peer& p, InPacket&) {
  if (!p.character) return;
  OutPacket page(VELMORA_OPEN);
  page.AddInt32(1).AddInt32(1);
  for (auto& r : p.character->rewards) {
    addReward(page, p, r);
    page.AddUInt8(0);
  }
  p.send(page);
}
void takeReward(Peer& p, InPacket& in) {
  enum Result : u8 { kTaken, kGone, kBagFull };
  if (!p.character) return;
  const u32 id = in.GetUInt32();
  auto& all = p.character->rewards;
  auto r = std::find_if(all.begin(), all.end(), [id](auto& x) { return x.id == id; });
  const auto result = r == all.end() ? kGone : exchange(p, {.comes = {r->item}}) == Missing::Nothing ? kTaken : kBagFull;
  if (result == kTaken) std::erase_if(all, [id](auto& x) { return x.id == id; });
  p.send(OutPacket(VELMORA_ITEM_USE).AddUInt32(id).AddUInt8(result));
}
}  // namespace

void endTrade(Peer& p) {
  auto& c = *p.character;
  c.trade = 0, c.accepted = false;
  for (auto& [slot, item] : std::exchange(c.offer, {})) {
    showItem(p, kOffer, slot);
    giveOwed(p, item);
  }
  if (c.offeredGold) giveGold(p, std::exchange(c.offeredGold, 0));
}
void tellReward(Peer& p, RealmReward& r) {
  OutPacket add(VELMORA_ITEM_ADD);
  addReward(add, p, r);
  p.send(add);
}
void greetTrader(Peer& p) {
  p.send(OutPacket(AUCTION_HOUSE_CURRENCY_LIST).AddUInt16(kGold).AddInt32(kFee));
  for (auto& r : p.character->rewards) tellReward(p, r);
}

void addMarket(Realm& realm) {
  constexpr i64 kDay = 86400;
  u32& id = realm.state.lastListing;
  auto offer = [&](RealmItem i, i64 price, i64 seconds, const char* seller) {
    realm.state.market.push_back({++id, i, price, seconds, seller});
  };
  offer({.id = item(0, 10), .durability = 60, .level = 9, .luck = 1}, 88000, 5400, "Ilse");
  offer({.id = item(4, 0), .durability = 48, .level = 11, .option = 3}, 640000, 2 * kDay, "Maren");
  offer({.id = item(7, 1), .durability = 50, .level = 7, .excellent = 5}, 1'900'000, kDay, "Tam");
  offer({.id = item(14, 16), .durability = 12}, 36000, 3500, "Old Peg");
  offer({.id = item(12, 0), .durability = 180, .option = 1}, 54000, 3 * kDay, "Wick");
  offer({.id = item(14, 1), .durability = 250}, 12000, kDay, "Ilse");
  offer({.id = item(6, 8), .durability = 60, .level = 3}, 128000, kDay, "Sorrel");
  offer({.id = item(13, 12), .durability = 50, .option = 2}, 73000, 40000, "Wick");
  constexpr i32 kSecondTier = 10;  // what beginners look for
  for (auto& gear : realm.tables.items)
    if (gear.isGear() && gear.level == kSecondTier && gear.worth > 1 && !gear.asksForStats) {
      const RealmItem i = realm.tables.fresh(gear.id, 1, u8(1 + id % 3));
      offer(i, usualPrice(i), 2 * kDay, id % 2 ? "Sorrel" : "Old Peg");
    }
  realm.dues.push_back(settleListings);
  realm.dues.push_back(lookAtRewards);
  realm.on(AUCTION_HOUSE_OPEN_CLOSE, openMarket);
  realm.on(AUCTION_HOUSE_SEARCH, search);
  realm.on(AUCTION_HOUSE_SEARCH_LIST, showFound);
  realm.on(AUCTION_HOUSE_SELL_LIST, showOwn);
  realm.on(AUCTION_HOUSE_BUY, buy);
  realm.on(AUCTION_HOUSE_SELL, sell);
  realm.on(AUCTION_HOUSE_CANCEL, cancel);
  realm.on(TRADE_REQUEST, requestTrade);
  realm.on(TRADE_ANSWER, [](Peer& p, InPacket& in) {
    if (p.character && !p.character->trade && in.GetUInt8() == 1) beginTrade(p, neighbourName(kTrader));
  });
  realm.on(TRADE_MONEY_SET, offerGold);
  realm.on(TRADE_PROCESS, proceed);
  realm.on(VELMORA_OPEN, showRewards);
  realm.on(VELMORA_ITEM_USE, takeReward);
}
