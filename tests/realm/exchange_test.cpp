// Whatever changes hands does so whole, at the price that was told, or not at all: with a full bag, with too little money, with
// a partner who leaves and with a link that is lost.
#include <random>

#include "items/inventory.h"
#include "items/item_kind.h"
#include "net/packet_text.h"
#include "realm/fights.h"
#include "realm/items.h"
#include "realm/world.h"
#include "tests/realm/fixture.h"

using enum PacketCode;

namespace {
constexpr u16 kGold = 7183, kShard = 7288, kRibbon = 7289, kFairPoint = 1;  // kFairPoint: no item has this number
constexpr u16 kBlade = 24, kSalve = 7169, kRiverstone = 7184, kDuskStone = 7181, kSteadyStone = 7182, kHusk = 6204, kSeed = 6244;
using Wealth = std::map<u16, i64>;  // pieces of each kind, and money

i64 piecesOf(const RealmItem& i) {
  auto* facts = RealmTables::Get().item(i.id);
  return facts && facts->isPile ? i.durability : 1;
}
u16 kindOf(const RealmItem& i) { return i.id >= kSeed && i.id < kSeed + 12 ? kSeed : i.id; }  // which seed is a matter of luck

std::string inWords(const Wealth& w) {
  std::string all;
  for (auto [id, pieces] : w) all += str(pieces > 0 ? "+" : "", pieces, " × ", id, ", ");
  return all.empty() ? "nothing" : all;
}
}  // namespace

struct Exchanges : PlayTest {
  InventoryManager& bag = *InventoryManager::Instance();
  RealmCharacter& player = account.characters[0];
  RealmCharacter untouched;
  const std::vector<RealmListing> market = realm.state.market;
  const RealmWars wars = realm.state.wars;
  i64 priceTold = 0;  // in the cash shop

  Exchanges() {
    addGround(realm);  // answers in place of the fixture
    select();
    settle();
    untouched = player;
  }
  void ask(sv packets) {  // a line each
    for (sv line; !packets.empty();) {
      const size_t end = std::min(packets.find('\n'), packets.size());
      line = packets.substr(0, end), packets.remove_prefix(std::min(end + 1, packets.size()));
      const OutPacket packet = ParsePacket(line, true);
      if (realm.handler(PacketCode(packet.Code()))) PlayTest::ask(PacketCode(packet.Code()), packet);
    }
  }
  void select() { PlayTest::select(player); }
  void comeBack() {
    settle();
    loseLink(1);
    select();
  }
  void wait(i32 seconds) {
    while (seconds-- > 0) realm.run(1);
  }

