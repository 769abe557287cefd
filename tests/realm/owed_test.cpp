// What players are owed, or wait for, stands with the character: a lost link in the middle of it changes nothing.
#include "items/item.h"
#include "net/packet_receiver.h"
#include "realm/arena.h"
#include "realm/items.h"
#include "realm/script.h"
#include "realm/world.h"
#include "social/chat_manager.h"
#include "social/party_manager.h"
#include "tests/realm/fixture.h"

using enum PacketCode;

struct Owed : PlayTest {
  RealmCharacter& hero = account.characters[0];
  std::vector<u8> news;  // of the market
  bool isOpen = false;   // the cup

  Owed() {
    PacketReceiver::RegisterCallback(AUCTION_HOUSE_NOTIFICATION, &owner, [this](InPacket& p) { news.push_back(p.GetUInt8()); });
    PacketReceiver::RegisterCallback(TOURNAMENT_REGISTER_TAB, &owner, [this](InPacket& p) { p.Skip(1), isOpen = p.GetBool(); });
  }
  void wait(bool isLost, f64 seconds) {  // looking on, or without a link
    if (!isLost) return pass(seconds);
    loseLink(seconds);
    select(hero);
    settle();
  }
  i32 owned(u16 id) {
    i32 count = 0;
    for (auto& [slot, item] : hero.bag) count += item.id == id ? item.durability : 0;
    for (auto& reward : hero.rewards) count += reward.item.id == id ? reward.item.durability : 0;
    return count;
  }
  i32 things() {
    i32 count = 0;
    for (auto& [slot, item] : hero.bag) count += item.durability;
    for (auto& reward : hero.rewards) count += reward.item.durability;
    return count;
  }
  bool isCupOpen() {
    ask(TOURNAMENT_REGISTER_TAB, OutPacket(TOURNAMENT_REGISTER_TAB).AddUInt32(1));
    settle();
    return isOpen;
  }
  void enterCup() { ask(TOURNAMENT_REGISTER, OutPacket(TOURNAMENT_REGISTER).AddUInt32(1).AddUInt8(0)); }
  u32 list(u8 slot, i64 price) {
    ask(AUCTION_HOUSE_SELL, OutPacket(AUCTION_HOUSE_SELL).AddUInt8(slot).AddUInt16(Item::kZen).AddInt64(price));
    return realm.state.market.back().id;
  }
};

TEST_F(Owed, ACupThatIsLostOrMissedIsFollowedByAnother) {
  select(hero);
  for (bool isMissed : {true, false})
    for (bool isLost : {false, true}) {
      SCOPED_TRACE(str("missed ", isMissed, ", link lost ", isLost));
      ASSERT_TRUE(isCupOpen());
      enterCup();
      pass(31);
      if (!isMissed) {
        ask(TOURNAMENT_ENTER_MATCH, OutPacket(TOURNAMENT_ENTER_MATCH).AddUInt32(1).AddUInt32(1));
        ask(WORLD_LOADED);
        EXPECT_TRUE(peer().arena);
        Arena::Leave(peer());
      }
      EXPECT_FALSE(isCupOpen());
      wait(isLost, isMissed ? 181 : 10);
      EXPECT_FALSE(isCupOpen());
      wait(isLost, 91);
    }
  EXPECT_TRUE(isCupOpen());
}

TEST_F(Owed, TheWheelsPrizeComesOnceAlsoWithoutALinkOrRoom) {
  select(hero);
  for (bool isFull : {false, true})
    for (bool isLost : {false, true}) {
      SCOPED_TRACE(str("bag full ", isFull, ", link lost ", isLost));
      for (u8 slot = 0; isFull && slot < 60; ++slot) hero.bag.try_emplace(slot, RealmItem{.id = 24, .durability = 0});
      const i32 before = things();
      ask(WHEEL_FORTUNE_SPIN);
      pass(15);
      EXPECT_EQ(things(), before) << "it still turns";
      wait(isLost, 6);
      const i32 after = things();
      EXPECT_GT(after, before);
      wait(isLost, 30);
      EXPECT_EQ(things(), after);
    }
}

