#include "tests/login/scene_fixture.h"
#include "ui/kit_controls.h"
#include "ui/tab.h"
#include "units/viewport_manager.h"

namespace {
struct LanguageSwitch : SceneTest {};

TEST_F(LanguageSwitch, ShowsTheLanguageThatIsOnAndLeadsBackToEnglish) {
  LanguageManager::AddLanguage("english");
  LanguageManager::AddLanguageFromBundle("database_spanish");
  LanguageManager::LoadLanguageName();
  LanguageManager::ChangeLanguage("Spanish", false);
  load("scene-gameplay");
  named<UIWindow>("settings-window").Show();
  std::vector<UITab*> tabs;
  scene()->all(tabs);
  for (auto* tab : tabs)
    if (tab->m_TargetContent && tab->m_TargetContent->name == "page4") tab->set(true);
  frames(2);

  std::vector<UI::UISwitchSelect*> all;
  scene()->all(all, true);
  auto languages = std::find_if(all.begin(), all.end(), [](auto* s) { return s->GetOptionIndex("English") >= 0; });
  ASSERT_NE(languages, all.end());
  EXPECT_EQ((*languages)->m_Text->shown(), "Español");
  auto isOpen = [&](sv name) { return named<UIWindow>(name).IsOpen(); };
  named<UIWindow>("bag").Show();
  named<UIWindow>("settings-window").Focus();
  the<ViewportManager>().OnTarget.raise(7);  // auto-hunt chooses meanwhile
  (*languages)->SelectOption("English");
  EXPECT_TRUE(isOpen("settings-window")) << "where it was chosen";
  EXPECT_FALSE(isOpen("bag")) << "it writes its texts as it opens";
  EXPECT_TRUE(isOpen("skill-action")) << "the buttons to fight with";
  EXPECT_EQ(the<LanguageManager>().CurrentSystemLanguage, "English");
}
}  // namespace
