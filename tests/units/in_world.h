// In the world, on small flat maps of the test's own: whoever calls enter() comes there as players do.
#pragma once
#include "app/world_loading.h"
#include "assets/asset_bundle_id.h"
#include "assets/asset_manager.h"
#include "character/user_manager.h"
#include "data/language.h"
#include "login/reconnect.h"
#include "map/map_editor.h"
#include "map/world_data.h"
#include "map/world_manager.h"
#include "tests/bundles.h"
#include "tests/units/fixture.h"
#include "ui/world_events.h"
#include "units/viewport_manager.h"
#include "units/world_creature.h"
#include "units/world_player.h"

struct InWorldTest : WorldTest {
  std::string tiles = std::string(3 + 256 * 256, '\0'), props, light = "<o/>";  // of the maps that are entered from now on
  std::vector<i32> texts;                                                       // shown while a world loads
  i32 steps = 0, opened = 0, safeLoads = 0, newMaps = 0, loaded = 0;
  std::vector<bool> loadingShown;

  InWorldTest() {
    the<WorldManager>().Init();
    auto& w = the<WorldManager>();
    auto& loading = the<WorldLoadingEvents>();
    loading.OnUpdateLoadingText.on(&owner, [this](const std::string& s) {
      for (i32 id = 1806; id <= 1810; ++id)
        if (s == TextManager::GetText(id)) texts.push_back(id);
    });
    loading.OnUpdateLoadingStep.on(&owner, [this] { ++steps; });
    loading.OnDisplayLoading.on(&owner, [this](bool on) { loadingShown.push_back(on); });
    loading.OnBeginDownload.on(&owner, [this] {
      ++opened;
      AssetManager::AddAssetBundle(AssetBundleID::CURRENT_WORLD(), land());
    });
    the<WorldEvents>().OnSceneSafeLoad.on(&owner, [this] { ++safeLoads; });
    w.OnLoadNewMapFinished.on(&owner, [this](u16) { ++newMaps; });
    w.OnLoadMapFinished.on(&owner, [this](u16) { ++loaded; });
  }
  void setTile(i32 x, i32 z, u8 bits) { tiles[size_t(3 + z * 256 + x)] = char(bits); }
  std::shared_ptr<Bundle> land() const {
    constexpr size_t kCorners = 257 * 257;
    return makeBundle({{"heights", EntryType::Data, std::string(kCorners * 4, '\0')},
                       {"tiles", EntryType::Data, tiles},
                       {"props", EntryType::Text, props},
                       {"ground", EntryType::Material, "Ground\n"},
                       {AssetBundleID::CURRENT_WORLD(), EntryType::Map, light}});
  }
  void forget() { texts.clear(), loadingShown.clear(), steps = opened = safeLoads = newMaps = loaded = 0; }
  void arrive() {
    int before = loaded;
    for (int i = 0; i < 30 && loaded == before; ++i) frames(1);
    ASSERT_GT(loaded, before) << "no world came";
  }
  void enter(u16 world, f32 x, f32 z) {
    the<UserManager>().EnterWorldAgain({world, x, z, 90, 7, world});
    arrive();
  }
  WorldPlayer& me() { return *ViewportManager::GetPlayerMine(); }
  u32 myIndex() { return the<UserManager>().Index; }
  WorldCreature& monster(u32 index, f32 x, f32 z, i32 kind = 2, i32 hp = 100) {
    game(str("VIEWPORT_CREATURE u32 ", index, " f32 ", x, " ", z, " 0 u8 ", hp, " i16 5 f32 1 u8 0 u16 1 u8 ", kind,
             " 0 0 f32 3 u8 255 f32 0 0 0 u8 255 255"));
    return *ViewportManager::FindCreature(index);
  }
  WorldPlayer& player(u32 index, f32 x, f32 z, sv colors = "u8 0 str \"\" \"\"", i32 pkLevel = 3, f32 speed = 5) {
    game(str("VIEWPORT_PLAYER u32 ", index, " f32 ", x, " ", z, " 180 u8 80 i16 42 u8 0 u16 0 u8 33 ", pkLevel,
             " str \"Tam\" f32 ", speed, " ", colors));
    return *ViewportManager::FindPlayer(index);
  }
};
