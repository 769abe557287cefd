// The pieces that all windows are made of, as they are shipped: slices, texts, masks, fills.
#include "client/start.h"
#include "engine/template/template.h"
#include "engine/ui/canvas.h"
#include "tests/paths.h"
#include "tests/render/stage.h"

TEST_F(Stage, Kit) {
  setenv("BUNDLES", kBundles, 1);
  openBuiltIn();
  screen = std::make_unique<RenderTarget>(1280, 720, true);
  the<Canvases>().setDisplay({1280, 720}, {{0, 0}, {1280, 720}}, false);
  auto* canvas = object("canvas");
  canvas->add<Rect>();
  canvas->add<Canvas>();
  Template::find("kit-sheet")->make(canvas);
  frames(3);
  auto& g = the<Graphics>();
  g.begin(screen.get(), 1280, 720);
  g.clear({0.1f, 0.1f, 0.1f, 1});
  g.drawCanvases();
  expect("kit", g.read());
}
