// Features that the server does without, in the world as it is shipped: nothing of them is left, and the rest works.
#include "app/feature_manager.h"
#include "character/user_manager.h"
#include "engine/core/log.h"
#include "tests/login/scene_fixture.h"
#include "ui/window.h"

namespace {
struct FeaturesTest : SceneTest {
  void enterWorld() {
    connectGame();
    ASSERT_TRUE(until([&] { return !realm.received(PacketCode::LOGIN).empty(); }));
    the<UserManager>().ID = account.characters[0].id;
    load("scene-gameplay");
    OutPacket(PacketCode::CHARACTER_SELECT).AddUInt32(account.characters[0].id).Send();
    settle();
  }
  static void switchOff() {
    OutPacket all(PacketCode::FEATURE_MANAGER);
    for (i32 id = 0; id <= i32(FeatureId::Tesseract); ++id) all.AddInt32(id);
    InPacket packet(all.Code(), all.Payload());
    the<FeatureManager>().HandleFeature(packet);
  }
  i32 left() { return i32(the<Scenes>().all<FeatureElement>(true).size()); }
  void openAll() {
    for (sv name : {"character", "skills", "quests", "social", "events", "shop"}) {
      auto& window = named<UIWindow>(name);
      window.Show();
      frames(2);
      EXPECT_TRUE(window.IsOpen()) << name;
      window.Hide();
    }
  }
};

TEST_F(FeaturesTest, GoAtOnceAndStayAway) {
  enterWorld();
  EXPECT_GT(left(), 15);
  switchOff();
  EXPECT_EQ(left(), 0);
  openAll();
  load("scene-login");
  EXPECT_FALSE(scene()->find("openAchievements"));
  enterWorld();
  openAll();
  EXPECT_FALSE(scene()->find("fyrlToggle"));
  EXPECT_FALSE(scene()->find("openAchievements"));
  EXPECT_TRUE(scene()->find("openCalendar"));
}
}  // namespace
