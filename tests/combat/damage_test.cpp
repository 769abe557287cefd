#include "combat/attack_manager.h"
#include "combat/damage_numbers.h"
#include "data/utilities.h"
#include "tests/units/in_world.h"

struct Damage : InWorldTest {
  DamageClassic& numbers = make<DamageClassic>("damage-numbers");
  Damage() {
    enter(0, 50.5f, 50.5f);
    monster(7, 52.5f, 50.5f);
  }
  std::vector<DamageComponent*> shown() {
    std::vector<DamageComponent*> all;
    for (auto* d : the<Scenes>().all<DamageComponent>())
      if (d->object->activeInHierarchy()) all.push_back(d);
    return all;
  }
  static std::vector<i32> digits(const DamageComponent& d) {  // the last one first
    Material& m = *d._quadRenderer->own();
    Vec4 a = m.get<Vec4>(ShaderProperty::NumberA), b = m.get<Vec4>(ShaderProperty::NumberB);
    std::vector<i32> all;
    for (f32 v : {a.x, a.y, a.z, a.w, b.x, b.y, b.z, b.w}) all.push_back(i32(v));
    std::erase(all, -1);
    return all;
  }
};

TEST_F(Damage, FloatsUpAsDigitsAndGoesBackToItsPool) {
  game("DAMAGE u32 7 i32 1234 0 u32 0");
  auto all = shown();
  ASSERT_EQ(all.size(), 1u);
  EXPECT_EQ(digits(*all[0]), (std::vector<i32>{4, 3, 2, 1}));
  f32 from = all[0]->object->position().y;
  frames(5, 0.1);
  EXPECT_NEAR(all[0]->object->position().y, from + 1, 0.25f);
  frames(6, 0.1);
  EXPECT_TRUE(shown().empty());
  game("DAMAGE u32 7 i32 5 0 u32 0");
  EXPECT_EQ(shown(), all) << "the same object again";
  EXPECT_EQ(digits(*all[0]), (std::vector<i32>{5}));
}

TEST_F(Damage, TellsShieldAndLifeOfTheLocalPlayer) {
  std::vector<i32> told;
  the<AttackManager>().OnDamageReceive.on(&owner, [&](i32 kind) { told.push_back(kind); });
  the<AttackManager>().DisplayDamageEnemies = false;
  game("DAMAGE u32 7 i32 50 0 u32 3");
  EXPECT_TRUE(shown().empty());
  game(str("DAMAGE u32 ", myIndex(), " i32 50 20 u32 3"));
  auto all = shown();
  ASSERT_EQ(all.size(), 2u);
  EXPECT_EQ(digits(*all[0]), (std::vector<i32>{0, 5}));
  EXPECT_EQ(digits(*all[1]), (std::vector<i32>{0, 2}));
  EXPECT_EQ(told, (std::vector<i32>{0, 1}));
}

TEST_F(Damage, SaysInWordsWhyThereIsNone) {
  struct {
    i32 type;
    const char* word;
  } rows[] = {{0, "Missed"}, {7, "Resisted"}, {8, "Blocked"}, {9, "Parried"}, {10, "Absorbed"}};
  for (auto& r : rows) {
    game(str("DAMAGE u32 7 i32 0 0 u32 ", r.type));
    auto all = shown();
    ASSERT_EQ(all.size(), 1u);
    EXPECT_EQ(all[0]->_text->text, r.word);
    frames(11, 0.1);
  }
}

TEST_F(Damage, KeepsToTheServersNumberOfThem) {
  game("DAMAGE_SETTING i32 3");
  for (int i = 1; i <= 5; ++i) game(str("DAMAGE u32 7 i32 ", i, " 0 u32 0"));
  EXPECT_EQ(shown().size(), 3u);
  game("DAMAGE_SETTING i32 2000000000");
  EXPECT_LE(PoolManager::Exist("DamageClassic")->Count(), 600u);
  game("DAMAGE_SETTING i32 -1");
  for (int i = 1; i <= 5; ++i) game(str("DAMAGE u32 7 i32 ", i, " 0 u32 0"));
  EXPECT_EQ(shown().size(), 8u) << "no limit";
}
