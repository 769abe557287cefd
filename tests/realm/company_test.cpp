#include "engine/core/log.h"
#include "map/mini_map_manager.h"
#include "net/packet_receiver.h"
#include "realm/world.h"
#include "tests/realm/fixture.h"
#include "units/world_player.h"

using enum PacketCode;

struct Company : WorldTest {
  std::vector<PacketCode> heard;
  Thing listener;
  void play(RealmCharacter& c) {
    for (PacketCode code : {TRADE_ANSWER, TRADE_OPEN, TRADE_ITEM_ADD, TRADE_ITEM_REMOVE, DUEL_ANSWER, DUEL_START,
                            CHARACTER_LIST_UPDATE_STATE, MESSAGE_BOX})
      PacketReceiver::RegisterCallback(code, &listener, [this, code](InPacket&) { heard.push_back(code); });
    OutPacket(CHARACTER_SELECT).AddUInt32(c.id).Send();
    OutPacket(LOADED_WORLD_SCENE).Send();
    sent(CHARACTER_SELECT);
    settle();
  }
};

// One click on a mark leads there.
TEST_F(Company, SeesOnTheMapHowStrongTheBeastsAre) {
  play(account.characters[2]);
  i32 grounds = 0;
  the<MiniMapManager>().AddDataEvent.on(&listener, [&](const MiniMapData& mark) {
    for (auto& who : realm.tables.inhabitants) {  // the first ones are those that one meets first
      constexpr f32 kNear = 8;                    // tiles
      if (who.speed <= 0 || distance(Vec2{mark.X, mark.Y}, {who.x, who.z}) > kNear) continue;
      ++grounds;
      EXPECT_NE(mark.Name.find(str("level ", who.level)), std::string::npos) << mark.Name << " has level " << who.level;
      break;
    }
  });
  OutPacket(MINIMAP).AddBool(true).Send();
  settle();
  EXPECT_EQ(grounds, 4);
}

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