TEST_F(Owed, EachDayHasItsOwnRewards) {
  select(hero);
  for (bool isLost : {false, true, false}) {
    SCOPED_TRACE(isLost);
    hero.today.defeated[5] = 20, hero.today.deeds[{Deed::Minutes, 0}] = 5;
    for (PacketCode reward : {DAILY_QUEST_CLAIM, DAILY_PLAYTIME_CLAIM, DAILY_BONUS_CLAIM}) {
      const i32 before = things();
      ask(reward);
      const i32 after = things();
      EXPECT_GT(after, before);
      ask(reward);
      EXPECT_EQ(things(), after);
    }
    for (i32 spin = 0; spin < 9; ++spin) ask(WHEEL_FORTUNE_SPIN);
    EXPECT_FALSE(hero.prizes.empty());
    wait(isLost, f64(realm.leftOfDay()));  // some days have an hour more
  }
}

// Wherever the realm is, and whatever the season: by the clock that players see.
TEST(Days, EndAtMidnight) {
  const char* const zone = getenv("TZ");
  const std::string usual = zone ? zone : "";
  for (const char* there : {"UTC0", "IST-5:30", "CET-1CEST,M3.5.0,M10.5.0/3", "PST8PDT,M3.2.0,M11.1.0"}) {
    SCOPED_TRACE(there);
    setenv("TZ", there, 1), tzset();
    Realm realm;
    auto clockAfter = [&](i64 seconds) {
      const std::tm then = realm.clockAt(realm.now() + f64(seconds));
      return (then.tm_hour * 60 + then.tm_min) * 60 + then.tm_sec;
    };
    for (i32 day = 0; day < 370 && !HasFailure(); ++day) {
      const i64 today = realm.today();
      EXPECT_EQ(clockAfter(realm.leftOfDay(6)), 0);
      realm.run(f64(realm.leftOfDay() - 1));
      EXPECT_EQ(realm.today(), today);
      realm.run(1);
      EXPECT_EQ(realm.today(), today + 1);
      EXPECT_EQ(clockAfter(0), 0);
    }
  }
  zone ? setenv("TZ", usual.c_str(), 1) : unsetenv("TZ");
  tzset();
}

TEST_F(Owed, WhatIsCheapSellsAndWhatNobodyWantsComesBack) {
  constexpr u16 kDye = 7185, kSold = 3, kEnded = 2;
  constexpr f64 kThreeDays = 3 * 86400;
  select(hero);
  for (bool isLost : {false, true}) {
    SCOPED_TRACE(isLost);
    hero.bag[59] = {.id = kDye, .durability = 7}, hero.bag[58] = {.id = 24, .durability = 5};
    const i64 gold = hero.gold;
    const i32 dyes = owned(kDye);
    list(58, 100), list(59, 1'000'000);
    EXPECT_EQ(owned(kDye), dyes - 7);
    wait(isLost, 59);
    EXPECT_EQ(hero.gold, gold);
    wait(isLost, 2);
    EXPECT_EQ(hero.gold, gold + 95);
    EXPECT_EQ(news, std::vector<u8>{kSold});
    wait(isLost, kThreeDays - 100);
    EXPECT_EQ(owned(kDye), dyes - 7);
    wait(isLost, 100);
    EXPECT_EQ(owned(kDye), dyes);
    wait(isLost, 100);
    EXPECT_EQ(news, (std::vector<u8>{kSold, kEnded}));
    news.clear();
  }
}

