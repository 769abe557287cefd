#include "assets/asset_manager.h"

#include "assets/asset_loader.h"
#include "engine/render/sprite.h"
#include "tests/bundles.h"
#include "tests/fixture.h"

namespace {
struct AssetTest : ClientTest {
  AssetTest() {
    openContents(makeBundle({{"Player", EntryType::Template, "<o><o id=\"hand\"/></o>"}, {"tree", EntryType::Template, "<o/>"}}),
                 true);
  }
};

TEST_F(AssetTest, ABundleHidesTheBuiltInResources) {
  EXPECT_EQ(AssetManager::LoadTemplate("Player")->name, "Player");
  EXPECT_FALSE(AssetManager::LoadTemplate("Plyer"));
  EXPECT_TRUE(AssetManager::LoadObjectAsset("world", "", "tree", true, true));
  EXPECT_FALSE(AssetManager::LoadObjectAsset("world", "", "tree", true, false));
  EXPECT_FALSE(AssetManager::GetAllAssetBundleScenes("world"));
  AssetManager::AddAssetBundle("world", makeBundle({{"map3", EntryType::Map, "<o/>"}, {"rock", EntryType::Template, "<o/>"}}));
  EXPECT_FALSE(AssetManager::LoadObjectAsset("world", "", "tree", true, true));
  EXPECT_TRUE(AssetManager::LoadObjectAsset("world", "any/", "rock"));
  EXPECT_EQ(AssetManager::GetAllAssetBundleScenes("world"), (std::vector<std::string>{"map3"}));
  EXPECT_TRUE(AssetManager::GetAssetBundle("world")->findTemplate("map3"));
  AssetManager::AddAssetBundle("world", nullptr);  // could not be opened
  EXPECT_TRUE(AssetManager::HasAssetBundle("world"));
  EXPECT_FALSE(AssetManager::LoadObjectAsset("world", "", "rock"));
  EXPECT_TRUE(AssetManager::GetAllAssetBundleScenes("world")->empty());
}

TEST_F(AssetTest, OneAtlasABundle) {
  AssetManager::AddAssetBundle("icon_skill", makeBundle({}, {"7", "8"}, "SkillsAtlas"));
  EXPECT_FALSE(AssetManager::LoadSprite("icon_skill", "Icons/", "Other", "7"));
  Ref<Sprite> s = AssetManager::LoadStorageSkill(7);
  ASSERT_TRUE(s);
  EXPECT_TRUE(AssetManager::LoadSprite("icon_skill", "Icons/", "Other", "8"));  // the atlas is known by now
  EXPECT_FALSE(AssetManager::LoadStorageSkill(9));
  AssetManager::UnloadAssetBundle("icon_skill", false);
  EXPECT_TRUE(s && s->texture);
  EXPECT_FALSE(AssetManager::LoadStorageSkill(7));
  AssetManager::AddAssetBundle("icon_skill", makeBundle({}, {"7"}, "SkillsAtlas"));
  Ref<Sprite> second = AssetManager::LoadStorageSkill(7);
  AssetManager::AddAssetBundle("icon_skill", makeBundle({}, {"7"}, "SkillsAtlas"));
  EXPECT_TRUE(s);
  EXPECT_FALSE(second);
  EXPECT_TRUE(AssetManager::LoadStorageSkill(7));
}

TEST_F(AssetTest, TextsAndTheirLines) {
  AssetManager::AddAssetBundle("database", makeBundle({{"Tips", EntryType::Text, "a\r\nb\n"}, {"Empty", EntryType::Text, ""}}));
  EXPECT_EQ(AssetManager::LoadText("database", "", "Tips"), (std::vector<std::string>{"a\r", "b", ""}));
  EXPECT_FALSE(AssetManager::LoadText("database", "", "Empty"));
  EXPECT_EQ(AssetManager::LoadTextAsset("database", "", "Nothing"), "");
}

struct LoaderTest : AssetTest {
  LoaderTest() { AssetManager::AddAssetBundle("effect", makeBundle({{"spark", EntryType::Template, "<o/>"}})); }
  void ask(std::shared_ptr<AsyncData> data = {}, sv asset = "spark") {
    RCManagerAsync::LoadObjectAsset("effect", "Effect/", asset,
                                    AssetCallback([this](SceneObject* o, AsyncData*) { came.push_back(o); }), data);
  }
  std::vector<SceneObject*> came;
};

TEST_F(LoaderTest, SoManyAFrameInOrder) {
  ask();  // no loader yet
  EXPECT_EQ(came, (std::vector<SceneObject*>{nullptr}));
  auto* loader = object()->add<AssetLoader>();
  ask({}, "");
  EXPECT_EQ(came.size(), 2u);
  for (int i = 0; i < 33; ++i) ask({}, i == 1 ? "nothing" : "spark");
  EXPECT_EQ(came.size(), 2u);
  frames(1);
  EXPECT_EQ(came.size(), 34u);
  EXPECT_TRUE(came[2] && !came[3] && came[4]);
  loader->setEnabled(false);
  frames(2);
  EXPECT_EQ(came.size(), 34u);
  loader->setEnabled(true);
  EXPECT_EQ(came.size(), 35u);
}

TEST_F(LoaderTest, PlacesWhatCameAndServesIdleOnesAtOnce) {
  object()->add<AssetLoader>();
  auto* hand = object("hand");
  hand->setPosition({10, 0, 0});
  auto data = std::make_shared<AsyncData>();
  data->Position = {1, 2, 3};
  data->Scale = {2, 0, 2};
  data->Parent = hand;
  ask(data), ask(data);
  frames(1);
  ASSERT_EQ(came.size(), 2u);
  EXPECT_EQ(came[0]->parent(), hand);
  EXPECT_EQ(came[0]->position(), (Vec3{11, 2, 3}));
  EXPECT_EQ(came[0]->localScale(), (Vec3{1, 1, 1}));
  EXPECT_EQ(PoolManager::Exist("Effect/spark")->Count(), 2u);
  PoolManager::Despawn(came[1]);
  data->Follow = true;
  ask(data);
  ASSERT_EQ(came.size(), 3u);
  EXPECT_EQ(came[2], came[1]);
  EXPECT_EQ(came[2]->position(), hand->position());
}

struct Wearer : Component {
  int arrivals = 0, none = 0;
  void OnWeapon(SceneObject* o, AsyncData*) { ++(o ? arrivals : none); }
};
COMPONENT(Wearer, Component)

// A unit may die, and its parked object serve somebody else, while its weapon is still on the way.
TEST_F(LoaderTest, WhatIsForAnEarlierLifeNeverArrives) {
  object()->add<AssetLoader>();
  auto* source = object("unit");
  source->setActive(false);
  source->add<Wearer>();
  PoolManager::CreatePool("units", "unit", source);
  auto* unit = PoolManager::Create("unit", source);
  auto* wearer = unit->get<Wearer>();
  auto data = std::make_shared<AsyncData>();
  data->Parent = unit;
  auto weapon = [&] { RCManagerAsync::LoadObjectAsset("effect", "", "spark", {wearer, &Wearer::OnWeapon}, data); };
  weapon();
  ask(data);  // somebody else asked for it: he hears that there is nothing
  PoolManager::Despawn(unit);
  EXPECT_EQ(PoolManager::Create("unit", source), unit);
  frames(1);
  EXPECT_EQ(wearer->arrivals + wearer->none, 0);
  EXPECT_EQ(came, (std::vector<SceneObject*>{nullptr}));
  EXPECT_TRUE(unit->children().empty());
  data->Parent = unit;
  weapon();
  frames(1);
  EXPECT_EQ(wearer->arrivals, 1);
  EXPECT_EQ(unit->children().size(), 1u);
}
}  // namespace
