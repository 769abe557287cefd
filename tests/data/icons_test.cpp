#include "assets/asset_manager.h"
#include "engine/render/sprite.h"
#include "tests/bundles.h"
#include "tests/data/data_fixture.h"

namespace {
struct IconsTest : DataTest {
  static sv nameOf(const Ref<Sprite>& s) { return s ? sv(s->name) : "none"; }
};

TEST_F(IconsTest, EverythingGetsAPicture) {
  auto row = [](int columns, std::initializer_list<std::pair<int, sv>> cells) {
    std::vector<std::string> all(size_t(columns), "0");
    for (auto& [at, text] : cells) all[size_t(at)] = text;
    std::string line;
    for (auto& c : all) line += c + "\t";
    return line + "\n";
  };
  auto item = [&](sv index, sv file, sv kind2 = "0") { return row(60, {{0, "2"}, {1, index}, {2, file}, {6, kind2}}); };
  files["database/Item"] = item("1", "Blade") + item("2", "Blade") + item("3", "Ring", "43") + item("4", "Cape");
  files["database/Skill"] = row(80, {{0, "5"}, {16, "9"}}) + row(80, {{0, "9"}}) + row(80, {{0, "11"}});
  AssetManager::AddAssetBundle("icons", makeBundle({}, {"ERROR"}));
  AssetManager::AddAssetBundle("icon_item_2", makeBundle({}, {"Item_2_1", "Item_2_3", "Item_2_3_2"}, "ItemsAtlas_2"));
  AssetManager::AddAssetBundle("icon_skill", makeBundle({}, {"5", "9"}, "SkillsAtlas"));
  DatabaseManager::Load();
  EXPECT_TRUE(damaged.empty());

  std::string items, skills;
  for (auto& i : DatabaseManager::GetItemInfos()) items += str(nameOf(i.Icon), " ");
  EXPECT_EQ(items, "Item_2_1 Item_2_1 Item_2_3 ERROR ");
  auto* ring = DatabaseManager::GetItemInfo(2 * 512 + 3);
  EXPECT_TRUE(ring->GetElementalIcon(2));
  EXPECT_FALSE(ring->GetElementalIcon(1) || ring->GetElementalIcon(6));
  for (i32 id : {5, 9, 11}) skills += str(nameOf(DatabaseManager::GetSkillInfo(id)->Icon), " ");
  EXPECT_EQ(skills, "9 9 ERROR ");
  EXPECT_FALSE(AssetManager::HasAssetBundle("icon_skill"));
}
}  // namespace