  void begin(const RealmStorage& has) {  // with nothing else in the bag
    static u32 number = 5000;            // letters of a new one
    player = untouched;
    player.id = ++number;
    player.bag = has;
    player.rewards.clear();
    player.gold = 10'000'000, player.shopper.shards = 10'000, player.shopper.ribbons = 100, player.fair.points = 1000;
    realm.state.market = market;
    realm.state.lastListing = market.back().id;
    realm.state.wars = wars;
    realm.state.wars.castleMaster = player.name;
    sendItems(peer());
  }
  void fillBag() {
    const i32 slots = 30 * (1 + player.bagPages);
    for (i32 slot = 0; slot < slots; ++slot) player.bag.try_emplace(u8(slot), RealmItem{.id = kBlade, .durability = 20});
    sendItems(peer());
  }
  void lack(const Wealth& deal) {  // one piece less of each money that it costs
    auto less = [&](u16 money, auto& purse) {
      if (auto cost = deal.find(money); cost != deal.end() && cost->second < 0)
        purse = std::decay_t<decltype(purse)>(-cost->second - 1);
    };
    less(kGold, player.gold), less(kShard, player.shopper.shards), less(kFairPoint, player.fair.points);
  }
  i64 toldPrice(u32 package) {  // of the cash shop
    priceTold = 0;
    PacketReceiver::RegisterCallback(IN_GAME_SHOP_PACKAGE_SELECT, &owner, [this](InPacket& in) {
      in.Skip(1 + 4 + 2);
      in.GetString();
      priceTold = in.GetInt32();
    });
    ask(str("IN_GAME_SHOP_PACKAGE_SELECT u32 ", package));
    until([&] { return priceTold > 0; });
    return priceTold;
  }
  Wealth wealth() const {  // wherever it is, as long as it is the player's
    auto& c = player;
    Wealth all{{kGold, c.gold + c.chestGold + c.offeredGold},
               {kShard, c.shopper.shards},
               {kRibbon, c.shopper.ribbons},
               {kFairPoint, c.fair.points}};
    auto add = [&](const RealmItem& i) { all[kindOf(i)] += piecesOf(i); };
    for (auto* storage : {&c.worn, &c.bag, &c.chest, &c.pets, &c.offer})
      for (auto& [slot, item] : *storage) add(item);
    for (auto* waiting : {&c.rewards, &c.shopper.things})
      for (auto& r : *waiting) add(r.item);
    for (auto& l : realm.state.market)
      if (l.seller == c.name) add(l.item);
    for (auto& [index, l] : realm.state.lying)
      if (l.until > 0) add(l.item);
    return all;
  }
  static Wealth difference(const Wealth& before, Wealth after) {
    for (auto [id, pieces] : before) after[id] -= pieces;
    std::erase_if(after, [](auto& e) { return e.second == 0; });
    return after;
  }
  void expectSameBag() {  // as the realm and its client have it
    settle();
    std::map<i32, std::pair<u16, i32>> theirs, ours;
    for (auto& [slot, i] : player.bag) theirs[slot] = {i.id, i.durability};
    for (auto& [slot, i] : bag.GetItems()) ours[slot] = {i->Id, i->durability};
    EXPECT_EQ(theirs, ours);
  }
};

struct Deal {
  const char* name;
  RealmStorage has;
  std::string packets;
  std::vector<Wealth> whole;  // what it brings and costs: one of these
  Wealth failure = {};        // what it costs when luck fails; empty: it doesn't depend on luck
  bool needsRoom = true;      // else it works with a full bag, too
  i32 seconds = 0;
  void (*prepare)(Exchanges&) = [](Exchanges&) {};
};

