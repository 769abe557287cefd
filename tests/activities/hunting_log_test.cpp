// The hunting log: reading a month, its orders and its scale, and who may see whose.
#include "activities/hunting_log.h"

#include "character/user_manager.h"
#include "tests/activities/fixture.h"
#include "ui/kit_displays.h"

using enum PacketCode;

TEST(HuntingLog, TheScaleEndsAtTheNextStep) {
  for (auto [value, top] : std::initializer_list<std::pair<f32, f32>>{
           {-1, -1}, {0, 100}, {100, 100}, {101, 250}, {250, 500}, {800, 1000}, {1000, 1000}, {1001, 2500}, {3e15f, 5e15f}})
    EXPECT_EQ(ClosestPowerOfTen(value), top) << value;
}

struct HuntingLogTest : ActivityTest {
  UIWindow& window = make<UIWindow>("hunting-log");
  HuntingLogTest() { listen({HUNTING_LOG, HUNTING_LOG_PRIVACY, HUNTING_LOG_GET_MAP, HUNTING_LOG_MAPS}); }
  // Damage is the first of the totals.
  static std::string day(i32 number, i32 level, i32 seconds, i64 damage) {
    return str(" u8 ", number, " u32 ", level, " i32 ", seconds, " i64 ", damage, " 0 0 i32 0 i64 0");
  }
  std::string days() {  // as the table shows them
    frames(2);
    std::string all = shown(at(window, "tableRows")), first;
    for (size_t i = 0; (i = all.find("/05/2026|", i)) != all.npos; ++i) first += all.substr(i - 2, 2) + " ";
    return first;
  }
};

TEST_F(HuntingLogTest, TheTableIsSortedByAnyColumn) {
  game("HUNTING_LOG u8 0 u32 77 u8 1");
  game("HUNTING_LOG_GET_MAP u8 0 u32 77 u16 0 u8 31 u16 2026 u8 5 9" + day(2, 200, 0, 1234567) + day(5, 202, 90061, 500) +
       day(7, 201, 10, 900) + day(32, 1, 1, 1) + day(0, 1, 1, 1));
  EXPECT_EQ(days(), "02 05 07 ");
  EXPECT_NE(shown(at(window, "tableRows")).find("05/05/2026|202|01:01:01|500|0|"), std::string::npos);
  auto header = [&](i32 column) {
    std::vector<Button*> all;
    at(window, "table").all(all);
    all[size_t(column)]->click();
  };
  header(1);
  EXPECT_EQ(days(), "05 07 02 ");
  header(3);
  EXPECT_EQ(days(), "02 07 05 ");
  header(1);
  EXPECT_EQ(days(), "02 07 05 ");
  at(window, "huntingShowAccumulatedToggle").get<Toggle>()->set(false);
  frames(2);
  const std::string rates = shown(at(window, "tableRows"));
  EXPECT_NE(rates.find("|90.00|"), std::string::npos);
  EXPECT_EQ(rates.find("1.234.567"), std::string::npos);  // no time, no rate
}

TEST_F(HuntingLogTest, APrivateLogStaysClosed) {
  game("HUNTING_LOG u8 1");
  EXPECT_TRUE(at(window, "panelBlock").active());
  EXPECT_TRUE(window.IsOpen());
  game("HUNTING_LOG_GET_MAP u8 0 u32 77 u16 0 u8 31 u16 2026 u8 5 9");
  EXPECT_FALSE(at(window, "panelBlock").active());
  game("HUNTING_LOG_GET_MAP u8 1");
  EXPECT_TRUE(at(window, "panelBlock").active());
}

TEST_F(HuntingLogTest, WhoIsFarAwayHasNothingOfTheOneBefore) {
  game("HUNTING_LOG u8 0 u32 77 u8 1");
  game("HUNTING_LOG_GET_MAP u8 0 u32 77 u16 0 u8 31 u16 2026 u8 5 9" + day(2, 200, 0, 1));
  at(window, "playerName").get<Text>()->set("Ilse");
  game("HUNTING_LOG u8 0 u32 78 u8 1");
  EXPECT_EQ(days(), "");
  EXPECT_EQ(at(window, "playerName").get<Text>()->text, "");
}

TEST_F(HuntingLogTest, AMapThatAPrivateLogHidesIsShownInOnesOwn) {
  the<UserManager>().Index = 5;
  game("HUNTING_LOG u8 0 u32 77 u8 0");
  game("HUNTING_LOG_MAPS i32 1 u16 3");
  at(window, "selectField").get<UI::UISelectField>()->SelectOption(LanguageManager::GetText(LanguageFile::WorldName, 3));
  game("HUNTING_LOG_GET_MAP u8 1");
  game("HUNTING_LOG u8 0 u32 5 u8 0");
  EXPECT_EQ(asked(HUNTING_LOG_GET_MAP), (std::vector<Bytes>{{77, 0, 0, 0, 3, 0}, {5, 0, 0, 0, 3, 0}}));
}
