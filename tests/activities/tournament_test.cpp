// Tournaments: choosing one, its tabs as the server allows them, registering, and the player's match.
#include "activities/bracket_picture.h"
#include "tests/activities/fixture.h"
#include "ui/number_input.h"

using enum PacketCode;

TEST(BracketPicture, LosesItsEmptyEndExceptForTheMargin) {
  for (auto [empty, height] : {std::pair(20, 88), {3, 105}, {0, 108}, {100, 8}}) {
    Picture p{2, 100, std::vector<u8>(800)};
    for (int row = 0; row < 100 - empty; ++row) std::fill_n(&p.pixels[size_t(row) * 8], 8, u8(255));
    if (empty < 100) p.pixels[1] = 0;  // magenta
    Picture cut = CropTexture(p, 8);
    EXPECT_EQ(cut.height, height) << empty;
    EXPECT_EQ(cut.pixels.size(), size_t(height) * 8);
    EXPECT_EQ(cut.pixels[3], 0);
    EXPECT_EQ(cut.pixels[7], empty < 100 ? 255 : 0);
  }
}

struct TournamentsTest : ActivityTest {
  TournamentsTest() {
    listen({TOURNAMENT_OPEN, TOURNAMENT_SELECT, TOURNAMENT_INFO_REQUEST, TOURNAMENT_INFORMATION_TAB, TOURNAMENT_REGISTER_TAB,
            TOURNAMENT_REGISTER, TOURNAMENT_ENTER_TAB, TOURNAMENT_ENTER_MATCH, TOURNAMENT_SPECTATE_TAB, TOURNAMENT_SPECTATE_MATCH,
            TOURNAMENT_PLAYERLIST_TAB, TOURNAMENT_PARTICIPANT_INFO});
  }
  static bool usable(SceneObject& o) { return o.get<Button>()->usable(); }
};

TEST_F(TournamentsTest, TheFirstOneIsChosenUntilThePlayerChoosesAnother) {
  auto& window = make<UIWindow>("tournaments");
  window.Show();
  const std::string list =
      "TOURNAMENT_OPEN u8 2 u32 4 str Cup i32 2 u8 4 i32 20 u8 1 i32 11 u8 0 u32 9 str Ford i32 4 u8 3 i32 -1 u8 0 i32 0 u8 0";
  game(list);
  frames(2);
  EXPECT_EQ(last(TOURNAMENT_SELECT), (Bytes{4, 0, 0, 0}));
  EXPECT_NE(shown(at(window, "list")).find("Registration open - places left: 11"), std::string::npos);
  std::vector<Toggle*> rows;
  at(window, "list").all(rows);
  rows[1]->set(true);
  EXPECT_EQ(last(TOURNAMENT_SELECT), (Bytes{9, 0, 0, 0}));
  frames(2);
  EXPECT_TRUE(at(window, "detailsBlock").active()) << "its details are on their way";

  auto details = [&](i32 state, i64 seconds, bool canOpen, i32 id = 9) {
    game(str("TOURNAMENT_SELECT u32 ", id, " str Ford str Rules u8 ", state, " i32 ", state + 1,
             " u8 4 i32 -1 u8 0 i32 0 str soon i64 ", seconds, " u8 ", i32(canOpen), " 2 i32 48 -1 u8 9 i32 40 180 u8 0"));
    return at(window, "dateText").get<Text>()->text;
  };
  details(4, 90, true, 4);
  EXPECT_FALSE(usable(at(window, "openButton"))) << "it would open the one before";
  details(4, 90, true);
  EXPECT_EQ(at(window, "openButton").inside<Text>()->shown(), "Results");
  details(0, 90, true);
  EXPECT_EQ(at(window, "openButton").inside<Text>()->shown(), "View") << "it is only announced";
  EXPECT_NE(details(1, 90, true).find("(soon, in 1 minute"), std::string::npos);
  click(window, "openButton");
  EXPECT_EQ(last(TOURNAMENT_INFO_REQUEST), (Bytes{1, 9, 0, 0, 0, 1}));
  EXPECT_NE(at(window, "descriptionText").get<Text>()->text.find("* Without pets\n* Level 180 or higher\n"), std::string::npos);
  EXPECT_EQ(details(4, 0, false).find(TextManager::GetText(2686)), std::string::npos);
  EXPECT_FALSE(usable(at(window, "openButton")));

  window.Hide();
  window.Show();
  game(list);
  EXPECT_EQ(last(TOURNAMENT_SELECT), (Bytes{4, 0, 0, 0}));
}

