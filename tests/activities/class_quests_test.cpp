// The class quest on offer.
#include "tests/activities/fixture.h"

using enum PacketCode;

TEST_F(ActivityTest, AClassQuestIsAcceptedEvenWhenNobodyKnowsItsName) {
  listen({JOB_QUEST_ACCEPT});
  auto& window = make<UIWindow>("class-quest");
  auto title = [&] { return at(window, "titleText").get<Text>()->text; };
  auto& accept = *at(window, "acceptButton").get<Button>();
  EXPECT_FALSE(accept.usable());
  game("JOB_QUEST_DIALOG u8 1");
  EXPECT_EQ(title(), "The First Wick");
  window.Hide();
  EXPECT_EQ(title(), "");
  EXPECT_EQ(sent(JOB_QUEST_ACCEPT), 0u);
  game("JOB_QUEST_DIALOG u8 250");
  EXPECT_TRUE(window.IsOpen());
  accept.click();
  EXPECT_EQ(sent(JOB_QUEST_ACCEPT), 1u);
  EXPECT_FALSE(window.IsOpen());
}

TEST_F(ActivityTest, ADoneClassQuestIsHandedInAgainWhenTheServerTookItNot) {
  listen({JOB_QUEST_COMPLETE});
  std::vector<Button*> all;
  Template::find("scene-gameplay")->root->all(all, true);
  std::erase_if(all, [](Button* b) { return b->object->name != "class-quest-button"; });
  auto& handIn = *copyTree(all.at(1)->object, scene())->get<Button>();
  game("JOB_QUEST_COMPLETED u8 1");
  for (size_t tries : {1, 2}) {
    frames(1, Pointers::kOneTouch);
    for (int tap = 0; tap < 2; ++tap) handIn.click();
    EXPECT_EQ(sent(JOB_QUEST_COMPLETE), tries);
  }
}
