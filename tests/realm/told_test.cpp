// What players are told is what happens: prices, damage, who signs in, what lies around.
#include "character/character_manager.h"
#include "combat/auto_attack.h"
#include "combat/skill_manager.h"
#include "data/database.h"
#include "items/item.h"
#include "net/network_manager_css.h"
#include "net/packet_receiver.h"
#include "realm/fights.h"
#include "realm/items.h"
#include "realm/world.h"
#include "social/chat_manager.h"
#include "tests/realm/fixture.h"
#include "ui/popup.h"
#include "units/loot_manager.h"

using enum PacketCode;

struct Told : PlayTest {
  RealmCharacter& hero = account.characters[0];
  i32 dialogs = 0;
  Told() {
    kPopUp->OnEventRaised.on(&owner, [this](const PopUpData&) { ++dialogs; });
  }
  bool use(u8 slot) {  // one of what lies there is gone
    const u16 before = hero.bag[slot].durability;
    ask(ITEM_USE, OutPacket(ITEM_USE).AddUInt8(1).AddUInt8(slot));
    settle();
    return hero.bag[slot].durability < before;
  }
};

TEST_F(Told, EveryPackageCostsWhatIsListedAndAsked) {
  struct Package {
    i32 price = 0, percent = 0;
  };
  std::map<u32, Package> all;
  i32 promised = 0, asked = 0;
  PacketReceiver::RegisterCallback(IN_GAME_SHOP_SHOW_POPUP_PROMO, &owner, [&](InPacket& p) { promised = p.GetUInt8(); });
  PacketReceiver::RegisterCallback(IN_GAME_SHOP_LIST, &owner, [&](InPacket& p) {
    enum : u16 { kDiscount = 2, kAmount = 8, kRibbon = 16 };
    p.Skip(2);
    const u16 count = p.GetUInt16();
    p.Skip(8);
    for (u16 i = 0; i < count; ++i) {
      const u32 id = p.GetUInt32();
      p.Skip(2);
      Package& package = all[id] = {.price = p.GetInt32()};
      p.Skip(2);
      const u16 flags = p.GetUInt16();
      p.GetString();
      if (flags & kAmount) p.Skip(8);
      if (flags & kDiscount) package.percent = p.GetUInt8(), p.Skip(4);
      p.GetString();
      for (u8 products = p.GetUInt8(); products > 0; --products) Item::ConvertFromPacket(p), p.Skip(4);
      if (flags & kRibbon) p.Skip(1);
    }
  });
  PacketReceiver::RegisterCallback(IN_GAME_SHOP_PACKAGE_SELECT, &owner, [&](InPacket& p) {
    p.Skip(1 + 4 + 2), p.GetString();
    asked = p.GetInt32();
  });
  select(hero);
  ask(IN_GAME_SHOP_SHOW_TEXT_PROMO);
  for (u8 section : {2, 3, 4, 5, 6, 11}) ask(IN_GAME_SHOP_LIST, OutPacket(IN_GAME_SHOP_LIST).AddUInt8(section).AddInt32(1));
  settle();
  ASSERT_GT(all.size(), 10u);
  EXPECT_EQ(promised, 20);
  for (auto& [id, package] : all) {
    SCOPED_TRACE(id);
    hero.bag.clear();
    auto& s = hero.shopper;
    s.shards = 5000, s.ribbons = 500, asked = -1;
    ask(IN_GAME_SHOP_PACKAGE_SELECT, OutPacket(IN_GAME_SHOP_PACKAGE_SELECT).AddUInt32(id));
    ask(IN_GAME_SHOP_BUY, OutPacket(IN_GAME_SHOP_BUY).AddUInt32(id));
    until([&] { return asked >= 0; });
    const i32 listed = package.price - package.price * package.percent / 100;
    EXPECT_EQ(listed, package.price - package.price * promised / 100);
    EXPECT_EQ(asked, listed);
    EXPECT_EQ(5500 - s.shards - s.ribbons, listed);
  }
}