TEST_F(TournamentsTest, TheNoticeGoesWhenItsTimeIsOver) {
  auto& notice = make<CanvasGroup>("tournament-notice");
  game("TOURNAMENT_NOTIFICATION_SHOW i64 90");
  frames(1, 80);
  EXPECT_TRUE(notice.object->active());
  game("TOURNAMENT_NOTIFICATION_SHOW i64 0");
  EXPECT_FALSE(notice.object->active());
  game("TOURNAMENT_NOTIFICATION_SHOW i64 30");
  frames(1, 20);
  EXPECT_TRUE(notice.object->active());
  frames(2, 11);
  EXPECT_FALSE(notice.object->active());
}

struct TournamentInfoTest : TournamentsTest {
  UIWindow& window = make<UIWindow>("tournament-info");
  void open(i32 first, const std::string& tabs) {
    game(str("TOURNAMENT_INFO_REQUEST u32 7 u8 ", first, " str Cup u8 ", tabs));
    frames(12);
  }
  bool isOn(sv tab) { return at(window, tab).get<Toggle>()->isOn; }
};

TEST_F(TournamentInfoTest, TheServerSaysWhichTabsThereAre) {
  open(1, "4 4 2 1 1 0 2 2 0");
  EXPECT_TRUE(isOn("informationTab"));  // the first tab can't be chosen: the lowest one takes its place
  EXPECT_FALSE(at(window, "playersTab").active());
  EXPECT_FALSE(at(window, "registerTab").get<Toggle>()->interactable);
  EXPECT_EQ(last(TOURNAMENT_INFORMATION_TAB), (Bytes{7, 0, 0, 0}));
  window.Hide();
  EXPECT_FALSE(isOn("informationTab"));
  open(4, "1 0 2");  // what isn't named stays as it was
  EXPECT_TRUE(isOn("matchTab"));
  EXPECT_EQ(sent(TOURNAMENT_ENTER_TAB), 1u);
  game("TOURNAMENT_INFO_REQUEST u32 7 u8 0 str Cup u8 0");
  EXPECT_FALSE(window.IsOpen());
}

TEST_F(TournamentInfoTest, AnAmountMustBeAboveZeroToRegister) {
  open(1, "1 1 2");
  game("TOURNAMENT_REGISTER_TAB u8 3 1 i32 83 u16 7281 i64 5");
  auto& button = at(window, "registerButton");
  auto& amount = *at(window, "amount").get<UINumberInput>();
  EXPECT_FALSE(usable(button));
  amount.SetRange(0, 50);
  amount.SetValue(20, true, true);
  EXPECT_TRUE(usable(button));
  click(window, "registerButton");
  EXPECT_EQ(last(TOURNAMENT_REGISTER), (Bytes{7, 0, 0, 0, 3, 20, 0, 0, 0, 0, 0, 0, 0}));
  EXPECT_FALSE(usable(button));
  game("TOURNAMENT_REGISTER u8 1 i32 2578 2571");
  EXPECT_EQ(told(), "2571 ");
  amount.SetRange(0, 50);
  amount.SetValue(40, true, true);
  game("CURRENCY_LIST u8 1 u16 7281 i64 30 0");  // what is left is told later
  EXPECT_EQ(amount.Value(), 30);
  EXPECT_NE(shown(at(window, "ownedText")).find("30"), std::string::npos);
}

TEST_F(TournamentInfoTest, NewDataOfATabAnswerItsButtonToo) {
  const std::string data = "TOURNAMENT_REGISTER_TAB u8 0 1 i32 83";
  open(1, "2 0 2 1 2");
  for (int i = 0; i < 2; ++i) {
    game(data);
    frames(1, Pointers::kOneTouch);
    click(window, "registerButton");
  }
  EXPECT_EQ(sent(TOURNAMENT_REGISTER), 2u);

  for (auto tab : {"informationTab", "registerTab", "informationTab", "registerTab"}) at(window, tab).get<Toggle>()->set(true);
  game(data);
  frames(1, Pointers::kOneTouch);
  EXPECT_FALSE(usable(at(window, "registerButton"))) << "the next data would answer what is pressed now";
  game(data);
  EXPECT_TRUE(usable(at(window, "registerButton")));
}

