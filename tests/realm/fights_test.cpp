#include "realm/fights.h"
#include "character/buffs.h"
#include "character/character_manager.h"
#include "items/item_kind.h"
#include "realm/items.h"
#include "realm/realm.h"
#include "realm/world.h"
#include "tests/units/fixture.h"
#include "units/loot_manager.h"
#include "units/world_player.h"

using enum PacketCode;

struct Fights : WorldTest {
  u32 beastOf(i32 level) {  // the first one of at least that level
    auto& all = realm.tables.inhabitants;
    return u32(std::ranges::find_if(all, [&](auto& i) { return i.speed > 0 && i.level >= level; }) - all.begin());
  }
  void play(RealmCharacter& c, u32 besides) {
    auto& i = realm.tables.inhabitants[besides];
    c.x = i.x + 1, c.z = i.z;
    OutPacket(CHARACTER_SELECT).AddUInt32(c.id).Send();
    OutPacket(LOADED_WORLD_SCENE).Send();
    sent(CHARACTER_SELECT);
  }
  RealmCharacter& newcomer(u8 classId) {
    account.characters.push_back({.id = u32(900 + classId), .classId = u8(classId << 4), .name = "Wren"});
    equip(realm.tables, account.characters.back());
    return account.characters.back();
  }
  void strike(const RealmCharacter& c, u32 beast, u16 skill = 0) {
    OutPacket attack(ATTACK);
    attack.AddUInt32(0).AddUInt32(kFirstInhabitant + beast).AddBool(skill).AddUInt16(skill);
    attack.AddFloat(c.x).AddFloat(c.z).AddFloat(0).Send();
    sent(ATTACK);
    pass(0.5);
  }
};

TEST_F(Fights, ABeastDiesAndComesBack) {
  auto& strong = account.characters[0];
  const u32 first = beastOf(1);
  play(strong, first);
  auto& beast = realm.state.beasts[first];
  for (int i = 0; i < 20 && beast.life > 0; ++i) strike(strong, first);
  EXPECT_EQ(beast.life, 0);
  EXPECT_GT(strong.experience, 0);
  pass(10);
  EXPECT_EQ(beast.life, beast.mostLife);
}

TEST_F(Fights, WhoIsHitStrikesBack) {
  auto& weak = account.characters[3];
  const u32 first = beastOf(1);
  play(weak, first);
  const i32 before = weak.powers[0];
  ASSERT_GT(before, 0);
  auto& beast = realm.state.beasts[first];
  beast.life = beast.mostLife = 100'000;
  for (int i = 0; i < 20 && beast.life == beast.mostLife; ++i) strike(weak, first);
  i32 least = before;
  for (int i = 0; i < 20; ++i) pass(0.5), least = std::min(least, weak.powers[0]);
  EXPECT_LT(least, before);
}

TEST_F(Fights, WhatABeastLeavesIsWornByWhoFoundIt) {
  addGround(realm);  // answers in place of the fixture
  for (u8 classId : {1, 6, 12}) {
    SCOPED_TRACE(int(classId));
    auto& c = newcomer(classId);
    const u32 first = beastOf(1);
    play(c, first);
    auto& beast = realm.state.beasts[first];
    const size_t lay = realm.state.lying.size();
    beast.life = 1;
    for (int i = 0; i < 20 && beast.life > 0; ++i) strike(c, first);
    ASSERT_EQ(realm.state.lying.size(), lay + 1);
    const auto [index, found] = *realm.state.lying.rbegin();
    OutPacket(ITEM_LOOT).AddUInt32(index).Send();
    sent(ITEM_LOOT);
    auto at = std::ranges::find_if(c.bag, [&](auto& in) { return in.second.id == found.item.id; });
    ASSERT_NE(at, c.bag.end());
    const u8 slot = u8(realm.tables.item(found.item.id)->slot);
    OutPacket(STORAGE_ITEM_MOVE).AddUInt8(1).AddUInt8(at->first).AddUInt8(0).AddUInt8(slot).Send();
    sent(STORAGE_ITEM_MOVE);
    EXPECT_EQ(c.worn[slot].id, found.item.id);
  }
}

TEST_F(Fights, WhoeverIsCarriedHomeLeavesBehindWhatLiesThere) {
  auto& c = account.characters[0];
  play(c, beastOf(10));
  const auto& peer = *std::ranges::find_if(realm.peers, [](auto& p) { return p->game && p->character; });
  const f32 there = c.x;
  layDown(*peer, {.id = 7183}, 10, c.x, c.z);
  pass(0.1);
  ASSERT_EQ(the<LootManager>().GetLootAmount(), 1u);
  const u32 found = the<LootManager>().ItemList.begin()->first;
  fellPlayer(*peer, "Ram");
  while (c.x == there) pass(0.05);
  OutPacket(WORLD_LOADED).Send();
  sent(WORLD_LOADED);
  pass(2);
  EXPECT_FALSE(the<LootManager>().IsLoot(found));
}

