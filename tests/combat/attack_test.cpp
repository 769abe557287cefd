#include "data/database.h"
#include "items/inventory.h"
#include "items/wardrobe.h"
#include "net/network_manager.h"
#include "social/chat_manager.h"
#include "tests/combat/fighter.h"
#include "units/equipment.h"

struct Attacks : FighterTest {
  Attacks() {
    WorldManager::UpdateAttribute(60, 52, TileType::NotWalk, true);
    learn(1, {18, 19, 41});
  }
};

TEST_F(Attacks, StrikesWhoStandsBeside) {
  auto& beast = monster(7, 51.5f, 50.5f);
  ASSERT_TRUE(attacks.ProcessAttack(7, false));
  ASSERT_EQ(asked().size(), 1u);
  InPacket p(0, received(PacketCode::ATTACK)[0]);
  EXPECT_EQ(p.GetUInt32(), myIndex());
  EXPECT_EQ(p.GetUInt32(), 7u);
  EXPECT_FALSE(p.GetBool());
  EXPECT_EQ(p.GetUInt16(), 0);
  EXPECT_EQ(p.GetFloat(), beast.Position().x);
  EXPECT_EQ(p.Payload().size(), 49u);
  EXPECT_FALSE(attacks.ProcessAttack(7, false)) << "the first blow is still under way";
  rest();
  EXPECT_TRUE(attacks.ProcessAttack(7, false));
}

TEST_F(Attacks, RefusesWhatCannotBe) {
  monster(7, 51.5f, 50.5f);
  monster(8, 56.5f, 50.5f);
  monster(9, 62.5f, 52.5f);
  auto& friendly = player(10, 51.5f, 51.5f);
  EXPECT_FALSE(attacks.ProcessAttack(ViewportManager::kNone, false)) << "at nobody";
  EXPECT_FALSE(attacks.ProcessAttack(8, false)) << "out of reach";
  EXPECT_FALSE(attacks.ProcessAttack(10, false)) << "a peaceful player";
  attacks.IsPVP = true;
  EXPECT_TRUE(attacks.IsAttackable(&friendly));
  attacks.IsPVP = false;
  skills.SelectSkill(19);
  EXPECT_FALSE(attacks.ProcessAttack(9, true)) << "behind a wall";
  skills.SelectSkill(22);
  EXPECT_FALSE(attacks.ProcessAttack(7, true)) << "an unknown skill";
  monster(7, 51.5f, 50.5f).Die();
  EXPECT_FALSE(attacks.ProcessAttack(7, false)) << "a dead one";
  EXPECT_EQ(sent(PacketCode::ATTACK), 0u);
}

TEST_F(Attacks, DashesToTheTargetAndCoolsDown) {
  monster(8, 54.5f, 50.5f);
  skills.SelectSkill(19);
  ASSERT_TRUE(attacks.ProcessAttack(8, true));
  EXPECT_EQ(sent(PacketCode::POSITION), 1u);
  InPacket step(0, received(PacketCode::POSITION)[0]);
  step.Skip(4);
  EXPECT_NEAR(step.GetFloat(), 53.5f, 0.01f);
  EXPECT_TRUE(skills.IsSkillCooldown(19));
}

TEST_F(Attacks, StrikesAllAroundFromWhereItStands) {
  monster(8, 53.5f, 50.5f);
  skills.SelectSkill(41);
  EXPECT_TRUE(attacks.ProcessAttack(8, true));
  constexpr u8 kHurts = 0;
  for (i32 id = 0; id < 3000; ++id)
    if (auto* skill = DatabaseManager::GetSkillInfo(id); skill && skill->SkillType == kHurts)
      EXPECT_GT(skill->Distance, 0) << id << ": one would run onto the foe";
}

TEST_F(Attacks, DefendsItselfWithoutATarget) {
  skills.SelectSkill(18);
  ASSERT_TRUE(attacks.ProcessAttack(ViewportManager::kNone, true));
  EXPECT_EQ(asked().back().target, myIndex());
}

