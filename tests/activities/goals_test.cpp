// Achievements and quests, with their rows.
#include "activities/windows/achievement_item.h"
#include "activities/windows/channels.h"
#include "app/world_loading.h"
#include "tests/activities/fixture.h"
#include "ui/count.h"

using enum PacketCode;

// ---- achievements -------------------------------------------------------------------------------------------------
struct AchievementsTest : ActivityTest {
  UIWindow& window = make<UIWindow>("achievements");
  SceneObject& list = at(window, "inProgressList");
  AchievementsTest() {
    listen({ACHIEVEMENTS_DATA, ACHIEVEMENTS_CLAIM, ACHIEVEMENTS_CLAIMALL});
    window.Show();
  }
  std::vector<UIAchievementItem*> rows() {
    std::vector<UIAchievementItem*> all;
    list.all(all);
    return all;
  }
  void page(i32 number, const std::string& count, const std::string& records) {
    game(str("ACHIEVEMENTS_DATA i32 40 u8 1 1 i32 ", number, " 3 u8 ", count, records));
  }
};

TEST_F(AchievementsTest, RowsSayWhatIsToBeDoneAndHowFarItIs) {
  page(1, "3",
       key(1, 7) + goal(9, 50, 2, 2) + key(2, 11) + goal(50, 50, 1, 1, 3, 0, 2) + key(3, 23) + goal(1, 4, 0, 0, 22, 1, 4));
  auto all = rows();
  ASSERT_EQ(all.size(), 3u);
  struct {
    std::string words;
    bool canClaim, hasBar, isShort;
  } expected[] = {{"Defeat 50 × Sedge Hare|Reached: 3 May|", false, false, true},
                  {"Monsters defeated in Thornwater: 50|50/50|", true, true, false},
                  {"Craft 4 × Two seeds, one ripe|1/4|", false, true, false}};
  for (size_t i = 0; i < 3; ++i) {
    auto& e = expected[i];
    EXPECT_EQ(shown(*all[i]->object).substr(0, e.words.size()), e.words);
    EXPECT_EQ(button(*all[i]->object)->object->active() && button(*all[i]->object)->usable(), e.canClaim) << i;
    EXPECT_EQ(all[i]->_bar->object->active(), e.hasBar) << i;
    EXPECT_EQ(!all[i]->_additionalButton->active(), e.isShort) << i;
  }
  EXPECT_EQ(all[0]->_rewards->children().size(), 0u);
  EXPECT_EQ(all[1]->_rewards->children().size(), 1u);
  auto digit = [&](size_t row, size_t place) { return all[row]->_digits[place]->shown()->name; };
  EXPECT_EQ(digit(0, 0) + digit(1, 0) + digit(1, 1) + digit(2, 0) + digit(2, 1), "T1_7T2_1T2_1T3_2T3_3");
}

TEST_F(AchievementsTest, ClaimsLeadToTheNextTier) {
  page(2, "2", key(1, 1) + goal(50, 50, 1, 1) + key(2, 1) + goal(50, 50, 1, 0));
  auto* first = rows()[0];
  button(*first->object)->click();
  EXPECT_EQ(asked(ACHIEVEMENTS_CLAIM), (std::vector<Bytes>{{1, 0, 0, 0, 1, 0, 0, 0}}));
  EXPECT_FALSE(button(*first->object)->usable());
  game("ACHIEVEMENTS_CLAIM" + key(1, 1) + " u8 2");
  EXPECT_EQ(told(), "2334 ");
  frames(1, Pointers::kOneTouch);
  EXPECT_TRUE(button(*first->object)->usable());

  game("ACHIEVEMENTS_CLAIM" + key(1, 1) + " u8 0 1" + key(1, 2) + goal(50, 100, 0, 0));
  game("ACHIEVEMENTS_INPROGRESS" + key(1, 1) + goal(99, 100, 0, 0));  // of the tier that is gone
  EXPECT_NE(shown(*first->object).find("50/100"), std::string::npos);
  game("ACHIEVEMENTS_CLAIM" + key(2, 1) + " u8 0 0");
  EXPECT_EQ(rows().size(), 1u);

  page(2, "0", "");  // the last page has become empty
  page(1, "0", "");
  auto pages = asked(ACHIEVEMENTS_DATA);
  ASSERT_EQ(pages.size(), 2u);
  EXPECT_EQ(pages[1], (Bytes{1, 1, 0, 0, 0}));
}

