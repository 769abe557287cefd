// The market of characters: a few whose players have left, and whatever accounts here offer.
#include "engine/core/unicode.h"
#include "items/item_kind.h"
#include "realm/items.h"
#include "realm/world.h"

using enum PacketCode;

namespace {
constexpr u16 kGold = CURRENCY_TYPE::ZEN;
constexpr i64 kLowestPrice = 1000, kHighestPrice = 2'000'000'000;
constexpr i32 kHighestLevel = 400, kFee = 5, kRelease = 60, kLowestLevel = 40, kRowsAPage = 6;
constexpr u8 kForSale = 4;  // state of a character

i64 now() { return std::time(nullptr); }
RealmCharacter* characterIn(RealmAccount* account, u32 id) {
  if (account)
    for (auto& c : account->characters)
      if (c.id == id) return &c;
  return nullptr;
}
const RealmCharacter* wares(Peer& p, const RealmOffer& o) {
  return o.account ? characterIn(p.realm.state.account(o.account), o.accountsOwn) : &o.character;
}
RealmOffer* find(Peer& p, u32 id) {
  for (auto& o : p.realm.state.characterMarket)
    if (o.id == id && o.ends > now() && wares(p, o)) return &o;
  return nullptr;
}
void remove(Peer& p, u32 id) {
  std::erase_if(p.realm.state.characterMarket, [id](auto& o) { return o.id == id; });
  p.realm.sendAll(OutPacket(CHARACTER_AUCTION_HOUSE_UPDATE).AddUInt32(id));
}
template <class F>
void change(Realm& realm, RealmAccount& account, F f) {  // its characters, while one of them may be played
  std::map<Peer*, u32> played;
  for (auto& p : realm.peers)
    if (p->account == &account && p->character) played[p.get()] = p->character->id;
  f(account.characters);
  for (auto& [p, id] : played) p->character = characterIn(&account, id);
}

// ---- searching
auto& searchOf(Peer& p) { return p.realm.state.characterSearches[p.account ? p.account->id : 0]; }

void open(Peer& p, InPacket&) {
  OutPacket terms(CHARACTER_AUCTION_HOUSE_OPEN);
  terms.AddUInt8(0).AddInt32(kHighestLevel).AddInt32(kLowestPrice).AddInt64(kHighestPrice).AddUInt16(kGold);
  p.send(terms.AddInt32(kFee).AddInt32(kRelease).AddInt32(0).AddInt64(Realm::kDay));
  if (!p.realm.state.characterSearches.contains(p.account ? p.account->id : 0)) return;
  auto& s = searchOf(p);
  OutPacket last(CHARACTER_AUCTION_HOUSE_SEARCH);
  p.send(last.AddUInt8(255).AddString(s.name).AddInt32(s.levelMin).AddInt32(s.levelMax).AddUInt16(s.classes));
}
void search(Peer& p, InPacket& in) {
  auto& s = searchOf(p);
  s.name = in.GetString();
  s.levelMin = in.GetInt32(), s.levelMax = in.GetInt32();
  s.classes = in.GetUInt16();
  s.sort = in.GetUInt8();
  s.ascending = in.GetBool();
  p.send(OutPacket(CHARACTER_AUCTION_HOUSE_SEARCH).AddUInt8(0));
}
void showFound(Peer& p, InPacket& in) {
  enum Sort : u8 { kTime, kLevel, kClass, kPrice };
  const i32 page = in.GetInt32();
  const auto& s = searchOf(p);
  std::vector<std::pair<i64, const RealmOffer*>> found;
  for (auto& o : p.realm.state.characterMarket) {
    auto* c = wares(p, o);
    const bool fits = c && o.ends > now() && c->level >= s.levelMin && c->level <= s.levelMax &&
                      lowerCase(c->name).find(lowerCase(s.name)) != std::string::npos &&
                      (!s.classes || s.classes >> (c->classId >> 4) & 1);
    if (fits)
      found.push_back({s.sort == kTime    ? o.ends
                       : s.sort == kLevel ? c->level
                       : s.sort == kClass ? c->classId >> 4
                                          : o.price,
                       &o});
  }
  std::ranges::stable_sort(found, [&](auto& a, auto& b) { return s.ascending ? a.first < b.first : b.first < a.first; });
  OutPacket rows(CHARACTER_AUCTION_HOUSE_SEARCH_LIST);
  u16 shown = 0;
  for (i32 i = 0; auto& [_, o] : found) {
    if (i++ / kRowsAPage + 1 != page) continue;
    auto& c = *wares(p, *o);
    rows.AddUInt32(o->id).AddString(c.name).AddUInt8(c.classId).AddInt32(c.level).AddUInt16(kGold).AddInt64(o->price);
    rows.AddInt64(o->ends - now()).AddInt64(o->buyableFrom - now()).AddString(o->owner);
    ++shown;
  }
  const i32 pages = (i32(found.size()) + kRowsAPage - 1) / kRowsAPage;
  OutPacket list(CHARACTER_AUCTION_HOUSE_SEARCH_LIST);
  p.send(list.AddUInt16(shown).AddInt32(page).AddInt32(pages).AddArray(rows.Payload()));
}

// ---- looking into one
void addItems(OutPacket& p, const RealmStorage& storage) {
  p.AddInt32(i32(storage.size()));
  for (auto& [slot, item] : storage) addRecord(p.AddUInt8(slot), item);
}
void show(Peer& p, InPacket& in) {
  enum Result : u8 { kShown, kNotNow, kGone };
  auto* o = find(p, in.GetUInt32());
  p.send(OutPacket(CHARACTER_ACTION_HOUSE_INFO_REQUEST).AddUInt8(o ? kShown : kGone));
  if (!o) return;
  auto& c = *wares(p, *o);
  OutPacket bag(CHARACTER_ACTION_HOUSE_INFO_ITEMS), worn(CHARACTER_ACTION_HOUSE_INFO_WARDROBE),
      pets(CHARACTER_ACTION_HOUSE_INFO_FYRL), stats(CHARACTER_ACTION_HOUSE_INFO_MAINSTATS),
      skills(CHARACTER_ACTION_HOUSE_INFO_SKILLS);
  addItems(bag.AddInt32(c.bagPages), c.bag);
  addItems(worn, c.worn);
  addItems(pets.AddInt32(0), c.pets);
  stats.AddInt32(c.points).AddInt32(0).AddInt32(127).AddInt32(0).AddInt32(127);
  for (i32 stat : c.stats) stats.AddInt32(stat).AddInt32(0);
  const auto known = skillsOf(p.realm.tables, c);
  skills.AddInt32(i32(known.size()));
  for (auto& s : known) skills.AddUInt16(s.id).AddBool(s.learned).AddUInt8(s.rank).AddInt32(0).AddUInt8(s.weapon).AddUInt8(0);
  for (auto* packet : {&bag, &worn, &pets, &stats, &skills}) p.send(*packet);
  p.send(OutPacket(CHARACTER_ACTION_HOUSE_INFO_CURRENCY).AddInt32(1).AddUInt16(kGold).AddInt64(c.gold));
  showSkillTrees(p, c);
}

// ---- buying and selling
void leaveSeller(Realm& realm, const RealmOffer& o) {  // it is sold: who looks at the seller's characters sees it go
  constexpr u8 kGone = 1;
  auto* seller = realm.state.account(o.account);
  if (!seller) return;
  for (auto& p : std::vector(realm.peers))
    if (p->account == seller && p->character && p->character->id == o.accountsOwn) leaveWorld(*p);
  change(realm, *seller, [&](auto& all) { std::erase_if(all, [&](auto& c) { return c.id == o.accountsOwn; }); });
  auto& paid = seller->characters.front();
  const i64 price = o.price - o.price * kFee / 100;
  const auto player = std::ranges::find(realm.peers, &paid, &Peer::character);
  if (player == realm.peers.end()) paid.gold += price;
  else giveGold(**player, price);
  for (auto& p : realm.peers)
    if (p->account == seller && !p->character)
      p->send(OutPacket(CHARACTER_LIST_UPDATE_STATE).AddUInt8(kGone).AddUInt32(o.accountsOwn));
}
bool canBePaid(Realm& realm, const RealmOffer& o) {  // another one of the seller's characters gets the price
  const auto* seller = realm.state.account(o.account);
  return !seller || seller->characters.size() > 1;
}
void buy(Peer& p, InPacket& in) {
  enum Result : u8 { kBought, kNotNow, kGone = 5, kTooDear, kNoRoom };
  constexpr size_t kMostCharacters = 8;
  if (!p.character) return;
  auto* o = find(p, in.GetUInt32());
  const auto result = !o                                                                       ? kGone
                      : o->account == p.account->id || o->buyableFrom > now()                  ? kNotNow
                      : !canBePaid(p.realm, *o)                                                ? kNotNow
                      : p.account->characters.size() >= kMostCharacters                        ? kNoRoom
                      : exchange(p, {.money = {{Purse::Gold, -o->price}}}) != Missing::Nothing ? kTooDear
                                                                                               : kBought;
  p.send(OutPacket(CHARACTER_AUCTION_HOUSE_BUY).AddUInt8(result));
  if (result != kBought) return;
  RealmCharacter bought = *wares(p, *o);
  leaveSeller(p.realm, *o);
  bought.state = 0, bought.stateSeconds = 0, bought.stateEnds = 0;
  if (!bought.id) bought.id = p.account->newCharacter();
  change(p.realm, *p.account, [&](auto& all) { all.push_back(std::move(bought)); });
  remove(p, o->id);
}
void sell(Peer& p, InPacket& in) {
  enum Result : u8 { kOffered, kNotNow, kLevelTooLow = 4, kOneIsEnough = 8 };
  if (!p.character) return;
  auto& all = p.realm.state.characterMarket;
  auto& c = *p.character;
  const std::string owner = in.GetString();
  const i64 price = in.GetInt64();
  const bool offersOne = std::ranges::any_of(all, [&](auto& o) { return o.account == p.account->id; });
  const auto result = price < kLowestPrice || price > kHighestPrice ? kNotNow
                      : c.level < kLowestLevel                      ? kLevelTooLow
                      : offersOne                                   ? kOneIsEnough
                                                                    : kOffered;
  OutPacket answer(CHARACTER_AUCTION_HOUSE_SELL);
  answer.AddUInt8(result);
  if (result == kLevelTooLow) answer.AddInt32(kLowestLevel);
  p.send(answer);
  if (result != kOffered) return;
  constexpr i64 kBargain = 100;  // gold a level: less than the town asks for its own
  c.state = kForSale, c.stateSeconds = i32(3 * Realm::kDay), c.stateEnds = p.realm.now() + c.stateSeconds;
  all.push_back({.id = ++p.realm.state.lastListing,
                 .account = p.account->id,
                 .accountsOwn = c.id,
                 .price = price,
                 .buyableFrom = now() + kRelease,
                 .ends = now() + 3 * Realm::kDay,
                 .owner = owner.empty() ? c.name : owner,
                 .bargain = price <= kBargain * c.level ? p.realm.now() + kRelease + 5 : 0});
  p.after(4, [](Peer& q) {  // nobody plays it while it is for sale
    constexpr u8 kToCharacters = 1;
    q.send(OutPacket(LOGOUT).AddUInt8(kToCharacters).AddUInt8(0));
  });
}
void setFree(Peer& p, RealmCharacter& c, PacketCode code) {  // it can be played again
  c.state = 0, c.stateSeconds = 0, c.stateEnds = 0;
  p.send(OutPacket(code).AddUInt8(0).AddUInt32(c.id).AddUInt8(0).AddInt32(0));
}
void lookAtOffers(Peer& p) {  // its own: somebody likes a bargain, and nobody waits for ever
  for (auto& o : p.realm.state.characterMarket) {
    auto* c = o.account == p.account->id ? characterIn(p.account, o.accountsOwn) : nullptr;
    const bool isSold = o.bargain && p.realm.now() >= o.bargain && canBePaid(p.realm, o);
    if (!c || (!isSold && o.ends > now())) continue;
    if (isSold) leaveSeller(p.realm, o);
    else setFree(p, *c, CHARACTER_LIST_UPDATE_STATE);
    return remove(p, o.id);
  }
}
void takeBack(Peer& p, InPacket& in) {
  constexpr u8 kNotForSale = 1;
  const u32 id = in.GetUInt32();
  auto* c = characterIn(p.account, id);
  if (!c || c->state != kForSale) return p.send(OutPacket(CHARACTER_AUCTION_HOUSE_CANCEL).AddUInt8(kNotForSale));
  setFree(p, *c, CHARACTER_AUCTION_HOUSE_CANCEL);
  for (auto& o : p.realm.state.characterMarket)
    if (o.account == p.account->id && o.accountsOwn == id) return remove(p, o.id);
}
}  // namespace

