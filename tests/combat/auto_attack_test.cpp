#include "combat/auto_attack.h"

#include "combat/auto_attack_proc.h"
#include "items/inventory.h"
#include "net/network_manager.h"
#include "social/chat_manager.h"
#include "tests/combat/fighter.h"
#include "units/loot_manager.h"

using namespace AutoAttackFlag;
using enum PacketCode;

namespace {
struct AutoAttackTest : InWorldTest {
  AutoAttack& hunt = the<AutoAttack>();
  AutoAttackTest() {
    hunt.Init();
    enter(0, 10.5f, 10.5f);
    me().SetMovementSpeed(10);
  }
};

TEST_F(AutoAttackTest, TheServerGetsBackWhatItSent) {
  std::string settings =
      "u8 3 4 1 10 20 30 40 60 2 u32 72 u16 1 2 3 4 5 7 0 65535 9 u32 1376977 u16 6 0 0 0 8 24 65535 65535 65535 0 u8 3";
  game("AUTOATTACK_DATA " + settings + " i32 2 u16 100 200 i32 1 u16 300");  // 1376977: 0x1502D1
  EXPECT_EQ(hunt.SkillData[0].BasicCondition, 1);
  EXPECT_EQ(hunt.SkillData[0].SubCondition, 0);
  EXPECT_EQ(hunt.SkillData[1].SubCondition, 3);
  EXPECT_EQ(hunt.SkillData[2].BasicCondition, 2);
  EXPECT_TRUE(hunt.ReturnToSpot && hunt.UseEliteMP && hunt.RegularAttack && !hunt.UseEliteHP && !hunt.AutoPetChange);
  hunt.SaveData();
  ASSERT_EQ(sent(AUTOATTACK_DATA), 1u);
  Bytes wanted = ParsePacket("AUTOATTACK_DATA " + settings + " u16 100 200", true).Payload();
  EXPECT_EQ(received(AUTOATTACK_DATA).back(), wanted);
  game("AUTOATTACK_DATA " + settings + " i32 0 0");
  EXPECT_TRUE(hunt.ItemList.empty());
  EXPECT_EQ(hunt.AvailableItemList, std::vector<i32>{300});
}

TEST_F(AutoAttackTest, TheServerHasTheLastWordOnHunting) {
  std::vector<bool> heard;
  hunt.OnUpdateStatus.on(&owner, [&](bool on) { heard.push_back(on); });
  hunt.StartStopAutoAttack();
  game("AUTOATTACK_STATE u8 1 0 0");  // it is on, and may not be switched on again
  EXPECT_EQ(sent(AUTOATTACK_STATE), 1u);
  game("AUTOATTACK_STATE u8 0 0 0");
  hunt.StartStopAutoAttack();
  EXPECT_EQ(heard, (std::vector<bool>{true, false}));
  EXPECT_EQ(sent(AUTOATTACK_STATE), 2u);
  NetworkManager::Get().OnDisconnect.raise();
  EXPECT_TRUE(hunt.IsEnabled) << "forbidden for good, when the server was restarted meanwhile";
  game("AUTOATTACK_STATE u8 0 0 0");
  SceneLoader::OnLoadScene().raise(SceneLoader::kCharacterSelect);
  EXPECT_TRUE(hunt.IsEnabled) << "forbidden to the next character, too";
}

TEST_F(AutoAttackTest, OnlyWhatTheFilterNamesIsTaken) {
  Item zen(Item::kZen), sword(24), fine(24), old(24), jewel(7181);
  fine.excellent = 1, old.ancient = 5;
  auto taken = [&](u32 flags) {
    hunt.LootFlag = flags;
    std::string s;
    for (auto [item, letter] : {std::pair(&zen, 'z'), {&sword, 's'}, {&fine, 'e'}, {&old, 'a'}, {&jewel, 'j'}})
      if (hunt.IsLootable(*item, 12, 12)) s += letter;
    return s;
  };
  EXPECT_EQ(taken(AUTO_ATTACK_LOOT_FLAG_ALL), "zseaj");
  EXPECT_EQ(taken(AUTO_ATTACK_LOOT_FLAG_ZEN | AUTO_ATTACK_LOOT_FLAG_JEWELS), "zj");
  EXPECT_EQ(taken(AUTO_ATTACK_LOOT_FLAG_EXCELLENT), "e");
  EXPECT_EQ(taken(AUTO_ATTACK_LOOT_FLAG_ANCIENT), "a");
  EXPECT_EQ(taken(AUTO_ATTACK_LOOT_FLAG_SELECTED), "");
  hunt.ItemList = {24};
  EXPECT_EQ(taken(AUTO_ATTACK_LOOT_FLAG_SELECTED), "sea");
  hunt.LootRange = 0;
  EXPECT_EQ(taken(AUTO_ATTACK_LOOT_FLAG_ALL), "") << "out of reach";
}

TEST_F(AutoAttackTest, ASkillWaitsForItsConditions) {
  struct Case {
    AutoAttackSkill skill;  // delay, condition, more than so many
    i32 around, attacking;
    f64 since;
    bool due;
  };
  for (auto& c : {Case{{0, 0, 3}, 0, 0, 0, true}, Case{{0, 1, 2}, 2, 2, 99, false}, Case{{0, 1, 2}, 3, 0, 99, true},
                  Case{{0, 2, 0}, 5, 0, 99, false}, Case{{0, 2, 0}, 5, 1, 99, true}, Case{{5, 0, 0}, 0, 0, 4.9, false},
                  Case{{5, 0, 0}, 0, 0, 5, true}})
    EXPECT_EQ(AutoAttackProc::IsDue(c.skill, c.around, c.attacking, c.since), c.due)
        << c.skill.Delay << " " << int(c.skill.BasicCondition) << " " << int(c.skill.SubCondition);
}

TEST_F(AutoAttackTest, TheHunterReturnsToItsStart) {
  hunt.ReturnToOriginalPositionTime = 1;  // three seconds
  hunt.StartStopAutoAttack(true);
  me().FindPath({15.5f, 0, 10.5f}, std::nullopt);
  frames(120);
  EXPECT_EQ(me().Position().x, 15.5f);
  frames(240);
  EXPECT_EQ(me().Position().x, 10.5f);
}

TEST_F(AutoAttackTest, OnAnotherMapThePlaceOfTheLastOneLeadsNowhere) {
  hunt.ReturnToOriginalPositionTime = 1;  // three seconds
  hunt.StartStopAutoAttack(true);         // as a lost link is told again, before the new place is known
  enter(3, 50.5f, 10.5f);
  frames(120, 0.05);
  EXPECT_EQ(me().Position().x, 50.5f);
}

TEST_F(AutoAttackTest, AJourneyComesFirstAndTheHuntGoesOnThere) {
  the<LootManager>().Init();
  monster(7, 12.5f, 10.5f);
  for (u32 i : {1, 2, 3})
    game(str("VIEWPORT_ITEM u32 ", i, " f32 14.5 ", 8 + i, " u8 0 u16 24 u8 0 u16 1 u8 0 0 0 0 0 0 255 0 0 0 0 255 0 0 0 0 0 0"));
  hunt.ReturnToOriginalPositionTime = 1;
  hunt.StartStopAutoAttack(true);
  frames(20, 0.05);
  me().HandleTerrainClick({50.5f, 0, 10.5f});
  frames(120, 0.05);
  EXPECT_TRUE(me().IsSameCoordinate({50.5f, 0, 10.5f}));
  monster(8, 53.5f, 10.5f);
  frames(120, 0.05);
  EXPECT_EQ(ViewportManager::Target(), 8u);
  EXPECT_GT(me().Position().x, 50);
}

TEST_F(AutoAttackTest, OnlyAJourneyMovesTheStart) {
  hunt.ReturnToOriginalPositionTime = 1;  // three seconds
  hunt.StartStopAutoAttack(true);
  struct Step {
    f32 x;
    f32 end;
  };
  for (auto [x, end] : {Step{14.5f, 10.5f}, {50.5f, 50.5f}, {47.5f, 50.5f}}) {
    me().HandleTerrainClick({x, 0, 10.5f});
    frames(130, 0.05);
    EXPECT_EQ(me().Position().x, end) << "led to " << x;
  }
}

TEST_F(AutoAttackTest, NothingLeadsTheHunterOntoSafeGround) {
  the<LootManager>().Init();
  for (i32 z = 5; z < 16; ++z) WorldManager::UpdateAttribute(13, f32(z), TileType::Safe, true);
  game("VIEWPORT_ITEM u32 7 f32 13.5 10.5 u8 0 u16 24 u8 0 u16 1 u8 0 0 0 0 0 0 255 0 0 0 0 255 0 0 0 0 0 0");
  hunt.StartStopAutoAttack(true);
  frames(60, 0.05);
  EXPECT_TRUE(hunt.IsAutoAttack);
}

TEST_F(AutoAttackTest, WhatNoWayLeadsToHoldsNobodyUp) {
  the<LootManager>().Init();
  auto flood = [](i32 x, i32 z) { WorldManager::UpdateAttribute(f32(x), f32(z), TileType::Hole, true); };  // water is no wall
  for (i32 z = 0; z < 256; ++z)
    if (z != 60) flood(12, z);  // a bridge, far away
  monster(6, 13.5f, 8.5f);
  for (i32 x : {12, 13, 14})
    for (i32 z : {9, 10, 11})
      if (x != 13 || z != 10) flood(x, z);
  monster(7, 13.5f, 10.5f);
  game("VIEWPORT_ITEM u32 7 f32 13.5 10.5 u8 0 u16 24 u8 0 u16 1 u8 0 0 0 0 0 0 255 0 0 0 0 255 0 0 0 0 0 0");
  monster(8, 10.5f, 16.5f);
  game("VIEWPORT_ITEM u32 8 f32 10.5 15.5 u8 0 u16 24 u8 0 u16 1 u8 0 0 0 0 0 0 255 0 0 0 0 255 0 0 0 0 0 0");
  hunt.StartStopAutoAttack(true);
  frames(60, 0.05);
  EXPECT_EQ(ViewportManager::Target(), 8u);
  EXPECT_GT(me().Position().z, 14.9f);
  EXPECT_EQ(sent(ITEM_LOOT), 1u);

  hunt.StartStopAutoAttack(false);
  ViewportManager::SetTarget(7);
  AutoAttackProc::Instance()->BeingFollowTarget(7, ViewportManager::FindUnitObject(7), 1, false);
  frames(20, 0.05);
  EXPECT_EQ(ViewportManager::Target(), 7u) << "whom the player has chosen stays chosen";
  EXPECT_TRUE(AutoAttackProc::Instance()->FollowingTarget);
}

TEST_F(AutoAttackTest, WhoStandsOnSafeGroundIsNotHunted) {
  WorldManager::UpdateAttribute(12, 10, TileType::Safe, true);
  monster(7, 12.5f, 10.5f);
  monster(8, 16.5f, 10.5f);
  hunt.StartStopAutoAttack(true);
  frames(5, 0.05);
  EXPECT_EQ(ViewportManager::Target(), 8u);
}

TEST_F(AutoAttackTest, TheHunterIsReadyAtHome) {
  me().UpdatePosition(10.2f, 10.8f, 0, ObjectBase::kPlace);
  hunt.ReturnToOriginalPositionTime = 1;
  hunt.StartStopAutoAttack(true);
  me().UpdatePosition(10.5f, 10.5f, 0, ObjectBase::kPlace);  // where ways end
  frames(85, 0.05);
  monster(7, 13.5f, 10.5f);
  frames(10, 0.05);
  EXPECT_GT(me().Position().x, 10.6f);
}

TEST_F(AutoAttackTest, NothingIsDrunkBeforeTheLifeIsKnownOrWhileItIsNearlyWhole) {
  testAnswers(ITEM_USE);
  auto potion = std::make_shared<Item>(7168);
  potion->durability = 5;
  InventoryManager::Instance()->AddItem(20, potion);
  hunt.StartStopAutoAttack(true);
  frames(20, 0.1);
  EXPECT_EQ(sent(ITEM_USE), 0u);
  hunt.UsePotionPercent = 100;  // as settings from before may have it
  game("CHARACTER_POWERS u8 0 i32 95 100");
  frames(20, 0.1);
  EXPECT_EQ(sent(ITEM_USE), 0u);
  game("CHARACTER_POWERS u8 0 i32 20 100");
  frames(20, 0.1);
  EXPECT_EQ(sent(ITEM_USE), 1u);
}

TEST_F(AutoAttackTest, TheNextCharacterHasItsOwnSettings) {
  hunt.UsePotionPercent = 10, hunt.Skill[0] = 41;
  SceneLoader::OnLoadScene().raise(SceneLoader::kGameplay);
  EXPECT_EQ(hunt.Skill[0], 41) << "the same one elsewhere";
  SceneLoader::OnLoadScene().raise(SceneLoader::kCharacterSelect);
  EXPECT_EQ(hunt.Skill[0], 0);
  EXPECT_EQ(hunt.UsePotionPercent, 50);
}

// ---- with skills ----
struct HuntingTest : FighterTest {
  AutoAttack& hunt = the<AutoAttack>();
  std::vector<std::string> lines;
  HuntingTest() {
    hunt.Init();
    the<ChatManager>().OnAddEventMessage.on(&owner, [this](const std::string& s, Color) { lines.push_back(s); });
  }
  void start(f64 seconds) {
    hunt.StartStopAutoAttack(true);
    play(seconds);
  }
  void play(f64 seconds) { frames(int(seconds / 0.05), 0.05); }
  i64 casts(u32 target, u16 skill) {
    return std::ranges::count_if(asked(), [=](auto& a) { return a.target == target && a.skill == skill; });
  }
  void form(std::initializer_list<u32> members) {  // a party, all of it wounded
    std::string list = str("PARTY_UPDATE_INFO u8 ", members.size() + 1, " 0 u32 ", myIndex(), " str Me u8 2"),
                health = "PARTY_UPDATE";
    for (u8 slot = 1; u32 unit : members) {
      list += str(" u8 ", int(slot), " u32 ", unit, " str M", unit, " u8 1");
      health += str(" u8 ", int(slot++), " 30 90");
    }
    game(list);
    game(health);
  }
};

TEST_F(HuntingTest, WhoeverIsChosenGivesWayToPrey) {
  monster(7, 51.5f, 50.5f);
  monster(300, 50.5f, 52.5f, 4);
  ViewportManager::SetTarget(300);  // of the town
  start(1);
  EXPECT_EQ(ViewportManager::Target(), 7u);
  EXPECT_GT(casts(7, 0), 0);
}

TEST_F(HuntingTest, PreyThatTheServerLetsNobodyGoToIsLeftAlone) {
  me().SetMovementSpeed(6);
  monster(7, 55.5f, 50.5f), monster(8, 44.5f, 50.5f);
  start(0);
  play(0.5);
  EXPECT_EQ(ViewportManager::Target(), 7u);
  for (i32 refused = 0; refused < 50 && ViewportManager::Target() == 7; ++refused) {
    game(str("WALK u32 ", myIndex(), " u8 0"));  // some servers stop whom they put back
    game(str("POSITION u32 ", myIndex(), " f32 50.5 50.5 0"));
    play(0.5);
  }
  play(2);
  EXPECT_GT(casts(8, 0), 0);
}

TEST_F(HuntingTest, WhoeverIsNotLetBackToTheStartHuntsOn) {
  me().SetMovementSpeed(6);
  hunt.ReturnToOriginalPositionTime = 1;  // three seconds
  start(0);
  me().UpdatePosition(60.5f, 50.5f, 0, ObjectBase::kPlace);
  monster(7, 61.5f, 50.5f);
  auto refuse = [this](i32 times) {
    while (times--) {
      play(0.5);
      if (me().Position().x < 59.5f) game(str("POSITION u32 ", myIndex(), " f32 60.5 50.5 0"));
    }
  };
  refuse(30);
  const i64 before = casts(7, 0);
  refuse(30);
  EXPECT_GT(casts(7, 0), before);
}

TEST_F(HuntingTest, WhoeverIsToldWhereHeStandsGoesToNewPrey) {
  auto tell = [this] { game(str("POSITION u32 ", myIndex(), " f32 ", me().Position().x, " ", me().Position().z, " 0")); };
  me().SetMovementSpeed(5);
  start(0);
  for (i32 i = 0; i < 6; ++i) play(1), tell();  // there is nothing to hunt yet
  monster(7, 54.5f, 50.5f);
  play(0.2), tell();
  play(3);
  EXPECT_GT(casts(7, 0), 0);
}

TEST_F(HuntingTest, WhoeverWasPushedWhileHeWaitedGoesToNewPrey) {  // by somebody whom no way leads to
  me().SetMovementSpeed(5);
  start(0);
  for (i32 i = 0; i < 4; ++i) play(2), game(str("POSITION u32 ", myIndex(), " f32 50.5 50.5 0"));
  monster(7, 54.5f, 50.5f);
  play(0.2), game(str("POSITION u32 ", myIndex(), " f32 50.5 50.5 0"));
  play(3);
  EXPECT_GT(casts(7, 0), 0);
}

TEST_F(HuntingTest, AFightGoesOnAfterALongStun) {  // against a wall blows push to the same place
  ViewportManager::SetTarget(7), AutoAttackProc::Fight(monster(7, 51.5f, 50.5f));
  play(1);
  me().AddBuff(BuffID::Stun, false);
  for (i32 blows = 0; blows < 7; ++blows) play(1), game(str("POSITION u32 ", myIndex(), " f32 50.5 50.5 0"));
  me().RemoveBuff(BuffID::Stun);
  const i64 before = casts(7, 0);
  play(2);
  EXPECT_GT(casts(7, 0), before);
}

TEST_F(HuntingTest, PlayersAreLeftToThePlayer) {
  player(10, 51.5f, 50.5f, "u8 0 str \"\" \"\"", 6);  // an outlaw
  start(1);
  EXPECT_EQ(lines, std::vector{TextManager::GetText(204601)});
  EXPECT_EQ(sent(ATTACK), 0u);
}

TEST_F(HuntingTest, SaysWhySafeGroundEndsIt) {
  WorldManager::UpdateAttribute(50, 50, TileType::Safe, true);
  start(1);
  EXPECT_FALSE(hunt.IsAutoAttack);
  EXPECT_EQ(lines, std::vector{TextManager::GetText(204600)});
}

TEST_F(HuntingTest, PlainBlowsFillALongRest) {
  constexpr u16 kRisingCut = 22;
  learn(1, {kRisingCut});
  monster(7, 51.5f, 50.5f);
  hunt.Skill[0] = kRisingCut;
  game(str("SKILL_CD u16 ", kRisingCut, " f32 8"));
  start(5);
  EXPECT_GT(casts(7, 0), 1);
  const i64 before = casts(7, 0);
  hunt.RegularAttack = false;
  play(2.5);
  EXPECT_LE(casts(7, 0), before + 1);
  play(2);
  EXPECT_GT(casts(7, kRisingCut), 0);
}

TEST_F(HuntingTest, TheChosenSkillIsThereAgainAfterwards) {
  learn(1, {18, 19, 22});
  monster(7, 51.5f, 50.5f);
  hunt.Skill[0] = 22;
  skills.SelectSkill(19);
  start(1);
  EXPECT_EQ(skills.SelectedSkill(), 22);
  hunt.StartStopAutoAttack(false);
  EXPECT_EQ(skills.SelectedSkill(), 19);

  skills.SelectSkill(SkillManager::kNone);
  start(3);
  hunt.Skill[0] = 0;
  play(1);
  hunt.StartStopAutoAttack(false);
  EXPECT_EQ(skills.SelectedSkill(), 22) << "that the action bar shows";
}

TEST_F(HuntingTest, NothingIsDrunkForWhatCanNeverBePaid) {
  constexpr u16 kMana = 7172;
  testAnswers(ITEM_USE);
  auto potion = std::make_shared<Item>(kMana);
  potion->durability = 5;
  InventoryManager::Instance()->AddItem(20, potion);
  learn(1, {41});  // costs 27
  game("CHARACTER_POWERS u8 1 i32 10 20");
  EXPECT_FALSE(skills.IsAllowedToUseSkill(41));
  EXPECT_EQ(sent(ITEM_USE), 0u);
  game("CHARACTER_POWERS u8 1 i32 10 30");
  EXPECT_FALSE(skills.IsAllowedToUseSkill(41));
  EXPECT_EQ(sent(ITEM_USE), 1u);
}

TEST_F(HuntingTest, ABuffThatNeverShowsEndsNoHunt) {  // a stronger one may be there already
  constexpr u16 kBroadShoulders = 48;
  learn(1, {kBroadShoulders});
  hunt.Buff[0] = kBroadShoulders;
  monster(7, 51.5f, 50.5f);
  start(10);
  EXPECT_GT(casts(7, 0), 3);
}

TEST_F(HuntingTest, WhatGivesABuffThatNeverShowsIsNotUsedUp) {
  constexpr u16 kScroll = 7680, kLightFeet = 34;
  testAnswers(ITEM_USE);
  InventoryManager::Instance()->AddItem(20, std::make_shared<Item>(kScroll));
  hunt.BuffItem[0] = kScroll;
  hunt.StartStopAutoAttack(true);
  auto usedIn = [&](f64 seconds) {
    const size_t before = sent(ITEM_USE);
    for (f64 t = 0; t < seconds; ++t) play(1), StorageManager::SetBusy(StorageType::Inventory, 20, false);
    return sent(ITEM_USE) - before;
  };
  EXPECT_EQ(usedIn(15), 1u);
  game(str("BUFF_UPDATE u16 ", kLightFeet, " u8 0 f32 25 0 0 i64 10 i32 0"));
  EXPECT_EQ(usedIn(6), 0u);
  game(str("BUFF_UPDATE u16 ", kLightFeet, " u8 1"));
  EXPECT_EQ(usedIn(6), 1u) << "it has ended";
}

TEST_F(HuntingTest, WhatCouldNotBeReadIsTriedAgain) {
  constexpr u16 kScroll = 7680;
  testAnswers(ITEM_USE);
  InventoryManager::Instance()->AddItem(20, std::make_shared<Item>(kScroll));
  hunt.BuffItem[0] = kScroll;
  auto* me = ViewportManager::GetPlayerMine();
  for (bool dies : {true, false}) {
    const size_t before = sent(ITEM_USE);
    hunt.StartStopAutoAttack(true);
    if (dies) me->Die();
    else StorageManager::SetBusy(StorageType::Inventory, 20, true);
    play(6);
    EXPECT_EQ(sent(ITEM_USE), before);
    if (dies) ViewportManager::CreateMe();
    else StorageManager::SetBusy(StorageType::Inventory, 20, false);
    play(6);
    EXPECT_EQ(sent(ITEM_USE), before + 1) << dies;
    StorageManager::SetBusy(StorageType::Inventory, 20, false);
  }
}

TEST_F(HuntingTest, AScrollThatWasRefusedIsTriedSoonerThanOneThatWasUsedUp) {
  constexpr u16 kScroll = 7680;
  testAnswers(ITEM_USE);
  for (i32 slot : {20, 21}) {
    auto scroll = std::make_shared<Item>(kScroll);
    scroll->durability = 1;
    InventoryManager::Instance()->AddItem(slot, scroll);
  }
  hunt.BuffItem[0] = kScroll;
  hunt.StartStopAutoAttack(true);
  auto usedAfter = [&](i32 seconds) {
    for (i32 passed = 0; passed < seconds; passed += 6) play(6), sent(ITEM_USE);  // the link needs to hear something
    return sent(ITEM_USE);
  };
  EXPECT_EQ(usedAfter(6), 1u);
  game("ITEM_USE u8 1 20 5");  // other windows are open
  EXPECT_EQ(usedAfter(66), 2u);
  game(str("ITEM_USE u8 1 20 0 u16 ", kScroll));
  game("STORAGE_ITEM_REMOVE u8 1 20");
  EXPECT_EQ(usedAfter(200), 2u) << "each may cost one";
}

TEST_F(HuntingTest, APartyGetsHelpWithinReach) {
  constexpr u16 kWillowWard = 27, kWard = 2;
  learn(2, {kWillowWard});
  hunt.Buff[0] = kWillowWard;
  monster(7, 51.5f, 50.5f);
  player(10, 50.5f, 70.5f), player(11, 50.5f, 52.5f);
  form({10, 11});
  me().AddBuff(kWard, false);
  start(4);
  EXPECT_EQ(casts(11, kWillowWard), 1) << "once, though nothing is seen of it yet";
  EXPECT_EQ(casts(10, kWillowWard), 0);
  EXPECT_GT(casts(7, 0), 0);
  ViewportManager::FindPlayer(11)->AddBuff(kWard, false);
  play(1);
  ViewportManager::FindPlayer(11)->RemoveBuff(kWard);
  play(3);
  EXPECT_EQ(casts(11, kWillowWard), 2) << "it has ended";
}

TEST_F(HuntingTest, WhoCannotBeHelpedKeepsNobodyFromIt) {
  constexpr u16 kMend = 26, kWillowWard = 27, kWard = 2;
  learn(2, {kMend, kWillowWard});
  hunt.Buff[0] = kWillowWard;
  me().AddBuff(kWard, false);
  WorldManager::UpdateAttribute(50, 53, TileType::Safe, true);
  player(10, 50.5f, 53.5f), player(11, 50.5f, 52.5f);
  form({10, 11});
  game("PARTY_UPDATE u8 1 20 90");  // and the first needs it more
  start(6);
  EXPECT_EQ(casts(11, kWillowWard), 1);
  EXPECT_GT(casts(11, kMend), 0);

  hunt.StartStopAutoAttack(false);
  hunt.AttackRange = 2;
  player(10, 50.5f, 55.5f);  // nearer than the skill reaches, farther than one hunts
  start(6);
  EXPECT_EQ(casts(11, kWillowWard), 2);
}

TEST_F(HuntingTest, BuffsThatNobodySeesEndNoHunt) {
  constexpr u16 kWillowWard = 27, kWhettedEdge = 28, kWard = 2, kEdge = 1;
  learn(2, {kWillowWard, kWhettedEdge});
  hunt.Buff[0] = kWillowWard, hunt.Buff[1] = kWhettedEdge;
  for (u16 buff : {kWard, kEdge}) me().AddBuff(buff, false);
  monster(7, 51.5f, 50.5f);
  player(10, 50.5f, 53.5f), player(11, 50.5f, 52.5f);
  form({10, 11});
  start(18);
  EXPECT_GT(casts(7, 0), 5);
}

TEST_F(HuntingTest, AHealerWalksToTheWoundedAndHuntsWhereNoWayLeads) {
  constexpr u16 kMend = 26;
  learn(2, {kMend});
  me().SetMovementSpeed(10);
  monster(7, 49.5f, 50.5f);
  player(10, 58.5f, 50.5f);
  form({10});
  start(4);
  EXPECT_GT(casts(10, kMend), 0);

  hunt.StartStopAutoAttack(false);
  for (i32 z = 0; z < 256; ++z) WorldManager::UpdateAttribute(54, f32(z), TileType::Hole, true);
  me().UpdatePosition(50.5f, 50.5f, 0, ObjectBase::kPlace);
  const i64 healed = casts(10, kMend), struck = casts(7, 0);
  start(4);
  EXPECT_EQ(casts(10, kMend), healed);
  EXPECT_GT(casts(7, 0), struck);
}
}  // namespace
