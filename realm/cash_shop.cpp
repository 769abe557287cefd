// The cash shop: packages for shards and ribbons, the cart, what was bought, and a page that gives shards for nothing.
#include "engine/core/lookup.h"
#include "realm/items.h"
#include "realm/world.h"

using enum PacketCode;

namespace {
constexpr u16 item(u16 group, u16 index) { return u16(group * 512 + index); }
constexpr u16 kShard = item(14, 120), kRibbon = item(14, 121);
constexpr i32 kDay = 86400;
constexpr i32 kLess = 20, kLessFor = kDay, kMore = 10, kMoreFor = 2 * kDay;  // percent: of each price, and of shards
constexpr size_t kCardsAPage = 8;

struct Product {
  RealmItem item;
  i32 seconds = 0;  // that it is kept for; 0: for good
  RealmItem Bought() const {
    RealmItem bought = item;
    bought.expires = seconds;
    return bought;
  }
};
struct Package {
  u32 id = 0;
  u8 section = 0;
  bool isFeatured = false;  // on the first page, too
  i32 price = 0;
  std::vector<Product> products = {};
  i32 limit = 0;
  u8 ribbon = 0;
  const char* color = "";
  u16 currency = kShard;
  i32 Cost() const { return price - price * kLess / 100; }
};
struct Section {
  u8 id, shop;  // 0 for shards, 1 for ribbons
  const char* color = "";
};
const Section kSections[] = {{1, 0, "#6CCBB6"}, {2, 0}, {3, 0}, {4, 0}, {5, 0}, {6, 0}, {11, 1, "#F0705C"}};
const std::vector<Package> kPackages = {
    {.id = 1,
     .section = 2,
     .isFeatured = true,
     .price = 350,
     .products = {{{.id = item(14, 113)}}, {{.id = item(14, 1), .durability = 50}}, {{.id = item(14, 4), .durability = 20}}}},
    {.id = 2, .section = 2, .isFeatured = true, .price = 60, .products = {{{.id = item(14, 1), .durability = 250}}}},
    {.id = 3, .section = 3, .isFeatured = true, .price = 120, .products = {{{.id = item(15, 1)}}}, .limit = 3},
    {.id = 4,
     .section = 5,
     .isFeatured = true,
     .price = 900,
     .products = {{{.id = item(16, 0), .durability = 255}}},
     .ribbon = 1},
    {.id = 5, .section = 3, .isFeatured = true, .price = 80, .products = {{{.id = item(15, 2)}}}},
    {.id = 6,
     .section = 6,
     .isFeatured = true,
     .price = 640,
     .products = {{{.id = item(12, 49), .durability = 200}, 30 * kDay}, {{.id = item(14, 2), .durability = 50}}},
     .ribbon = 2,
     .color = "#B79AE6"},
    {.id = 7, .section = 4, .isFeatured = true, .price = 150, .products = {{{.id = item(14, 14)}}}},
    {.id = 8, .section = 5, .isFeatured = true, .price = 1800, .products = {{{.id = item(13, 380), .durability = 255}}}},
    {.id = 100, .section = 2, .isFeatured = true, .price = 0, .products = {{{.id = item(14, 4), .durability = 10}}}, .limit = 1},
    {.id = 9, .section = 2, .price = 60, .products = {{{.id = item(14, 2), .durability = 250}}}},
    {.id = 10, .section = 2, .price = 45, .products = {{{.id = item(14, 5), .durability = 250}}}},
    {.id = 11, .section = 3, .price = 300, .products = {{{.id = item(15, 1), .durability = 7}}}},
    {.id = 13, .section = 4, .price = 700, .products = {{{.id = item(14, 14), .durability = 5}}}},
    {.id = 16,
     .section = 5,
     .price = 300,
     .products = {{{.id = item(13, 240), .durability = 30}}, {{.id = item(13, 211), .durability = 1}}}},
    {.id = 18, .section = 6, .price = 90, .products = {{{.id = item(14, 17), .durability = 10}}}},
    {.id = 102, .section = 21, .price = 25, .products = {{{.id = item(14, 60), .durability = 2}}}},
    {.id = 103, .section = 21, .price = 40, .products = {{{.id = item(14, 70), .durability = 30}}}},
    {.id = 101, .section = 11, .price = 12, .products = {{{.id = item(14, 1), .durability = 100}}}, .currency = kRibbon},
    {.id = 24, .section = 11, .price = 90, .products = {{{.id = item(15, 2), .durability = 5}}}, .currency = kRibbon},
};
const Package* find(u32 id) {
  auto p = std::find_if(kPackages.begin(), kPackages.end(), [id](auto& x) { return x.id == id; });
  return p == kPackages.end() ? nullptr : &*p;
}
Purse purseFor(u16 currency) { return currency == kRibbon ? Purse::Ribbons : Purse::Shards; }
i32 boughtOf(const RealmShopper& s, const Package& p) {
  auto bought = s.bought.find(p.id);
  return bought == s.bought.end() ? 0 : bought->second;
}
i32 mostOf(const RealmShopper& s, const Package& p) {  // that can still be bought at once
  return p.limit ? std::max(p.limit - boughtOf(s, p), 0) : 20;
}

// ---- what there is
u16 marksOf(const RealmShopper& s, u32 id) {
  return u16((s.favourites.contains(id) ? 32 : 0) | (s.wishes.contains(id) ? 64 : 0));
}
void addProducts(OutPacket& out, const Package& p) {
  out.AddUInt8(u8(p.products.size()));
  for (auto& product : p.products) addRecord(out, product.item).AddInt32(product.seconds);
}
void addPackage(OutPacket& out, const Peer& peer, const Package& p) {
  auto& s = peer.character->shopper;
  enum Flag : u16 { kDiscount = 2, kAmount = 8, kRibbonOnIt = 16 };
  const u16 flags = u16(marksOf(s, p.id) | (p.price ? kDiscount : 0) | (p.limit ? kAmount : 0) | (p.ribbon ? kRibbonOnIt : 0));
  out.AddUInt32(p.id)
      .AddUInt16(p.currency)
      .AddInt32(p.price)
      .AddUInt16(p.products[0].item.id)
      .AddUInt16(flags)
      .AddString("");  // the client knows it
  if (p.limit) out.AddInt32(p.limit).AddInt32(boughtOf(s, p));
  if (p.price) out.AddUInt8(kLess).AddInt32(i32(peer.realm.leftOf(kLessFor)));
  out.AddString(p.color);
  addProducts(out, p);
  if (p.ribbon) out.AddUInt8(p.ribbon);
}
void sendPage(Peer& p, const std::vector<const Package*>& all, i32 page) {
  const size_t first = size_t(std::max(page, 1) - 1) * kCardsAPage, last = std::min(all.size(), first + kCardsAPage);
  const size_t pages = (all.size() + kCardsAPage - 1) / kCardsAPage;
  OutPacket list(IN_GAME_SHOP_LIST);
  list.AddUInt8(0).AddUInt8(0).AddUInt16(u16(last > first ? last - first : 0)).AddInt32(page).AddInt32(i32(pages));
  for (size_t i = first; i < last; ++i) addPackage(list, p, *all[i]);
  p.send(list);
}
void open(Peer& p, InPacket& in) {
  in.GetBool();
  const u8 shop = in.GetUInt8();
  OutPacket sections(IN_GAME_SHOP_OPEN);
  sections.AddUInt8(0);
  for (auto& s : kSections)
    if (s.shop == shop) sections.AddUInt8(s.id).AddString("").AddString(s.color);
  p.send(sections);
}
void list(Peer& p, InPacket& in) {
  constexpr u8 kFeatured = 1;
  const u8 section = in.GetUInt8();
  std::vector<const Package*> all;
  for (auto& x : kPackages)
    if (x.section == section || (section == kFeatured && x.isFeatured)) all.push_back(&x);
  if (p.character) sendPage(p, all, in.GetInt32());
}
void search(Peer& p, InPacket& in) {
  const u16 wanted = in.GetUInt16();
  std::vector<const Package*> all;
  for (auto& x : kPackages)
    if (std::any_of(x.products.begin(), x.products.end(), [&](auto& i) { return i.item.id == wanted; })) all.push_back(&x);
  if (p.character) sendPage(p, all, 1);
}
void mark(Peer& p, InPacket& in) {
  const u32 id = in.GetUInt32();
  const bool on = in.GetBool();
  if (!p.character || !find(id)) return;
  auto& marks = in.Code() == u16(IN_GAME_SHOP_PACKAGE_WISH_LIST) ? p.character->shopper.wishes : p.character->shopper.favourites;
  if (on) marks.insert(id);
  else marks.erase(id);
  p.send(OutPacket(PacketCode(in.Code())).AddUInt32(id).AddBool(on));
}

// ---- money
void sendCredits(Peer& p) {
  auto& s = p.character->shopper;
  p.send(OutPacket(IN_GAME_SHOP_CREDITS).AddInt32(s.shards).AddInt32(s.ribbons).AddInt32(RealmShopper::kMostRibbons).AddInt32(0));
}
struct ShardOffer {
  i32 name;
  const char* price;
  i32 usual, now;
  const char *nowPrice, *color;
  i32 Shards() const { return now + now * kMore / 100; }
};
constexpr ShardOffer kShardOffers[] = {{205506, "€ 4.99", 500, 500, "€ 4.99", ""},
                                       {205507, "€ 9.99", 1050, 1200, "€ 9.99", ""},
                                       {205508, "€ 24.99", 2700, 2700, "€ 19.99", "#EBC25A"},
                                       {205509, "€ 49.99", 5600, 6800, "€ 49.99", ""}};
void listShards(Peer& p, InPacket&) {
  OutPacket all(PAYMENT_PACKAGES_LIST);
  all.AddUInt8(0).AddString(p.realm.httpAddress("/pay")).AddUInt8(u8(std::size(kShardOffers)));
  for (u32 id = 0; auto& o : kShardOffers)
    all.AddUInt32(++id)
        .AddString(inWords(p, o.name))
        .AddString(o.price)
        .AddInt32(o.usual)
        .AddInt32(o.Shards())
        .AddString("")
        .AddString(o.nowPrice)
        .AddString(o.color);
  p.send(all);
}
WebAnswer payPage(Realm& realm, const WebRequest& request) {  // "/pay/OFFER/COUPON?account_id=…": whoever played last gets them
  const sv offer = sv(request.path).substr(sv("/pay/").size());
  size_t which = 0;
  u32 id = 0;
  if (auto given = request.query.find("account_id"); given != request.query.end()) parse(given->second, id);
  parse(offer.substr(0, offer.find('/')), which);
  auto* account = realm.state.account(id);
  if (!account || !which || which > std::size(kShardOffers)) return {404, "Nobody waits for these shards."};
  const auto buyer = std::ranges::find(account->characters, account->played, &RealmCharacter::id);
  if (buyer == account->characters.end()) return {404, "Nobody waits for these shards."};
  const i32 shards = kShardOffers[which - 1].Shards();
  buyer->shopper.shards += shards;
  for (auto& p : std::vector(realm.peers))
    if (p->character == &*buyer) sendCredits(*p);
  return {200, str("Thank you. ", shards, " shards are on their way; you can close this page.")};
}

// ---- buying
enum Refusal : u8 { kBought, kGone, kTooOften, kNotForYou, kTooExpensive, kBagFull };
void refusePrice(Peer& p, PacketCode code, u8 result, u16 currency, i64 price) {  // shards can be had for money
  const i64 missing = currency == kShard ? price - purseOf(*p.character, purseFor(currency)) : 0;
  p.send(OutPacket(code).AddUInt8(result).AddBool(missing > 0).AddInt32(i32(missing)));
}
void limitCart(Peer& p, const Package&);
void buy(Peer& p, InPacket& in) {
  if (!p.character) return;
  auto& s = p.character->shopper;
  const Package* package = find(in.GetUInt32());
  if (!package) return p.send(OutPacket(IN_GAME_SHOP_BUY).AddUInt8(kGone));
  if (!mostOf(s, *package)) return p.send(OutPacket(IN_GAME_SHOP_BUY).AddUInt8(kTooOften));
  Exchange purchase{.money = {{purseFor(package->currency), -package->Cost()}}};
  for (auto& product : package->products) purchase.comes.push_back(product.Bought());
  const Missing missing = exchange(p, purchase);
  if (missing == Missing::Money) return refusePrice(p, IN_GAME_SHOP_BUY, kTooExpensive, package->currency, package->Cost());
  if (missing != Missing::Nothing) return p.send(OutPacket(IN_GAME_SHOP_BUY).AddUInt8(kBagFull));
  const i32 bought = ++s.bought[package->id];
  p.send(OutPacket(IN_GAME_SHOP_BUY).AddUInt8(kBought).AddUInt32(package->id).AddInt32(package->limit).AddInt32(bought));
  sendCredits(p);
  limitCart(p, *package);
}

// ---- the cart
i64 totalOf(const RealmShopper& s) {
  i64 total = 0;
  for (auto& [id, count] : s.cart) total += i64(find(id)->Cost()) * count;
  return total;
}
void sendCartState(Peer& p) {
  auto& s = p.character->shopper;
  const u16 currency = s.cart.empty() ? kShard : find(s.cart.begin()->first)->currency;
  p.send(OutPacket(IN_GAME_SHOP_CART_COUNT_UPDATE)
             .AddInt32(i32(s.cart.size()))
             .AddInt64(totalOf(s))
             .AddUInt16(currency)
             .AddBool(true)
             .AddBool(!s.cart.empty()));
}
void addToCart(Peer& p, InPacket& in) {
  enum Result : u8 { kAdded, kImpossible, kFull, kOtherCurrency };
  if (!p.character) return;
  auto& cart = p.character->shopper.cart;
  const Package* package = find(in.GetUInt32());
  const auto result = !package || !mostOf(p.character->shopper, *package)                         ? kImpossible
                      : cart.size() >= 10                                                         ? kFull
                      : !cart.empty() && find(cart.begin()->first)->currency != package->currency ? kOtherCurrency
                                                                                                  : kAdded;
  if (result == kAdded) cart.try_emplace(package->id, 1);
  p.send(OutPacket(IN_GAME_SHOP_CART_ADD_PACKAGE).AddUInt8(result));
  sendCartState(p);
}
OutPacket& addEntry(OutPacket& out, const RealmShopper& s, const Package& p, i32 count) {
  return out.AddUInt8(0).AddInt32(count).AddInt64(p.price).AddInt64(p.Cost()).AddInt32(mostOf(s, p));
}
void openCart(Peer& p, InPacket&) {
  if (!p.character) return;
  auto& cart = p.character->shopper.cart;
  OutPacket all(IN_GAME_SHOP_CART_OPEN);
  all.AddUInt16(cart.empty() ? kShard : find(cart.begin()->first)->currency).AddInt32(i32(cart.size()));
  for (auto& [id, count] : cart) {
    auto& package = *find(id);
    addEntry(addRecord(all.AddUInt32(id), package.products[0].item).AddString(""), p.character->shopper, package, count);
  }
  p.send(all);
}
void sendEntry(Peer& p, u32 id) {
  auto& cart = p.character->shopper.cart;
  OutPacket update(IN_GAME_SHOP_CART_ITEM_UPDATE);
  update.AddUInt8(0).AddUInt32(id).AddBool(!cart.contains(id));
  if (cart.contains(id)) addEntry(update, p.character->shopper, *find(id), cart[id]);
  p.send(update);
}
void setEntry(Peer& p, const Package& package, i32 count) {
  auto& s = p.character->shopper;
  count = std::min(count, mostOf(s, package));
  if (count > 0) s.cart[package.id] = count;
  else s.cart.erase(package.id);
  sendEntry(p, package.id);
  sendCartState(p);
}
void limitCart(Peer& p, const Package& bought) {  // no more of it can be had there than is left now
  auto& s = p.character->shopper;
  if (auto* count = valueIn(s.cart, bought.id); count && *count > mostOf(s, bought)) setEntry(p, bought, *count);
}
void changeEntry(Peer& p, InPacket& in) {
  if (!p.character) return;
  const u32 id = in.GetUInt32();
  const i32 count = in.GetInt32();
  auto& cart = p.character->shopper.cart;
  if (!cart.contains(id)) return p.send(OutPacket(IN_GAME_SHOP_CART_ITEM_UPDATE).AddUInt8(1));
  setEntry(p, *find(id), count);
}
void clearCart(Peer& p, InPacket&) {
  if (!p.character) return;
  for (auto& [id, count] : std::exchange(p.character->shopper.cart, {})) sendEntry(p, id);
  p.send(OutPacket(IN_GAME_SHOP_CART_CLEAR));
  sendCartState(p);
}
void sendThingCount(Peer& p) {
  p.send(OutPacket(IN_GAME_SHOP_INVENTORY_COUNT_UPDATE).AddInt32(i32(p.character->shopper.things.size())));
}
void buyCart(Peer& p, InPacket& in) {
  enum Result : u8 { kAccepted, kTooMuch, kRefused };
  if (!p.character) return;
  auto& s = p.character->shopper;
  if (s.cart.empty()) return p.send(OutPacket(IN_GAME_SHOP_CART_PURCHASE).AddUInt8(kRefused));
  const u16 currency = find(s.cart.begin()->first)->currency;
  const i64 total = totalOf(s);
  const bool confirmed = in.GetBool();
  const Exchange payment{.money = {{purseFor(currency), -total}}};
  if ((confirmed ? exchange(p, payment) : missingFor(*p.character, payment)) != Missing::Nothing)
    return refusePrice(p, IN_GAME_SHOP_CART_PURCHASE, kTooMuch, currency, total);
  if (confirmed) {
    static u32 next = 0;
    for (auto& [id, count] : std::exchange(s.cart, {})) {
      s.bought[id] += count;
      for (i32 i = 0; i < count; ++i)
        for (auto& product : find(id)->products) s.things.push_back({++next, product.Bought(), 0});
    }
  }
  p.send(OutPacket(IN_GAME_SHOP_CART_PURCHASE).AddUInt8(kAccepted).AddBool(confirmed));
  if (!confirmed) return;
  sendCartState(p);
  sendCredits(p);
  sendThingCount(p);
}
void showPackage(Peer& p, InPacket& in) {
  const Package* package = find(in.GetUInt32());
  if (!p.character || !package) return p.send(OutPacket(IN_GAME_SHOP_PACKAGE_SELECT).AddUInt8(1));
  OutPacket all(IN_GAME_SHOP_PACKAGE_SELECT);
  all.AddUInt8(0).AddUInt32(package->id).AddUInt16(package->products[0].item.id).AddString("").AddInt32(package->Cost());
  all.AddUInt16(package->currency).AddUInt16(marksOf(p.character->shopper, package->id)).AddBool(true).AddBool(true);
  addProducts(all, *package);
  p.send(all);
}

// ---- what was bought
void showThings(Peer& p, InPacket& in) {
  constexpr size_t kRowsAPage = 10;
  if (!p.character) return;
  auto& all = p.character->shopper.things;
  const i32 page = std::max(in.GetInt32(), 1);
  OutPacket out(IN_GAME_SHOP_INVENTORY_DATA);
  out.AddInt32(page).AddInt32(i32((all.size() + kRowsAPage - 1) / kRowsAPage));
  for (size_t i = size_t(page - 1) * kRowsAPage; i < std::min(all.size(), size_t(page) * kRowsAPage); ++i)
    addRecord(out.AddUInt32(all[i].id), all[i].item);
  p.send(out);
}
void takeThing(Peer& p, InPacket& in) {
  enum Result : u8 { kTaken, kMissing, kFull };
  if (!p.character) return;
  const u32 id = in.GetUInt32();
  auto& all = p.character->shopper.things;
  auto thing = std::find_if(all.begin(), all.end(), [id](auto& x) { return x.id == id; });
  const auto result = thing == all.end() ? kMissing : exchange(p, {.comes = {thing->item}}) == Missing::Nothing ? kTaken : kFull;
  if (result == kTaken) all.erase(thing);
  p.send(OutPacket(IN_GAME_SHOP_INVENTORY_ITEM_USE).AddUInt32(id).AddUInt8(result));
  sendThingCount(p);
}
}  // namespace