void addCharacterMarket(Realm& realm) {
  constexpr struct {
    i64 price, hours;
    const char* owner;
  } terms[] = {{95'000, 52, "Maren"},   {64'000, 30, "Old Peg"}, {38'000, 5, "Ilse"},  {21'000, 70, "Tam"},
               {480'000, 12, "Sorrel"}, {15'500, 1, "Wick"},     {9'800, 26, "Linnet"}};
  for (size_t i = 0; auto& c : charactersForSale()) {
    auto& t = terms[i++];
    realm.state.characterMarket.push_back(
        {.id = ++realm.state.lastListing, .character = c, .price = t.price, .ends = now() + t.hours * 3600, .owner = t.owner});
  }
  realm.state.characterMarket.back().buyableFrom = now() + 2 * 3600;
  realm.dues.push_back(lookAtOffers);
  realm.on(CHARACTER_AUCTION_HOUSE_OPEN, open);
  realm.on(CHARACTER_AUCTION_HOUSE_SEARCH, search);
  realm.on(CHARACTER_AUCTION_HOUSE_SEARCH_LIST, showFound);
  realm.on(CHARACTER_ACTION_HOUSE_INFO_REQUEST, show);
  realm.on(CHARACTER_AUCTION_HOUSE_BUY, buy);
  realm.on(CHARACTER_AUCTION_HOUSE_SELL, sell);
  realm.on(CHARACTER_AUCTION_HOUSE_CANCEL, takeBack);
}
