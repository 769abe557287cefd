#include "net/chained_flags.h"
#include "tests/activities/fixture.h"

using enum PacketCode;

struct DailyBonusTest : ActivityTest {
  UIWindow& window = make<UIWindow>("daily-bonus");
  CanvasGroup& claim = *at(window, "claimButtonPanelGroup").get<CanvasGroup>();
  DailyBonusTest() { listen({DAILY_BONUS_CLAIM, DAILY_BONUS_CLOSE, DAILY_SET_SHOW, DAILY_BONUS_DATA}); }
  static std::string with(u16 id, u32 flag, i64 amount) {  // experience, or so much of a currency
    return str(" u16 ", id, " u8 0 u16 1 u8 0 0 0 0 0 0 255 1 ", flag / 32, " u32 ", 1u << flag % 32, " i64 ", amount,
               " u8 0 0 0 255 0 0 0 0 0");
  }
  void days(i32 claimable, i32 opens, i32 count = 3) {
    std::string records;
    for (i32 i = 0; i < count; ++i) records += str(" u8 ", i == 0 ? 2 : i == 1 ? 1 : 0) + item(7169, 20);
    game(str("DAILY_BONUS_DATA i64 60 120 u8 ", claimable, " i32 ", count, records, " u8 ", opens, " 1"));
  }
};

TEST_F(DailyBonusTest, TheServerSaysWhetherItOpensAndWhatCanBeTaken) {
  days(0, 0);
  EXPECT_FALSE(window.IsOpen());
  EXPECT_EQ(claim.alpha, 0);
  EXPECT_FALSE(claim.interactable);
  EXPECT_EQ(shown(*window.object).find("Day 4"), std::string::npos);
  days(1, 1, 40);  // more than there is room for; what follows is read all the same
  EXPECT_TRUE(window.IsOpen());
  EXPECT_EQ(claim.alpha, 1);
  EXPECT_NE(shown(*window.object).find("Day 28|x 20|Extra|x 20|"), std::string::npos);
  EXPECT_EQ(sent(DAILY_SET_SHOW), 0u);
  at(window, "showOnLoginCheck").get<Toggle>()->set(false);
  EXPECT_EQ(asked(DAILY_SET_SHOW), (std::vector<Bytes>{{0}}));
}

struct BothWindows : TemplateSource {  // as the scene joins them
  std::optional<File> read(sv name) override {
    if (name != "both") return {};
    return File{
        std::string(name),
        R"xml(<o><daily-bonus id="all"/><daily-reward id="taken" _windowParent="all" _windowParentPanelGroup="all"/></o>)xml"};
  }
  std::vector<std::string> names() const override { return {"both"}; }
};
TEST_F(DailyBonusTest, WhatWasTakenIsShownInPlaceOfTheWindow) {
  the<Templates>().add(std::make_unique<BothWindows>());
  auto* both = Template::find("both")->make(scene());
  auto& popup = *both->find("taken")->get<UIWindow>();
  days(1, 1);
  claim.object->get<Button>()->click();
  claim.object->get<Button>()->click();
  EXPECT_EQ(sent(DAILY_BONUS_CLAIM), 1u);
  const std::string taken = " u8 2";
  game("DAILY_BONUS_CLAIM i32 4" + taken + item(3) + taken + with(7183, ItemChainedFlag::CURRENCY_AMOUNT, 1'500'000) + taken +
       with(7184, ItemChainedFlag::CURRENCY_AMOUNT, 1'500'000) + taken + with(3, ItemChainedFlag::EXPERIENCE, 2'500));
  EXPECT_TRUE(popup.IsOpen());
  EXPECT_FALSE(both->find("all")->get<CanvasGroup>()->blocksHits) << "a touch there would bring it to the front, unseen";
  const std::string words = shown(*popup.object);
  EXPECT_NE(words.find("x 1|x 1M|x 1.500.000|x 2K|"), std::string::npos) << words;
  days(0, 1);  // the player asks for the days once more
  frames(1);
  EXPECT_EQ(UIWindow::FocusedWindow(), &popup);
  at(popup, "ok").get<Button>()->click();
  EXPECT_FALSE(popup.IsOpen());
}

TEST_F(DailyBonusTest, ButtonsOfTheHudFollowTheServer) {
  auto* entry = Template::find("hud-entry")->make(scene());
  entry->add(*classNamed("DailyBonusButton"));
  EXPECT_FALSE(entry->active());
  game("DAILY_BONUS_OPEN u8 1");
  EXPECT_TRUE(entry->active());
  game("DAILY_BONUS_OPEN u8 0");
  EXPECT_FALSE(entry->active());
}