TEST_F(Exchanges, AreWholeOrDoNotHappen) {
  auto pile = [](u16 id, u16 pieces) { return RealmItem{.id = id, .durability = pieces}; };
  const RealmItem blade{.id = 3, .durability = 60}, worked{.id = 3, .durability = 60, .level = 7};
  const i64 third = std::max<i64>(priceOf(realm.tables, blade) / 3, 1);
  RealmItem returnable = pile(kRiverstone, 10);
  returnable.returnPrice = 4500;
  RealmItem pentagram{.id = 6344};
  pentagram.gems[0] = {true, 1, {}};
  const i64 chestPrice = toldPrice(1), stonePrice = toldPrice(7);
  auto& riverstones = *std::ranges::find(market, kRiverstone, [](auto& l) { return l.item.id; });

  const Deal deals[] = {
      {"store", {}, "NPC_ITEM_BUY u8 0 i32 1", {{{kSalve, 5}, {kGold, -60}}}},
      {"store, onto a pile", {{0, pile(kSalve, 9)}}, "NPC_ITEM_BUY u8 0 i32 1", {{{kSalve, 5}, {kGold, -60}}}, {}, false},
      {"sale", {{0, blade}}, "NPC_ITEM_SELL u8 1 0", {{{3, -1}, {kGold, third}}}, {}, false},
      {"sold by mistake",
       {},
       "ITEM_RECOVERY_GET u8 0",
       {{{3, 1}, {kGold, -2 * third}}},
       {},
       true,
       0,
       [](Exchanges& e) { e.player.sold = {{.id = 3, .durability = 60}}; }},
      {"odd thing", {}, "VENDOR_EXTENSION_PURCHASE u8 3 2", {{{kRiverstone, 10}, {kGold, -9000}}}},
      {"odd thing taken back",
       {{0, returnable}},
       "VENDOR_EXTENSION_REFUND u8 0",
       {{{kRiverstone, -10}, {kGold, 4500}}},
       {},
       false},
      {"market",
       {},
       str("AUCTION_HOUSE_BUY u32 ", riverstones.id, " i64 0"),
       {{{kRiverstone, riverstones.item.durability}, {kGold, -riverstones.price}}}},
      {"one's own listing",
       {{0, blade}},
       str("AUCTION_HOUSE_SELL u8 0 u16 7183 i64 99999999\nAUCTION_HOUSE_CANCEL u32 ", market.back().id + 1),
       {{}},
       {},
       false},
      {"fair", {}, "SPECIAL_REWARD_EXCHANGE u32 2 2 str \"\"", {{{kRiverstone, 1}, {kFairPoint, -20}}}},
      {"cash shop", {}, "IN_GAME_SHOP_BUY u32 1", {{{7281, 1}, {kSalve, 50}, {7172, 20}, {kShard, -chestPrice}}}},
      {"cart",
       {},
       "IN_GAME_SHOP_CART_ADD_PACKAGE u32 7\nIN_GAME_SHOP_CART_PURCHASE bool true",
       {{{kSteadyStone, 1}, {kShard, -stonePrice}}},
       {},
       false},
      {"out of the cash shop",
       {},
       "IN_GAME_SHOP_INVENTORY_ITEM_USE u32 77",
       {{}},
       {},
       false,
       0,
       [](Exchanges& e) { e.player.shopper.things = {{77, {.id = 3}}}; }},
      {"mixture",
       {{0, pile(kSalve, 5)}},
       "MIX u16 8 1 bool false u8 0",
       {{{7368, 1}, {kSalve, -5}, {kGold, -1500}, {kRibbon, 8}}},
       {{kSalve, -5}, {kGold, -1500}},
       false},
      {"seeds",
       {{0, pile(kHusk, 250)}},
       "SEED_MASTER_CREATE u16 5",
       {{{kSeed, 5}, {kHusk, -50}, {kGold, -75000}, {kRibbon, 4}}},
       {{kHusk, -50}, {kGold, -75000}}},
      {"seed out of a socket",
       {{0, {.id = 3, .durability = 60, .sockets = 1, .inSockets = {{{4, 1}}}}}, {1, pile(kRiverstone, 2)}},
       "ITEM_SEED_SPHERE_UPGRADE u8 2 1 0 0 0",
       {{{kSeed, 1}, {kRiverstone, -2}}},
       {{kRiverstone, -2}},
       false},
      {"tesseract",
       {{0, pile(kRiverstone, 250)}},
       "TESSERACT_CREATE u32 3 bool false i32 1",
       {{{kHusk, 10}, {kRiverstone, -2}, {kGold, -4000}, {kRibbon, 5}}},
       {{kRiverstone, -2}, {kGold, -4000}}},
      {"foal",
       {{0, pile(kRiverstone, 250)}},
       "PET_TRAINER_CREATE u16 9 1",
       {{{7036, 1}, {kRiverstone, -5}, {kGold, -30000}, {kRibbon, 8}}},
       {{kRiverstone, -5}, {kGold, -30000}}},
      {"upgrade",
       {{0, blade}, {1, pile(kDuskStone, 1)}, {2, pile(kRiverstone, 1)}},
       "ITEM_LEVEL_UPGRADE u8 1 0 bool false false",
       {{{kDuskStone, -1}, {kRiverstone, -1}, {kGold, -2000}}},
       {},
       false},
      {"taken apart", {{0, blade}}, "ITEM_DISASSEMBLE u8 1 0 1", {{{3, -1}, {kRiverstone, 1}}}, {}, false},
      {"taken apart, of some worth", {{0, worked}}, "ITEM_DISASSEMBLE u8 1 0 1", {{{3, -1}, {kRiverstone, 3}, {kDuskStone, 1}}}},
      {"gem", {{0, pentagram}}, "PENTAGRAM_REMOVE_QUELT u8 1 0 0", {{{6365, 1}}}},
      {"reward that waits",
       {},
       "VELMORA_ITEM_USE u32 9",
       {{}},
       {},
       false,
       0,
       [](Exchanges& e) { e.player.rewards = {{9, {.id = 3}, 1000}}; }},
      {"letter", {}, "MAIL_COLLECT u8 0 u32 1", {{{kSalve, 20}}}},
      {"goal",
       {},
       "ACHIEVEMENTS_CLAIM u32 1 1",
       {{{kSalve, 10}}},
       {},
       true,
       0,
       [](Exchanges& e) { e.player.deeds[{Deed::Defeat, 0}] = 10; }},
      {"errand", {}, "DAILY_QUEST_CLAIM", {{{7171, 20}}}, {}, true, 0, [](Exchanges& e) { e.player.today.defeated[5] = 20; }},
      {"rock", {}, "MINING_TAKE u16 1", {{{kSalve, 12}}}, {}, false, 0, [](Exchanges& e) { e.player.rocks[1] = 3; }},
      {"wheel",
       {},
       "WHEEL_FORTUNE_SPIN",
       {{{7169, 20}}, {{7682, 1}}, {{0, 1}}, {{7398, 1}}, {{7172, 20}}, {{6144, 1}}, {{3584, 1}}, {{7281, 1}}},
       {},
       false,
       21},
      {"writs", {{0, pile(7189, 30)}}, "CASTLE_SIEGE_REGISTER_SIGN i32 10", {{{7189, -10}}}, {}, false},
      {"tribute", {}, str("CASTLE_SIEGE_TRIBUTE_WITHDRAW u16 ", kRiverstone, " i64 12"), {{{kRiverstone, 12}}}},
      {"gold for the warehouse", {}, "WAREHOUSE_MONEY_TRANSACTION u8 0 i64 500", {{}}, {}, false},
      {"laid down", {{0, blade}}, "ITEM_DROP u8 1 0 f32 125 131 u8 0", {{}}, {}, false},
      {"laid down far away",
       {{0, blade}},
       "ITEM_DROP u8 1 0 f32 125 131 u8 0",
       {{}},
       {},
       false,
       0,
       [](Exchanges& e) { e.player.world = 11; }},
  };
  enum State { kUsual, kFullBag, kTooPoor };
  for (auto& deal : deals)
    for (State state : {kUsual, kFullBag, kTooPoor}) {
      SCOPED_TRACE(str(deal.name, state == kUsual ? "" : state == kFullBag ? ", with a full bag" : ", with too little money"));
      bool happened = false;
      for (i32 tries = 0; tries < (deal.failure.empty() ? 1 : 12) && !happened; ++tries) {
        begin(deal.has);
        deal.prepare(*this);
        if (state == kFullBag) fillBag();
        if (state == kTooPoor) lack(deal.whole[0]);
        const Wealth before = wealth();
        ask(deal.packets);
        wait(deal.seconds);
        const Wealth change = difference(before, wealth());
        happened = std::ranges::find(deal.whole, change) != deal.whole.end();
        EXPECT_TRUE(happened || change.empty() || change == deal.failure) << inWords(change);
        EXPECT_GE(player.gold, 0);
        const bool costs = std::ranges::any_of(deal.whole[0], [](auto& e) {
          return e.second < 0 && (e.first == kGold || e.first == kShard || e.first == kFairPoint);
        });
        if (state == kTooPoor && costs) EXPECT_TRUE(change.empty()) << inWords(change);
      }
      expectSameBag();
      if (state == kUsual || (state == kFullBag && !deal.needsRoom)) EXPECT_TRUE(happened);
    }
}

