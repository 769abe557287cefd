#include "character/character_manager.h"
#include "combat/skill_manager.h"
#include "combat/skill_rules.h"
#include "data/database.h"
#include "items/item.h"
#include "tests/units/fixture.h"

struct SkillBook : WorldTest {
  SkillManager& skills = the<SkillManager>();
  static std::string skill(u16 id, bool learned = true, i32 level = 1, i32 weapons = 0, i32 mount = 0) {
    return str(" u16 ", id, " u8 ", i32(learned), " ", level, " 0 i32 0 u8 ", weapons, " ", mount);
  }
  void character(u8 classId, i32 level, const std::string& stats) {
    constexpr u8 kLastStep = 4;
    the<CharacterManager>().SetClass(u8(classId << 4 | kLastStep));
    the<CharacterManager>().UpdateLevel(level);
    game("CHARACTER_POINTS i32 0 " + stats + " 0 0 0 0 0");
  }
  std::vector<u16> binds() const { return {skills.GetBinds().begin(), skills.GetBinds().end()}; }
};

TEST_F(SkillBook, ListsLearnedSkillsFirst) {
  game("SKILLS" + skill(52) + skill(24, false) + skill(26));
  std::vector<i32> order;
  for (auto& s : skills.GetSortedList()) order.push_back(s.Id);
  EXPECT_EQ(order, (std::vector<i32>{26, 52, 24}));
  game("SKILL_UPDATE u16 24 u8 3 0 i32 7 u8 5 0");
  EXPECT_TRUE(skills.GetSkill(24)->Learned);
  EXPECT_EQ(skills.GetSkill(24)->EquipmentRequirement, 5);
  game("SKILL_UPDATE u16 24 u8 255");
  EXPECT_EQ(skills.GetSkill(24), nullptr);
}

TEST_F(SkillBook, BindsASkillOnceAndTellsTheServerAll) {
  constexpr u16 o = SkillManager::kNone;
  game("SKILL_BIND u16 1 2 65535 65535 65535 65535 65535 5 65535 65535");
  skills.BindSkill(3, 5);
  EXPECT_EQ(binds(), (std::vector<u16>{1, 2, o, 5, o, o, o, o, o, o}));
  skills.BindSkill(3, 5);
  skills.BindSkill(10, 6);
  skills.BindSkill(-1, 6);
  ASSERT_EQ(sent(PacketCode::SKILL_BIND), 1u);
  Bytes all = received(PacketCode::SKILL_BIND)[0];
  ASSERT_EQ(all.size(), 20u);
  EXPECT_EQ(all[6], 5);
  EXPECT_EQ(all[14], 0xFF);
  for (u16 known : {1, 5, 9, 10, 11, 12, 13, 14, 15}) skills.AddSkill({.Id = known});
  skills.BindSkill(9);  // 2 is bound, but the character does not have it now
  EXPECT_EQ(binds(), (std::vector<u16>{1, 2, 9, 5, o, o, o, o, o, o}));
  for (u16 more : {10, 11, 12, 13, 14, 15, 16}) skills.BindSkill(more);
  EXPECT_EQ(binds(), (std::vector<u16>{1, 16, 9, 5, 10, 11, 12, 13, 14, 15}));
}

TEST_F(SkillBook, NamesTheFirstThingThatIsMissing) {
  using enum SkillManager::Requirement;
  for (i32 power : {1, 3}) game(str("CHARACTER_POWERS u8 ", power, " i32 5000 5000"));
  game("SKILLS" + skill(24) + skill(42) + skill(2014) + skill(9999));
  struct {
    u8 classId;
    i32 level;
    const char* stats;
    u16 skill;
    SkillManager::Requirement result;
  } rows[] = {
      {2, 50, "10 10 10 10 0", 24, STAT},        {2, 9, "10 20 10 10 0", 24, LEVEL},  {1, 50, "10 20 10 10 0", 24, CLASS},
      {2, 50, "10 20 10 10 0", 24, OK},          {2, 50, "10 20 10 10 0", 26, ERROR}, {2, 50, "10 20 10 10 0", 9999, ERROR},
      {13, 200, "500 0 0 0 0", 2014, EQUIPMENT},
  };
  for (auto& r : rows) {
    character(r.classId, r.level, r.stats);
    EXPECT_EQ(skills.IsRequiredStat(r.skill, false), r.result) << r.skill << " at level " << r.level;
  }
  EXPECT_EQ(skills.IsRequiredStat(2014, true), OK) << "weapons don't count";
}