TEST_F(Told, WhoeverChangesHisClassHearsWhatHeCanDoNow) {
  auto sheet = [] {
    std::vector<std::pair<f32, f32>> values;
    for (auto& s : the<CharacterManager>().StatDataList()) values.emplace_back(s.Value1, s.Value2);
    return values;
  };
  select(hero);
  settle();
  const auto ofOldClass = sheet();
  ask(CHANGE_CLASS, OutPacket(CHANGE_CLASS).AddUInt8(0));
  settle();
  const auto told = sheet();
  sendStats(peer());
  settle();
  EXPECT_NE(ofOldClass, sheet());
  EXPECT_EQ(told, sheet());
}

TEST_F(Told, ShardsComeAsListedAlsoToThoseWhoAreAway) {
  std::map<u32, std::pair<i32, i32>> offers;  // usual, and now
  i32 more = 0;
  PacketReceiver::RegisterCallback(IN_GAME_SHOP_SHOW_POPUP_PROMO_PACKAGE, &owner, [&](InPacket& p) { more = p.GetUInt8(); });
  PacketReceiver::RegisterCallback(PAYMENT_PACKAGES_LIST, &owner, [&](InPacket& p) {
    p.Skip(1), p.GetString();
    for (u8 left = p.GetUInt8(); left > 0; --left) {
      auto& offer = offers[p.GetUInt32()];
      p.GetString(), p.GetString();
      offer.first = p.GetInt32(), offer.second = p.GetInt32();
      for (i32 texts = 3; texts > 0; --texts) p.GetString();
    }
  });
  select(hero);
  ask(IN_GAME_SHOP_SHOW_TEXT_PROMO_PACKAGE);
  ask(PAYMENT_PACKAGES_LIST, OutPacket(PAYMENT_PACKAGES_LIST).AddUInt8(1).AddString("").AddUInt8(0).AddInt32(0));
  settle();
  ASSERT_EQ(offers.size(), 4u);
  loseLink(1);  // the page is open in the browser
  for (auto& [id, offer] : offers) {
    EXPECT_GE(offer.second, offer.first + offer.first * more / 100);
    const auto before = hero.shopper.shards;
    EXPECT_EQ(realm.answer({str("/pay/", id, "/empty"), {{"account_id", str(account.id)}}}).status, 200);
    EXPECT_EQ(hero.shopper.shards, before + offer.second);
  }
  EXPECT_EQ(realm.answer({"/pay/9/empty", {{"account_id", str(account.id)}}}).status, 404);
}

TEST_F(Told, WhoPlaysAnotherCharacterBeginsAnew) {
  auto isAdvised = [this](const RealmCharacter& c) {
    return std::ranges::any_of(realm.tables.advice, [&](auto& a) { return c.told.contains(str(a.text)); });
  };
  for (size_t i : {0, 3}) {
    auto& c = account.characters[i];
    ask(CHARACTER_LIST);
    select(c);
    EXPECT_TRUE(peer().party.empty());
    peer().party = {account.unitIndex(), 1};
    pass(5);
    EXPECT_TRUE(isAdvised(c)) << c.name;
  }
}

TEST_F(Told, WhatWaitsForACharacterMeetsNoOther) {
  auto& next = account.characters[1];
  select(hero);
  fellPlayer(peer(), "");
  ask(LOGOUT, OutPacket(LOGOUT).AddUInt8(1));
  ask(CHARACTER_LIST);
  next.x = next.z = 100;
  select(next);
  bool isSentAway = false;
  realm.fault = [&](u16 code, bool) { return isSentAway |= code == u16(LOGOUT), Fault::None; };
  pass(kPlayerIsBack + 1);
  EXPECT_EQ(next.x, 100) << "taken to town, as if it had fallen";
  EXPECT_FALSE(isSentAway) << "it hasn't asked to leave";
}

TEST_F(Told, RocksGrowInTownOnly) {
  constexpr u16 kRock = 1;
  i32 grown = 0;
  realm.fault = [&](u16 code, bool) { return grown += code == u16(MINING_ZONE), Fault::None; };
  for (u16 world : {0, 2}) {
    select(hero);
    ask(MINING_TAKE, OutPacket(MINING_TAKE).AddUInt16(kRock));
    arrive(peer(), world, 128, 120);
    grown = 0;
    pass(16);
    EXPECT_EQ(grown, world == 0 ? 1 : 0);
  }
}

