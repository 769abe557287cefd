#include "character/character_manager.h"
#include "data/language.h"
#include "engine/platform/input.h"
#include "engine/ui/control.h"
#include "items/inventory.h"
#include "map/gate_manager.h"
#include "map/mini_map_manager.h"
#include "tests/map/fixture.h"
#include "ui/effects.h"
#include "ui/list.h"
#include "ui/tooltip.h"
#include "units/channels.h"
#include "units/viewport_manager.h"
#include "units/world_player.h"

// ---- the map in the corner ----------------------------------------------------------------------------------------
struct MiniMap : PlaceTest {
  SceneObject& panel = show("minimap");
  const std::vector<SceneObject*>& marks() { return panel.find("targetMap")->children(); }
};

TEST_F(MiniMap, EverybodyInViewHasOneMarkUntilTheyLeave) {
  auto& boar = creature(7, {10, 0, 20});
  MiniMapManager::AddUnit(&boar);
  MiniMapManager::AddUnit(&boar);
  auto& trader = creature(8, {});
  trader.Type = WorldObjectType::NPC;
  MiniMapManager::AddUnit(&trader);
  game("GATE_LIST u16 3 u16 2 u8 0 u8 1 u8 0 f32 30 f32 40 f32 0 u8 2");
  ASSERT_EQ(marks().size(), 2u);
  EXPECT_EQ(marks()[0]->localPosition(), (Vec3{10, 20, 0}));
  EXPECT_EQ(marks()[1]->localPosition(), (Vec3{30, 40, 0}));
  EXPECT_EQ(marks()[1]->inside<Text>()->text, "Hoarcote");
  Quat upright = marks()[1]->localRotation();
  game("GATE_LIST u16 4 u16 2 u8 0 u8 1 u8 0 f32 31 f32 40 f32 0 u8 2");
  ASSERT_EQ(marks().size(), 2u);
  EXPECT_EQ(marks()[1]->localPosition(), (Vec3{31, 40, 0}));
  EXPECT_EQ(marks()[1]->localRotation(), upright) << "as when it was new";
  MiniMapManager::RemoveUnit(7);
  EXPECT_EQ(marks().size(), 1u);
}

TEST_F(MiniMap, MovesUnderTheArrowOfThePlayer) {
  auto* me = ViewportManager::GetPlayerMine();
  ASSERT_TRUE(me);
  MiniMapManager::AddUnit(me);
  EXPECT_TRUE(marks().empty());
  for (auto [yaw, arrow] : {std::pair(0.f, 315.f), {90.f, 225.f}}) {
    me->object->setPosition({10.7f, 3, 20.2f});
    me->object->setLocalRotation(euler(yaw, 0, 0));
    frames(1);
    EXPECT_LT(distance(panel.find("mapTransform")->localPosition(), {-42.8f, -80.8f, 0}), 1e-3f);
    Quat turn = panel.find("playerNode")->localRotation(), expected = euler(0, 0, arrow);
    EXPECT_NEAR(std::abs(turn.z * expected.z + turn.w * expected.w), 1, 1e-5f) << yaw;
  }
}

TEST_F(MiniMap, SaysWhereOneIs) {
  EXPECT_NE(text(panel, "serverName").find(" - Thornwater"), std::string::npos);
  WorldManager::ChangeCoordinate(10.7f, 20.2f);
  EXPECT_EQ(text(panel, "mapNameText"), "10, 20");
  game("MAP_TIER u8 3");
  EXPECT_EQ(text(panel, "mapTierText"), "Tier 3");
  enter(2);
  EXPECT_EQ(text(panel, "mapTierText"), "");
  EXPECT_NE(text(panel, "serverName").find(" - Hoarcote"), std::string::npos);
  the<LanguageManager>().OnChangeLanguage.raise();
  EXPECT_EQ(text(panel, "mapTierText"), "Tier 3") << "the server has not taken it back";
  game("MAP_TIER u8 0");
  EXPECT_EQ(text(panel, "mapTierText"), "");
}

TEST_F(MiniMap, IsHiddenWhereThereIsNoPicture) {
  SceneObject& frame = *panel.find("frame");
  Button* toggle = panel.find("show")->get<Button>();
  EXPECT_TRUE(frame.active());
  enter(7);
  EXPECT_FALSE(frame.active());
  toggle->click();
  EXPECT_FALSE(frame.active());
  enter(0);
  EXPECT_TRUE(frame.active());
  toggle->click();
  EXPECT_FALSE(frame.active());
}

