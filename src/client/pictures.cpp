#include "client/pictures.h"

#include <fstream>

#include "engine/core/frame.h"
#include "engine/core/log.h"
#include "engine/core/scene.h"
#include "engine/platform/loop.h"
#include "engine/render/camera.h"
#include "engine/ui/canvas.h"
#include "engine/ui/text.h"

void savePicture(const std::filesystem::path& file, const Picture& p) {
  auto png = writePng(p);
  std::ofstream(file, std::ios::binary).write(reinterpret_cast<char*>(png.data()), i64(png.size()));
}

Picture drawFrame(int width, int height) {
  auto& g = the<Graphics>();
  RenderTarget target(width, height, true);
  g.begin(&target, width, height);
  g.clear(the<Loop>().background);
  the<Cameras>().draw(&target, width, height);
  g.begin(&target, width, height);
  g.drawCanvases();
  return g.read();
}

int drawScene(const Options& o) {
  if (!the<Graphics>().start()) return 1;
  Vec2 size{f32(o.width), f32(o.height)};
  the<Canvases>().setDisplay(size, {{}, size}, o.phone);
  the<Glyphs>().wait = true;
  the<Scenes>().load(o.scene);
  std::filesystem::create_directories(o.pictures);
  constexpr int kFrames = 30;  // a second
  int pictures = o.seconds > 0 ? std::max(int(o.seconds), 1) : 12;
  for (int i = 1; i <= pictures; ++i) {
    for (int f = 0; f < kFrames; ++f) the<Frame>().run(1.0 / kFrames);
    savePicture(std::filesystem::path(o.pictures) / str(o.scene, i < 10 ? "-0" : "-", i, ".png"), drawFrame(o.width, o.height));
    the<Graphics>().endFrame();
  }
  return takeFaults().empty() ? 0 : 1;
}