TEST_F(AchievementsTest, AnEmptyListSaysSo) {
  game("ACHIEVEMENTS_DATA i32 0 u8 0 0 i32 1 0 u8 0");
  EXPECT_TRUE(at(window, "completedNone").active());
  game("ACHIEVEMENTS_DATA i32 0 u8 0 1 i32 1 1 u8 1" + key(1, 1) + goal(50, 50, 1, 1));
  EXPECT_FALSE(at(window, "inProgressNone").active());
  game("ACHIEVEMENTS_CLAIM" + key(1, 1) + " u8 0 0");
  EXPECT_TRUE(at(window, "inProgressNone").active()) << "that was the last one";
}

TEST_F(AchievementsTest, FinishedOnesShowWhatWasJustCollected) {
  const Bytes underWay{1, 1, 0, 0, 0}, finished{0, 1, 0, 0, 0};
  at(window, "doneTab").get<Toggle>()->set(true);
  game("ACHIEVEMENTS_CLAIMALL u8 0");
  EXPECT_EQ(asked(ACHIEVEMENTS_DATA), (std::vector{underWay, finished, underWay, finished}));
}

TEST_F(AchievementsTest, WhatIsBeingClaimedStaysLockedInWhicheverRowShowsIt) {
  auto list = [&] { page(1, "2", key(1, 1) + goal(50, 50, 1, 1) + key(2, 1) + goal(50, 50, 1, 0)); };
  auto usable = [&](size_t row) { return button(*rows()[row]->object)->usable(); };
  list();
  button(*rows()[1]->object)->click();
  list();
  EXPECT_EQ(std::pair(usable(0), usable(1)), std::pair(true, false));
  game("ACHIEVEMENTS_CLAIM" + key(2, 1) + " u8 2");
  EXPECT_EQ(std::pair(usable(0), usable(1)), std::pair(true, true));
}

TEST_F(AchievementsTest, NoticesComeOneAfterTheOther) {
  auto& toast = make<CanvasGroup>("achievement-toast");
  auto name = [&] { return toast.object->find("nameText")->get<Text>()->text; };
  game("ACHIEVEMENTS_NOTIFICATION u8 0" + key(1, 1) + " u16 2 i32 2 u8 1 i32 0 u8 0 i32 0 u8 0 i32 50");
  game("ACHIEVEMENTS_NOTIFICATION u8 3");
  frames(10, 0.1);
  EXPECT_EQ(toast.alpha, 1);
  EXPECT_EQ(name(), "Defeat 50 × Sedge Hare");
  frames(20, 0.1);
  EXPECT_EQ(name(), "Defeat 50 × Sedge Hare");
  frames(15, 0.1);
  EXPECT_EQ(name(), TextManager::GetText(2675));
  EXPECT_EQ(toast.alpha, 1);
  frames(40, 0.1);
  EXPECT_EQ(toast.alpha, 0);
}

TEST_F(AchievementsTest, WhatComingToAMapReachesIsToldOnceItIsSeen) {
  auto& toast = make<CanvasGroup>("achievement-toast");
  make<Canvas>("world-loading");
  auto& loading = the<WorldLoadingEvents>();
  loading.OnDisplayLoading.raise(true);
  game("ACHIEVEMENTS_NOTIFICATION u8 3");
  frames(100, 0.1);
  loading.OnDisplayLoading.raise(false);
  frames(5, 0.1);
  EXPECT_EQ(toast.alpha, 1);
}