// ---- trades: what is offered stays the player's until both have accepted
struct Trades : Exchanges {
  void offer(const RealmStorage& has, i64 gold = 10'000) {  // the first thing, and 500 gold
    begin(has);
    player.gold = gold;
    ask(str("TRADE_REQUEST u32 ", kFirstNeighbour));
    wait(8);
    ask("STORAGE_ITEM_MOVE u8 1 0 5 0\nTRADE_MONEY_SET i64 500");
    EXPECT_EQ(player.offer.size(), 1u);
  }
  Wealth accept() {  // what comes of it
    const Wealth before = wealth();
    ask("TRADE_PROCESS u8 1");
    wait(3);
    return difference(before, wealth());
  }
  void expectNothingOffered() {
    EXPECT_TRUE(player.offer.empty());
    EXPECT_EQ(player.offeredGold, 0);
  }
};
const Wealth kPartners{{kRiverstone, 3}, {6664, 1}};

TEST_F(Trades, AreDoneByBothOrByNobody) {
  for (bool isFull : {false, true}) {
    SCOPED_TRACE(isFull);
    offer({{0, {.id = 3}}});
    if (isFull) fillBag();
    const Wealth change = accept();
    if (isFull) EXPECT_TRUE(change.empty()) << inWords(change);
    else EXPECT_EQ(change, (Wealth{{3, -1}, {kGold, -500}, {kRiverstone, 3}, {6664, 1}}));
    expectNothingOffered();
    expectSameBag();
  }
}
TEST_F(Trades, GiveBackWhatWasOfferedHoweverTheyEnd) {
  void (*const ends[])(Trades&) = {[](Trades& t) { t.ask("TRADE_PROCESS u8 0"); }, [](Trades& t) { t.comeBack(); },
                                   [](Trades& t) { t.ask("CHARACTER_LIST"), t.select(); }};
  i32 told = 0;  // of rewards that wait
  PacketReceiver::RegisterCallback(VELMORA_ITEM_ADD, &owner, [&](InPacket&) { ++told; });
  for (size_t way = 0; auto end : ends)
    for (bool isFull : {false, true}) {
      SCOPED_TRACE(str("way ", way++ / 2, isFull ? ", with a full bag" : ""));
      offer({{0, {.id = 3}}});
      if (isFull) fillBag();
      const Wealth before = wealth();
      told = 0;
      end(*this);
      EXPECT_EQ(inWords(difference(before, wealth())), "nothing");
      expectNothingOffered();
      EXPECT_EQ(player.rewards.size(), isFull ? 1u : 0u);
      expectSameBag();
      EXPECT_EQ(told > 0, isFull);
      if (isFull) continue;
      ask(str("TRADE_REQUEST u32 ", kFirstNeighbour));
      EXPECT_EQ(accept(), kPartners);  // the next trade doesn't take it along
    }
}
TEST_F(Trades, EndWhereTheyBegan) {  // and what is still on its way then, is too late
  offer({{0, {.id = 3}}, {1, {.id = 24}}});
  const Wealth before = wealth();
  std::vector<u8> reasons;
  PacketReceiver::RegisterCallback(TRADE_CLOSE, &owner, [&](InPacket& p) { reasons.push_back(p.GetUInt8()); });
  arrive(peer(), 0, 152, 101);
  settle();
  EXPECT_EQ(reasons, std::vector<u8>{3});
  ask("STORAGE_ITEM_MOVE u8 1 1 5 1\nTRADE_MONEY_SET i64 100");
  EXPECT_EQ(inWords(accept()), "nothing");
  expectNothingOffered();
  EXPECT_EQ(inWords(difference(before, wealth())), "nothing");
  expectSameBag();
}
TEST_F(Trades, NobodyWorksOnWhatIsOffered) {
  offer({{0, {.id = 3, .durability = 60}}, {1, {.id = kDuskStone, .durability = 9}}, {2, {.id = kRiverstone, .durability = 9}}});
  const Wealth before = wealth();
  ask("ITEM_LEVEL_UPGRADE u8 5 0 bool false false\nITEM_DISASSEMBLE u8 5 0 1\nITEM_DROP u8 5 0 f32 125 131 u8 0\n"
      "ITEM_DESTROY u8 5 0");
  EXPECT_EQ(inWords(difference(before, wealth())), "nothing");
  ASSERT_TRUE(player.offer.contains(0));
  EXPECT_EQ(player.offer[0].level, 0);
}
TEST_F(Trades, NobodySpendsWhatIsOffered) {
  offer({{0, {.id = 3}}}, 500);
  ask("VENDOR_EXTENSION_PURCHASE u8 0 0");
  accept();
  EXPECT_GE(player.gold, 0);
}

