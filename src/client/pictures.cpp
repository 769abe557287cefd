/*
 * Draws the world and the interface into an off-screen target and writes the result as PNG files.
 * drawScene loads one scene, moves it on in fixed steps and calls drawFrame and savePicture at
 * each chosen moment.
 */
#include "client/pictures.h"

#include <fstream>

#include "engine/core/frame.h"
#include "engine/core/log.h"
#include "engine/core/scene.h"
#include "engine/platform/loop.h"
#include "engine/render/camera.h"
#include "engine/template/template.h"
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
  // Begun again so that the interface lands on this target, whatever the cameras left set.
  g.begin(&target, width, height);
  g.drawCanvases();
  return g.read();
}

int drawScene(const Options& o) {
  if (Template* t = Template::find(o.scene); !t || !t->root) return log(Log::Error, "no scene \"", o.scene, "\""), 1;
  if (!the<Graphics>().start()) return 1;
  Vec2 size{f32(o.width), f32(o.height)};
  the<Canvases>().setDisplay(size, {{}, size}, o.phone);
  the<Glyphs>().wait = true;
  the<Scenes>().load(o.scene);
  std::filesystem::create_directories(o.pictures);
  constexpr f64 kStep = 1 / 30.0, kUsual = 12;
  f64 end = o.seconds > 0 ? o.seconds : kUsual, now = 0;
  int count = 0;
  // The first picture waits for at least two steps, even with from at 0. every must be above 0, or
  // next never passes end.
  for (f64 next = std::max(o.from, 2 * kStep); next <= end; next += o.every) {
    for (; now < next; now += kStep) the<Frame>().run(kStep);
    savePicture(std::filesystem::path(o.pictures) / str(o.scene, ++count < 10 ? "-0" : "-", count, ".png"),
                drawFrame(o.width, o.height));
    the<Graphics>().endFrame();
  }
  // Faults gathered on the way turn the status to 1, though the pictures are written.
  return takeFaults().empty() ? 0 : 1;
}
