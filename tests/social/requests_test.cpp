#include "engine/ui/control.h"
#include "net/network_manager.h"
#include "social/channels.h"
#include "tests/social/fixture.h"
#include "ui/timers.h"

namespace {
struct RequestsTest : SocialTest {
  SceneObject* canvas = object("canvas");
  RequestsTest() {
    canvas->add<Rect>();
    canvas->add<Canvas>();
  }
  UIWindow& window(sv name) {
    auto& w = make<UIWindow>(name, canvas);
    frames(1);
    return w;
  }
};

TEST_F(RequestsTest, AQuestionIsAnsweredOnce) {
  auto& card = window("player-request");
  auto press = [&](sv words) {
    std::vector<Button*> buttons;
    card.object->all(buttons);
    for (auto* b : buttons)
      if (b->object->inside<Text>(true)->shown() == words) b->click();
    frames(1);
  };
  game("GUILD_JOIN_ANSWER u8 0 str Ilse Lanternry i32 20");
  EXPECT_TRUE(card.IsOpen());
  press("Yes");
  EXPECT_FALSE(card.IsOpen());
  game("GUILD_HOSTILE_ANSWER u8 0 str Ilse Lanternry i32 20");
  game("BATTLE_SOCCER_ANSWER u8 0 u32 5 str Tam i32 20");  // takes its place
  press("No");
  game("DUEL_ANSWER u8 0 u32 5 str Tam i32 20");
  frames(1, 19);
  EXPECT_TRUE(card.IsOpen());
  frames(2, 1);  // the time is over
  EXPECT_FALSE(card.IsOpen());
  game("DUEL_ANSWER u8 2");
  EXPECT_FALSE(card.IsOpen());
  settle();
  EXPECT_EQ(received(PacketCode::GUILD_JOIN_ANSWER), std::vector<Bytes>{{1}});
  EXPECT_EQ(received(PacketCode::GUILD_HOSTILE_ANSWER), std::vector<Bytes>{});
  EXPECT_EQ(received(PacketCode::BATTLE_SOCCER_ANSWER), std::vector<Bytes>{{0}});
  EXPECT_EQ(received(PacketCode::DUEL_ANSWER), std::vector<Bytes>{}) << "silence is no answer";
  EXPECT_EQ(said("GUILD_ALLIANCE_JOIN_ANSWER u8 1"), text(1604));
}

TEST_F(RequestsTest, TheScoreOfADuelIsSeenWithoutAClock) {
  auto& clock = make<UIUpperTimer>("upper-timer");
  object("duel")->add(*classNamed("Duel"));
  ViewportManager::SetTarget(7);
  game("DUEL_START u32 500 str Tam");
  EXPECT_EQ(ViewportManager::Target(), ViewportManager::kNone) << "a beast of before would be walked to";
  EXPECT_FALSE(clock.IsOpen());
  game(str("DUEL_SCORE u32 500 ", myIndex(), " i32 2 1"));
  EXPECT_EQ(clock.DescriptionText->text, "Linnet: 1<br>Tam: 2");
  EXPECT_TRUE(clock.IsOpen());
  EXPECT_FALSE(clock._clock->active());
  the<WorldEvents>().OnChangeMap.raise(3);
  EXPECT_TRUE(clock.IsOpen()) << "it is fought elsewhere";
  the<Clock>().now += 60;
  for (u16 map : {2, 3}) {
    the<WorldEvents>().OnChangeMap.raise(map);
    EXPECT_FALSE(clock.IsOpen()) << "whoever leaves his duel may hear no word of its end";
  }
  game("DUEL_SPECTATOR u8 1 u32 1 2 str A B i32 0 0");
  game("DUEL_SCORE u32 500 600 i32 3 1");
  EXPECT_EQ(clock.DescriptionText->text, "Linnet: 1<br>Tam: 3");
  game("DUEL_SPECTATOR u8 0 u32 1 2 str A B i32 4 5");
  EXPECT_EQ(clock.DescriptionText->text, "A: 4<br>B: 5");
  game("DUEL_END u8 1");
  EXPECT_FALSE(clock.IsOpen());

  game("DUEL_SPECTATOR u8 0 u32 1 2 str A B i32 4 5");
  the<WorldEvents>().OnChangeMap.raise(3);
  EXPECT_TRUE(clock.IsOpen()) << "on the way there";
  the<Clock>().now += 60;
  the<WorldEvents>().OnChangeMap.raise(2);
  game("DUEL_SCORE u32 1 2 i32 5 5");
  EXPECT_FALSE(clock.IsOpen()) << "they fight on without the player";

  game("DUEL_SPECTATOR u8 0 u32 1 2 str A B i32 4 5");
  the<NetworkManager>().OnDisconnect.raise();
  EXPECT_FALSE(clock.IsOpen()) << "whoever comes back watches nobody";

  game("DUEL_START u32 500 str Tam");
  game(str("DUEL_SCORE u32 500 ", myIndex(), " i32 2 1"));
  the<NetworkManager>().OnDisconnect.raise();
  the<WorldEvents>().OnChangeMap.raise(3);
  EXPECT_FALSE(clock.IsOpen()) << "it may be over";
}

TEST_F(RequestsTest, ADuelCanBeWatched) {
  auto& list = window("duels");
  game("DUEL_LIST i32 7 str A B i32 8 str C D");
  frames(2);
  EXPECT_TRUE(list.IsOpen());
  auto* row = list.object->find("name1")->parent();
  row->get<Button>()->click();
  dialogs.back().OnAccept();
  the<WorldEvents>().OnWorldTeleport.raise();
  EXPECT_FALSE(list.IsOpen());
  EXPECT_EQ(sent(PacketCode::CLOSE_INTERFACE), 1u);
  EXPECT_EQ(received(PacketCode::DUEL_SPECTATOR), (std::vector<Bytes>{{7, 0, 0, 0}}));
  game("DUEL_LIST i32 7 str A B");
  game("DUEL_SPECTATOR u8 1");
  EXPECT_TRUE(list.IsOpen()) << "it was over: there may be another one";
  game("DUEL_SPECTATOR u8 0 u32 1 2 str A B i32 4 5");
  EXPECT_FALSE(list.IsOpen());
}

TEST_F(RequestsTest, ABannerTellsHowAFightEnded) {
  auto& banner = window("pvp-message");
  auto words = [&] { return banner.IsOpen() ? banner.object->find("words")->get<Text>()->text : ""; };
  struct Case {
    std::string packet;
    i32 text;
  };
  for (auto& c : {Case{"DUEL_END u8 0 str A B", 0}, Case{"DUEL_END u8 2", 201515}, Case{"BATTLE_SOCCER_END u8 2", 0},
                  Case{"BATTLE_SOCCER_END u8 4", 201516}, Case{"LAST_MAN_STANDING_RESULT u8 1", 201512},
                  Case{"PVP_FINISH u8 1 0", 201511}}) {
    game(c.packet);
    EXPECT_EQ(words(), c.text ? text(c.text) : "") << c.packet;
    frames(2, 5.1);
    EXPECT_FALSE(banner.IsOpen());
  }
  kPvPWindowDisplay->RaiseEvent(3);
  EXPECT_EQ(words(), text(201513));
  EXPECT_EQ(said("LAST_MAN_STANDING_RESULT u8 3 i32 12"), "Your result: 12");

  auto& notice = *make<Canvas>("guild-announcement", canvas).object->find("content");
  make<Canvas>("world-loading", canvas);
  the<WorldLoadingEvents>().OnDisplayLoading.raise(true);
  game("GUILD_ANNOUNCEMENT_DISPLAY str Tonight f32 3");
  frames(20, 0.5);
  the<WorldLoadingEvents>().OnDisplayLoading.raise(false);
  EXPECT_TRUE(banner.IsOpen() && notice.active()) << "nobody has seen them yet";
  frames(11, 0.5);
  EXPECT_FALSE(banner.IsOpen() || notice.active());
}
}  // namespace