void greetShopper(Peer& p) {
  OutPacket items(IN_GAME_SHOP_FILTER_ITEM_LIST);
  std::set<u16> ids;
  for (auto& package : kPackages)
    for (auto& product : package.products) ids.insert(product.item.id);
  items.AddInt32(i32(ids.size()));
  for (u16 id : ids) items.AddUInt16(id);
  p.send(items);
  p.send(OutPacket(IN_GAME_SHOP_BANNER)
             .AddBool(true)
             .AddUInt8(2)
             .AddUInt8(1)
             .AddString(p.realm.httpAddress("/news/0"))
             .AddUInt8(2)
             .AddString(p.realm.httpAddress("/news/1"))
             .AddUInt8(2)
             .AddUInt8(1)
             .AddFloat(6)
             .AddUInt8(2)
             .AddFloat(6));
  sendCartState(p);
  sendThingCount(p);
}
void addCashShop(Realm& realm) {
  realm.on(IN_GAME_SHOP_OPEN, open);
  realm.on(IN_GAME_SHOP_LIST, list);
  realm.on(IN_GAME_SHOP_FILTER_ITEM, search);
  realm.on(IN_GAME_SHOP_PACKAGE_FAVOURITE, mark);
  realm.on(IN_GAME_SHOP_PACKAGE_WISH_LIST, mark);
  realm.on(IN_GAME_SHOP_CREDITS, [](Peer& p, InPacket&) {
    if (p.character) sendCredits(p);
  });
  realm.on(IN_GAME_SHOP_SHOW_TEXT_PROMO, [](Peer& p, InPacket&) {
    p.send(OutPacket(IN_GAME_SHOP_SHOW_POPUP_PROMO).AddUInt8(kLess).AddInt32(i32(p.realm.leftOf(kLessFor))));
  });
  realm.on(IN_GAME_SHOP_SHOW_TEXT_PROMO_PACKAGE, [](Peer& p, InPacket&) {
    p.send(OutPacket(IN_GAME_SHOP_SHOW_POPUP_PROMO_PACKAGE).AddUInt8(kMore).AddInt32(i32(p.realm.leftOf(kMoreFor))));
  });
  realm.on(IN_GAME_SHOP_BUY, buy);
  realm.on(IN_GAME_SHOP_CART_ADD_PACKAGE, addToCart);
  realm.on(IN_GAME_SHOP_CART_OPEN, openCart);
  realm.on(IN_GAME_SHOP_CART_ITEM_UPDATE, changeEntry);
  realm.on(IN_GAME_SHOP_CART_CLEAR, clearCart);
  realm.on(IN_GAME_SHOP_CART_PURCHASE, buyCart);
  realm.on(IN_GAME_SHOP_PACKAGE_SELECT, showPackage);
  realm.on(IN_GAME_SHOP_INVENTORY_DATA, showThings);
  realm.on(IN_GAME_SHOP_INVENTORY_ITEM_USE, takeThing);
  realm.on(PAYMENT_PACKAGES_LIST, listShards);
  realm.on(PAYMENT_CREATE_TRANSACTION, [](Peer& p, InPacket& in) {
    p.send(OutPacket(PAYMENT_CREATE_TRANSACTION).AddUInt8(0).AddString(str("payment-", in.GetUInt32())).AddUInt32(0));
  });
  realm.onHttp("/pay/", [&realm](const WebRequest& r) { return payPage(realm, r); });
}
