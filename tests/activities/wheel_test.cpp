#include "tests/activities/fixture.h"
#include "ui/manager.h"

using enum PacketCode;

struct WheelTest : ActivityTest {
  UIWindow& window = make<UIWindow>("wheel");
  Button& spin = *at(window, "spinButtonPanelGroup").get<Button>();
  WheelTest() { listen({WHEEL_FORTUNE_SPIN, WHEEL_FORTUNE_CLOSE}); }
  void open(i32 spins) {
    std::string slices;
    for (i32 i = 0; i < 8; ++i) slices += str(" str \"Prize ", i, "\" \"\" i32 1");
    game(str("WHEEL_FORTUNE_INFO i32 8", slices, " i32 ", spins, " str \"\" \"\" \"\""));
  }
  f32 angle() { return eulerOf(at(window, "wheelTransform").localRotation()).z; }
};

TEST_F(WheelTest, StopsWhereTheServerSays) {
  open(2);
  EXPECT_TRUE(window.IsOpen());
  spin.click();
  spin.click();
  EXPECT_EQ(sent(WHEEL_FORTUNE_SPIN), 1u);
  game("WHEEL_FORTUNE_SPIN u8 0 3 i32 1");
  frames(190, 0.1);
  EXPECT_FALSE(at(window, "resultWindow").active());
  EXPECT_FALSE(at(window, "close").get<Button>()->usable());
  UIUtility::CloseNewestWindow();
  EXPECT_TRUE(window.IsOpen());
  frames(15, 0.1);
  EXPECT_NEAR(angle(), 135, 0.1);
  EXPECT_NE(shown(at(window, "resultWindow")).find("Prize 3"), std::string::npos);
  EXPECT_TRUE(spin.usable());
  EXPECT_TRUE(at(window, "close").get<Button>()->usable());
  UIUtility::CloseNewestWindow();
  EXPECT_FALSE(window.IsOpen());
}

TEST_F(WheelTest, ClosesWhenNoAnswerComes) {
  open(0);
  EXPECT_FALSE(spin.usable());
  open(1);
  spin.click();
  frames(95, 0.1);
  EXPECT_TRUE(window.IsOpen());
  frames(10, 0.1);
  EXPECT_FALSE(window.IsOpen());
  game("WHEEL_FORTUNE_SPIN u8 0 3 i32 0");
  frames(5, 0.1);
  EXPECT_EQ(angle(), 0);
}

TEST_F(WheelTest, IsFreeAgainHoweverASpinEnds) {
  open(2);
  spin.click();
  game("WHEEL_FORTUNE_SPIN u8 1");  // refused
  EXPECT_TRUE(spin.usable());
  spin.click();
  game("WHEEL_FORTUNE_SPIN u8 0 3 i32 1");
  frames(5, 0.1);
  window.Hide();  // the link was lost while it turned
  open(1);
  EXPECT_TRUE(at(window, "close").get<Button>()->usable());
  spin.click();
  EXPECT_EQ(sent(WHEEL_FORTUNE_SPIN), 3u);
}

TEST_F(WheelTest, TheLastPrizeGoesWithTheNextSpin) {
  open(2);
  spin.click();
  game("WHEEL_FORTUNE_SPIN u8 0 3 i32 1");
  frames(205, 0.1);
  EXPECT_TRUE(at(window, "resultWindow").active());
  spin.click();
  game("WHEEL_FORTUNE_SPIN u8 0 5 i32 0");
  EXPECT_FALSE(at(window, "resultWindow").active());
}