TEST_F(Exchanges, OfSeveralSalvesThoseGoThatHelp) {
  begin({{0, {.id = kSalve, .durability = 100}}});
  const i32 whole = player.powers[kLife];
  player.powers[kLife] = 1;
  ask("ITEM_MULTIUSE u8 1 0 u16 100");
  const i32 gone = 100 - player.bag[0].durability;
  EXPECT_EQ(player.powers[kLife], whole);
  EXPECT_GT(gone, 0);
  EXPECT_LE(gone, 5);
  expectSameBag();
}
TEST_F(Exchanges, PilesOfAKindJoin) {
  begin({{0, {.id = kSalve, .durability = 200}}, {1, {.id = kSalve, .durability = 100}}, {2, {.id = 7172, .durability = 5}}});
  const Wealth before = wealth();
  ask("STORAGE_ITEM_MOVE u8 1 1 1 1\nSTORAGE_ITEM_MOVE u8 1 0 1 1\nSTORAGE_ITEM_MOVE u8 1 2 1 1");
  expectSameBag();
  EXPECT_EQ(inWords(difference(before, wealth())), "nothing");
  EXPECT_EQ(player.bag[2].durability, 255);
  EXPECT_EQ(player.bag[1].id, 7172);
}
TEST_F(Exchanges, EachStorageHasMorePages) {
  for (u8 storage : {1, 2, 3}) {
    begin({});
    settle();
    auto& shown = *StorageManager::Find(storage);
    const i32 slots = shown.GetSlots().second;
    ask(str("PURCHASE_EXPANSION u8 ", storage));
    settle();
    EXPECT_EQ(shown.GetSlots().second, slots + 30);
  }
  player.pets[3] = {8192, 255, 4};
  ask("STORAGE_ITEM_MOVE u8 3 3 3 62");
  EXPECT_TRUE(player.pets.contains(62));
}