TEST_F(MiniMap, NamesWhatIsBehindAGateThatCameWhileItWasHidden) {
  panel.find("frame")->setActive(false);
  MiniMapManager::AddGate({.ID = 1, .MapID = 2, .X = 10, .Y = 10});
  std::vector<Text*> names;
  panel.find("targetMap")->all(names, true);
  ASSERT_EQ(names.size(), 1u);
  EXPECT_EQ(names[0]->text, "Hoarcote");
}

// ---- the large map ------------------------------------------------------------------------------------------------
struct WorldMap : PlaceTest {
  SceneObject& object = show("world-map");
  UIWindow& window = *object.get<UIWindow>();
  Rect& picture = *Rect::of(object.find("mapImage"));
  const std::vector<SceneObject*>& marks() { return picture.object->children(); }
  std::vector<Vec3> walks;
  void open(bool on) {
    window.Toggle(on);
    frames(2);
  }
  void clickOn(Vec3 place) {  // on the picture, from its middle
    if (!window.IsOpen()) open(true);
    kTerrainClick->OnEventRaised.off(&owner);
    kTerrainClick->OnEventRaised.on(&owner, [&](Vec3 to) { walks.push_back(to); });
    PointerEvent e;
    e.position = picture.toCanvas() * Vec2{place.x, place.y};
    for (auto* c : object.components())
      if (c->info->name == sv("UIMap")) static_cast<PointerTarget*>(c)->onPointerClick(e);
  }
  void clickOnTile(Vec2 tile) {
    open(true);
    const Vec2 at = (tile / 256 - Vec2{0.5f, 0.5f}) * picture.extent().x;
    clickOn({at.x, at.y, 0});
  }
};

TEST_F(WorldMap, AsksForTheMarkedPlacesOfAMapOnce) {
  open(true);
  EXPECT_EQ(sent(PacketCode::WORLD_SPOT), 1u);
  game("WORLD_SPOT u16 0 f32 64.5 f32 192 u8 1 f32 3 f32 4 u8 0");
  ASSERT_EQ(marks().size(), 2u);
  open(false), open(true);
  EXPECT_EQ(sent(PacketCode::WORLD_SPOT), 1u);
  EXPECT_EQ(sent(PacketCode::MINIMAP), 3u) << "opened, closed, opened";
  game("WORLD_SPOT u16 2 f32 1 f32 1 u8 0");  // somebody looked at another map meanwhile
  EXPECT_EQ(marks().size(), 2u);
  open(false), open(true), settle();  // the answer comes
  EXPECT_EQ(sent(PacketCode::WORLD_SPOT), 2u);
  settle();
  size_t here = marks().size();
  enter(2), open(true), settle();
  EXPECT_LT(marks().size(), here);
  enter(0), open(true), settle();
  EXPECT_GE(marks().size(), here) << "each map has its own";
}

TEST_F(WorldMap, MarksStandOnTheirTiles) {
  open(true);
  f32 side = picture.extent().x;
  EXPECT_GT(side, 200);
  game("MINIMAP f32 128 f32 128 u8 2 i32 1 f32 0 f32 0 u8 200 i32 -5");
  auto& boar = creature(7, {64, 3, 192});
  MiniMapManager::AddUnit(&boar);
  game("MINIMAP_PARTY u32 9 str Maren f32 128 f32 0");
  frames(1);
  ASSERT_EQ(marks().size(), 4u);
  const Vec3 places[] = {{}, {-side / 2, -side / 2, 0}, {-side / 4, side / 4, 0}, {0, -side / 2, 0}};
  for (size_t i = 0; i < 4; ++i) EXPECT_LT(distance(marks()[i]->localPosition(), places[i]), 0.01f) << i;
  game("PARTY_UPDATE_INFO u8 1 0 u32 9 str Maren u8 1");
  game("PARTY_POSITION u8 0 u16 0 f32 256 128");
  frames(1);
  EXPECT_LT(distance(marks()[3]->localPosition(), {side / 2, 0, 0}), 0.01f);
  game("MINIMAP");
  MiniMapManager::RemoveUnit(7);
  the<WorldEvents>().OnPartyLeave.raise();
  EXPECT_TRUE(marks().empty());
}

