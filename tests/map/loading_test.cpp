#include <fstream>

#include "app/bundle_download.h"
#include "app/gameplay_settings.h"
#include "assets/asset_bundle_manager.h"
#include "data/settings.h"
#include "engine/render/particles.h"
#include "engine/render/renderer.h"
#include "map/roofs.h"
#include "map/scene_parts.h"
#include "realm/realm.h"
#include "tests/paths.h"
#include "tests/units/in_world.h"

namespace {
using Texts = std::vector<i32>;

TEST_F(InWorldTest, AWorldIsEnteredStepByStepAndToldOnce) {
  enter(0, 100.5f, 60.5f);
  EXPECT_EQ(texts, (Texts{1807, 1806, 1808, 1810, 1809}));
  EXPECT_EQ(steps, 5);
  EXPECT_EQ(loadingShown, (std::vector{true, false}));
  EXPECT_EQ(safeLoads, 1);
  EXPECT_EQ(sent(PacketCode::LOADED_WORLD_SCENE), 1u);
  ASSERT_TRUE(ViewportManager::GetPlayerMine());
  EXPECT_EQ(me().Position(), (Vec3{100.5f, 0, 60.5f}));
  EXPECT_NEAR(me().Direction(), 90, 0.01f);

  forget();
  me().Die();
  game("RESPAWN u16 0 f32 30.5 40.5 0 i64 8 u16 0");
  arrive();
  EXPECT_EQ(texts, (Texts{1807, 1809})) << "the same map is not loaded again";
  EXPECT_EQ(steps, 6);
  EXPECT_EQ(opened + newMaps + safeLoads, 0);
  EXPECT_TRUE(me().IsLive);
  EXPECT_EQ(me().Position(), (Vec3{30.5f, 0, 40.5f}));
  EXPECT_EQ(sent(PacketCode::LOADED_WORLD_SCENE), 1u);
  EXPECT_EQ(sent(PacketCode::WORLD_LOADED), 1u);

  enter(0, 50, 50);  // after the link was lost
  EXPECT_EQ(sent(PacketCode::LOADED_WORLD_SCENE), 2u);
  EXPECT_EQ(the<UserManager>().MovementSerial, 0);
}

TEST_F(InWorldTest, BehindAMapIsTheColourOfItsFog) {
  light = "<o><MapLight fog=\"#102030\"/></o>";
  Color background;
  the<WorldManager>().OnSetBackgroundColor.on(&owner, [&](Color c) { background = c; });
  enter(11, 50, 50);
  EXPECT_EQ(background, colorOf(0x102030FF));
}

TEST_F(InWorldTest, FiveSubMapsShareOneScene) {
  enter(0, 50, 50);
  monster(9, 52, 50);
  WorldPlayer* before = &me();
  game("WARP u16 125 f32 20 20 0 i64 9 u16 125");
  arrive();
  EXPECT_EQ(WorldManager::World(), 123);
  EXPECT_EQ(WorldManager::ElementalAttribute(), 3);
  EXPECT_EQ(&me(), before);
  EXPECT_FALSE(ViewportManager::FindUnit(9));
  forget();
  game("WARP u16 126 f32 20 20 0 i64 9 u16 126");
  arrive();
  EXPECT_EQ(opened, 0);
  EXPECT_EQ(WorldManager::ElementalAttribute(), 4);
  i32 changes = 0;
  the<WorldEvents>().OnChangeMap.on(&owner, [&](u16) { ++changes; });
  game("RESPAWN u16 126 f32 20 20 0 i64 9 u16 126");
  arrive();
  EXPECT_EQ(changes, 0) << "it is where one was";
  game("WARP u16 123 f32 20 20 0 i64 9 u16 123");
  arrive();
  EXPECT_EQ(WorldManager::ElementalAttribute(), 1);
}

TEST_F(InWorldTest, OnlyOneMapsBundleStaysOpen) {
  enter(0, 50, 50);
  SceneLoader::OnLoadScene().raise(SceneLoader::kCharacterSelect);
  frames(1);
  EXPECT_FALSE(WorldManager::GetMapScene());
  EXPECT_EQ(WorldManager::World(), WorldData::kNoWorld);
  the<UserManager>().World = 2;
  SceneLoader::OnLoadScene().raise(SceneLoader::kGameplay);
  arrive();
  EXPECT_TRUE(AssetManager::HasAssetBundle("world3"));
  EXPECT_FALSE(AssetManager::HasAssetBundle("world1"));
}

TEST_F(InWorldTest, ALoadThatIsBrokenOffLeavesNobodyInTheVoid) {
  enter(0, 50, 50);
  for (int after : {0, 1, 2, 3}) {  // frames into the way to another map
    forget();
    u16 world = u16(after + 2);
    std::string warp = str("WARP u16 ", world, " f32 20 20 0 i64 9 u16 0");
    game(warp);
    frames(after);
    game(warp);
    arrive();
    frames(5);
    EXPECT_EQ(newMaps, 1);
    EXPECT_EQ(WorldManager::World(), world);
    ASSERT_TRUE(WorldManager::GetMapScene()) << after;
    EXPECT_EQ(the<Scenes>().all<MapEditor>(true).size(), 1u);
    EXPECT_FALSE(WorldManager::IsLoading());
  }
}

TEST_F(InWorldTest, WhoeverIsSentOnWhileTheFirstMapLoadsGoesThere) {  // that may take minutes, and what is there may end
  for (sv how : {"WARP", "RESPAWN"}) {
    SceneLoader::OnLoadScene().raise(SceneLoader::kCharacterSelect);
    the<UserManager>().EnterWorldAgain({0, 50, 50, 90, 7, 0});
    ASSERT_FALSE(ViewportManager::GetPlayerMine());
    frames(2);
    forgetReceived();
    game(str(how, " u16 2 f32 20.5 30.5 0 i64 9 u16 2"));
    arrive();
    EXPECT_EQ(WorldManager::World(), 2) << how;
    EXPECT_EQ(me().Position(), (Vec3{20.5f, 0, 30.5f}));
    EXPECT_EQ(sent(PacketCode::LOADED_WORLD_SCENE), 1u);
  }
}

TEST_F(InWorldTest, WithoutAMapNobodyStandsAnywhere) {
  EXPECT_EQ(WorldManager::GetDisplayWorld(), 65536);
  EXPECT_TRUE(WorldManager::IsWall({1, 0, 1}, {1, 0, 1}, true));
  EXPECT_FALSE(WorldManager::IsWalkZone(5, 5, 0) || WorldManager::IsSafeZone(5, 5));
  EXPECT_EQ(WorldManager::GetHeight(5, 6), (Vec3{5, 0, 6}));
  the<WorldLoadingEvents>().OnBeginDownload.off(&owner);  // nothing can be had
  enter(0, 50, 50);
  EXPECT_FALSE(WorldManager::GetMapScene());
  EXPECT_EQ(sent(PacketCode::LOADED_WORLD_SCENE), 1u);
}

TEST_F(InWorldTest, WhatMapsAreLikeFollowsFromTheirNumbers) {
  struct Case {
    u16 world;
    bool snow, swim, fly;
  };
  for (auto& c :
       {Case{2, true, false, false}, Case{7, false, true, false}, Case{10, false, false, true}, Case{0, false, false, false}}) {
    enter(c.world, 5, 5);
    EXPECT_EQ(WorldData::IsSnowFloor(), c.snow) << c.world;
    EXPECT_EQ(WorldData::IsSwimZone(), c.swim) << c.world;
    EXPECT_EQ(WorldData::IsFlyZone(), c.fly) << c.world;
    EXPECT_FALSE(WorldData::IsCastleSiegeSeal(170, 200));
  }
  enter(30, 190.99f, 217.5f);
  EXPECT_TRUE(WorldData::IsCastleSiegeSeal());
  EXPECT_FALSE(WorldData::IsCastleSiegeSeal(191, 200) || WorldData::IsCastleSiegeSeal(170, 218));
  using Folded = std::pair<u16, u8>;
  EXPECT_EQ(WorldData::GetRealMapID(123), Folded(123, 1));
  EXPECT_EQ(WorldData::GetRealMapID(127), Folded(123, 5));
  EXPECT_EQ(WorldData::GetRealMapID(128), Folded(128, 0));
  EXPECT_EQ(WorldData::DistanceFloor({0.9f, 5, 0.9f}, {1.1f, 0, 0.1f}), 1);
  EXPECT_EQ(WorldData::DistanceToInt({0.9f, 5, 0.9f}, {1.1f, 0, 0.1f}), 0);
}

TEST_F(InWorldTest, NineChunksLieAroundWhatTheCameraSees) {
  enter(0, 100.5f, 100.5f);
  auto& map = *WorldManager::GetMapScene();
  auto chunks = [](i32 x1, i32 z1, i32 x2, i32 z2) {
    std::vector<Vec2i> all;
    for (i32 x = x1; x <= x2; ++x)
      for (i32 z = z1; z <= z2; ++z) all.push_back({x, z});
    return all;
  };
  EXPECT_EQ(map.EnabledChunks(), chunks(5, 5, 7, 7));
  WorldManager::ChangeCoordinate(2, 253);
  EXPECT_EQ(map.EnabledChunks(), chunks(0, 14, 1, 15)) << "what the camera looks at lies beyond the edge";
  WorldManager::ChangeCoordinate(3, 3);
  EXPECT_EQ(map.EnabledChunks(), chunks(0, 0, 1, 1));
  WorldManager::ChangeCoordinate(NAN, 1e30f);
  EXPECT_EQ(map.EnabledChunks(), chunks(0, 14, 1, 15));
}

TEST_F(InWorldTest, PropsAreParkedAndUsedAgain) {
  props =
      "prop Object 1 floor\nprop Effect 1 quad\nat Object 1 40.5 0 40.5 90 2\nat Object 1 200.5 0 200.5 0 1\nat Effect 1 41 0 41 "
      "0 1\n";
  enter(0, 40, 40);
  auto shown = [](sv name) {
    std::vector<SceneObject*> all;
    for (auto* r : the<Scenes>().all<MeshRenderer>(false))
      if (r->object->name == name && r->object->activeInHierarchy()) all.push_back(r->object);
    return all;
  };
  ASSERT_EQ(shown("floor").size(), 1u);
  SceneObject* first = shown("floor")[0];
  EXPECT_EQ(first->localScale(), (Vec3{2, 2, 2}));
  WorldManager::ChangeCoordinate(200, 200);
  ASSERT_EQ(shown("floor").size(), 1u);
  EXPECT_EQ(shown("floor")[0], first);
  EXPECT_EQ(first->position(), (Vec3{200.5f, 0, 200.5f}));
  auto& map = *WorldManager::GetMapScene();
  map.SetPropEnabled(MapPropType::Object, false);
  EXPECT_TRUE(shown("floor").empty());
  WorldManager::ChangeCoordinate(40, 40);
  EXPECT_TRUE(shown("floor").empty());
  EXPECT_EQ(shown("quad").size(), 1u);
  map.SetPropEnabled(MapPropType::Object, true);
  EXPECT_EQ(shown("floor").size(), 1u);
  WorldManager::DestroyObjectsInCoordinate(40.1f, 40.9f);
  WorldManager::ChangeCoordinate(200, 200);
  WorldManager::ChangeCoordinate(40, 40);
  EXPECT_TRUE(shown("floor").empty()) << "gone for good";
}

TEST_F(InWorldTest, WhoArrivesBelowARoofIsSeen) {
  props = "prop Object 1 shelter\nat Object 1 50.5 0 50.5 0 1\n";
  enter(2, 100, 100);
  enter(0, 50.5f, 50.5f);
  auto roofs = the<Scenes>().all<AI_Roof>(true);
  ASSERT_EQ(roofs.size(), 1u);
  EXPECT_FALSE(roofs[0]->_renderer->isEnabled());
}

TEST_F(InWorldTest, ThePlayerSaysHowFarThingsAreSeen) {
  props = "prop Object 1 floor\nat Object 1 50.5 0 50.5 0 1\nat Object 1 58.5 0 50.5 0 1\nat Object 1 34.5 0 50.5 0 1\n";
  SettingsManager::UpdateSetting(SettingId::MapObjectDistance, 50);
  enter(0, 50.5f, 50.5f);
  auto shown = [] {
    std::vector<f32> all;
    for (auto* r : the<Scenes>().all<MeshRenderer>(false))
      if (r->object->name == "floor" && r->object->activeInHierarchy()) all.push_back(r->object->position().x);
    std::ranges::sort(all);
    return all;
  };
  auto& distance = the<GameplaySettingsEvents>().OnMapObjectViewDistance;
  using Places = std::vector<f32>;
  EXPECT_EQ(shown(), (Places{50.5f, 58.5f}));
  distance.raise(0);
  EXPECT_EQ(shown(), (Places{50.5f}));
  WorldManager::ChangeCoordinate(56.5f, 50.5f);
  EXPECT_EQ(shown(), (Places{58.5f})) << "they come and go as one walks";
  distance.raise(100);
  EXPECT_EQ(shown(), (Places{34.5f, 50.5f, 58.5f}));
}

// The screen fetches each world from the realm; the player is sent away before it is there.
TEST_F(InWorldTest, AnotherWarpDuringADownloadEndsOnItsMap) {
  enter(0, 50, 50);
  the<WorldLoadingEvents>().OnBeginDownload.off(&owner);
  auto* screen = Template::find("world-loading")->make(scene());
  realm.onHttp("/bundles/", [](const WebRequest& r) -> WebAnswer {
    std::ifstream in(std::filesystem::path(kBundles) / "content" / std::filesystem::path(r.path).filename(), std::ios::binary);
    return {200, {std::istreambuf_iterator<char>(in), {}}, "application/octet-stream"};
  });
  AssetBundleManager::LoadData(realm.httpAddress("/bundles/"), {{"world3", 1, "v"}, {"world8", 1, "v"}});
  for (u16 second : {u16(7), u16(2), u16(2)}) {
    forget();
    game("WARP u16 2 f32 128 120 0 i64 9 u16 2");
    frames(6);
    game(str("WARP u16 ", second, " f32 128 120 0 i64 9 u16 2"));
    ASSERT_TRUE(until([&] { return loaded > 0; })) << second;
    auto* map = WorldManager::GetMapScene();
    ASSERT_TRUE(map) << second;
    EXPECT_EQ(WorldManager::World(), second);
    auto* opened = AssetManager::GetAssetBundle(map->bundle);
    settle();
    EXPECT_EQ(AssetManager::GetAssetBundle(map->bundle), opened) << "it is used";
  }
  forget();
  bool isTold = false;
  game("WARP u16 7 f32 128 120 0 i64 9 u16 2");  // this one was there before, but its copy has gone
  ASSERT_TRUE(until([&] {
    isTold |= screen->find("downloadCanvasGroup")->get<CanvasGroup>()->alpha > 0;
    return loaded > 0;
  }));
  EXPECT_TRUE(isTold);
}

TEST_F(InWorldTest, AMapThatComesDamagedIsFetchedUntilItIsWhole) {
  enter(0, 50, 50);
  the<WorldLoadingEvents>().OnBeginDownload.off(&owner);
  Template::find("world-loading")->make(scene());
  int asked = 0;
  realm.onHttp("/bundles/", [&](const WebRequest& r) -> WebAnswer {
    if (++asked <= 8) return {200, "<html>Sign in to the hotel's network</html>"};
    std::ifstream in(std::filesystem::path(kBundles) / "content" / std::filesystem::path(r.path).filename(), std::ios::binary);
    return {200, {std::istreambuf_iterator<char>(in), {}}};
  });
  setLogLevel(Log::Error);
  AssetBundleManager::LoadData(realm.httpAddress("/bundles/"), {{"world3", 1, "v"}});
  forget();
  game("WARP u16 2 f32 128 120 0 i64 9 u16 2");
  for (int i = 0; i < 10 && loaded == 0; ++i) pass(2.1);
  setLogLevel(Log::Warning);
  EXPECT_GT(loaded, 0);
  EXPECT_GT(asked, 8);
  EXPECT_TRUE(WorldManager::GetMapScene());
}

TEST_F(InWorldTest, WhatTheGameCanDoWithoutIsGivenUpAfterThreeTries) {
  auto* screen = object()->add<AssetBundleDownloader>();
  setLogLevel(Log::Error);
  for (int errors : {0, 2, 4}) {
    int tries = 0;
    realm.onHttp("/bundles/", [&](const WebRequest& r) -> WebAnswer {
      if (r.query.empty()) ++tries;  // else past proxies, in the same one
      return {tries <= errors ? 500 : 200, "nothing"};
    });
    AssetBundleManager::LoadData(realm.httpAddress("/bundles/"), {{"mounts", 7, str(errors)}});
    screen->start(screen->LoadAssetBundle("mounts", true));
    for (int i = 0; i < 8; ++i) pass(2.1);
    EXPECT_EQ(tries, std::max(errors + 1, 3));
    EXPECT_TRUE(AssetManager::HasAssetBundle("mounts"));
  }
  setLogLevel(Log::Warning);
}

TEST_F(InWorldTest, TheServerChangesTiles) {
  setTile(254, 7, TileType::Hole);
  enter(0, 50, 50);
  game("ZONE_ATTRIBUTE u8 8 1 i32 250 10 260 10");
  EXPECT_TRUE(WorldManager::IsHoleZone(250, 10) && WorldManager::IsHoleZone(255, 10));
  auto& map = *WorldManager::GetMapScene();
  EXPECT_TRUE(map.IsApplyHole(250, 10));
  game("ZONE_ATTRIBUTE u8 8 0 i32 250 0 254 20");
  EXPECT_FALSE(map.IsApplyHole(250, 10));
  EXPECT_TRUE(map.IsApplyHole(254, 7)) << "there is no ground at the edge";
  EXPECT_FALSE(WorldManager::IsHoleZone(254, 7));
  game("ZONE_ATTRIBUTE u8 4 1 i32 5 5 3 5");
  EXPECT_TRUE(WorldManager::IsWalkZone(4, 5, 0));
  game("ZONE_ATTRIBUTE u8 4 1 i32 -2147483648 -2147483648 2147483647 2147483647");  // all of it, and at once
  EXPECT_FALSE(WorldManager::IsWalkZone(200, 200, 0));
  enter(0, 50, 50);  // on another channel
  EXPECT_TRUE(WorldManager::IsWalkZone(200, 200, 0)) << "nobody speaks of what is not there";
  EXPECT_TRUE(WorldManager::IsHoleZone(254, 7));
}

TEST_F(InWorldTest, TheSafeZoneIsToldWhenItsBorderIsCrossed) {
  for (i32 z = 0; z < 256; ++z) setTile(49, z, TileType::Safe);
  std::vector<bool> told;
  the<WorldEvents>().OnSafeZone.on(&owner, [&](bool safe, u16) { told.push_back(safe); });
  enter(0, 50.5f, 50.5f);
  told.clear();
  for (f32 x : {50.1f, 49.9f, 49.1f, 48.9f}) WorldManager::ChangeCoordinate(x, 50);
  EXPECT_EQ(told, (std::vector{true, false}));
}

TEST_F(InWorldTest, MapsColorTheEffectsTheyPlace) {
  AssetManager::AddAssetBundle("world",
                               makeBundle({{"glow", EntryType::Template, "<o><ParticleSystem startSize=\"1 2\"/></o>"}}));
  auto* place = object("place");
  place->setLocalPosition({5, 0, 5});
  auto* particle = place->add<WorldParticle>();
  particle->Data = {{"glow", {1, 0, 0, 1}, 3}, {"nothing", {1, 0, 0, 1}, 3}, {"glow", {0, 0, 0, 0}, 3}};
  frames(2);
  std::vector<ParticleSystem*> glows;
  place->all(glows);
  ASSERT_EQ(glows.size(), 2u);
  EXPECT_EQ(glows[0]->startColor.r, 1);
  EXPECT_EQ(glows[0]->startSize, (Vec2{3, 6}));
  EXPECT_EQ(glows[1]->startSize, (Vec2{1, 2}));
  EXPECT_EQ(glows[1]->object->position(), (Vec3{5, 0, 5}));
}
}  // namespace