TEST_F(Owed, OffersOfTheMarketCountDownAndGo) {
  std::vector<i64> left;  // seconds
  PacketReceiver::RegisterCallback(AUCTION_HOUSE_SEARCH_LIST_NEW, &owner, [&](InPacket& p) {
    left.clear();
    const u16 rows = p.GetUInt16();
    p.Skip(8);  // pages
    for (u16 i = 0; i < rows; ++i) {
      p.Skip(4), Item::ConvertFromPacket(p), p.Skip(2 + 8);
      left.push_back(p.GetInt64());
      p.GetString();
    }
  });
  select(hero);
  auto search = [&] {
    OutPacket form(AUCTION_HOUSE_SEARCH);
    form.AddArray(Bytes{0, 15, 0, 4, 0, 5}).AddUInt64(u64(1) << 31).AddUInt8(0).AddInt32(0).AddUInt8(0).AddUInt8(0).AddBool(true);
    ask(AUCTION_HOUSE_SEARCH, form);
    ask(AUCTION_HOUSE_SEARCH_LIST, OutPacket(AUCTION_HOUSE_SEARCH_LIST).AddInt32(1));
    settle();
    return left.at(0);
  };
  const i64 first = search(), second = left.at(1);
  pass(f64(first - 100));
  EXPECT_NEAR(f64(search()), 100, 1);
  pass(101);
  EXPECT_NEAR(f64(search()), f64(second - first), 2);
}

TEST_F(Owed, ACharacterIsSoldAlsoWithoutALink) {
  select(hero);
  const u32 sold = hero.id;
  ask(CHARACTER_AUCTION_HOUSE_SELL, OutPacket(CHARACTER_AUCTION_HOUSE_SELL).AddString("").AddInt64(1000));
  loseLink(50);
  OutPacket(CHARACTER_SELECT).AddUInt32(sold).Send();
  settle();
  EXPECT_FALSE(peer().character) << "nobody plays it while it is for sale";
  realm.run(50);
  EXPECT_EQ(account.characters.size(), 3u);
  EXPECT_TRUE(std::ranges::none_of(account.characters, [=](auto& c) { return c.id == sold; }));
  EXPECT_FALSE(peer().character);
}

TEST_F(Owed, AClassQuestGoesOnAndIsHandedInOnce) {
  auto& c = account.characters[1];  // of the first step, and level 96
  std::vector<bool> canEnd;
  PacketReceiver::RegisterCallback(JOB_QUEST_COMPLETED, &owner, [&](InPacket& p) { canEnd.push_back(p.GetBool()); });
  select(c);
  ask(JOB_QUEST_COMPLETE);
  EXPECT_EQ(c.classId & 15, 0) << "it has begun none";
  ask(JOB_QUEST_ACCEPT);
  loseLink(31);
  select(c);
  settle();
  ASSERT_FALSE(canEnd.empty());
  EXPECT_TRUE(canEnd.back());
  for (i32 again = 0; again < 2; ++again) ask(JOB_QUEST_COMPLETE);
  settle();
  EXPECT_EQ(c.classId & 15, 1);
  EXPECT_FALSE(canEnd.back());
}

TEST_F(Owed, WhatIsOwedComesToWhoeverPlaysNow) {  // nobody has noticed yet that the first link is lost
  select(hero);
  ask(WHEEL_FORTUNE_SPIN);
  OtherClient again(*this, account);
  again.Ask(CHARACTER_SELECT, OutPacket(CHARACTER_SELECT).AddUInt32(hero.id));
  again.Ask(LOADED_WORLD_SCENE, OutPacket(LOADED_WORLD_SCENE));
  auto held = [&] {
    size_t all = hero.rewards.size();
    for (auto& [slot, item] : hero.bag) all += 1 + item.durability;  // it may have joined a pile
    return all;
  };
  const size_t before = held();
  ASSERT_EQ(hero.prizes.size(), 1u);
  pass(21);
  EXPECT_TRUE(hero.prizes.empty());
  EXPECT_GT(held(), before);
}

TEST_F(Owed, WhatLastsForAWhileEnds) {
  hero.bag = {{0, {.id = 24, .expires = 100}}, {1, {.id = 24, .broken = 100}}, {2, {.id = 24}}};
  select(hero);
  for (bool isLost : {false, true}) {
    const RealmItem before = hero.bag[0], broken = hero.bag[1];
    wait(isLost, 30);
    EXPECT_NEAR(hero.bag[0].expires, before.expires - 30, 2);
    EXPECT_NEAR(hero.bag[1].broken, broken.broken - 30, 2);
  }
  wait(true, 60);
  EXPECT_FALSE(hero.bag.contains(0));
  EXPECT_TRUE(hero.bag.contains(1) && hero.bag.contains(2));
}

