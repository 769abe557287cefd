// The panels below the upper buttons, as the content has them.
#include "client/start.h"
#include "engine/platform/input.h"
#include "engine/template/template.h"
#include "engine/ui/control.h"
#include "tests/bundles.h"
#include "tests/fixture.h"
#include "tests/paths.h"
#include "ui/count.h"

TEST(HudPanel, UnfoldsAndAddsUpWhatWaitsBehindItsEntries) {
  setenv("BUNDLES", kBundles, 1);
  Client client;
  openBuiltIn();
  auto* canvas = Template::find("canvas")->make(the<Scenes>().current());
  auto* holder = Template::find("hud-panel")->make(canvas);
  auto* panel = holder->find("panel");
  std::vector<SceneObject*> entries;
  for (int i = 0; i < 2; ++i) entries.push_back(Template::find("hud-entry")->make(panel));
  the<Frame>().run(0.05);
  EXPECT_FALSE(panel->active());

  auto count = [](SceneObject* o) { return o->get<UICount>(); };
  count(entries[0])->Set(3);
  count(entries[1])->Set(2);
  count(entries[0])->Set(1);
  EXPECT_EQ(count(holder)->Total(), 3);
  EXPECT_TRUE(holder->find("badge")->active());
  count(entries[0])->Set(0);
  count(entries[1])->Set(0);
  EXPECT_FALSE(holder->find("badge")->active());

  auto doubleClick = [&] {
    for (int half = 0; half < 2; ++half) holder->find("face")->get<Button>()->click();
  };
  doubleClick();
  EXPECT_TRUE(panel->active());
  the<Frame>().run(1);
  doubleClick();
  EXPECT_FALSE(panel->active());
  the<Frame>().run(1);
  doubleClick();
  entries[1]->get<Button>()->click();
  EXPECT_FALSE(panel->active());

  auto finger = [](i64 id, Vec2 pixel) {
    the<Input>().touch(id, pixel, true);
    the<Frame>().run(0.05);
    the<Input>().endFrame();
  };
  finger(1, {100, 100});  // on the stick, and it stays there
  holder->find("face")->get<Button>()->click();
  the<Frame>().run(0.05);
  EXPECT_TRUE(panel->active());
  finger(2, {300, 100});
  EXPECT_FALSE(panel->active()) << "a touch beside it";
}
