#include "activities/calendar_info.h"
#include "activities/windows/calendar_day.h"
#include "realm/realm.h"
#include "tests/activities/fixture.h"

using enum PacketCode;

TEST(CalendarDate, KnowsItsMonth) {
  const struct {
    CalendarDate month;
    i32 firstWeekday, days;
  } cases[] = {{{2015, 2}, 0, 28}, {{2024, 2}, 4, 29}, {{2024, 6}, 6, 30},
               {{1900, 2}, 4, 28}, {{2024, 13}, 0, 0}, {{2024, 0}, 0, 0}};
  for (auto& c : cases) {
    EXPECT_EQ(c.month.FirstWeekday(), c.firstWeekday) << c.month.year << "-" << i32(c.month.month);
    EXPECT_EQ(c.month.DaysInMonth(), c.days) << c.month.year << "-" << i32(c.month.month);
  }
  EXPECT_EQ((CalendarDate{2024, 12, 31}.NextMonth()), (CalendarDate{2025, 1, 0}));
}

struct CalendarTest : ActivityTest {
  UIWindow& window = make<UIWindow>("calendar");
  UIWindow& details = make<UIWindow>("calendar-info");
  std::vector<CalendarDay*> cells;
  i32 downloads = 0;
  CalendarTest() {
    listen({CALENDAR_DATA, CALENDAR_PIN});
    window.object->all(cells, true);
    realm.onHttp("/picture", [this](const WebRequest&) {
      ++downloads;
      const auto png = writePng({2, 2, Bytes(16, 255)});
      return WebAnswer{200, std::string(png.begin(), png.end()), "image/png"};
    });
  }
  // The 3rd and the 5th of a month have the same decoration; on the 3rd something happens, on the 5th nothing that has a name.
  void month(i32 year, i32 month, i32 today) {
    const std::string picture = realm.httpAddress("/picture");
    game(str("CALENDAR_DATA u16 ", year, " u8 ", month, " ", today, " 1 u16 ", year, " u8 1 ", month,
             " 2 3 1 str \"Ferry race\" \"Bring socks\" \"\" \"", picture, "\" u8 5 1 str \"\" \"Nothing\" \"\" \"", picture,
             "\" u8 1 u16 ", year, " u8 ", month, " 3"));
  }
  std::string weeks() {
    std::string all;
    for (size_t i = 0; i < 42; i += 7) all += cells[i]->object->parent()->active() ? "1" : "0";
    return all;
  }
};

TEST_F(CalendarTest, MonthsTakeAsManyWeeksAsTheyNeed) {
  month(2024, 6, 12);
  EXPECT_FALSE(cells[6]->HasData) << "it is not open";
  window.Show();
  EXPECT_EQ(sent(CALENDAR_DATA), 1u);
  month(2015, 2, 1);
  EXPECT_EQ(weeks(), "111100");
  EXPECT_TRUE(cells[0]->HasData && cells[27]->HasData && !cells[28]->HasData);
  EXPECT_TRUE(cells[0]->_highlight->active());
  month(2024, 6, 12);
  EXPECT_EQ(weeks(), "111111");
  EXPECT_EQ(cells[35]->_dayText->text, "30");
  at(window, "selectField").find("on")->get<Button>()->click();
  EXPECT_EQ(at(window, "selectField").find("words")->get<Text>()->text, "July 2024");
  EXPECT_EQ(cells[1]->_dayText->text, "1");
  EXPECT_FALSE(cells[12]->_highlight->active());
}

TEST_F(CalendarTest, PicturesComeOnceForAllDays) {
  window.Show();
  month(2024, 9, 1);  // begins on a Sunday
  until([&] { return cells[2]->_bannerImage->texture && cells[4]->_bannerImage->texture; });
  month(2024, 9, 1);
  EXPECT_TRUE(cells[4]->_bannerImage->texture);
  EXPECT_EQ(downloads, 1);
}

TEST_F(CalendarTest, DaysArePinned) {
  window.Show();
  month(2024, 9, 1);
  EXPECT_FALSE(cells[4]->_button->usable());
  cells[2]->_button->click();
  EXPECT_TRUE(details.IsOpen());
  EXPECT_NE(shown(*details.object).find("Events on 3-9-2024"), std::string::npos);
  auto* pin = at(details, "buttonPin").get<Button>();
  pin->click();
  EXPECT_EQ(asked(CALENDAR_PIN), (std::vector<Bytes>{{0xE8, 7, 9, 3}}));
  cells[2]->_button->click();
  frames(1, Pointers::kOneTouch);
  EXPECT_TRUE(pin->usable()) << "whoever chooses a day does not wait for the one before";
  game("CALENDAR_PIN u8 0 u16 2024 u8 9 3");
  EXPECT_FALSE(cells[2]->_pinnedImage->active());
  EXPECT_FALSE(pin->usable());
  frames(52, 0.1);
  EXPECT_TRUE(pin->usable());

  game("CALENDAR_DATA u16 2024 u8 9 1 1 u16 2024 u8 1 9 2 3 1 str a b \"\" \"\" u8 5 1 str c d \"\" \"\" u8 0");
  cells[2]->_button->click();
  pin->click();
  cells[4]->_button->click();
  frames(1, Pointers::kOneTouch);
  ASSERT_TRUE(pin->usable());
  pin->click();
  game("CALENDAR_PIN u8 1 u16 2024 u8 9 3");
  frames(1, Pointers::kOneTouch);
  EXPECT_FALSE(pin->usable()) << "a second press would take the pin away again";
}