TEST_F(Exchanges, WhoeverSellsToAnotherPlayerIsPaid) {  // also to somebody of the same account
  begin({{0, {.id = 3, .durability = 60}}});
  auto& seller = account.characters[1];
  const i64 gold = seller.gold;
  realm.state.market.push_back({900, {.id = 24}, 5000, 86400, seller.name, seller.id, realm.now()});
  const Wealth before = wealth();
  ask("AUCTION_HOUSE_BUY u32 900 i64 0\nAUCTION_HOUSE_BUY u32 900 i64 0");
  EXPECT_EQ(difference(before, wealth()), (Wealth{{24, 1}, {kGold, -5000}}));
  PlayTest::select(seller);
  settle();
  EXPECT_EQ(seller.gold, gold + 4750);
}
TEST_F(Exchanges, WhoeverStillSeesWhatWasTakenBackBuysNothingElse) {
  begin({{0, {.id = 3, .durability = 60}}, {1, {.id = 24}}});
  ask("AUCTION_HOUSE_SELL u8 0 u16 7183 i64 5000");
  const u32 seen = realm.state.market.back().id;
  ask(str("AUCTION_HOUSE_CANCEL u32 ", seen, "\nAUCTION_HOUSE_SELL u8 1 u16 7183 i64 900000"));
  EXPECT_NE(realm.state.market.back().id, seen);
}
TEST_F(Exchanges, WhatTheTownSellsBringsNoMoreThanItCost) {  // neither from a merchant nor on the market
  constexpr i64 kRich = 1'000'000'000;
  begin({});
  i32 bought = 0;
  auto trade = [&](const std::string& buy) {
    SCOPED_TRACE(str("class ", player.classId >> 4, ", ", buy));
    player.bag.clear(), player.gold = kRich;
    ask(buy);
    if (player.bag.empty()) return;
    ++bought;
    const RealmItem thing = player.bag[0];
    const i64 cost = kRich - player.gold;
    ask("NPC_ITEM_SELL u8 1 0");
    EXPECT_LE(player.gold, kRich);
    player.bag[0] = thing;
    auto offer = [&](i64 spent) {
      ask(str("AUCTION_HOUSE_SELL u8 0 u16 7183 i64 ", spent * 100 / 95 + 1));
      EXPECT_EQ(realm.state.market.back().bargain, 0) << "somebody in town buys it";
    };
    offer(cost);
    i64 spent = cost;
    for (u8 level = 0; level < 3 && isGear(thing.id) && buy.starts_with("NPC"); ++level) {  // and better ones
      player.bag = {{0, thing}, {1, {.id = kRiverstone, .durability = 9}}, {2, {.id = kDuskStone, .durability = 9}}};
      player.bag[0].level = level, player.gold = kRich;
      ask("ITEM_LEVEL_UPGRADE u8 1 0 bool false false");
      spent += kRich - player.gold;
      player.bag[0].level = u8(level + 1);
      offer(spent);
    }
  };
  for (u8 section = 0; section < 5; ++section)
    for (u8 slot = 0; slot < 20; ++slot) trade(str("VENDOR_EXTENSION_PURCHASE u8 ", section, " ", slot));
  for (auto& l : market) trade(str("AUCTION_HOUSE_BUY u32 ", l.id, " i64 0"));
  for (u8 one = 0; one < 14; ++one)
    for (i32 slot = 0; slot < 100; ++slot) player.classId = u8(one << 4), trade(str("NPC_ITEM_BUY u8 ", slot, " i32 1"));
  EXPECT_GT(bought, 300);
}
TEST_F(Exchanges, WhatIsInACrateBringsNoMoreThanItsKey) {
  constexpr u16 kCrate = 7378;
  begin({{0, {.id = kCrate}}, {1, {.id = kRiverstone, .durability = 250}}, {2, {.id = kDuskStone, .durability = 250}}});
  const i64 gold = player.gold;
  for (i32 tries = 0; tries < 30 && player.bag[0].id == kCrate; ++tries) ask("ITEM_UPGRADE u8 1 0");
  EXPECT_NE(player.bag[0].id, kCrate);
  ask("NPC_ITEM_SELL u8 1 0");
  EXPECT_LT(player.gold, gold);
}
TEST_F(Exchanges, ACrateOfSalvesBringsNoMoreThanItsMixture) {  // on average, with what its ribbons buy
  constexpr u16 kCrate = 7368;
  constexpr i64 kMixing = 1500;
  i64 worth = priceOf(realm.tables, {.id = kSalve, .durability = 80});  // for 8 ribbons
  for (auto& thing : realm.tables.chest(kCrate)->things)
    worth += priceOf(realm.tables, {.id = thing.id, .durability = u16(thing.least + thing.most)}) / 2;
  EXPECT_LE(worth * 2 / 3, kMixing + priceOf(realm.tables, {.id = kSalve, .durability = 5}));
}
TEST_F(Exchanges, ArrowsAreWorthTheSameOneByOne) {  // and nobody works on them: what a pile has would be there for each
  constexpr u16 kArrows = 2063;
  begin({{0, {.id = kArrows, .durability = 250}}, {1, {.id = kRiverstone, .durability = 250}}});
  for (i32 tries = 0; tries < 20; ++tries) ask("ITEM_UPGRADE_SOCKET_EXPANSION u8 1 0");
  EXPECT_EQ(player.bag[0].sockets, 0);
  const i64 gold = player.gold;
  for (i32 i = 0; i < 100; ++i) ask("ITEM_SPLIT u8 1 0 u16 1\nITEM_DISASSEMBLE u8 1 2 1\nNPC_ITEM_SELL u8 1 2");
  EXPECT_EQ(player.bag[0].durability, 150);
  EXPECT_LE(player.gold, gold + 50);
  EXPECT_EQ(owned(player, kRiverstone), 250);
}
TEST_F(Exchanges, NobodyBuysMoreThanThereIs) {  // three of package 3, one of package 100
  begin({});
  ask("IN_GAME_SHOP_CART_ADD_PACKAGE u32 3\nIN_GAME_SHOP_CART_ITEM_UPDATE u32 3 i32 3\nIN_GAME_SHOP_CART_ADD_PACKAGE u32 100\n"
      "IN_GAME_SHOP_BUY u32 3\nIN_GAME_SHOP_BUY u32 100\nIN_GAME_SHOP_CART_PURCHASE bool true");
  EXPECT_EQ(player.shopper.bought, (std::map<u32, i32>{{3, 3}, {100, 1}}));
  ask("IN_GAME_SHOP_CART_ADD_PACKAGE u32 3\nIN_GAME_SHOP_CART_PURCHASE bool true");
  EXPECT_EQ(player.shopper.bought[3], 3);
  EXPECT_EQ(player.shopper.things.size(), 2u);
}
TEST_F(Exchanges, AHigherRankIsForThoseWhoKnowTheSkill) {
  begin({});
  player.level = 1, player.schooled = 1;
  for (auto& skill : realm.tables.skills) {
    if (knows(player, skill)) continue;
    player.gold = 1;
    for (i32 twice = 0; twice < 2; ++twice, player.gold = 10'000'000) ask(str("SKILL_UPGRADE u16 ", skill.id));
    EXPECT_FALSE(knows(player, skill)) << skill.id;
    EXPECT_EQ(player.gold, 10'000'000);
  }
}