TEST_F(WorldMap, MarksOfNeighboursStandApartWithTheirNames) {
  open(true);
  game("MINIMAP f32 125 f32 121 u8 0 i32 1 f32 133 f32 131 u8 1 i32 2 f32 121 f32 131 u8 2 i32 3");
  frames(2);
  ASSERT_EQ(marks().size(), 3u);
  for (size_t i = 0; i < 3; ++i) {
    EXPECT_GT(distance(marks()[i]->localPosition(), marks()[(i + 1) % 3]->localPosition()), 40);
    EXPECT_TRUE(marks()[i]->inside<Text>()->isRunning()) << i;
  }
}

TEST_F(WorldMap, TwoFingersZoomThePictureAlone) {
  open(true);
  game("MINIMAP f32 125 f32 121 u8 0 i32 1");
  auto sizeOf = [this](const SceneObject& o) {
    frames(2);
    const Rect& r = *Rect::of(&o);
    return distance(r.toCanvas() * Vec2{1, 0}, r.toCanvas() * Vec2());
  };
  const f32 map = sizeOf(*picture.object), mark = sizeOf(*marks().at(0));
  object.find("zoom")->get<UIZoomInOut>()->Zoom(10);
  EXPECT_GT(sizeOf(*picture.object), map * 1.5f);
  EXPECT_NEAR(sizeOf(*marks()[0]), mark, 0.001f);
}

TEST_F(WorldMap, OfAllPlayersItShowsOnlyTheOwn) {
  open(true);
  auto* me = ViewportManager::GetPlayerMine();
  ASSERT_TRUE(me);
  MiniMapManager::AddUnit(me);
  auto& other = creature(8, {});
  other.Type = WorldObjectType::Player;
  MiniMapManager::AddUnit(&other);
  ASSERT_EQ(marks().size(), 1u);
  for (i32 x : {1, 2}) game(str("MINIMAP_PARTY u32 9 str Maren f32 ", x, " 0 u32 10 str Tam f32 0 0"));
  ASSERT_EQ(marks().size(), 3u) << "one for each of the party";
  EXPECT_EQ(marks().back()->inside<Text>()->text, "You") << "above all others";
}

TEST_F(WorldMap, AClickWalksToThatTile) {
  clickOnTile({128, 128});
  clickOnTile({30, 200});
  clickOnTile({-20, 5});
  ASSERT_EQ(walks.size(), 2u) << "beside the map there is nothing";
  EXPECT_LT(distance(walks[0], {128, 0, 128}), 0.1f);
  EXPECT_LT(distance(walks[1], {30, 0, 200}), 0.1f);
}

TEST_F(WorldMap, AMarkLeadsToItsOwnPlace) {  // wherever its neighbours have pushed it
  open(true);
  game("MINIMAP f32 125 f32 121 u8 0 i32 1 f32 126 f32 121 u8 1 i32 2");
  game("GATE_LIST u16 3 u16 2 u8 0 u8 1 u8 0 f32 126 f32 122 f32 0 u8 2");
  frames(2);
  for (auto* mark : marks()) clickOn(mark->localPosition());
  ASSERT_EQ(walks.size(), 3u);
  const Vec3 places[] = {{125, 0, 121}, {126, 0, 121}, {126, 0, 122}};
  for (size_t i = 0; i < 3; ++i) EXPECT_LT(distance(walks[i], places[i]), 0.1f) << i;
}

TEST_F(WorldMap, FingersThatZoomWalkNowhere) {
  the<Pointers>();
  open(true);
  i32 walks = 0;
  kTerrainClick->OnEventRaised.on(&owner, [&](Vec3) { ++walks; });
  const Vec2 middle = the<Canvases>().toPixels(picture.toCanvas() * Vec2());
  auto finger = [&](i64 id, f32 x, bool down) {
    the<Input>().touch(id, middle + Vec2{x, 0}, down);
    frames(2);
    the<Input>().endFrame();
  };
  finger(1, 0, true), finger(2, 50, true), finger(2, 90, true), finger(2, 90, false), finger(1, 0, false);
  EXPECT_EQ(walks, 0);
  finger(3, 0, true), finger(3, 0, false);
  EXPECT_EQ(walks, 1);
}