TEST_F(Told, TheHuntingSpotSuitsTheHunter) {
  constexpr u8 kHunting = 1;
  select(hero);
  for (i32 level : {1, 7, 25, 250}) {
    SCOPED_TRACE(level);
    hero.level = level;
    ask(WORLD_SPOT, OutPacket(WORLD_SPOT).AddUInt16(0));
    settle();
    auto& spots = the<CharacterManager>().WorldSpotList;
    const auto spot = std::ranges::find(spots, kHunting, &WorldSpot::Type);
    ASSERT_NE(spot, spots.end());
    auto far = [&](auto& who) { return who.speed > 0 ? std::hypot(who.x - spot->X, who.z - spot->Y) : FLT_MAX; };
    const auto nearest = std::ranges::min_element(realm.tables.inhabitants, {}, far);
    EXPECT_LE(nearest->level, level);
    EXPECT_GE(2 * nearest->level, level);
  }
}

TEST_F(Told, RoadsToBeastsEndWhereOneHuntsByItself) {
  constexpr f32 kInReach = 8 - 3;  // tiles; beasts stroll
  constexpr u16 kHareMeadow = 3, kOldStones = 4;
  select(hero);
  for (u16 road : {kHareMeadow, kOldStones}) {
    hero.x = hero.z = 0;
    ask(WARP, OutPacket(WARP).AddUInt16(road));
    auto isNear = [&](auto& who) { return who.speed > 0 && std::hypot(who.x - hero.x, who.z - hero.z) < kInReach; };
    EXPECT_GT(std::ranges::count_if(realm.tables.inhabitants, isNear), 1) << road;
  }
}

TEST_F(Told, EachTradeHasALessonWhenSomebodySaysSo) {
  constexpr i32 kSaysSo = 205353;
  const auto told = std::ranges::find(realm.tables.advice, kSaysSo, &Advice::text);
  ASSERT_NE(told, realm.tables.advice.end());
  i32 lessons = 0;  // that can be learned now
  PacketReceiver::RegisterCallback(SKILL_LEARN_LIST, &owner, [&](InPacket& p) {
    for (lessons = 0; !p.IsEmpty();) {
      auto& needed = DatabaseManager::GetSkillInfo(p.GetUInt16())->RequiredStat;
      p.Skip(2 + 4);
      lessons += p.GetBool() && std::ranges::equal(needed, realm.tables.stats[hero.classId >> 4], std::less_equal());
    }
  });
  select(hero);
  hero.schooled = 1, hero.level = told->level;
  hero.ranks.clear();
  for (u8 trade = 0; trade < 14; ++trade) {
    SCOPED_TRACE(trade);
    hero.classId = u8(trade << 4);
    ask(SKILL_LEARN_LIST);
    settle();
    EXPECT_GT(lessons, 0);
  }
}

TEST_F(Told, ASalveIsKeptWhereItWouldDoNothing) {
  constexpr u16 kSalve = 7169, kDraught = 7172;
  hero.bag = {{0, {.id = kSalve, .durability = 10}}, {1, {.id = kDraught, .durability = 10}}};
  select(hero);
  ASSERT_GT(hero.powers[kLife], 0);
  EXPECT_FALSE(use(0)) << "nobody is wounded";
  hero.powers = {1, 1, 1, 1};
  EXPECT_TRUE(use(0));
  EXPECT_FALSE(use(0)) << "a moment ago";
  EXPECT_TRUE(use(1)) << "of another kind";
  pass(1);
  EXPECT_TRUE(use(0));
  EXPECT_EQ(dialogs, 0) << "a finger that stays there hears nothing of it";
}

