#include "character/character_manager.h"
#include "combat/attack_manager.h"
#include "combat/skill_manager.h"
#include "data/database.h"
#include "items/inventory.h"
#include "items/wardrobe.h"
#include "net/network_manager.h"
#include "social/chat_manager.h"
#include "tests/units/in_world.h"

struct Attacks : InWorldTest {
  AttackManager& attacks = the<AttackManager>();
  Attacks() {
    realm.on(PacketCode::ATTACK, [](Peer&, InPacket&) {});  // the test answers
    setTile(100, 100, TileType::Safe);
    setTile(60, 52, TileType::NotWalk);
    enter(0, 50.5f, 50.5f);
    me().SetClass(1 << 4);
    me().LoadModel();
    me().PlayIdle();
    frames(5);
    the<CharacterManager>().SetClass(1 << 4);
    the<CharacterManager>().UpdateLevel(300);
    game("CHARACTER_POINTS i32 0 900 900 900 900 900 0 0 0 0 0");
    for (i32 power : {1, 3}) game(str("CHARACTER_POWERS u8 ", power, " i32 5000 5000"));
    game("SKILLS u16 19 u8 1 1 0 i32 0 u8 0 0 u16 18 u8 1 1 0 i32 0 u8 0 0 u16 41 u8 1 1 0 i32 0 u8 0 0");
  }
  InPacket last() {  // what the server was asked at last
    EXPECT_GT(sent(PacketCode::ATTACK), 0u);
    auto all = realm.received(PacketCode::ATTACK);
    return InPacket(u16(PacketCode::ATTACK), all.empty() ? Bytes() : all.back());
  }
  void learn(u8 classId, std::initializer_list<i32> ids) {
    the<CharacterManager>().SetClass(u8(classId << 4));
    std::string list = "SKILLS";
    for (i32 id : ids) list += str(" u16 ", id, " u8 1 1 0 i32 0 u8 0 0");
    game(list);
  }
  void rest() {  // until the blow is over
    for (int i = 0; i < 200 && me().IsNonLoopAnimation(); ++i) frames(1, 0.05);
  }
};

TEST_F(Attacks, StrikesWhoStandsBeside) {
  auto& beast = monster(7, 51.5f, 50.5f);
  ASSERT_TRUE(attacks.ProcessAttack(7, false));
  InPacket p = last();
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
  the<SkillManager>().SelectSkill(19);
  EXPECT_FALSE(attacks.ProcessAttack(9, true)) << "behind a wall";
  the<SkillManager>().SelectSkill(22);
  EXPECT_FALSE(attacks.ProcessAttack(7, true)) << "an unknown skill";
  monster(7, 51.5f, 50.5f).Die();
  EXPECT_FALSE(attacks.ProcessAttack(7, false)) << "a dead one";
  EXPECT_EQ(sent(PacketCode::ATTACK), 0u);
}

TEST_F(Attacks, DashesToTheTargetAndCoolsDown) {
  monster(8, 54.5f, 50.5f);
  the<SkillManager>().SelectSkill(19);
  ASSERT_TRUE(attacks.ProcessAttack(8, true));
  EXPECT_EQ(sent(PacketCode::POSITION), 1u);
  InPacket step(0, realm.received(PacketCode::POSITION)[0]);
  step.Skip(4);
  EXPECT_NEAR(step.GetFloat(), 53.5f, 0.01f);
  EXPECT_TRUE(the<SkillManager>().IsSkillCooldown(19));
}

TEST_F(Attacks, StrikesAllAroundFromWhereItStands) {
  monster(8, 53.5f, 50.5f);
  the<SkillManager>().SelectSkill(41);
  EXPECT_TRUE(attacks.ProcessAttack(8, true));
  constexpr u8 kHurts = 0;
  for (i32 id = 0; id < 3000; ++id)
    if (auto* skill = DatabaseManager::GetSkillInfo(id); skill && skill->SkillType == kHurts)
      EXPECT_GT(skill->Distance, 0) << id << ": one would run onto the foe";
}

TEST_F(Attacks, DefendsItselfWithoutATarget) {
  the<SkillManager>().SelectSkill(18);
  ASSERT_TRUE(attacks.ProcessAttack(ViewportManager::kNone, true));
  InPacket p = last();
  p.Skip(4);
  EXPECT_EQ(p.GetUInt32(), myIndex());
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
    InPacket p = last();
    p.Skip(4);
    const u32 unit = p.GetUInt32();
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
    the<SkillManager>().SelectSkill(c.skill);
    EXPECT_EQ(target(attacks.ProcessAttack(c.chosen, true)), c.helped) << c.chosen;
  }
  learn(1, {kBroadShoulders});
  the<SkillManager>().SelectSkill(kBroadShoulders);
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
    the<SkillManager>().SelectSkill(c.skill);
    ViewportManager::SetTarget(c.chosen);
    const size_t before = sent(PacketCode::ATTACK);
    attacks.UseSelectedSkill({60.5f, 0, 50.5f}, c.pointed ? ViewportManager::FindUnit(c.pointed) : nullptr);
    EXPECT_EQ(target(sent(PacketCode::ATTACK) > before), c.wanted);
  }
}

TEST_F(Attacks, WhatNeedsNoAimIsUsedWhereverOnePoints) {
  for (u16 skill : {18, 41}) {
    the<SkillManager>().SelectSkill(skill);
    attacks.UseSelectedSkill({90.5f, 0, 50.5f}, nullptr);
    InPacket p = last();
    p.Skip(11);
    EXPECT_EQ(p.GetFloat(), 50.5f);
    p.GetFloat();
    EXPECT_NEAR(p.GetFloat(), 90, 0.1f) << "the player turns there";
    rest();
  }
  EXPECT_EQ(sent(PacketCode::ATTACK), 2u);
}

TEST_F(Attacks, ADashEndsWhereOneCanStand) {
  WorldManager::UpdateAttribute(53, 50, TileType::Hole, true);
  monster(8, 54.5f, 50.5f);
  the<SkillManager>().SelectSkill(19);
  ASSERT_TRUE(attacks.ProcessAttack(8, true));
  ASSERT_EQ(sent(PacketCode::POSITION), 1u);
  InPacket step(0, realm.received(PacketCode::POSITION)[0]);
  step.Skip(4);
  EXPECT_NEAR(step.GetFloat(), 52.5f, 0.01f);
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
  realm.on(PacketCode::STORAGE_ITEM_MOVE, [](Peer&, InPacket&) {});
  WardrobeManager::Instance()->AddItem(0, std::make_shared<Item>(Item::Get(4, 0)));
  InventoryManager::Instance()->AddItem(5, std::make_shared<Item>(Item::Get(4, 15)));
  auto asked = [&] { return sent(PacketCode::STORAGE_ITEM_MOVE); };
  attacks.ReloadArrowBolt();
  attacks.ReloadArrowBolt();
  EXPECT_EQ(asked(), 1u) << "they are on their way";
  NetworkManager::Get().OnDisconnect.raise();
  attacks.ReloadArrowBolt();
  EXPECT_EQ(asked(), 2u);
  EXPECT_EQ(realm.received(PacketCode::STORAGE_ITEM_MOVE).back(), arrowsIntoTheHand);
}