TEST_F(WorldMap, GrowsAroundItsMiddleAndCanBeMoved) {
  open(true);
  Vec2 before = picture.toCanvas() * Vec2();
  auto& zoom = *object.find("zoom")->get<UIZoomInOut>();
  zoom.Zoom(1 / zoom.zoomSpeed);
  frames(20);
  EXPECT_EQ(zoom.object->localScale().x, 2);
  EXPECT_LT(distance(picture.toCanvas() * Vec2(), before), 1);
  zoom.ScrollRect->setOffset({0, 0});
  frames(20);
  EXPECT_GT(distance(picture.toCanvas() * Vec2(), before), 100);
}

TEST_F(PlaceTest, TheBossClockRunsAndEnds) {
  SceneObject& clock = show("map-boss");
  auto shown = [&] { return clock.get<NestedCanvas>()->Enabled(); };
  EXPECT_FALSE(shown());
  game("MINIMAP_BOSS u8 0 u32 125");
  EXPECT_TRUE(shown());
  frames(1, 1);
  EXPECT_EQ(text(clock, "timeText"), "2 minutes");
  frames(123, 1.001);
  EXPECT_TRUE(shown());
  frames(1, 1.001);
  EXPECT_FALSE(shown());
  for (const char* end : {"MINIMAP_BOSS", "MINIMAP_BOSS u8 1 u32 60", "MINIMAP_BOSS u8 0 u32 0"}) {
    game("MINIMAP_BOSS u8 0 u32 60");
    EXPECT_TRUE(shown());
    game(end);
    EXPECT_FALSE(shown()) << end;
  }
}

TEST_F(PlaceTest, TheSignShowsEachNewMapForFiveSeconds) {
  SceneObject& sign = show("map-sign");
  auto alpha = [&] { return sign.get<CanvasGroup>()->alpha; };
  EXPECT_EQ(alpha(), 0);
  enter(2);
  EXPECT_EQ(text(sign, "mapName"), "Hoarcote");
  frames(60);
  EXPECT_EQ(alpha(), 1);
  enter(0);
  EXPECT_LT(alpha(), 0.5f) << "it begins anew";
  frames(4 * 60);
  EXPECT_EQ(alpha(), 1);
  frames(70);
  EXPECT_EQ(alpha(), 0);
}

// ---- travelling ---------------------------------------------------------------------------------------------------
struct Travel : PlaceTest {
  SceneObject& object = show("warp");
  UIWindow& window = *object.get<UIWindow>();
  Button& button = *object.find("travel")->get<Button>();
  void choose(u16 id) { UshortEventChannelSO::find("Map/SelectTeleportEvent")->RaiseEvent(id); }
  static std::string place(u16 id, i64 price, i32 level, i32 quest, i32 world, i32 flag = 0) {
    return str(" u16 ", id, " str Mill i64 ", price, " i32 ", level, " u8 ", quest, " u16 ", world, " u8 0 u32 ", flag, " u8 0");
  }
};

TEST_F(Travel, APlaceIsOpenToThoseWhoMeetItsTerms) {
  the<CharacterManager>().UpdateLevel(60);
  the<InventoryManager>();  // listens from now on
  game("CURRENCY_LIST u8 1 u16 7183 i64 5000 0");
  the<CharacterManager>().ChangeUp = 2;
  window.Show();
  struct Case {
    i64 price;
    i32 level, quest;
    bool open;
  };
  for (auto& c : {Case{5000, 60, 0, true}, Case{5001, 60, 0, false}, Case{0, 61, 0, false}, Case{0, 1, 1, true},
                  Case{0, 1, 2, false}, Case{0, 1, 200, true}}) {
    game("WARP_LIST" + place(4, c.price, c.level, c.quest, 2));
    choose(4);
    EXPECT_EQ(button.usable(), c.open) << c.price << " gold, level " << c.level << ", quest " << c.quest;
    EXPECT_EQ(object.find("requiredMoney")->active(), c.price > 0);
    EXPECT_EQ(object.find("requiredQuest")->active(), c.quest == 1 || c.quest == 2);
  }
}

