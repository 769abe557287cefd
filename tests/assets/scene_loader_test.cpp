#include "assets/scene_loader.h"

#include "engine/core/log.h"
#include "engine/ui/canvas.h"
#include "tests/bundles.h"
#include "tests/fixture.h"

namespace {
struct Early : Component {
  i32 heard = -1;
  void onCreate() override {
    SceneLoader::OnLoadScene().on(this, [this](i32 id) { heard = id; });
  }
};
COMPONENT(Early, Component)

struct SceneLoaderTest : ClientTest {
  SceneLoaderTest() {
    openContents(
        makeBundle(
            {{"scene-login", EntryType::Template,
              R"(<o><listeners><o><Early/></o></listeners><o><SceneLoader _sceneId="1" _loadingOverlay="overlay"/></o><o id="overlay" name="overlay"><Canvas enabled="false"/></o></o>)"},
             {"scene-gameplay", EntryType::Template,
              R"(<o><o><SceneLoader _sceneId="4"/></o><windows><o id="late"><Early/></o></windows></o>)"}}),
        true);
    SceneLoader::OnLoadScene().on(&listener, [this](i32 id) { scenes.push_back(id); });
  }
  Thing listener;
  std::vector<i32> scenes;
};

TEST_F(SceneLoaderTest, ScenesFollowOneAnotherByNumber) {
  EXPECT_EQ(SceneLoader::CurrentScene(), -1);
  SceneLoader::LoadScene(1);  // nobody is there to do it
  frames(2);
  EXPECT_TRUE(scenes.empty());
  the<Scenes>().load("scene-login");
  frames(1);
  EXPECT_TRUE(SceneLoader::IsLogin());
  EXPECT_EQ(scene()->inside<Early>()->heard, 1);
  setLogLevel(Log(int(Log::Error) + 1));
  auto* overlay = scene()->find("overlay")->get<Canvas>();
  SceneLoader::LoadScene(0);  // its template is missing: this one stays, and another may be asked for
  EXPECT_TRUE(overlay->isEnabled());
  frames(2);
  EXPECT_FALSE(overlay->isEnabled());
  setLogLevel(Log::Warning);
  EXPECT_TRUE(SceneLoader::IsLogin());
  SceneLoader::LoadScene(1);
  SceneLoader::LoadScene(4);
  SceneLoader::LoadScene(4);
  frames(2);
  EXPECT_TRUE(SceneLoader::IsGameplay());
  EXPECT_EQ(scenes, (std::vector<i32>{1, 4}));
  auto faults = takeFaults();
  ASSERT_EQ(faults.size(), 1u);  // of the one in <windows>
  EXPECT_NE(faults[0].find("Early"), std::string::npos);
}
}  // namespace
