// Buffs: the effects that show them, and what some do to whoever has them.
#include "app/player_events.h"
#include "tests/units/extras.h"

struct BuffTest : ExtrasTest {};

TEST_F(BuffTest, ABuffIsShownAsLongAsItLasts) {
  auto& p = somebody();
  p.object->setPosition({3, 0, 4});
  p.AddBuff(3, true);
  std::string index = std::to_string(p.ID);
  game("VIEWPORT_BUFF_LIST u32 " + index + " u8 3 u16 2 u16 2 u16 9999");
  game("VIEWPORT_BUFF_UPDATE u32 " + index + " u16 1 u8 0");  // with sparks at both hands
  EXPECT_FALSE(p.HasBuff(3));
  frames(3);
  ASSERT_EQ(shown("EffectBuff/Buff_2").size(), 1u);
  EXPECT_EQ(shown("EffectBuff/WhettedHand").size(), 2u);
  Vec3 hand = shown("EffectBuff/WhettedHand")[0]->position();
  EXPECT_GT(hand.y, 0.3f);
  p.object->setPosition({5, 1, 6});
  frames(2);
  EXPECT_EQ(shown("EffectBuff/Buff_2")[0]->position(), (Vec3{5, 1, 6}));
  EXPECT_NE(shown("EffectBuff/WhettedHand")[0]->position(), hand);
  game("VIEWPORT_BUFF_UPDATE u32 " + index + " u16 1 u8 1");
  game("VIEWPORT_BUFF_LIST u32 " + index + " u8 0");
  EXPECT_TRUE(p.m_Buff.empty());
  EXPECT_EQ(shown("EffectBuff/Buff_2").size() + shown("EffectBuff/Buff_1").size() + shown("EffectBuff/WhettedHand").size(), 0u);
}

TEST_F(BuffTest, WhatComesTooLateIsNotShown) {
  auto& p = somebody();
  p.AddBuff(1, true);
  p.RemoveBuff(1);
  frames(3);
  EXPECT_EQ(shown("EffectBuff/Buff_1").size(), 0u);
  p.AddBuff(1, true);  // out of the pool at once; its copies are still on their way
  p.RemoveBuff(1);
  frames(3);
  EXPECT_EQ(shown("EffectBuff/WhettedHand").size(), 0u);
  p.AddBuff(2, true);
  frames(3);
  destroy(p.object);
  frames(2);
  EXPECT_EQ(shown("EffectBuff/Buff_2").size(), 0u);
}

TEST_F(BuffTest, SomeStopWhoeverHasThem) {
  for (u16 buff : {57, 61, 65, 72, 241}) {
    auto& p = somebody();
    p.SetMoving(true);
    ASSERT_TRUE(p.IsMove);
    bool sleeps = buff == 61 || buff == 72;
    p.AddBuff(buff, false);
    EXPECT_FALSE(p.IsMove) << buff;
    EXPECT_EQ(p._animator->speed == 0, sleeps) << buff;
    p.RemoveBuff(buff);
    EXPECT_GT(p._animator->speed, 0) << buff;
  }
}

TEST_F(BuffTest, OnlyTheOwnOnesChangeThePicture) {
  struct Case {
    u16 buff;
    Signal<bool> PlayerEvents::* signal;
  };
  for (auto& [buff, signal] :
       {Case{61, &PlayerEvents::OnDizzy}, Case{72, &PlayerEvents::OnDizzy}, Case{73, &PlayerEvents::OnBlind}}) {
    std::vector<bool> raised;
    Thing listener;
    (the<PlayerEvents>().*signal).on(&listener, [&](bool on) { raised.push_back(on); });
    auto &other = somebody(), &me = somebody(true);
    other.AddBuff(buff, false);
    other.RemoveBuff(buff);
    EXPECT_TRUE(raised.empty()) << buff;
    me.AddBuff(buff, false);
    me.RemoveBuff(buff);
    me.RemoveBuff(buff);  // also one that it does not have
    EXPECT_EQ(raised, (std::vector{true, false, false})) << buff;
  }
}

TEST_F(BuffTest, WhoeverComesBackSeesAgain) {  // each link gives the player's unit another number
  auto& me = somebody(true);
  std::vector<bool> blind;
  Thing listener;
  the<PlayerEvents>().OnBlind.on(&listener, [&](bool on) { blind.push_back(on); });
  me.AddBuff(73, false);
  game("CONNECT_SUCCESS u8 1 u32 77 i64 0");
  EXPECT_EQ(blind, (std::vector{true, false}));
}

TEST_F(BuffTest, ABlowThatKillsAndStunsLeavesNobodyStanding) {
  game("VIEWPORT_CREATURE u32 50 f32 10 10 0 u8 80 i16 3 f32 1 u8 0 u16 5 u8 2 0 0 f32 3 u8 255 f32 0 0 0 u8 255 255");
  frames(5);
  game("DIE u32 50");
  game("VIEWPORT_BUFF_UPDATE u32 50 u16 61 u8 0");
  frames(400, 0.02);
  EXPECT_FALSE(ViewportManager::FindUnit(50));
}

TEST_F(BuffTest, TheOtherEditionHasItsOwnWayHome) {
  client.environment.productName = "Brightvale";
  somebody().AddBuff(28, true);
  frames(3);
  EXPECT_EQ(shown("EffectBuff/Buff_28_China").size(), 1u);
  EXPECT_EQ(shown("EffectBuff/Buff_28").size(), 0u);
}

TEST_F(BuffTest, EffectsOfBlowsEndByThemselves) {
  auto& p = somebody();
  p.object->setPosition({3, 0, 4});
  game("EFFECT u32 " + std::to_string(p.ID) + " u16 20");
  p.SkillEffect(0, 19, true);
  frames(2);
  for (const char* asset : {"Effect/Effect_20", "Skills/Skill FBX/SkillEffect_19_Hit"}) {
    ASSERT_EQ(shown(asset).size(), 1u) << asset;
    EXPECT_EQ(shown(asset)[0]->position(), (Vec3{3, 0, 4})) << asset;
  }
  frames(3, 1);
  EXPECT_EQ(shown("Effect/Effect_20").size() + shown("Skills/Skill FBX/SkillEffect_19_Hit").size(), 0u);
}
