// Hunting by itself in the real valley, against the realm, in game time: does anything keep the hunter from it?
#include "app/world_loading.h"
#include "assets/asset_manager.h"
#include "character/character_manager.h"
#include "combat/auto_attack.h"
#include "engine/bundle/bundle.h"
#include "items/item_kind.h"
#include "login/reconnect.h"
#include "map/world_manager.h"
#include "realm/realm.h"
#include "realm/world.h"
#include "social/party_manager.h"
#include "tests/units/fixture.h"
#include "units/loot_manager.h"

using enum PacketCode;

namespace {
struct HuntingInTheValley : WorldTest {
  static constexpr Vec2 kHareMeadow{155.5f, 105.5f};
  RealmCharacter& hero = account.characters[2];  // a healer with a bow
  bool isThere = false;

  HuntingInTheValley() : WorldTest({.bundles = std::filesystem::path(kBundles) / "content"}) {
    the<WorldManager>().Init();
    the<LootManager>().Init();
    the<AutoAttack>().Init();
    the<PartyManager>().Init();
    addGround(realm);  // answers in place of the fixture
    the<WorldLoadingEvents>().OnBeginDownload.on(&owner, [] {
      for (auto name : {"world", "world1"})
        AssetManager::AddAssetBundle(name, Bundle::open(std::filesystem::path(kBundles) / "content" / name));
    });
    the<WorldManager>().OnLoadMapFinished.on(&owner, [this](u16) { isThere = true; });
    realm.on(HUNTING_LOG_PRIVACY, [](Peer& p, InPacket&) { p.send(OutPacket(HUNTING_LOG_PRIVACY)); });
    PacketReceiver::RegisterCallback(HUNTING_LOG_PRIVACY, &owner, [this](InPacket&) { ++heard; });
    hero.worn.clear();  // nothing but fists: whoever can't be reached can't be struck
    hero.bag.clear();
    hero.bagPages = 7;
    hero.x = kHareMeadow.x, hero.z = kHareMeadow.y;
    OutPacket(CHARACTER_SELECT).AddUInt32(hero.id).Send();
    settle();
    the<UserManager>().Index = account.unitIndex();
    the<CharacterManager>().SetClass(hero.classId);
    the<CharacterManager>().UpdateLevel(hero.level);
    the<UserManager>().EnterWorldAgain({0, hero.x, hero.z, 90, 0, 0});
    for (int i = 0; i < 500 && !isThere; ++i) frames(1);
    settle();
  }
  void play(f64 seconds) {  // four times a second all that is on its way arrives, however busy the machine is
    for (f64 t = 0; t < seconds; t += 0.25) {
      for (int i = 0; i < 5; ++i) {
        realm.run(0.05);
        frames(1, 0.05);
      }
      OutPacket::SendSimple(HUNTING_LOG_PRIVACY);
      const i32 asked = ++echoes;
      until([&] { return heard >= asked; });
    }
  }
  i32 echoes = 0, heard = 0;
  i32 hunt(f64 seconds) {  // how many fall
    const i32 before = hero.kills;
    the<AutoAttack>().StartStopAutoAttack(true);
    play(seconds);
    the<AutoAttack>().StartStopAutoAttack(false);
    return hero.kills - before;
  }
};

TEST_F(HuntingInTheValley, AFullBagAPartyAndWaterKeepNobodyFromIt) {
  ASSERT_TRUE(isThere);
  const i32 alone = hunt(300), enough = alone * 2 / 3;
  EXPECT_GT(alone, 50);

  for (u8 slot = 0; slot < 255; ++slot) hero.bag.try_emplace(slot, RealmItem{.id = 24});
  EXPECT_GT(hunt(300), enough) << "with a full bag";

  constexpr u16 kWillowWard = 27, kWhettedEdge = 28;
  OutPacket(PARTY_REQUEST).AddUInt32(kFirstNeighbour + 2).Send();
  settle();
  EXPECT_TRUE(the<PartyManager>().IsParty());
  the<AutoAttack>().Buff = {kWillowWard, kWhettedEdge};
  the<AutoAttack>().AutoPartyHealingPercent = 90;
  EXPECT_GT(hunt(300), enough) << "with somebody to look after";

  for (i32 i : {0, 1, 2}) {  // on islands
    const Vec2 at = kHareMeadow + Vec2{f32(2 * i), 4};
    for (f32 dx : {-1.f, 0.f, 1.f})
      for (f32 dz : {-1.f, 0.f, 1.f})
        if (dx != 0 || dz != 0) WorldManager::UpdateAttribute(at.x + dx, at.y + dz, TileType::Hole, true);
    game(str("VIEWPORT_CREATURE u32 ", 7 + i, " f32 ", at.x, " ", at.y,
             " 0 u8 100 i16 5 f32 1 u8 0 u16 1 u8 2 0 0 f32 3 u8 255 f32 0 0 0 u8 255 255"));
  }
  EXPECT_GT(hunt(300), enough) << "with beasts beyond water";
}
}  // namespace
