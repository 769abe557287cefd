// What a guild does about the siege, against the shipped window.
#include "engine/ui/control.h"
#include "events/castle_siege.h"
#include "items/inventory.h"
#include "tests/events/fixture.h"
#include "ui/list.h"
#include "ui/number_input.h"

namespace {
struct SiegeWindowTest : EventTest {
  SceneObject& window = show("castle-siege-npc");
  UINumberInput& signs = *window.find("registerSignInput")->get<UINumberInput>();

  SiegeWindowTest() {
    using enum PacketCode;
    for (auto code : {CASTLE_SIEGE_GUILD_LIST, CASTLE_SIEGE_SIGN_INFORMATION, CASTLE_SIEGE_REGISTER, CASTLE_SIEGE_REGISTER_SIGN,
                      CASTLE_SIEGE_MOVE_TO_EVENT})
      testAnswers(code);
    auto writs = std::make_shared<Item>(CastleSiege::kSign);
    writs->durability = 40;
    InventoryManager::Instance()->AddItem(20, writs);
  }
  void inform(int state, int standing) {
    game(str("CASTLE_SIEGE_INFORMATION str Millward Ilse u8 ", state, " ", standing,
             " u16 2026 u8 12 21 18 0 u16 2026 u8 12 23 22 30 u16 2026 u8 12 24 20 0 u32 51300"));
  }
  void turnTo(sv tab) { window.find(tab)->get<Toggle>()->set(true); }
  void click(sv button) { window.find(button)->get<Button>()->click(); }
  bool usable(sv name) const { return CanvasGroup::interactableAt(window.find(name)); }
  bool shown(sv name) const { return window.find(name)->active(); }
};

TEST_F(SiegeWindowTest, WhatCanBeDoneFollowsTheStage) {
  struct {
    int state, standing, stage;
    bool enter, registration;
  } cases[] = {{6, 1, 1081, false, false}, {6, 2, 1081, true, false},  {7, 2, 1082, true, false}, {3, 2, 1079, false, true},
               {1, 0, 1078, false, true},  {5, 2, 1080, false, false}, {12, 2, 0, false, false}};
  for (auto& c : cases) {
    inform(c.state, c.standing);
    EXPECT_EQ(words(window, "stateText"), c.stage ? text(c.stage) : "") << c.state;
    EXPECT_EQ(usable("enterButtonGroup"), c.enter) << c.state << c.standing;
    EXPECT_EQ(window.find("enterButtonGroup")->get<CanvasGroup>()->alpha, c.enter ? 1 : 0.5f) << c.state << c.standing;
    EXPECT_EQ(usable("registerToggleGroup"), c.registration) << c.state;
  }
  EXPECT_TRUE(window.get<UIWindow>()->IsOpen());
  EXPECT_EQ(words(window, "siegeDateText"), formatted(text(1075), 24, 12, 2026, 20, 0));

  inform(7, 2);
  click("enterButtonGroup");
  auto late = dialogs.back().OnAccept;
  late();
  late();  // the window has closed
  EXPECT_EQ(sent(PacketCode::CASTLE_SIEGE_MOVE_TO_EVENT), 1u);
  EXPECT_EQ(sent(PacketCode::CLOSE_INTERFACE), 1u);
}

TEST_F(SiegeWindowTest, AGuildRegistersOnce) {
  inform(1, 1);
  turnTo("registerToggleGroup");
  EXPECT_TRUE(shown("registerGuildWindow"));
  click("registerGuildButtonGroup");
  dialogs.back().OnAccept();
  EXPECT_TRUE(shown("registerSpinner"));
  EXPECT_EQ(sent(PacketCode::CASTLE_SIEGE_REGISTER), 1u);
  EXPECT_EQ(said("CASTLE_SIEGE_REGISTER u8 2"), text(1088));
  EXPECT_TRUE(usable("registerGuildButtonGroup"));
  EXPECT_EQ(said("CASTLE_SIEGE_REGISTER u8 0"), text(1086));
  turnTo("stateToggle");
  turnTo("registerToggleGroup");
  EXPECT_TRUE(shown("registerGuildWindow"));
  EXPECT_FALSE(usable("registerGuildButtonGroup"));
}

TEST_F(SiegeWindowTest, SignsAreHandedIn) {
  inform(3, 2);
  turnTo("registerToggleGroup");
  EXPECT_TRUE(shown("registerSignWindow"));
  EXPECT_FALSE(usable("registerSignButtonGroup"));
  signs.SetValue(250, true, false);
  EXPECT_EQ(signs.Value(), 40);  // that are there
  click("registerSignButtonGroup");
  signs.SetValue(1, true, false);
  dialogs.back().OnAccept();  // as it was asked
  EXPECT_EQ(sent(PacketCode::CASTLE_SIEGE_REGISTER_SIGN), 1u);
  EXPECT_EQ(received(PacketCode::CASTLE_SIEGE_REGISTER_SIGN), (std::vector<Bytes>{{40, 0, 0, 0}}));
  game("CASTLE_SIEGE_REGISTER_SIGN u8 0 i32 40");
  EXPECT_EQ(words(window, "registerSignRegisteredText"), formatted(text(1095), 40));
  EXPECT_EQ(signs.Value(), 0);
  signs.SetValue(10, true, false);
  game("STORAGE_ITEM_REMOVE u8 1 20");  // the bag is told of later
  EXPECT_EQ(signs.Value(), 0);
  EXPECT_EQ(words(window, "registerSignCurrentText"), formatted(text(1094), 0));
  EXPECT_EQ(said("CASTLE_SIEGE_REGISTER_SIGN u8 1"), text(1090));
}

TEST_F(SiegeWindowTest, TheListIsFilledWhileItIsLookedAt) {
  inform(6, 2);
  const std::string list = "CASTLE_SIEGE_GUILD_LIST i32 3 str Millward i32 9 u8 1 str Oakrest i32 8 u8 2 str Reedfolk i32 7 u8 0";
  auto& rows = *window.find("guildList")->get<UIScrollRect>();
  game(list);
  EXPECT_EQ(rows.Count(), 0u);
  turnTo("guildsToggle");
  EXPECT_TRUE(shown("guildListSpinner"));
  turnTo("stateToggle");
  turnTo("guildsToggle");  // asks again
  game(list);
  game(list);
  EXPECT_FALSE(shown("guildListSpinner"));
  frames(2);
  std::string all;
  each(*rows.object, [&](SceneObject& o) {
    if (o.name == "stateText" || o.name == "idText") all += o.get<Text>()->shown() + " ";
  });
  EXPECT_EQ(all, str("0 ", text(1036), " 1 ", text(1037), " 2 ", text(1035), " "));
}

TEST_F(SiegeWindowTest, TheButtonFollowsWhatTheGuildMayDo) {
  for (auto [state, standing, may] : {std::tuple(3, 1, false), {1, 1, true}, {1, 2, false}, {1, 1, true}}) {
    inform(state, standing);
    turnTo("stateToggle");
    turnTo("registerToggleGroup");
    EXPECT_EQ(usable("registerGuildButtonGroup"), may) << state << standing;
  }
}
}  // namespace
