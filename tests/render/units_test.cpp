// Units as the bundles describe them: a skeleton, parts that it moves, gear in its sockets, creatures with bones of their own.
#include "assets/asset_manager.h"
#include "client/start.h"
#include "engine/animation/animator.h"
#include "tests/render/stage.h"

TEST_F(Stage, UnitsArePutTogetherFromTheirModels) {
  setenv("BUNDLES", PACKED, 1);
  openBuiltIn();
  auto model = [](sv bundle, sv name, SceneObject* parent) -> SceneObject* {
    if (!AssetManager::HasAssetBundle(bundle))
      AssetManager::AddAssetBundle(bundle, Bundle::open(std::filesystem::path(PACKED) / "content" / bundle));
    SceneObject* o = AssetManager::LoadObjectAsset(bundle, "", name);
    if (!o) throw std::runtime_error(std::string(name));
    o->setParent(parent);
    o->setActive(true);
    return o;
  };
  add<MeshRenderer>()->mesh = floor(3, colorOf(0x66805AFF));
  auto* unit = object("unit");
  unit->setPosition({-0.5f, 0, -0.5f});
  unit->setRotation(euler(150, 0, 0));
  auto* player = model("player", "player", unit);
  for (sv part : {"Helm", "Armor", "Pant", "Glove", "Boot"}) model("new_character_0", str("Base_", part, "_Male_0"), unit);
  std::vector<SkinnedRenderer*> parts;
  unit->all(parts);
  for (auto* part : parts) part->follow(player->get<Animator>());
  auto* blade = object("blade", player->find("HandRight"));
  blade->setLocalRotation(euler(0, 90, 0));
  blade->add<MeshRenderer>()->mesh = Mesh::find("FerrymansBlade");
  player->get<Animator>()->restart(stateHash("Unk7"));
  auto* beast = model("monster0", "Monster3", object());
  beast->setPosition({0.7f, 0, 0.7f});
  beast->setRotation(euler(200, 0, 0));
  EXPECT_EQ(beast->get<Animator>()->current(), stateHash("Idle01"));
  expect("units");
}