TEST_F(Company, ADuelGoesToWhoeverStrikesBetter) {
  for (const bool strikes : {true, false}) {
    SCOPED_TRACE(strikes);
    auto& c = account.characters[strikes ? 0 : 3];
    play(c);
    i32 score[2] = {}, end = 0;
    PacketReceiver::RegisterCallback(DUEL_SCORE, &listener, [&](InPacket& in) {
      in.Skip(8);
      for (i32& s : score) s = in.GetInt32();
    });
    PacketReceiver::RegisterCallback(DUEL_END, &listener, [&](InPacket& in) { end = in.GetUInt8(); });
    OutPacket(DUEL_REQUEST).AddUInt32(kDuellist).Send();
    settle();
    for (i32 second = 0; second < 190 && !end; ++second) {
      if (strikes) {
        OutPacket attack(ATTACK);
        attack.AddUInt32(0).AddUInt32(kDuellist).AddBool(false).AddUInt16(0);
        attack.AddFloat(c.x).AddFloat(c.z).AddFloat(0).Send();
      }
      pass(1);
    }
    EXPECT_EQ(end, strikes ? 1 : 2);
    EXPECT_GT(score[strikes ? 0 : 1], score[strikes ? 1 : 0]);
    pass(7);
    EXPECT_GT(c.powers[0], 0);
  }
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

TEST_F(Company, CountsTheNoticesThatNobodyHasRead) {
  std::vector<i32> counts;
  std::vector<u32> listed;
  PacketReceiver::RegisterCallback(NOTIFICATION_BUTTON, &listener, [&](InPacket& p) { counts.push_back(p.GetInt32()); });
  PacketReceiver::RegisterCallback(NOTIFICATION_LIST, &listener, [&](InPacket& p) {
    p.Skip(8);  // pages
    listed = p.GetList([](InPacket& e) {
      const u32 id = e.GetUInt32();
      e.GetString(), e.GetInt32(), e.GetString(), e.GetInt32(), e.GetUInt32(), e.GetBool(), e.GetUInt32(), e.GetString();
      return id;
    });
  });
  play(account.characters[2]);
  OutPacket(NOTIFICATION_LIST).AddInt32(1).Send();
  settle();
  ASSERT_EQ(listed.size(), 2u);
  OutPacket(NOTIFICATION_VIEW).AddUInt32(listed[0]).Send();
  OutPacket(NOTIFICATION_REMOVE).AddUInt32(listed[1]).Send();
  OutPacket(NOTIFICATION_LIST).AddInt32(1).Send();
  settle();
  EXPECT_EQ(counts, (std::vector{2, 1, 0}));
  EXPECT_EQ(listed.size(), 1u);
}

TEST_F(Company, SeesAnotherPlayerSitDownAndLeave) {
  play(account.characters[0]);
  OtherClient other(*this, *realm.state.account("wren", "thornwater"));
  const u32 unit = other.peer->account->unitIndex();
  other.peer->character = &other.peer->account->characters[0];
  other.Ask(LOADED_WORLD_SCENE, OutPacket(LOADED_WORLD_SCENE));
  auto* player = ViewportManager::FindPlayer(unit);
  ASSERT_TRUE(player);
  other.Ask(ACTION, OutPacket(ACTION).AddUInt32(unit).AddUInt16(ActionID::Rest2).AddFloat(90).AddUInt32(0));
  EXPECT_EQ(player->State, ActionID::Rest2);
  other.Leave();
  EXPECT_FALSE(ViewportManager::FindPlayer(unit));
}

// While one client plays, another one of the same account makes a character.
TEST_F(Company, WhoPlaysStaysWhoItIsWhenAnotherCharacterIsMade) {
  play(account.characters[0]);
  const RealmCharacter* const played = realm.peers.front()->character;
  OtherClient other(*this, account);
  for (const char* name : {"Sorrel", "Teasel", "Sedge"})
    other.Ask(CHARACTER_CREATE, OutPacket(CHARACTER_CREATE).AddUInt8(0).AddString(name));
  ASSERT_EQ(account.characters.size(), 7u);
  EXPECT_EQ(played, &account.characters[0]);
  pass(30);  // it lives on
  EXPECT_EQ(realm.peers.front()->character->name, "Alder");
}

TEST_F(Company, AnswersLettersAsClientsWriteItsNames) {
  play(account.characters[0]);
  std::vector<u8> results;
  PacketReceiver::RegisterCallback(MAIL_SEND, &listener, [&](InPacket& p) { results.push_back(p.GetUInt8()); });
  for (const char* to : {"IlseVarn", "Old Tam", "Nobody"})
    OutPacket(MAIL_SEND).AddString(to).AddString("Re: For the road").AddString("Thank you!").AddUInt32(0).Send();
  settle();
  EXPECT_EQ(results, (std::vector<u8>{0, 0, 1}));
}

TEST_F(Company, AnAccountPlaysOnce) {
  play(account.characters[0]);
  const auto first = realm.peers.front();
  OutPacket(CONNECT_SUCCESS).AddUInt32(~0u).Send();  // it is known already
  settle();
  EXPECT_EQ(first->account, &account);
  OtherClient other(*this, account);
  other.Ask(CHARACTER_SELECT, OutPacket(CHARACTER_SELECT).AddUInt32(account.characters[1].id));
  EXPECT_FALSE(first->character);
  EXPECT_EQ(other.peer->character, &account.characters[1]);
  for (i32 lists = 0; lists < 2; ++lists) {
    EXPECT_EQ(std::ranges::count(heard, MESSAGE_BOX), lists) << "it hears why among its characters, once";
    OutPacket(CHARACTER_LIST).Send();
    settle();
  }
  EXPECT_EQ(std::ranges::count(heard, MESSAGE_BOX), 1);
}

TEST_F(Company, ListsWholeGuildsForThoseWhoHaveNone) {
  std::vector<std::string> names;
  PacketReceiver::RegisterCallback(GUILD_LIST, &listener, [&](InPacket& p) {
    const i32 count = p.GetInt32();
    p.Skip(8);  // pages
    for (i32 i = 0; i < count; ++i) {
      names.push_back(p.GetString());
      p.Skip(4 + 4 + 64);  // members, score, emblem
      names.push_back(p.GetString());
      p.Skip(1);
    }
    EXPECT_TRUE(p.IsEmpty());
  });
  play(account.characters[0]);
  OutPacket(GUILD_MEMBERS).Send();
  OutPacket(GUILD_LIST).AddString("").AddInt32(1).Send();
  settle();
  EXPECT_EQ(names, (std::vector<std::string>{"Lanternry", "", "Oakrest", ""}));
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
        .AddArray(Bytes{5, 15, 0, 4, 0, 5})  // only what was worked on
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