TEST_F(Owed, WhatLastsForAWhileIsNewToWhoeverIsNew) {  // also when the realm is old
  pass(3 * f64(Realm::kDay));
  auto& newcomer = realm.state.account("teasel", "secret")->characters[0];
  const auto lasts = [&](u8 slot) { return newcomer.bag.contains(slot) ? newcomer.bag[slot].expires : 0; };
  const i32 before = lasts(27);
  ASSERT_GT(before, 0);
  OtherClient other(*this, *realm.state.accountNamed("teasel"));
  other.Ask(CHARACTER_SELECT, OutPacket(CHARACTER_SELECT).AddUInt32(newcomer.id));
  other.Ask(LOADED_WORLD_SCENE, OutPacket(LOADED_WORLD_SCENE));
  EXPECT_NEAR(lasts(27), before, 2);
}

TEST_F(Owed, EachEventIsAnnouncedInItsTurn) {
  std::vector<std::string> heard;
  the<ChatManager>().OnAddEventMessage.on(&owner, [&](const std::string& line, Color) { heard.push_back(line.substr(0, 8)); });
  select(hero);
  for (i32 i = 0; i < 4; ++i) wait(true, 10), pass(85), settle();
  EXPECT_EQ(heard.size(), 4u);
  EXPECT_EQ(std::set(heard.begin(), heard.end()).size(), 4u);
}

TEST_F(Owed, MinutesAreCountedAcrossLinks) {
  select(hero);
  for (i32 i = 0; i < 4; ++i) wait(true, 1), pass(40);
  EXPECT_EQ((hero.deeds[{Deed::Minutes, 0}]), 2);
}

TEST_F(Owed, GreetingsComeOnceAndTheTownLivesWithEachLink) {
  loadScript(realm, "game\ntown 1 400\n  after 3 send WELCOME_PACKAGE u8 1 u16 2 u32 60\nview 1 400\n  send SERVER_TYPE u8 0\n",
             "");
  const std::map<PacketCode, i32> expected{{WELCOME_PACKAGE, 1}, {MESSAGE, 1}, {TALK, 3}, {TRADE_ANSWER, 1}, {SERVER_TYPE, 3}};
  std::map<PacketCode, i32> heard;
  realm.fault = [&](u16 code, bool game) {
    if (game && expected.contains(PacketCode(code))) ++heard[PacketCode(code)];
    return Fault::None;
  };
  select(hero);
  pass(2);
  loseLink(1);  // before anybody has said anything
  for (i32 evening = 0; evening < 2; ++evening) {
    select(hero);
    for (i32 second = 0; second < 200; second += 5) pass(5);
    loseLink(1);
  }
  EXPECT_EQ(heard, expected);
}

TEST_F(Owed, APartyAndALanguageAreThereAfterALostLink) {
  the<PartyManager>().Init();
  select(hero);
  ask(PARTY_REQUEST, OutPacket(PARTY_REQUEST).AddUInt32(90002));
  Arena::Enter(peer(), "ember-gate");
  ask(WORLD_LOADED);
  settle();
  EXPECT_TRUE(the<PartyManager>().IsParty());
  loseLink(5);
  EXPECT_FALSE(the<PartyManager>().IsParty());
  select(hero);
  settle();
  EXPECT_TRUE(peer().arena);
  EXPECT_TRUE(the<PartyManager>().IsParty());

  connectCSS();
  auto signIn = [&] {
    const size_t before = realm.received(PacketCodeCSS::NORMAL_LOGIN).size();
    OutPacket(PacketCodeCSS::NORMAL_LOGIN).AddString(account.name).AddString(account.password).SendCSS();
    until([&] { return realm.received(PacketCodeCSS::NORMAL_LOGIN).size() > before; });
  };
  signIn();
  ask(LANGUAGE, OutPacket(LANGUAGE).AddString("spanish"));
  signIn();  // the link was lost
  EXPECT_EQ(account.language, "spanish");
  constexpr u16 kHare = 1;
  const std::string spanish = creatureName(peer(), kHare);
  account.language = "english";
  EXPECT_NE(spanish, creatureName(peer(), kHare));
}
