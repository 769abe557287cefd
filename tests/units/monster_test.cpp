#include "data/data_files.h"
#include "tests/fixture.h"
#include "units/monster_manager.h"

struct MonsterTables : ClientTest {
  std::map<std::string, std::string> files;
  std::vector<std::string> damaged;
  MonsterManager& load() {
    the<DataFiles>().read = [this](sv, sv asset) { return files[std::string(asset)]; };
    the<DataFiles>().damaged = [this](sv, sv asset) { damaged.emplace_back(asset); };
    the<MonsterManager>().Init();
    return the<MonsterManager>();
  }
};

TEST_F(MonsterTables, SayHowACreatureLooksAndSounds) {
  files["MonsterModel"] = "6\t5\n8\t3\n";
  files["MonsterScale"] = "6\t2.5\n6\t9\n";
  files["MonsterEffect"] = "6\t1\tHead\t0\t0\t0\n5\t2\tChest\t1\t1\t1\n5\t3\tChest\t0\t0\t0\n";
  files["MonsterEquipment"] = "# who wears what\n229\t3\t8\t2\t37\t1\n";
  files["MonsterSound"] = "5\tIdle\ta\tIdle\tb\tWord\tc\tAttackSpecial\td\t3\tDie\n7\tIdle\n";
  auto& m = load();
  EXPECT_TRUE(damaged.empty());
  EXPECT_EQ(MonsterManager::GetModel(6), 5);
  EXPECT_EQ(MonsterManager::GetModel(7), 7);
  EXPECT_EQ(MonsterManager::GetScale(6), 2.5f);
  EXPECT_EQ(MonsterManager::GetScale(7), 1);
  auto effects = MonsterManager::GetEffects(6, 5);  // its own one, and the model's that all share
  ASSERT_EQ(effects.size(), 2u);
  EXPECT_EQ(effects[1]->Effect, "Effect_2");
  EXPECT_EQ(m.m_MonsterEquipment.at(0).Item, 8 * 512 + 2);
  auto* sound = MonsterManager::GetSoundData(5);
  ASSERT_TRUE(sound);
  EXPECT_EQ(sound->Idle, (std::vector<std::string>{"a", "b"}));
  EXPECT_EQ(sound->SpecialAttack.at(3), "d");
  EXPECT_TRUE(sound->Die.empty());
  EXPECT_FALSE(MonsterManager::GetSoundData(7));
}

TEST_F(MonsterTables, ADamagedOneKeepsWhatCameBeforeAndTheOthers) {
  files["MonsterModel"] = "6\t5\n6\t4\n8\t3\n";
  files["MonsterScale"] = "6\tbig\n";
  files["MonsterEffect"] = "6\t1\tHead\n";
  files["MonsterSound"] = "5\tDie\ta\n";
  load();
  EXPECT_EQ(damaged, (std::vector<std::string>{"MonsterModel", "MonsterScale", "MonsterEffect"}));
  EXPECT_EQ(MonsterManager::GetModel(6), 5);
  EXPECT_EQ(MonsterManager::GetModel(8), 8);
  EXPECT_TRUE(MonsterManager::GetSoundData(5));
}