TEST_F(Travel, AListThatIsFilledAgainShowsOneChosenPlace) {
  the<CharacterManager>().UpdateLevel(1);
  auto chosen = [&] {
    frames(2);
    std::string all;
    std::vector<Toggle*> rows;
    object.find("usualRoads")->all(rows);
    for (auto* r : rows) all += r->isOn ? '1' : '0';
    return all;
  };
  for (int journey = 0; journey < 2; ++journey) {
    game("WARP_LIST" + place(4, 0, 0, 0, 0) + place(6, 0, 0, 0, 2));
    window.Show();
    EXPECT_EQ(chosen(), "10");
    EXPECT_TRUE(button.usable()) << "journey " << journey;
    button.click();
  }
  game("WARP_LIST" + place(4, 0, 0, 0, 0) + place(6, 0, 0, 0, 2));
  window.Show();
  frames(2);
  std::vector<Toggle*> rows;
  object.find("usualRoads")->all(rows);
  rows.at(1)->set(true);
  EXPECT_EQ(chosen(), "01");
  rows[0]->set(true);
  EXPECT_EQ(chosen(), "10");
  button.click();
  settle();
  EXPECT_EQ(received(PacketCode::WARP), (std::vector<Bytes>{{4, 0}, {4, 0}, {4, 0}}));
}

TEST_F(Travel, MarkedPlacesStandOnThePictureOfTheirMap) {
  the<CharacterManager>().UpdateLevel(1);
  game("WARP_LIST" + place(4, 0, 0, 0, 2) + place(6, 0, 0, 0, 0));
  window.Show();
  auto& marks = object.find("miniMap")->children();
  choose(4);
  settle();
  game("WORLD_SPOT u16 2 f32 64.5 f32 192 u8 1 f32 3 f32 4 u8 0");
  ASSERT_EQ(marks.size(), 2u);
  const Vec2 map = Rect::of(object.find("miniMap"))->extent(), mark = Rect::of(marks[0])->at;
  EXPECT_FLOAT_EQ(mark.x, map.x * 64.5f / 256);
  EXPECT_FLOAT_EQ(mark.y, map.y * 0.75f);
  game("WORLD_SPOT u16 2 f32 92 f32 164 u8 1 f32 98 f32 158 u8 0");  // one close below the other, at the upper edge
  Vec2 words[4], seen[4];
  Rect::of(marks[0]->find("text"))->corners(words), Rect::of(object.find("miniMap")->parent())->corners(seen);
  EXPECT_LT(words[1].y, seen[1].y);
  game("WORLD_SPOT u16 2 f32 174 f32 133 u8 0 f32 160 f32 95 u8 1");  // the other one has room above it only
  Vec2 others[4];
  Rect::of(marks[0]->find("text"))->corners(words), Rect::of(marks[1]->find("text"))->corners(others);
  EXPECT_GE(std::abs(words[0].y - others[0].y), words[1].y - words[0].y);
  choose(6);
  EXPECT_TRUE(marks.empty()) << "they are of another map";
}

TEST_F(Travel, ANewListForgetsTheChoice) {
  the<CharacterManager>().UpdateLevel(1);
  game("WARP_LIST" + place(4, 0, 0, 0, 2) + place(5, 0, 0, 0, 2, 1));
  EXPECT_TRUE(object.find("peaceful")->get<Toggle>()->interactable);
  window.Show();
  choose(4), choose(5);
  EXPECT_EQ(sent(PacketCode::WORLD_SPOT), 1u) << "both lie on one map";
  game("WARP_LIST");
  EXPECT_FALSE(object.find("peaceful")->get<Toggle>()->interactable);
  button.click();
  EXPECT_EQ(sent(PacketCode::WARP), 0u);
  game("WARP_LIST" + place(9, 0, 0, 0, 2));
  choose(9);
  button.click();
  EXPECT_FALSE(window.IsOpen());
  ASSERT_EQ(sent(PacketCode::WARP), 1u);
}

TEST_F(Travel, TheChoiceStaysWithItsPlaceWhenTheListIsScrolled) {
  std::string all = "WARP_LIST";
  for (u16 id = 1; id <= 60; ++id) all += place(id, 0, 0, 0, 2);
  window.Show();
  game(all);
  frames(3);
  auto& list = *object.find("usualRoads")->inside<UIScrollRect>();
  auto on = [&] {
    std::vector<Toggle*> rows;
    list.object->all(rows);
    return std::count_if(rows.begin(), rows.end(), [](auto* t) { return t->isOn; });
  };
  auto toggleOf = [&](size_t row) { return list.GetHolder(list.Data()[row].get())->object->template get<Toggle>(); };
  toggleOf(0)->set(true);
  frames(1);
  EXPECT_EQ(on(), 1);
  list.ScrollToEnd(false);
  frames(3);
  EXPECT_EQ(on(), 0);
  toggleOf(59)->set(true);
  list.ScrollToTop(false);
  frames(3);
  EXPECT_EQ(on(), 0) << "the first place is no longer chosen";
}