TEST_F(SkillBook, FitsWeaponsAndMountsByTheirRules) {
  WeaponsInHand bow{.id = Item::Get(4, 0), .twoHand = true, .right = {ItemKind2::BOW, 0}, .left = {}};
  WeaponsInHand swords{.id = 3, .right = {2, 0}, .left = {2, 0}}, none;
  struct {
    u8 rule;
    bool bow, swords, none;
  } rows[] = {{0, true, true, true},    {2, false, true, false},   {3, false, true, false}, {5, true, false, false},
              {51, false, true, false}, {52, false, false, false}, {13, true, true, true}};
  for (auto& r : rows) {
    EXPECT_EQ(SkillRules::FitsWeapons(r.rule, 1, bow), r.bow) << i32(r.rule);
    EXPECT_EQ(SkillRules::FitsWeapons(r.rule, 1, swords), r.swords) << i32(r.rule);
    EXPECT_EQ(SkillRules::FitsWeapons(r.rule, 1, none), r.none) << i32(r.rule);
  }
  EXPECT_FALSE(bow.HasAmmunition());
  bow.left.kind = ItemKind2::BOLT;
  EXPECT_FALSE(bow.HasAmmunition());
  bow.left.kind = ItemKind2::QUIVER;
  EXPECT_TRUE(bow.HasAmmunition());
  EXPECT_TRUE(SkillRules::FitsMount(5, 0xFFFF));
  EXPECT_FALSE(SkillRules::FitsMount(5, Item::Get(13, 2)));
  EXPECT_TRUE(SkillRules::FitsMount(1, Item::Get(13, 2)));
  EXPECT_FALSE(SkillRules::FitsMount(4, 0xFFFF));

  constexpr i32 kNobodys = 2;
  the<ViewportManager>().HandleMountDisplay(kNobodys);
  stand(10, 10);
  game(str("MOUNT_VIEWPORT u32 1 u16 ", Item::Get(13, 2)));
  EXPECT_EQ(UserManager::GetMountID(), Item::Get(13, 2)) << "who rides a hidden one has lost its skills";
}

TEST_F(SkillBook, CoolsDownUntilTheTimeIsOverOrAnotherSceneComes) {
  game("SKILLS" + skill(24));
  std::vector<i32> told;
  skills.OnSkillCooldown.on(&owner, [&](u16 id) { told.push_back(id); });
  skills.SetSkillCooldown(24);  // 0.6 seconds by the table
  EXPECT_TRUE(skills.IsSkillCooldown(24));
  frames(1, 0.7);
  EXPECT_FALSE(skills.IsSkillCooldown(24));
  game("SKILL_CD u16 24 f32 30");
  EXPECT_NEAR(skills.GetSkillCooldown(24)->RemainTime(), 30, 0.01);
  game("SKILL_CD u16 24 f32 0");
  EXPECT_FALSE(skills.IsSkillCooldown(24));
  skills.SetSkillCooldown(26, 5);
  SceneLoader::OnLoadScene().raise(SceneLoader::kGameplay);
  EXPECT_FALSE(skills.IsSkillCooldown(26));
  EXPECT_EQ(skills.GetSkillCount(), 0);
  EXPECT_EQ(told, (std::vector<i32>{24, 24, 24, 26}));
}

TEST_F(SkillBook, ReachesFartherAndCoolsFasterWithPointsInTheTree) {
  auto cooldown = [](u16 id, f32 usual) {
    Database::SkillInfo s;
    s.ID = id, s.Cooldown = usual;
    return SkillRules::GetCooldown(s);
  };
  struct {
    i32 points;
    f32 becomes, byLevel, never;
    i32 reach;
  } rows[] = {{0, 10, 10, 1, 2}, {2, 3, 8, 0, 4}};
  for (auto& r : rows) {
    std::string tree = "SKILL_TREE_LIST";
    for (i32 entry : {336, 346, 766}) tree += str(" u8 1 0 1 20 0 u16 0 0 ", entry, " 1 u8 ", r.points);
    game(tree);
    EXPECT_EQ(cooldown(344, 10), r.becomes) << r.points;
    EXPECT_EQ(cooldown(286, 10), r.byLevel) << r.points;
    EXPECT_EQ(cooldown(286, 1), r.never) << r.points;
    EXPECT_EQ(cooldown(24, 10), 10);
    EXPECT_EQ(skills.GetSkillDistance(43), r.reach) << r.points;
  }
}
