#include "net/packet_receiver.h"
#include "realm/world.h"
#include "tests/units/fixture.h"

using enum PacketCode;

struct Company : WorldTest {
  std::vector<PacketCode> heard;
  Thing listener;
  void play(RealmCharacter& c) {
    for (PacketCode code :
         {TRADE_ANSWER, TRADE_OPEN, TRADE_ITEM_ADD, TRADE_ITEM_REMOVE, DUEL_ANSWER, DUEL_START, CHARACTER_LIST_UPDATE_STATE})
      PacketReceiver::RegisterCallback(code, &listener, [this, code](InPacket&) { heard.push_back(code); });
    OutPacket(CHARACTER_SELECT).AddUInt32(c.id).Send();
    OutPacket(LOADED_WORLD_SCENE).Send();
    sent(CHARACTER_SELECT);
    settle();
  }
};

TEST_F(Company, OffersATradeAndThinksAgain) {
  play(account.characters[2]);
  pass(149);
  EXPECT_TRUE(heard.empty());
  pass(2);
  EXPECT_EQ(heard, std::vector{TRADE_ANSWER});
  OutPacket(TRADE_ANSWER).AddUInt8(1).Send();
  settle();
  for (int i = 0; i < 8; ++i) pass(1);
  EXPECT_EQ(heard, (std::vector{TRADE_ANSWER, TRADE_OPEN, TRADE_ITEM_ADD, TRADE_ITEM_ADD, TRADE_ITEM_ADD, TRADE_ITEM_REMOVE}));
}

TEST_F(Company, LeavesNewcomersInPeace) {
  ASSERT_LT(account.characters[3].level, 20);
  play(account.characters[3]);
  for (int i = 0; i < 8; ++i) pass(50);
  EXPECT_TRUE(heard.empty());
}

TEST_F(Company, BuysACheapCharacterWhileItsPlayerLooksOn) {
  play(account.characters[0]);
  const u32 sold = account.characters[0].id;
  OutPacket(CHARACTER_AUCTION_HOUSE_SELL).AddString("").AddInt64(1000).Send();
  OutPacket(CHARACTER_LIST).Send();
  settle();
  pass(30);
  EXPECT_EQ(account.characters.size(), 4u);
  pass(40);
  EXPECT_EQ(heard, std::vector{CHARACTER_LIST_UPDATE_STATE});
  EXPECT_TRUE(std::ranges::none_of(account.characters, [=](auto& c) { return c.id == sold; }));
}

TEST_F(Company, TheMarketFindsWhatWasAskedForInThatOrder) {
  play(account.characters[0]);
  std::vector<u32> first;  // listing of each page
  u16 rows = 0;
  PacketReceiver::RegisterCallback(AUCTION_HOUSE_SEARCH_LIST_NEW, &listener, [&](InPacket& p) {
    rows = p.GetUInt16();
    p.Skip(8);  // page, pages
    first.push_back(rows ? p.GetUInt32() : 0);
  });
  constexpr u64 kBow = 1 << 13, kHelm = 1 << 21, kExcellent = 2;
  auto search = [&](u64 flags, bool ascending) {
    OutPacket(AUCTION_HOUSE_SEARCH)
        .AddArray(Bytes{0, 15, 0, 4, 0, 5})
        .AddUInt64(flags)
        .AddUInt8(0)
        .AddInt32(0)
        .AddUInt8(0)
        .AddUInt8(2)
        .AddBool(ascending)
        .Send();
    OutPacket(AUCTION_HOUSE_SEARCH_LIST).AddInt32(1).Send();
    settle();
    return rows;
  };
  EXPECT_EQ(search(kBow | kHelm, true), 2);
  EXPECT_EQ(search(kBow | kHelm, false), 2);
  EXPECT_EQ(search(kBow | kHelm | kExcellent, true), 1);
  EXPECT_EQ(first, (std::vector<u32>{2, 3, 3}));
}
