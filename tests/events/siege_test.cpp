// The siege of the castle: what the place becomes, and what the panel tells.
#include "engine/render/camera.h"
#include "events/castle_siege.h"
#include "events/castle_siege_props.h"
#include "events/windows/castle_siege.h"
#include "tests/events/fixture.h"
#include "ui/kit_controls.h"
#include "ui/world_cover.h"

namespace {
struct SiegeTest : EventTest {
  CastleSiege& siege = the<CastleSiege>();
  SceneObject& panel = show("castle-siege");

  SiegeTest() {
    object("camera")->add<Camera>();
    siege.Init();
    enter(30, 50, 50);
  }
  WorldCreature& creature(u32 index, i32 id) {
    game(str("VIEWPORT_CREATURE u32 ", index, " f32 60 60 0 u8 100 i16 5 f32 1 u8 0 u16 ", id,
             " u8 2 0 0 f32 3 u8 255 f32 0 0 0 u8 255 255"));
    return *ViewportManager::FindCreature(index);
  }
  bool shown(sv name) const { return panel.find(name)->active(); }
  f32 bar() const { return panel.find("crownTimeProgress")->get<UI::IUIProgressBar>()->fillAmount(); }
};

TEST_F(SiegeTest, ThePlaceFollowsTheSiege) {
  game("CASTLE_SIEGE_STATE u8 1");
  game("CASTLE_SIEGE_STATE u8 1");  // before the first effect has come
  frames(3);
  EXPECT_EQ(effects("CastleSiege_Environment"), 1u);

  auto& crown = creature(70, 216);
  auto& beast = creature(71, 2);
  auto& shield = *Template::find("crown-shield")->make(scene());
  frames(2);
  game("CASTLE_SIEGE_CROWN_SHIELD u8 0");
  EXPECT_TRUE(shield.children()[0]->active());
  EXPECT_FALSE(siege.IsCrownAvailable(&crown));
  EXPECT_TRUE(siege.IsCrownAvailable(&beast));
  EXPECT_TRUE(siege.IsCrownAvailable(nullptr));
  game("CASTLE_SIEGE_CROWN_SHIELD u8 1");
  EXPECT_FALSE(shield.children()[0]->active());
  EXPECT_TRUE(siege.IsCrownAvailable(&crown));

  game("CASTLE_SIEGE_REMAIN_TIME u8 2 5");
  EXPECT_EQ(clock->TimeText->text, "2:5");
  clock->UpdateTime("-");
  game("CASTLE_SIEGE_REMAIN_TIME u8 2 5");
  EXPECT_EQ(clock->TimeText->text, "-");
  game("CASTLE_SIEGE_PROGRESS u8 0 str Millward");

  enter(0, 50, 50);
  EXPECT_FALSE(siege.IsStarted);
  EXPECT_FALSE(shown("progressPanel"));
  EXPECT_EQ(effects("CastleSiege_Environment"), 0u);
  EXPECT_EQ(siege.Hour, CastleSiege::kNotShown);
}

TEST_F(SiegeTest, WhoeverComesLaterFindsIt) {
  enter(0, 50, 50);
  game("CASTLE_SIEGE_STATE u8 1");
  the<UserManager>().EnterWorldAgain({30, 50, 50, 90, 7, 30});
  game("CASTLE_SIEGE_REMAIN_TIME u8 2 5");  // the server says it once a minute
  arrive();
  frames(3);
  EXPECT_EQ(effects("CastleSiege_Environment"), 1u);
  EXPECT_EQ(std::pair(clock->IsOpen(), clock->TimeText->text), std::pair(true, std::string("2:5")));
}

TEST_F(SiegeTest, NoSparksWhereTheSealIs) {
  enter(30, 170, 200);
  game("CASTLE_SIEGE_STATE u8 1");
  frames(3);
  EXPECT_EQ(effects("CastleSiege_Environment"), 0u);
}

TEST_F(SiegeTest, FlagsShowTheEmblem) {
  auto& flag = *Template::find("siege-flag")->make(scene());
  std::string cells = "CASTLE_SIEGE_EMBLEM u8 4";
  for (int i = 1; i < 64; ++i) cells += " 0";
  game(cells);
  Picture p = siege.EmblemTexture->load();
  auto at = [&](int x, int y) {  // from the lower left
    const u8* c = &p.pixels[size_t((15 - y) * 16 + x) * 4];
    return Color{f32(c[0]) / 255, f32(c[1]) / 255, f32(c[2]) / 255, f32(c[3]) / 255}.rgba();
  };
  EXPECT_EQ(at(4, 4), 0xFF0000FFu);
  EXPECT_EQ(at(5, 4), 0xFFFFFFFFu);
  EXPECT_EQ(at(11, 11), 0xFFFFFFFFu);
  EXPECT_EQ(at(3, 4), 0x4D4D4DFFu);
  EXPECT_EQ(at(1, 2), 0x4D4D4DFFu);
  EXPECT_EQ(at(1, 1), 0xCC9900FFu);
  EXPECT_EQ(at(15, 8), 0xCC9900FFu);
  auto* cloth = flag.inside<AI_CastleSiegeFlag>()->FlagMesh.get();
  EXPECT_EQ(cloth->material()->get<Ref<Texture>>(Material::id("_BaseMap")).get(), siege.EmblemTexture.get());
  game("CASTLE_SIEGE_EMBLEM");  // nothing in it
  EXPECT_EQ(cloth->material()->get<Ref<Texture>>(Material::id("_BaseMap")).get(), siege.EmblemTexture.get());
}

TEST_F(SiegeTest, TowersShootAtWhoIsThere) {
  creature(70, 278);
  frames(10);
  for (sv shot : {"70 99", "99 1", "1 70"}) game(str("CASTLE_SIEGE_TOWER_ATTACK u32 ", shot));
  frames(2);
  auto* pool = PoolManager::Exist("Skills/Skill FBX/CastleSiegeTower_Attack");
  EXPECT_FALSE(pool && pool->Count());
  game(str("CASTLE_SIEGE_TOWER_ATTACK u32 70 ", myIndex()));
  frames(2);
  pool = PoolManager::Exist("Skills/Skill FBX/CastleSiegeTower_Attack");
  EXPECT_TRUE(pool && pool->Count() == 1);
}

TEST_F(SiegeTest, ASwitchTellsWhatItIsFor) {
  auto& window = *show("gate-switch").get<UICastleSiegeGateSwitch>();
  auto states = [&] { return str(i32(window.Panels[0]->active()), i32(window.Panels[1]->active())); };
  game("CASTLE_SIEGE_STATE u8 1");
  game("CASTLE_SIEGE_SWITCH u8 1 1 str Tam Oakrest");
  panel.get<UICastleSiege>()->SwitchText[1]->object->get<Button>()->click();
  EXPECT_EQ(states(), "01");
  game("CASTLE_SIEGE_SWITCH u8 0 1 str Tam Oakrest");  // the other one
  game("CASTLE_SIEGE_SWITCH u8 1 0 str \"\" \"\"");
  EXPECT_EQ(states(), "10");
  game("CASTLE_SIEGE_STATE u8 0");
  EXPECT_FALSE(window.IsOpen());
}

TEST_F(SiegeTest, ThePanelTellsWhoTakesWhat) {
  game("CASTLE_SIEGE_STATE u8 1");
  game("CASTLE_SIEGE_PROGRESS u8 0 str Millward");
  game("CASTLE_SIEGE_CROWN u8 1");
  game("CASTLE_SIEGE_CROWN u8 2");
  EXPECT_EQ(words(panel, "crownText"), text(1034));
  frames(1, 20);
  EXPECT_TRUE(shown("progressPanel"));  // stays until it is settled
  EXPECT_FALSE(shown("crownPanel"));
  game("CASTLE_SIEGE_PROGRESS u8 1 str Millward");
  EXPECT_EQ(words(panel, "progressText"), formatted(text(1032), "Millward"));
  the<WorldCover>().IsUp = true;
  frames(1, 20);
  the<WorldCover>().IsUp = false;
  frames(1);
  EXPECT_TRUE(shown("progressPanel")) << "nobody has read it yet";
  frames(1, 20);
  EXPECT_FALSE(shown("progressPanel"));

  game("CASTLE_SIEGE_SWITCH u8 1 1 str Tam Oakrest");
  game("CASTLE_SIEGE_SWITCH u8 2 1 str Tam Oakrest");
  EXPECT_TRUE(shown("switchPanel"));
  game("CASTLE_SIEGE_CROWN_TIME u8 0 i32 0");
  EXPECT_EQ(words(panel, "crownTimeText"), text(1512));
  game("CASTLE_SIEGE_SWITCH u8 0 1 str Tam Oakrest");
  EXPECT_FALSE(shown("switchPanel"));  // the time has its place
  frames(1, 1.1);
  EXPECT_FLOAT_EQ(bar(), 1 / 60.f);
  frames(70, 1.1);
  EXPECT_FLOAT_EQ(bar(), 1);
  game("CASTLE_SIEGE_CROWN_TIME u8 1");
  EXPECT_TRUE(shown("switchPanel"));
  frames(1, 20);
  game("CASTLE_SIEGE_CROWN_TIME u8 0 i32 0");  // taken again
  frames(1, 0.1);
  EXPECT_FLOAT_EQ(bar(), 1 / 60.f);
  game("CASTLE_SIEGE_CROWN_TIME u8 1");
  game("CASTLE_SIEGE_SWITCH u8 1 0 str \"\" \"\"");
  EXPECT_TRUE(shown("switchPanel"));
  game("CASTLE_SIEGE_SWITCH u8 0 0 str \"\" \"\"");
  EXPECT_FALSE(shown("switchPanel"));
  EXPECT_EQ(said("CASTLE_SIEGE_MOVE_TO_EVENT u8 1"), text(1413));
  EXPECT_EQ(said("CASTLE_SIEGE_MOVE_TO_EVENT u8 0"), "");
}
}  // namespace