// The sheet says how hard a blow is, and each stat raises both or neither.
TEST_F(Told, ABlowIsAsHardAsTheSheetSays) {
  f32 weakest = 0, hardest = 0;
  std::vector<f32> blows;
  auto& all = realm.tables.inhabitants;
  const u32 which = u32(std::ranges::find_if(all, [](auto& i) { return i.speed > 0; }) - all.begin());
  auto& beast = realm.state.beasts[which];
  select(hero);
  hero.x = all[which].x, hero.z = all[which].z;
  for (u8 trade = 0; trade < 14; ++trade) {
    SCOPED_TRACE(trade);
    hero.classId = u8(trade << 4);
    hero.stats = realm.tables.stats[trade];
    hero.level = 30;
    for (i32 stat = -1; stat < 4; ++stat) {
      const f32 before = hardest;
      if (stat >= 0) hero.stats[size_t(stat)] += 400;
      sendStats(peer());
      blows.clear();
      for (i32 i = 0; i < 60; ++i) {
        beast.life = beast.mostLife = 1'000'000;
        hero.powers[kLife] = most(hero, kLife);
        OutPacket attack(ATTACK);
        attack.AddUInt32(0).AddUInt32(kFirstInhabitant + which).AddBool(false).AddUInt16(0);
        ask(ATTACK, attack.AddFloat(hero.x).AddFloat(hero.z).AddFloat(0));
        realm.run(0.4);
        if (beast.life < beast.mostLife) blows.push_back(f32(beast.mostLife - beast.life));
      }
      settle();
      const auto* sheet = the<CharacterManager>().GetStatData(0, 0);
      ASSERT_TRUE(sheet);
      weakest = sheet->Value1, hardest = sheet->Value2;
      ASSERT_GT(blows.size(), 20u);
      std::ranges::sort(blows);
      EXPECT_GE(blows[0], weakest - 2) << stat;
      EXPECT_LE(blows[blows.size() / 2], hardest + 1) << stat;  // some are critical
      if (stat == kStrength) EXPECT_GT(hardest, before + 10) << "it says damage";
      if (stat == kVitality) EXPECT_EQ(hardest, before);
    }
  }
}

TEST_F(Told, WhatEitherHandHoldsCounts) {
  constexpr u16 kBorrowedFoil = 112, kMendedFoil = 113, kReedShield = 6 * 512, kLedger = 2590;
  select(hero);
  hero.worn = {{0, {.id = kBorrowedFoil}}};
  const f32 strength = strengthOf(peer());
  const i32 armour = armourOf(peer());
  for (u16 better : {kMendedFoil, kLedger}) {
    hero.worn[1] = {.id = better};
    EXPECT_GT(strengthOf(peer()), strength);
    EXPECT_EQ(armourOf(peer()), armour);
  }
  hero.worn[1] = {.id = kReedShield};
  EXPECT_EQ(strengthOf(peer()), strength);
  EXPECT_GT(armourOf(peer()), armour);
}

TEST_F(Told, OnlyThoseWhoHaveAnAccountSignIn) {
  std::vector<std::pair<u8, i32>> answers;
  NetworkManagerCSS::RegisterCallback(PacketCodeCSS::NORMAL_LOGIN, &owner, [&](InPacket& p) {
    const u8 result = p.GetUInt8();
    answers.emplace_back(result, p.GetInt32());
  });
  connectCSS();
  auto signIn = [&](sv name, sv password) {
    const size_t before = answers.size();
    OutPacket(PacketCodeCSS::NORMAL_LOGIN).AddString(name).AddString(password).SendCSS();
    until([&] { return answers.size() > before; });
    return answers.back();
  };
  constexpr i32 kWrongPassword = 34, kNoAccount = 200133;
  const size_t known = realm.state.accounts.size();
  EXPECT_EQ(signIn("malow", "secret"), std::pair(u8(1), kNoAccount));
  EXPECT_EQ(signIn("mallow", "secrte"), std::pair(u8(1), kWrongPassword));
  EXPECT_EQ(realm.state.accounts.size(), known);
  OutPacket(PacketCodeCSS::NORMAL_REGISTER)
      .AddBool(false)
      .AddString("malow")
      .AddString("secret")
      .AddString("secret")
      .AddString("m@example.org")
      .AddUInt32(0)
      .SendCSS();
  until([&] { return answers.size() > 2; });
  EXPECT_EQ(signIn("malow", "secret").first, 0);
}