// Whatever crosses on the way: when all has arrived, the client has what the realm has.
TEST_F(Exchanges, TheBagIsTheSameOnBothSides) {
  stand(125, 131);
  for (u32 evening = 1; evening <= 20; ++evening) {
    std::minstd_rand chance(evening);
    auto roll = [&](i32 sides) { return i32(chance() >> 8) % sides; };
    begin({{0, {.id = kSalve, .durability = 60}}, {1, {.id = 7172, .durability = 50}}, {2, {.id = kSalve, .durability = 9}}});
    settle();
    std::string done;
    for (i32 i = 0; i < 60; ++i) {
      const i32 slot = roll(6), to = roll(8), what = roll(6);
      player.powers[kLife] = 50;
      if (what == 0) UserManager::ItemDrop(slot);
      if (what == 1) UserManager::StorageItemMove(1, slot, 1 + roll(2), to);
      if (what == 2) OutPacket(ITEM_SPLIT).AddUInt8(1).AddUInt8(u8(slot)).AddUInt16(u16(1 + roll(5))).Send();
      if (what == 3) OutPacket(ITEM_LOOT).AddUInt32(realm.state.lying.rbegin()->first).Send();
      if (what > 3) UserManager::SearchItemAndUse(kSalve);
      done += str(what, ":", slot, ">", to, " ");
      for (i32 frame = roll(4); frame > 0; --frame) roll(2) ? realm.run(0.01) : frames(1, 0.01);
    }
    SCOPED_TRACE(str("evening ", evening, ": ", done));
    expectSameBag();
  }
}

TEST_F(Exchanges, WhatComesOverAnOldLinkIsTooLate) {  // when nobody has noticed yet that it is lost
  begin({{0, {.id = kSalve, .durability = 60}}});
  player.powers[kLife] = 50;
  OtherClient next(*this, account);
  next.Ask(CHARACTER_SELECT, OutPacket(CHARACTER_SELECT).AddUInt32(player.id));
  wait(2);
  ask("ITEM_USE u8 1 0");
  EXPECT_EQ(player.bag[0].durability, 60);
  next.Ask(ITEM_USE, OutPacket(ITEM_USE).AddUInt8(1).AddUInt8(0));
  EXPECT_EQ(player.bag[0].durability, 59);
}