TEST_F(TournamentInfoTest, AMatchCanBeEnteredWhileItIsOpen) {
  open(4, "1 4 2");
  auto match = [&](i32 state, i64 seconds) {
    game(str("TOURNAMENT_ENTER_TAB u32 5 u8 ", state,
             " u32 1 str Linnet u8 4 i32 -1 u8 0 u32 2 str \"<size=9>Wick\" u8 0 i32 3 u8 1 str 18:00 "
             "str 18:30 i64 ",
             seconds, " i32 -1"));
    return at(window, "matchText").get<Text>()->text;
  };
  EXPECT_NE(match(0, 90).find("from 18:00 to 18:30"), std::string::npos);
  EXPECT_FALSE(usable(at(window, "enterButton")));
  EXPECT_NE(shown(at(window, "match")).find("-|---|"), std::string::npos);
  EXPECT_EQ(sent(TOURNAMENT_ENTER_TAB), 1u);
  frames(3, 31);
  EXPECT_EQ(sent(TOURNAMENT_ENTER_TAB), 2u);  // its time has come: how is it now?
  match(1, 600);
  click(window, "enterButton");
  ASSERT_EQ(dialogs.size(), 1u);
  dialogs[0].OnAccept();
  EXPECT_EQ(last(TOURNAMENT_ENTER_MATCH), (Bytes{7, 0, 0, 0, 5, 0, 0, 0}));
  EXPECT_EQ(match(3, 0), "You are out of this tournament.");
}

TEST_F(TournamentInfoTest, MatchesWithoutEmblemsCarryNone) {
  open(6, "1 6 2");
  game("TOURNAMENT_SPECTATE_TAB i32 2 u32 6 u8 0 str Quill u8 0 str Wick u8 0 u32 8 u8 0 str Ilse u8 0 str Tam u8 0");
  frames(2);
  EXPECT_FALSE(usable(at(window, "watchButton")));
  std::vector<Toggle*> rows;
  at(window, "matchList").all(rows);
  ASSERT_EQ(rows.size(), 2u);
  rows[1]->set(true);
  EXPECT_EQ(at(window, "matchChoice").get<Text>()->text, "Ilse VS Tam");
  click(window, "watchButton");
  EXPECT_EQ(last(TOURNAMENT_SPECTATE_MATCH), (Bytes{7, 0, 0, 0, 8, 0, 0, 0}));
}

TEST_F(TournamentInfoTest, ATeamTellsWhoIsInIt) {
  open(2, "1 2 2");
  auto& panel = at(window, "participantInfo");
  auto& text = *at(window, "participantText").get<Text>();
  game("TOURNAMENT_PARTICIPANT_INFO u8 0 i32 1 str Quill u8 0 i32 9 u8 0 0");
  EXPECT_TRUE(panel.active());
  EXPECT_TRUE(text.text.starts_with("Quill ("));
  game("TOURNAMENT_PARTICIPANT_INFO u8 1 i32 2571");
  EXPECT_FALSE(panel.active());
  EXPECT_EQ(told(), "2571 ");
  game("TOURNAMENT_PARTICIPANT_INFO u8 0 i32 0");
  EXPECT_TRUE(panel.active());
  EXPECT_EQ(text.text, "");
  window.Hide();
  game("TOURNAMENT_PARTICIPANT_INFO u8 0 i32 0");  // too late
  EXPECT_FALSE(panel.active());
}

TEST_F(TournamentInfoTest, AnotherOneTakesThePlaceOfTheFirst) {
  open(1, "1 1 2");
  game("TOURNAMENT_INFO_REQUEST u32 8 u8 1 str Ford u8 1 1 2");
  frames(12);
  EXPECT_EQ(last(TOURNAMENT_REGISTER_TAB), (Bytes{8, 0, 0, 0}));
  game("TOURNAMENT_REGISTER_TAB u8 0 1 i32 83");  // of the first
  EXPECT_FALSE(usable(at(window, "registerButton")));
  game("TOURNAMENT_REGISTER_TAB u8 0 1 i32 83");
  click(window, "registerButton");
  EXPECT_EQ(last(TOURNAMENT_REGISTER), (Bytes{8, 0, 0, 0, 0}));
}

TEST_F(TournamentInfoTest, WhoMayNotRegisterCantByChoosingATeam) {
  open(1, "1 1 2");
  const std::string teams = " i32 83 1 u32 5 str Millward emblem " + std::string(64, '0') + " u8 0";
  for (bool allowed : {true, false}) {
    game(str("TOURNAMENT_REGISTER_TAB u8 2 ", i32(allowed), teams));
    UintEventChannelSO::find("Tournaments/SelectPremadeEvent")->RaiseEvent(5);
    EXPECT_EQ(usable(at(window, "registerButton")), allowed);
  }
}