// ---- quests -------------------------------------------------------------------------------------------------------
struct QuestsTest : ActivityTest {
  UIWindow& window = make<UIWindow>("quests");
  QuestsTest() {
    listen({DAILY_QUEST_DATA, DAILY_QUEST_CLAIM, DAILY_PLAYTIME_DATA, DAILY_PLAYTIME_CLAIM});
    window.Show();
  }
  void today(i32 claimable, i32 left) {
    game(str("DAILY_QUEST_DATA u8 0 i64 3600 7200 i32 ", left, " 2 5 3 7 u8 ", claimable, " 1", key(1, 1), goal(5, 5, 1, 1), " 1",
             item(7281), " u8 2"));
  }
};

TEST_F(QuestsTest, EachTabIsAskedForWhenItOpens) {
  EXPECT_EQ(sent(DAILY_QUEST_DATA), 1u);
  at(window, "playTimeTab").get<Toggle>()->set(true);
  at(window, "questTab").get<Toggle>()->set(true);
  EXPECT_EQ(std::pair(sent(DAILY_QUEST_DATA), sent(DAILY_PLAYTIME_DATA)), std::pair(size_t(2), size_t(1)));
  window.Hide();
  window.Show();
  EXPECT_EQ(sent(DAILY_QUEST_DATA), 3u);
}

TEST_F(QuestsTest, AClassQuestMayBlockThem) {
  game("DAILY_QUEST_DATA u8 12");
  EXPECT_NE(shown(at(window, "blockQuest")).find("Old Debts"), std::string::npos);
  const std::string playTime = "DAILY_PLAYTIME_DATA u8 0 i64 60 u8 0 0";
  game(playTime);  // after a claim there, when this tab was already chosen
  EXPECT_TRUE(at(window, "blockQuest").active());
  at(window, "playTimeTab").get<Toggle>()->set(true);
  game(playTime);
  EXPECT_FALSE(at(window, "blockQuest").active());
  today(1, -1);
  EXPECT_EQ(at(window, "pointsText").get<Text>()->text, "Left today: -, done: 2 / 5, this week: 3 / 7");
}

TEST_F(QuestsTest, OneRewardIsClaimedWithAllOfItsKind) {
  auto claim = [&] { button(at(window, "questScrollRect"))->click(); };
  today(0, 3);
  claim();
  EXPECT_EQ(sent(DAILY_QUEST_CLAIM), 0u);
  today(1, 3);
  claim();
  EXPECT_EQ(sent(DAILY_QUEST_CLAIM), 1u);
  EXPECT_FALSE(button(at(window, "questScrollRect"))->usable());
  game("DAILY_QUEST_CLAIM u8 3");
  EXPECT_TRUE(button(at(window, "questScrollRect"))->usable());
  game("DAILY_PLAYTIME_CLAIM u8 3");
  EXPECT_EQ(told(), "2536 2539 ");
  EXPECT_EQ(std::pair(sent(DAILY_QUEST_DATA), sent(DAILY_PLAYTIME_DATA)), std::pair(size_t(2), size_t(1)));
  today(0, 3);
  game("DAILY_QUEST_STATE i32 1");  // reached while one looks
  claim();
  EXPECT_EQ(sent(DAILY_QUEST_CLAIM), 2u);
  game("DAILY_QUEST_CLAIM u8 0");
  claim();  // a double click, before the new list is there
  EXPECT_EQ(sent(DAILY_QUEST_CLAIM), 2u);
}

TEST_F(QuestsTest, RowsGoToTheNextWindowUnlocked) {
  today(1, 3);
  button(at(window, "questScrollRect"))->click();
  window.Hide();  // before the answer
  auto& achievements = make<UIWindow>("achievements");
  achievements.Show();
  game("ACHIEVEMENTS_DATA i32 40 u8 1 1 i32 1 1 u8 1" + key(1, 1) + goal(50, 50, 1, 1));
  EXPECT_TRUE(button(at(achievements, "inProgressList"))->usable());
}
