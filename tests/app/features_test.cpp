// Features that the server does without, in the world as it is shipped: nothing of them is left, and the rest works.
#include "app/feature_manager.h"
#include "character/user_manager.h"
#include "engine/core/fault_reports.h"
#include "items/windows/item_slot.h"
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
  static void switchOff(FeatureId first = FeatureId::Tournament, FeatureId last = FeatureId::Tesseract) {
    OutPacket all(PacketCode::FEATURE_MANAGER);
    for (i32 id = i32(first); id <= i32(last); ++id) all.AddInt32(id);
    InPacket packet(all.Code(), all.Payload());
    the<FeatureManager>().HandleFeature(packet);
  }
  size_t openAll() {  // faults meanwhile
    Thing listener;
    size_t faults = 0;
    the<FaultReports>().OnReport.on(&listener, [&](auto&&...) { ++faults; });
    auto all = the<Scenes>().all<UIWindow>(true);
    for (auto& window : std::vector<Ref<UIWindow>>(all.begin(), all.end()))
      if (window && window->m_CloseOnEscape) {
        window->Show();
        frames(2);
        if (window) window->Hide();
      }
    return faults;
  }
  bool has(sv name) { return scene()->find(name); }
  size_t placesForGear() {
    auto& window = named<UIWindow>("character");
    window.Show();
    std::vector<UIItemSlot*> places;
    named<SceneObject>("character/gear").all(places);
    window.Hide();
    return places.size();
  }
};

TEST_F(FeaturesTest, GoAtOnceAndStayAway) {
  enterWorld();
  const size_t usual = openAll();
  EXPECT_TRUE(has("openAchievements") && has("openTournaments") && has("playTimeTab"));
  switchOff(FeatureId::DailyQuest, FeatureId::DailyQuest);
  EXPECT_TRUE(has("openQuests") && has("playTimeTab")) << "playing is rewarded without quests, too";
  EXPECT_FALSE(has("questTab") || scene()->find("questScrollRect")->parent()->active());
  const size_t places = placesForGear();
  switchOff();
  EXPECT_EQ(placesForGear(), places - 3) << "neither earrings nor pentagrams";
  EXPECT_FALSE(has("openAchievements") || has("openTournaments") || has("playTimeTab"));
  EXPECT_EQ(openAll(), usual);
  load("scene-login");
  enterWorld();
  frames(2);
  EXPECT_EQ(openAll(), usual);
  EXPECT_FALSE(has("openAchievements") || has("fyrlToggle") || has("playTimeTab"));
  EXPECT_TRUE(has("openCalendar"));
}
}  // namespace