TEST_F(Fights, LevelsBringPointsAndLessons) {
  auto& c = newcomer(0);
  const u32 first = beastOf(1);
  play(c, first);
  c.level = 9, c.experience = 9 * 10 * 11 - 1, c.gold = 5000;
  auto& beast = realm.state.beasts[first];
  beast.life = 1;
  for (int i = 0; i < 20 && beast.life > 0; ++i) strike(c, first);
  EXPECT_EQ(std::tuple(c.level, c.points), std::tuple(10, 5));
  constexpr u16 kLooseWicks = 9;
  OutPacket(SKILL_LEARN).AddUInt16(kLooseWicks).Send();
  sent(SKILL_LEARN);
  EXPECT_TRUE(knows(c, *realm.tables.skill(kLooseWicks)));
  EXPECT_LT(c.gold, 5000);
  EXPECT_NE(std::ranges::find(c.binds, kLooseWicks), c.binds.end());  // on a free button
}

TEST_F(Fights, HelpIsForWhomItWasMeant) {
  constexpr u16 kWillowWard = 27, kWard = 2, kMend = 26;
  constexpr u32 kFriend = kFirstNeighbour + 2;
  auto& c = account.characters[2];
  c.effects.clear();
  play(c, beastOf(1));
  settle();
  auto* whom = ViewportManager::FindPlayer(kFriend);
  ASSERT_TRUE(whom);
  whom->UpdateHP(40);
  for (u16 skill : {kWillowWard, kMend}) strike(c, kFriend - kFirstInhabitant, skill);
  EXPECT_TRUE(whom->HasBuff(kWard));
  EXPECT_EQ(whom->HP, 100);
  EXPECT_FALSE(the<PlayerBuffs>().HasBuff(kWard));
  strike(c, beastOf(1), kWillowWard);
  EXPECT_TRUE(the<PlayerBuffs>().HasBuff(kWard));
}

TEST_F(Fights, WhatWeakensIsForFoes) {
  constexpr u16 kSleepWell = 219, kSleep = 72;
  auto& c = newcomer(5);
  c.level = 99, c.ranks[kSleepWell] = 1;
  const u32 first = beastOf(1);
  play(c, first);
  restore(*realm.peers.back());
  settle();
  ASSERT_TRUE(knows(c, *realm.tables.skill(kSleepWell)));
  strike(c, first, kSleepWell);
  auto* beast = ViewportManager::FindUnit(kFirstInhabitant + first);
  ASSERT_TRUE(beast);
  EXPECT_TRUE(beast->HasBuff(kSleep));
  EXPECT_FALSE(the<PlayerBuffs>().HasBuff(kSleep));
}

TEST_F(Fights, AStepThroughLightEndsWhereItLeads) {
  auto& c = account.characters[1];
  play(c, beastOf(1));
  stand(c.x, c.z);
  the<UserManager>().Index = account.unitIndex();
  ViewportManager::CreateMe();
  const Vec2 before{c.x, c.z};
  strike(c, beastOf(1), 6);
  EXPECT_TRUE(the<CharacterManager>().IsTeleporting);
  pass(1);
  EXPECT_FALSE(the<CharacterManager>().IsTeleporting);
  EXPECT_GT(distance(before, Vec2(c.x, c.z)), 1);
  const Vec3 shown = ViewportManager::GetPlayerMine()->Position();
  EXPECT_NEAR(distance(Vec2(shown.x, shown.z), Vec2(c.x, c.z)), 0, 0.1f);
}

TEST_F(Fights, StepsFromBeforeAJourneyCountNoMore) {
  auto& c = account.characters[0];
  play(c, beastOf(1));
  auto walk = [&](i64 since, f32 x) {
    OutPacket step(WALK);
    step.AddInt64(since).AddInt32(1).AddUInt32(0).AddFloat(5).AddUInt8(1).AddInt32(1).AddFloat(x).AddFloat(c.z).Send();
    sent(WALK);
  };
  Peer& peer = *realm.peers.back();
  const i64 before = peer.places;
  walk(before, c.x + 1);
  arrive(peer, c.world, 128, 120);
  walk(before, 90);
  EXPECT_EQ(c.x, 128);
  walk(before + 1, 129);
  EXPECT_EQ(c.x, 129);
}

TEST(Tables, EveryTradeHasAWeaponAndASkillToBeginWithAndGearForTenLevelsEach) {
  const RealmTables tables;
  for (u8 classByte = 0; classByte < 14 << 4; classByte = u8(classByte + 16)) {
    SCOPED_TRACE(classByte >> 4);
    RealmCharacter c{.classId = classByte};
    equip(tables, c);
    ASSERT_TRUE(c.worn.contains(0));
    EXPECT_TRUE(tables.item(c.worn[0].id)->isFor(classByte, 1));
    EXPECT_TRUE(std::ranges::any_of(tables.skills, [&](auto& s) {
      return s.isOf(classByte) && knows(c, s) && s.kind == SkillFacts::kAttack && s.damage > 0;
    }));
    for (i32 level : {10, 20, 30}) {
      auto gear = tables.gearFor(classByte, level);
      EXPECT_TRUE(std::ranges::any_of(gear, [&](auto* g) { return g->slot == 0 && g->level == level; })) << level;
      EXPECT_GE(std::ranges::count_if(gear, [&](auto* g) { return g->slot > 1 && g->level == level; }), 4) << level;
    }
  }
}