TEST_F(Told, WhatLiesFarAwayIsNotOnTheGround) {
  the<LootManager>().Init();
  auto seen = [] {
    std::set<u32> all;
    for (auto& [index, item] : the<LootManager>().ItemList) all.insert(index);
    return all;
  };
  auto& lying = realm.state.lying;
  select(hero);
  lying.clear();
  hero.x = 160, hero.z = 110;
  for (f32 far : {2.f, 7.f, 30.f}) layDown(peer(), {.id = 24}, 0, hero.x + far, hero.z);
  const u32 first = lying.begin()->first;
  pass(3);
  EXPECT_EQ(seen(), (std::set{first, first + 1}));
  hero.x += 27;
  pass(1);
  EXPECT_EQ(seen(), std::set{first + 2});
  pass(60);
  EXPECT_TRUE(seen().empty());
}

TEST_F(Told, AWhisperReachesEverybodyWhoIsThere) {  // by the names that players can type
  select(hero);
  for (std::string name : {"OldTam", "IlseVarn", "Quill", "Maren", "Sorrel"}) {
    ask(TALK, OutPacket(TALK).AddUInt8(ChatType::Whisper).AddString(name).AddString("good evening"));
    realm.run(2);
    settle();
    const auto& lines = the<ChatManager>().Messages();
    ASSERT_FALSE(lines.empty()) << name;
    std::string answers = lines.rbegin()->second.Name;
    std::erase(answers, ' ');
    EXPECT_EQ(answers, name);
  }
  hero.name = "Sorrel";  // whoever plays here is meant, and nobody else answers
  ask(TALK, OutPacket(TALK).AddUInt8(ChatType::Whisper).AddString(hero.name).AddString("good evening"));
  realm.run(2);
  settle();
  EXPECT_EQ(the<ChatManager>().Messages().rbegin()->second.Message, "good evening");
}

TEST_F(Told, ARankOfASkillStrikesAsMuchHarderAsItSays) {
  constexpr u16 kLongThrust = 19;
  auto& all = realm.tables.inhabitants;
  const u32 first = u32(std::ranges::find_if(all, [](auto& i) { return i.speed > 0; }) - all.begin());
  hero.x = all[first].x + 1, hero.z = all[first].z, hero.level = 59;  // no rank has come by itself yet
  select(hero);
  auto& beast = realm.state.beasts[first];
  auto dealtAt = [&](u8 rank) {
    hero.ranks[kLongThrust] = rank;
    f32 dealt = 0;
    for (int i = 0; i < 1000; ++i) {
      hero.powers.fill(1000);
      beast.life = beast.mostLife = 1'000'000;
      ask(ATTACK, OutPacket(ATTACK)
                      .AddUInt32(0)
                      .AddUInt32(kFirstInhabitant + first)
                      .AddBool(true)
                      .AddUInt16(kLongThrust)
                      .AddFloat(hero.x)
                      .AddFloat(hero.z)
                      .AddFloat(0));
      realm.run(0.5);
      dealt += f32(beast.mostLife - beast.life);
    }
    return dealt;
  };
  const f32 before = dealtAt(0);
  EXPECT_NEAR(dealtAt(5) / before, 1.25f, 0.12f);
}

TEST_F(Told, WhoeverHasPaidForARankHasNoFewerLater) {
  hero.ranks = {{u16(19), u8(1)}};
  for (hero.level = 1; hero.level <= 400; ++hero.level) {
    EXPECT_GE(rankOf(hero, 19), rankOf(hero, 20)) << hero.level;
    EXPECT_LE(rankOf(hero, 20), 5) << hero.level;
  }
}

TEST_F(Told, ARankThatComesWithTheLevelIsToldAtOnce) {
  constexpr u16 kLongThrust = 19;
  hero.level = 59;
  select(hero);
  gainExperience(peer(), experienceNeeded(hero));
  settle();
  EXPECT_EQ(the<SkillManager>().GetSkill(kLongThrust)->AddValue, kGainOfRank);
}

TEST_F(Told, ANewcomerChoosesWhatTheHuntPicksUp) {
  auto& hunt = the<AutoAttack>();
  hunt.SaveData();
  settle();
  const Bytes first = realm.received(AUTOATTACK_DATA).back();
  hunt.LootFlag = 0;
  select(hero);
  settle();
  EXPECT_FALSE(hunt.AvailableItemList.empty());
  hunt.SaveData();
  settle();
  EXPECT_EQ(realm.received(AUTOATTACK_DATA).back(), first);
}
