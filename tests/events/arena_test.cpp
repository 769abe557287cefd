// The arenas as the server leads them: what the player is told to do, and what becomes of the place.
#include "engine/ui/graphic.h"
#include "events/event_manager.h"
#include "events/redspire.h"
#include "events/wildspire.h"
#include "tests/events/fixture.h"
#include "ui/world_cover.h"

namespace {
using ArenaTest = EventTest;

TEST_F(ArenaTest, AResultIsReadOnTheWayHomeAndGoneInTheNextArena) {
  stand(10, 10);
  auto& score = *show("wildspire-score").get<UIWindow>();
  auto go = [&](int world) { game(str("WARP u16 ", world, " f32 10 10 180 i64 1 u16 ", world)); };
  for (auto [from, next] : {std::pair(0, 18), {0, 30}, {3, 18}}) {  // the last one comes from the hunt
    go(from);
    go(18);
    game("EVENT_WILDSPIRE_SCORE bool true i64 1 i32 2 3");
    go(0);
    EXPECT_TRUE(score.IsOpen());
    go(next);
    EXPECT_FALSE(score.IsOpen());
    go(0);
  }
  go(18);
  game("EVENT_WILDSPIRE_SCORE bool true i64 1 i32 2 3");
  go(18);
  EXPECT_FALSE(score.IsOpen()) << "straight into the next round";
  go(0);
  game("EVENT_WILDSPIRE_SCORE bool true i64 1 i32 2 3");  // whoever fell hears of it at home
  EXPECT_TRUE(score.IsOpen());
  go(18);
  EXPECT_FALSE(score.IsOpen());
}

TEST_F(ArenaTest, AnnouncementsOfTheServer) {
  game("EVENT_TIME_MESSAGE u16 4 u32 5");
  game("EVENT_TIME_MESSAGE u16 8 u32 5");
  EXPECT_EQ(told(), formatted(text(1005), 5) + "|");
  the<SceneState>().CurrentScene = SceneLoader::kLogin;
  game("EVENT_TIME_MESSAGE u16 4 u32 5");
  EXPECT_EQ(told(), "");
  the<SceneState>().CurrentScene = SceneLoader::kGameplay;

  struct {
    const char* packet;
    std::string feed, dialog, chat;
  } cases[] = {
      {"i32 1120 u8 4 0 str Tam", formatted(text(1120), "Tam") + "|", "", ""},
      {"i32 2244 u8 2 0 i32 90", formatted(text(2244), "1 minute") + "|", "", ""},
      {"i32 2244 u8 3 1 i32 90", "", formatted(text(2244), "1 minute 30 seconds"), ""},
      {"i32 1107 u8 0 3", "", text(1107), ""},
      {"i32 2236 u8 1 2 i32 7 u8 4 i32 1", "", "", formatted(text(2236), 7)},
      {"i32 1107 u8 0 4", "", "", ""},
  };
  for (auto& c : cases) {
    size_t before = chat.Messages().size();
    EXPECT_EQ(said(str("EVENT_NOTIFICATION ", c.packet)), c.dialog) << c.packet;
    EXPECT_EQ(told(), c.feed) << c.packet;
    EXPECT_EQ(chat.Messages().size() - before, size_t(!c.chat.empty())) << c.packet;
    if (!c.chat.empty()) EXPECT_EQ(chat.Messages().rbegin()->second.Message, c.chat);
  }
}

TEST_F(ArenaTest, TheFeedShowsWhatTheGameSays) {
  auto& rows = show("event-feed");
  auto first = [&] { return words(rows, "text"); };
  game("MESSAGE u8 5 u32 0 str \"The ferry leaves\"");
  EXPECT_EQ(first(), "The ferry leaves");
  game("TALK u8 4 u32 4294967295 str Tam Hello");
  EXPECT_EQ(first(), "The ferry leaves");
  game("EVENT_TIME_MESSAGE u16 0 u32 5");
  EXPECT_EQ(first(), formatted(text(1001), 5));
  the<WorldCover>().IsUp = true;
  game("EVENT_STATE u8 2 3 0");
  frames(10, 1);
  the<WorldCover>().IsUp = false;
  frames(3, 1);
  auto shownBy = [&](i32 row) { return rows.children()[size_t(row)]->get<CanvasGroup>()->alpha; };
  EXPECT_EQ(std::pair(first(), shownBy(0)), std::pair(text(1130), 1.f)) << "what was told while the map loaded";
  frames(3, 1);
  EXPECT_EQ(shownBy(0), 0);
}

TEST_F(ArenaTest, TheTasksOfTheEmberGate) {
  game("EVENT_REDSPIRE_MONSTER i32 3 10");  // of another event, as far as one knows
  game("EVENT_STATE u8 0 3 1");
  EXPECT_EQ(task(), "");
  game("EVENT_REDSPIRE_MONSTER i32 3 10");
  EXPECT_EQ(task(), formatted(text(1106), 3, 10));
  game("EVENT_REDSPIRE_MONSTER i32 10 10");
  EXPECT_EQ(task(), "");
  struct {
    int task;
    std::string text, feed;
  } steps[] = {{2, "", text(1107) + "|"}, {3, text(1108), ""}, {5, text(1110), text(1111) + "|"},
               {6, text(1112), ""},       {7, text(1113), ""}, {8, "", ""}};
  for (auto& s : steps) {
    game(str("EVENT_STATE u8 0 3 ", s.task));
    EXPECT_EQ(std::pair(task(), told()), std::pair(s.text, s.feed)) << s.task;
  }
  game("EVENT_STATE u8 3 3 0");  // an event without an arena of its own
  game("EVENT_STATE u8 9 1 1");
  EXPECT_EQ(Redspire::Instance()->State, ArenaState::PLAYING);
  game("EVENT_REDSPIRE_MESSAGE u8 4 str \"<b>Tam\"");
  EXPECT_NE(told().find("<\rb>Tam"), std::string::npos);
  EXPECT_EQ(said("EVENT_REDSPIRE_MESSAGE u8 3 str Tam"), text(1119));
}

TEST_F(ArenaTest, TheWeaponIsOfferedToWhoeverStandsBesideIt) {
  enter(11, 50, 50);
  auto& button = *show("redspire-weapon").get<UIWindow>();
  game("EVENT_STATE u8 0 3 6");
  game("EVENT_REDSPIRE_WEAPON u32 4294967295 u8 1 f32 54 50 u8 3");
  EXPECT_EQ(effects("RedspireWeapon02"), 1u);
  frames(1, 1.1);
  EXPECT_FALSE(button.IsOpen());  // four tiles away
  game("EVENT_REDSPIRE_WEAPON u32 4294967295 u8 1 f32 52 50 u8 3");
  frames(1, 1.1);
  EXPECT_TRUE(button.IsOpen());
  button.object->find("image")->parent()->get<Button>()->click();
  EXPECT_EQ(sent(PacketCode::EVENT_REDSPIRE_WEAPON_GET), 1u);

  game("EVENT_REDSPIRE_WEAPON u32 70 u8 1 f32 0 0 u8 0");  // somebody out of view carries it
  EXPECT_FALSE(button.IsOpen());
  EXPECT_EQ(effects("RedspireWeapon02"), 0u);
  auto& carrier = player(70, 60, 50);
  ASSERT_TRUE(carrier.object->find("blade"));
  game("EVENT_STATE u8 0 3 7");  // delivered
  frames(1, 1.1);
  EXPECT_FALSE(carrier.object->find("blade"));
}

TEST_F(ArenaTest, NewsOfAnotherEventLeavesTheWeaponWhereItIs) {
  enter(11, 50, 50);
  auto& button = *show("redspire-weapon").get<UIWindow>();
  game("EVENT_STATE u8 0 3 6");
  game("EVENT_REDSPIRE_WEAPON u32 4294967295 u8 1 f32 52 50 u8 3");
  game("EVENT_STATE u8 2 1 0");
  frames(3, 1.1);
  PoolManager::ClearAllPools();
  game("EVENT_STATE u8 0 3 6");
  frames(2, 1.1);
  EXPECT_TRUE(button.IsOpen());
  EXPECT_EQ(effects("RedspireWeapon02"), 1u);
}

TEST_F(ArenaTest, TheBridgeFallsOnce) {
  game("EVENT_STATE u8 0 3 1");
  auto& bridge = *Template::find("ember-bridge")->make(scene());
  auto& deck = *bridge.find("deck");
  auto pitch = [&] { return std::round(eulerOf(deck.parent()->localRotation()).x); };
  game("EVENT_STATE u8 0 3 2");
  frames(2, 0.8);
  EXPECT_GT(pitch(), 40);
  frames(4, 1);
  EXPECT_EQ(std::pair(pitch(), deck.active()), std::pair(90.f, false));
  EXPECT_FALSE(Template::find("ember-bridge")->make(scene())->find("deck")->active());  // one that comes later
  game("EVENT_STATE u8 0 4 0");
  EXPECT_FALSE(deck.active());
  game("EVENT_STATE u8 0 3 1");  // the next round, straight from this one
  EXPECT_EQ(std::pair(pitch(), deck.active()), std::pair(0.f, true));
}

TEST_F(ArenaTest, TheRingSinksFromTheRimInwards) {
  enter(18, 34, 92);
  auto& ring = *Wildspire::Instance();
  SceneObject* props[4];
  for (i32 zone = 0; zone < 4; ++zone) props[zone] = Template::find(str("ring-rim-", zone))->make(scene());
  auto standing = [&] {
    std::string all;
    for (auto* p : props) all += p->children()[0]->active() ? '1' : '0';
    return all;
  };
  EXPECT_EQ(standing(), "1000");
  EXPECT_TRUE(ring.IsLightning);
  game("EVENT_STATE u8 2 3 0");
  EXPECT_EQ(task(), formatted(text(1129), 0, 0));
  game("EVENT_WILDSPIRE_ZONE u8 0 0");
  frames(12);
  EXPECT_EQ(effects("WildspireSmoke"), 208u);  // a tile each
  EXPECT_FALSE(WorldManager::IsHoleZone(23.5f, 75.5f));
  game("EVENT_WILDSPIRE_ZONE u8 0 1");
  frames(1);
  EXPECT_EQ(effects("WildspireSmoke"), 0u);
  for (Vec2 hole : {Vec2{23, 75}, {44, 108}, {24, 90}, {43, 90}}) EXPECT_TRUE(WorldManager::IsHoleZone(hole.x, hole.y)) << hole.x;
  for (Vec2 floor : {Vec2{25, 77}, {42, 106}, {22, 75}, {45, 90}})
    EXPECT_FALSE(WorldManager::IsHoleZone(floor.x, floor.y)) << floor.x;
  EXPECT_EQ(standing(), "0100");
  EXPECT_FALSE(ring.IsLightning);
  game("EVENT_WILDSPIRE_ZONE u8 3 1");  // there is none
  game("EVENT_WILDSPIRE_ZONE u8 2 1");
  EXPECT_EQ(standing(), "0101");
  enter(18, 34, 92);  // after a lost link
  EXPECT_TRUE(WorldManager::IsHoleZone(23, 75));

  game("EVENT_WILDSPIRE_ZONE u8 1 0");
  game("EVENT_WILDSPIRE_KILLS i32 4 9");
  EXPECT_EQ(task(), formatted(text(1129), 4, 9));
  enter(0, 50, 50);  // before the smoke is there
  frames(12);
  EXPECT_EQ(effects("WildspireSmoke"), 0u);
  EXPECT_FALSE(ring.IsActive);
}

TEST_F(ArenaTest, PlacesOfTheLanternHunt) {
  auto& window = show("fiendcourt");
  game("EVENT_STATE u8 1 1 0");
  EXPECT_EQ(task(), text(1128));
  game("EVENT_FIENDCOURT_RANKING u8 1 2 str Tam i32 9 i64 8 7 str Linnet i32 6 i64 5 4 str Linnet i32 6 i64 5 4");
  frames(1);
  EXPECT_TRUE(window.get<UIWindow>()->IsOpen());
  EXPECT_EQ(words(*window.find("myRanking"), "ranking") + words(*window.find("myRanking"), "zen"), "24");
  EXPECT_EQ(window.find("places")->find("content")->children().size(), 2u);
  game("EVENT_FIENDCOURT_RANKING u8 0 255 str Tam");  // cut off
  frames(1);
  EXPECT_EQ(window.find("places")->find("content")->children().size(), 1u);
  EXPECT_EQ(said("EVENT_FIENDCOURT_FAIL"), text(2571));
}

TEST_F(ArenaTest, TheMirrorRoad) {
  auto& panel = show("mirror-road");
  object("area")->add(*classNamed("UiRightSideArea"));
  game("RAZEVEDARODA_STATE u8 2 u32 5");
  EXPECT_EQ(words(panel, "timeText"), formatted(text(2244), "00:05"));
  frames(1, 4.2);
  EXPECT_EQ(words(panel, "timeText"), formatted(text(2244), "00:00"));
  game("RAZEVEDARODA_ENEMIES_COUNT u8 200");
  EXPECT_EQ(words(panel, "enemyUnitCount"), formatted(text(2236), 200));
  game("RAZEVEDARODA_PLAYERS_POSITION u8 0 50 100 1 2 3 4 5");
  game("RAZEVEDARODA_PLAYERS_POSITION u8 0 50 100");
  std::string places;
  each(panel, [&](SceneObject& o) {
    if (o.name == "playerMarkers" && o.active()) places += str(Rect::of(&o)->at.x, " ");
  });
  EXPECT_EQ(places, "0 134 268 ");
  auto& boss = *panel.find("bossMarker");
  game("RAZEVEDARODA_BOSS_POSITION u8 0");
  EXPECT_TRUE(boss.active());
  game("RAZEVEDARODA_BOSS_POSITION u8 255");
  EXPECT_FALSE(boss.active());
  EXPECT_EQ(said("RAZEVEDARODA_RESULT u8 2"), text(2245));
  EXPECT_EQ(said("BATTLE_SOCCER_REQUEST u8 10 i32 3"), formatted(text(1942), 3));
  EXPECT_EQ(said("BATTLE_SOCCER_REQUEST u8 6"), "");
}

TEST_F(ArenaTest, WhoComesBackFindsTheGateAsItIs) {
  enter(11, 50, 50);
  auto& button = *show("redspire-weapon").get<UIWindow>();
  game("EVENT_STATE u8 0 3 6");
  enter(3, 50, 50);
  frames(2, 1.1);
  enter(11, 50, 50);
  auto& deck = *Template::find("ember-bridge")->make(scene())->find("deck");
  game("EVENT_STATE u8 0 3 6");
  game("EVENT_REDSPIRE_WEAPON u32 4294967295 u8 1 f32 52 50 u8 3");
  frames(2, 1.1);
  EXPECT_TRUE(button.IsOpen());
  EXPECT_FALSE(deck.active());
  game("EVENT_STATE u8 0 3 1");  // the next round
  EXPECT_TRUE(deck.active());
  frames(2, 1.1);
  EXPECT_EQ(std::pair(button.IsOpen(), effects("RedspireWeapon02")), std::pair(false, size_t(0))) << "the last one's weapon";
}

TEST_F(ArenaTest, TheRingLeavesOtherMapsAlone) {
  enter(3, 34, 92);
  game("EVENT_WILDSPIRE_ZONE u8 0 1");
  EXPECT_FALSE(WorldManager::IsHoleZone(23, 75));
}

TEST_F(ArenaTest, MusicFollowsWhatWasToldOnTheWay) {
  i32 music = 0;
  the<WorldManager>().OnLoadNewMapFinished.on(
      &owner, [&](u16) { WorldManager::GetMapScene()->OnPlayBackground.on(&owner, [&](i32 id, bool) { music = id; }); });
  auto comesTo = [&](const std::string& state) {
    game("WARP u16 18 f32 34 92 180 i64 1 u16 18");
    if (!state.empty()) game(state);
    arrive();
    return std::exchange(music, 0);
  };
  for (auto playing : {"EVENT_STATE u8 2 3 0", "EVENT_STATE u8 1 3 0"}) {
    for (i32 round = 0; round < 2; ++round) {
      EXPECT_EQ(comesTo(playing), 1) << playing;
      enter(0, 50, 50);
    }
    EXPECT_EQ(comesTo(""), 0) << "the next round has not begun";
    enter(0, 50, 50);
  }
}

TEST_F(ArenaTest, TheNextRoundHasAWholeFloor) {
  enter(18, 34, 92);
  for (auto left :
       {"EVENT_STATE u8 2 0 0", "EVENT_STATE u8 2 4 0", "EVENT_WILDSPIRE_KILLS i32 2 9"}) {  // the last: without a word
    game("EVENT_STATE u8 2 3 0");
    game("EVENT_WILDSPIRE_ZONE u8 0 1");
    EXPECT_TRUE(WorldManager::IsHoleZone(23, 75));
    game("EVENT_WILDSPIRE_ZONE u8 1 0");
    frames(12);
    game(left);
    game("WARP u16 18 f32 34 92 180 i64 1 u16 18");
    arrive();
    EXPECT_EQ(task(), "") << left;
    game("EVENT_STATE u8 2 3 0");
    EXPECT_FALSE(WorldManager::IsHoleZone(23, 75)) << left;
    game("EVENT_WILDSPIRE_ZONE u8 0 0");
    frames(12);
    EXPECT_EQ(effects("WildspireSmoke"), 208u) << left;
  }
}
}  // namespace