// Old Tam (10) stands beside the player, another friend (11) some way off, a beast (7) to the other side.
struct Helping : Attacks {
  static constexpr u32 kNobody = ViewportManager::kNone;
  Helping() {
    learn(2, {24, 26, 27, 28});
    monster(7, 49.5f, 50.5f);
    player(10, 51.5f, 50.5f), player(11, 50.5f, 53.5f);
  }
  u32 target(bool isAsked) {  // of what was asked just now; 0: nothing was
    if (!isAsked) return 0;
    const u32 unit = asked().back().target;
    rest();
    frames(1, 20);  // it may be used again
    return unit;
  }
};

TEST_F(Helping, IsForFriendsAndOneself) {
  struct Case {
    u16 skill;
    u32 chosen, helped;
  };
  constexpr u16 kMend = 26, kBroadShoulders = 48;
  learn(2, {kMend});
  for (auto& c : {Case{kMend, 10, 10}, Case{kMend, 7, kNobody}, Case{kMend, kNobody, kNobody}}) {
    skills.SelectSkill(c.skill);
    EXPECT_EQ(target(attacks.ProcessAttack(c.chosen, true)), c.helped) << c.chosen;
  }
  ViewportManager::FindPlayer(10)->Die();
  EXPECT_EQ(target(attacks.ProcessAttack(10, true)), kNobody) << "he has fallen";
  learn(1, {kBroadShoulders});
  skills.SelectSkill(kBroadShoulders);
  for (u32 chosen : {7u, 10u, 11u}) EXPECT_EQ(target(attacks.ProcessAttack(chosen, true)), kNobody) << "for all around";
}

TEST_F(Helping, TheMouseAimsAsTheSkillWantsIt) {
  struct Case {
    u16 skill;
    u32 chosen, pointed, wanted;
  };
  constexpr u16 kMend = 26, kThreeFeathers = 24;
  monster(8, 50.5f, 49.5f);
  for (auto& c : {Case{kMend, 10, 0, 10}, Case{kMend, 10, 11, 11}, Case{kMend, 7, 0, kNobody}, Case{kMend, kNobody, 7, kNobody},
                  Case{kThreeFeathers, 8, 0, 8}, Case{kThreeFeathers, 8, 7, 7}, Case{kThreeFeathers, 10, 0, 7},
                  Case{kThreeFeathers, kNobody, 10, 7}}) {
    SCOPED_TRACE(str(c.skill, ", chosen ", c.chosen, ", pointed ", c.pointed));
    skills.SelectSkill(c.skill);
    ViewportManager::SetTarget(c.chosen);
    const size_t before = sent(PacketCode::ATTACK);
    attacks.UseSelectedSkill({60.5f, 0, 50.5f}, c.pointed ? ViewportManager::FindUnit(c.pointed) : nullptr);
    EXPECT_EQ(target(sent(PacketCode::ATTACK) > before), c.wanted);
  }
}

TEST_F(Attacks, WhatNeedsNoAimIsUsedWhereverOnePoints) {
  for (u16 skill : {18, 41}) {
    skills.SelectSkill(skill);
    attacks.UseSelectedSkill({90.5f, 0, 50.5f}, nullptr);
    EXPECT_EQ(asked().back().at, Vec2(50.5f, 50.5f));
    EXPECT_NEAR(asked().back().direction, 90, 0.1f) << "the player turns there";
    rest();
  }
  EXPECT_EQ(sent(PacketCode::ATTACK), 2u);
}

TEST_F(Attacks, ADashEndsWhereOneCanStand) {
  WorldManager::UpdateAttribute(53, 50, TileType::Hole, true);
  monster(8, 54.5f, 50.5f);
  skills.SelectSkill(19);
  ASSERT_TRUE(attacks.ProcessAttack(8, true));
  ASSERT_EQ(sent(PacketCode::POSITION), 1u);
  InPacket step(0, received(PacketCode::POSITION)[0]);
  step.Skip(4);
  EXPECT_NEAR(step.GetFloat(), 52.5f, 0.01f);
}

