#include "combat/attack_manager.h"
#include "combat/auto_attack.h"
#include "combat/auto_attack_proc.h"
#include "engine/physics/collider.h"
#include "engine/platform/input.h"
#include "events/pandora.h"
#include "map/rest_spot.h"
#include "tests/combat/fighter.h"
#include "units/controls.h"
#include "units/loot_manager.h"

namespace {
struct FollowerTest : InWorldTest {
  AutoAttackProc& proc = *AutoAttackProc::Instance();
  FollowerTest() {
    enter(0, 10.5f, 10.5f);
    me().SetMovementSpeed(10);
  }
  bool standsAfter(i32 n) {
    frames(n);
    return !me().IsMove;
  }
};

TEST_F(FollowerTest, WhatIsOutOfReachIsWalkedToAndThenUsed) {
  the<LootManager>().Init();
  game("VIEWPORT_ITEM u32 7 f32 15.5 10.5 u8 0 u16 24 u8 0 u16 1 u8 0 0 0 0 0 0 255 0 0 0 0 255 0 0 0 0 0 0");
  frames(2);
  the<LootManager>().Loot(7, true);
  frames(20);
  EXPECT_TRUE(me().IsMove);
  EXPECT_EQ(sent(PacketCode::ITEM_LOOT), 0u);
  EXPECT_TRUE(standsAfter(120));
  EXPECT_EQ(sent(PacketCode::ITEM_LOOT), 1u);

  ViewportManager::ClickOnTarget(&monster(300, 20.5f, 10.5f, 4));
  EXPECT_TRUE(standsAfter(120));
  EXPECT_EQ(sent(PacketCode::NPC_TALK), 1u);
  f32 there = me().Position().x;
  EXPECT_NEAR(there, 20.5f, 1.1f);
  ViewportManager::FindCreature(300)->UpdatePosition(30.5f, 10.5f, 0, ObjectBase::kPlace);
  EXPECT_TRUE(standsAfter(60));
  EXPECT_EQ(me().Position().x, there) << "whoever was talked to may leave alone";
}

TEST_F(FollowerTest, WhoeverStandsWhereNobodyCanGoIsTalkedToFromBesideThem) {
  setTile(20, 10, TileType::NotWalk);
  enter(0, 24.5f, 14.5f);
  ViewportManager::ClickOnTarget(&monster(300, 20, 10, 4));  // on the tile's far corner
  EXPECT_TRUE(standsAfter(120));
  EXPECT_EQ(sent(PacketCode::NPC_TALK), 1u);
}

TEST_F(FollowerTest, NoBlowReachesOverCorners) {
  WorldManager::UpdateAttribute(20, 10, TileType::NotWalk, true);
  monster(7, 20.5f, 10.5f);
  for (bool hunts : {false, true}) {
    me().UpdatePosition(21.5f, 11.5f, 0, ObjectBase::kPlace);
    const size_t before = sent(PacketCode::ATTACK);
    if (hunts) the<AutoAttack>().StartStopAutoAttack(true);
    else proc.Fight(*ViewportManager::FindUnit(7));
    frames(120);
    EXPECT_GT(sent(PacketCode::ATTACK), before) << hunts;
    AutoAttackProc::StopFollowing();
  }
}

TEST_F(FollowerTest, AMiningPlaceIsReachedBesideIt) {
  game("MINING_ZONE u8 1 u16 5 u8 0 f32 18.5 10.5 u8 0");
  frames(5);
  auto* area = the<PandoraManager>().GetData(5);
  ASSERT_TRUE(area && area->MiningArea);
  proc.BeingFollowMiningArea(5, area->MiningArea->object, 1, false);
  EXPECT_TRUE(standsAfter(120));
  EXPECT_EQ(sent(PacketCode::MINING_DATA), 1u);
  EXPECT_NEAR(me().Position().x, 17, 0.6f);
}

TEST_F(FollowerTest, ARestSpotIsTakenFromAnywhereOnItsTile) {
  for (f32 x : {12.05f, 12.95f, 10.95f}) {
    auto* place = object("bench");
    place->setPosition({x, 0, 10.05f});
    place->setActive(false);
    auto* bench = place->add<AI_Rest>();
    bench->_collider = place->add<SphereCollider>();
    place->setActive(true);
    me().State = 0;
    proc.BeingFollowRest(bench, place, 0, false);
    EXPECT_TRUE(standsAfter(60));
    EXPECT_EQ(me().State, u16(ActionID::Rest1)) << x;
  }
}

TEST_F(FollowerTest, AWalkThatWasBrokenOffGoesOn) {
  auto* goal = object("goal");
  goal->setPosition({16.5f, 0, 10.5f});
  proc.BeingFollowNPC(1, goal, 1);
  frames(6);
  me().SetMoving(false);
  EXPECT_TRUE(standsAfter(120));
  EXPECT_GE(me().Position().x, 14.5f);
}

TEST_F(FollowerTest, ATapElsewhereEndsIt) {
  auto* goal = object("goal");
  goal->setPosition({30.5f, 0, 10.5f});
  proc.BeingFollowItem(1, goal);
  frames(6);
  me().HandleTerrainClick({10.5f, 0, 14.5f});
  EXPECT_TRUE(standsAfter(120));
  EXPECT_FALSE(proc.FollowingTarget);
  EXPECT_EQ(me().Position(), (Vec3{10.5f, 0, 14.5f}));
}

TEST_F(FighterTest, AFightGoesOnUntilItsFoeIsNone) {
  constexpr u16 kRisingCut = 22;
  learn(1, {kRisingCut});
  skills.SelectSkill(kRisingCut);
  me().SetMovementSpeed(6);
  WorldPlayer& tam = player(7, 51.5f, 50.5f);
  auto stepsTo = [&](f32 x) { tam.UpdatePosition(x, 50.5f, 0, ObjectBase::kPlace); };
  auto blowsAfter = [&](auto happens) {
    rest();
    happens();
    frames(40, 0.05);
    const size_t before = asked().size();
    frames(80, 0.05);
    return asked().size() - before;
  };
  attacks.IsPVP = true;
  EXPECT_GT(blowsAfter([&] { AutoAttackProc::Fight(tam); }), 1u);
  EXPECT_GT(blowsAfter([&] { EXPECT_TRUE(attacks.ProcessAttack(7, true)); }), 1u) << "after a skill";
  EXPECT_GT(blowsAfter([&] {
              WorldManager::UpdateAttribute(52, 50, TileType::NotWalk, true);
              stepsTo(54.5f), frames(5), stepsTo(51.5f);
            }),
            1u)
      << "behind a tree for a moment";
  for (int i = 0; i < 100 && !me().IsNonLoopAnimation(); ++i) frames(1);
  stepsTo(47.5f), frames(5);
  EXPECT_FALSE(me().IsMove) << "each blow is finished first";
  EXPECT_EQ(blowsAfter([&] { attacks.IsPVP = false; }), 0u);
  EXPECT_FALSE(AutoAttackProc::Instance()->FollowingTarget) << "nor does he run after a friend";
}
TEST_F(FighterTest, WhoeverIsPushedAwayTimeAndAgainFightsOn) {
  me().SetMovementSpeed(6);
  AutoAttackProc::Fight(monster(7, 51.5f, 50.5f));
  for (i32 round = 0; round < 3; ++round) {
    const size_t before = asked().size();
    frames(80, 0.05);
    EXPECT_GT(asked().size(), before) << round;
    for (i32 push = 0; push < 2; ++push) {  // the second one on the way back
      game(str("POSITION u32 ", myIndex(), " f32 46.5 50.5 0"));
      for (i32 i = 0; i < 100 && !me().IsMove; ++i) frames(1, 0.05);
    }
  }
}
TEST_F(FighterTest, ASkillOnAnotherFoeEndsTheFightWithTheFirst) {
  constexpr u16 kRisingCut = 22;
  learn(1, {kRisingCut});
  skills.SelectSkill(kRisingCut);
  WorldPlayer& tam = player(7, 51.5f, 50.5f);
  player(8, 50.5f, 51.5f);
  attacks.IsPVP = true;
  AutoAttackProc::Fight(tam);
  EXPECT_TRUE(attacks.ProcessAttack(8, true));
  frames(80, 0.05);
  EXPECT_EQ(asked().size(), 1u);
}

TEST_F(FighterTest, AFingerOnTheGroundHoldsNobodyUpWhoIsOnTheWayToAFoe) {
  object("stick")->add<StickController>();
  me().SetMovementSpeed(6);
  player(7, 60.5f, 50.5f);
  attacks.IsPVP = true;
  for (bool steers : {false, true}) {  // nor does a thumb on the stick
    me().UpdatePosition(50.5f, 50.5f, 0, ObjectBase::kPlace);
    const size_t before = asked().size();
    the<Input>().setKey(Key::Up, steers);
    frames(10);
    attacks.ButtonsHeld = 1;
    for (int i = 0; i < 120; ++i) {
      attacks.ProcessAttack(7, false);
      if (i % 5 == 0 && !steers) me().HandleTerrainClick({50.5f, 0, 60.5f});
      frames(1, 0.02);
    }
    EXPECT_GT(asked().size(), before) << steers;
    attacks.ButtonsHeld = 0;
    rest();
  }
}

TEST_F(FighterTest, AStunEndsWaysButNoFight) {
  me().SetMovementSpeed(6);
  monster(7, 51.5f, 50.5f);
  auto stun = [&] {
    frames(20), me().AddBuff(BuffID::Stun, false);
    frames(60), me().RemoveBuff(BuffID::Stun);
    frames(120);
  };
  AutoAttackProc::Fight(*ViewportManager::FindUnit(7));
  stun();
  const size_t before = asked().size();
  frames(120);
  EXPECT_GT(asked().size(), before);
  AutoAttackProc::StopFollowing(), rest();
  me().HandleTerrainClick({50.5f, 0, 80.5f});
  stun();
  EXPECT_FALSE(me().IsMove);
}

TEST_F(FighterTest, ASkillThatCannotBeUsedOnArrivalHoldsNobodyUp) {
  constexpr u16 kRisingCut = 22;
  learn(1, {kRisingCut});
  skills.SelectSkill(kRisingCut);
  me().SetMovementSpeed(6);
  monster(7, 62.5f, 50.5f);
  for (bool fights : {false, true}) {
    me().UpdatePosition(50.5f, 50.5f, 0, ObjectBase::kPlace);
    game("CHARACTER_POWERS u8 1 i32 5000 5000");
    const size_t before = asked().size();
    if (fights) AutoAttackProc::Fight(*ViewportManager::FindUnit(7)), frames(5);
    attacks.ProcessAttack(7, true);
    frames(20);
    EXPECT_TRUE(me().IsMove);
    game("CHARACTER_POWERS u8 1 i32 0 5000");
    frames(120, 0.05);
    EXPECT_EQ(asked().size() > before, fights);
    EXPECT_EQ(bool(AutoAttackProc::Instance()->FollowingTarget), fights);
    AutoAttackProc::StopFollowing(), rest();
  }
}
TEST_F(FighterTest, AHeldButtonLeadsRoundWhatStandsBetween) {
  me().SetMovementSpeed(6);
  monster(7, 55.5f, 50.5f);
  learn(1, {22});
  skills.SelectSkill(22);
  WorldManager::UpdateAttribute(53, 50, TileType::NotWalk, true);
  ViewportManager::SetTarget(7);
  for (bool skill : {false, true}) {
    me().UpdatePosition(50.5f, 50.5f, 0, ObjectBase::kPlace);
    const size_t before = asked().size();
    attacks.ButtonsHeld = 1;
    for (int i = 0; i < 120; ++i) attacks.ProcessAttack(7, skill), frames(1, 0.05);
    EXPECT_GT(asked().size(), before) << skill;
    attacks.ButtonsHeld = 0;
    rest();
  }
}
}  // namespace