TEST_F(Attacks, WhatIsDoneOnceIsSoonOverInTheSaddle) {
  constexpr u16 kSteed = 13 * 512 + 2;
  me().SetMountId(kSteed);
  me().LoadMount();
  frames(20);
  ASSERT_TRUE(me().IsMount());
  auto lasts = [&] {
    const f64 from = Time::now();
    EXPECT_TRUE(me().IsNonLoopAnimation());
    rest();
    return Time::now() - from;
  };
  skills.SelectSkill(18);
  ASSERT_TRUE(attacks.ProcessAttack(ViewportManager::kNone, true));
  EXPECT_LT(lasts(), 1.5);
  me().PlayInterrupt();
  EXPECT_LT(lasts(), 1.5);
}

TEST_F(Attacks, AWeaponThatFlewIsBackWithTheNextBlow) {
  auto& tam = player(10, 51.5f, 50.5f);
  game("EQUIPMENT_ITEM_UPDATE u32 10 bool false u8 0 u16 3 u8 0");
  frames(5);
  auto holdsItIn = [&](i32 skill) {
    game(str("ATTACK u32 10 u8 1 u16 ", skill, " u32 7 f32 52.5 50.5 0 i32 0"));
    frames(5);
    return tam.GetEquipment(0)->object->active();
  };
  EXPECT_FALSE(holdsItIn(41));
  EXPECT_TRUE(holdsItIn(19)) << "it may begin before the last one is over";
}

TEST_F(Attacks, OnesOwnCreatureIsNoFoe) {
  for (u32 master : {myIndex(), 12u}) {
    game(str("VIEWPORT_CREATURE u32 7 f32 51.5 50.5 0 u8 100 i16 5 f32 1 u8 0 u16 1 u8 2 1 u32 ", master,
             " str Ilse u8 0 f32 3 u8 255 f32 0 0 0 u8 255 255"));
    EXPECT_EQ(attacks.IsFoe(*ViewportManager::FindUnit(7)), master != myIndex());
  }
}

TEST_F(Attacks, ChoosesTheNearestAndKeepsIt) {
  monster(8, 55.5f, 50.5f);
  monster(7, 52.5f, 50.5f);
  EXPECT_TRUE(attacks.UpdateAutoTarget(0));
  EXPECT_EQ(ViewportManager::Target(), 7u);
  monster(9, 51.5f, 50.5f);
  EXPECT_TRUE(attacks.UpdateAutoTarget(0));
  EXPECT_EQ(ViewportManager::Target(), 7u);
  game("DIE u32 7");
  EXPECT_TRUE(attacks.UpdateAutoTarget(0));
  EXPECT_EQ(ViewportManager::Target(), 9u);
}

TEST_F(Attacks, NeedsArrowsForABow) {
  monster(7, 51.5f, 50.5f);
  auto bow = std::make_shared<Item>(Item::Get(4, 0));
  WardrobeManager::Instance()->AddItem(0, bow);
  i32 lines = 0;
  the<ChatManager>().OnAddEventMessage.on(&owner, [&](const std::string&, Color) { ++lines; });
  for (int i = 0; i < 60; ++i) {  // as who hunts or follows does
    EXPECT_FALSE(attacks.ProcessAttack(7, false));
    frames(1);
  }
  EXPECT_EQ(lines, 1);
  WardrobeManager::Instance()->AddItem(1, std::make_shared<Item>(Item::Get(4, 15)));
  EXPECT_TRUE(attacks.ProcessAttack(7, false));
}

TEST_F(Attacks, TakesArrowsAgainWhenNoAnswerCanCome) {
  const Bytes arrowsIntoTheHand{1, 5, 0, 1};
  testAnswers(PacketCode::STORAGE_ITEM_MOVE);
  WardrobeManager::Instance()->AddItem(0, std::make_shared<Item>(Item::Get(4, 0)));
  InventoryManager::Instance()->AddItem(5, std::make_shared<Item>(Item::Get(4, 15)));
  auto asked = [&] { return sent(PacketCode::STORAGE_ITEM_MOVE); };
  attacks.ReloadArrowBolt();
  attacks.ReloadArrowBolt();
  EXPECT_EQ(asked(), 1u) << "they are on their way";
  NetworkManager::Get().OnDisconnect.raise();
  attacks.ReloadArrowBolt();
  EXPECT_EQ(asked(), 2u);
  EXPECT_EQ(received(PacketCode::STORAGE_ITEM_MOVE).back(), arrowsIntoTheHand);
}
