// The whole picture of a market day, drawn once without a display: is what belongs there to be seen where it stands?
#include <typeindex>

#include "client/start.h"
#include "engine/core/log.h"
#include "engine/render/camera.h"
#include "engine/render/ground_height.h"
#include "engine/render/lines.h"
#include "engine/render/marks.h"
#include "engine/render/particles.h"
#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"
#include "tests/fixture.h"
#include "tests/paths.h"
#include "units/world_player.h"

namespace {
constexpr int kWide = 640, kHigh = 360;

struct ShowcaseTest : ClientTest {
  std::unique_ptr<RenderTarget> screen;
  ShowcaseTest() {
    setenv("BUNDLES", kBundles, 1);
    if (!the<Graphics>().start()) throw std::runtime_error("no graphics");
    screen = std::make_unique<RenderTarget>(kWide, kHigh, true);
    the<Canvases>().setDisplay({kWide, kHigh}, {{0, 0}, {kWide, kHigh}}, false);
    the<Glyphs>().wait = true;  // and pictures, too
    openBuiltIn();
    loadData();
    the<Scenes>().load("showcase");
    for (int i = 0; i < 30; ++i) the<Frame>().run(1 / 30.0);
  }
  Picture draw() {
    auto& g = the<Graphics>();
    the<Cameras>().draw(screen.get(), 0, 0);
    g.begin(screen.get(), 0, 0);
    g.drawCanvases();
    return g.read();
  }
  // The mean colour around a place in the world, 0 to 1.
  static Color around(const Picture& p, Vec3 world, int reach) {
    Vec3 at = the<Cameras>().main()->pixelOf(world);
    return mean(p, int(at.x), kHigh - int(at.y), reach);
  }
  static Color mean(const Picture& p, int x, int y, int reach) {
    Vec3 sum;
    f32 count = 0;
    for (int v = std::max(y - reach, 0); v < std::min(y + reach, kHigh); ++v)
      for (int u = std::max(x - reach, 0); u < std::min(x + reach, kWide); ++u, ++count) {
        const u8* c = &p.pixels[size_t(v * kWide + u) * 4];
        sum += Vec3{f32(c[0]), f32(c[1]), f32(c[2])} / 255;
      }
    return {sum.x / count, sum.y / count, sum.z / count, 1};
  }
};
f32 bright(Color c) { return (c.r + c.g + c.b) / 3; }

TEST_F(ShowcaseTest, ShowsEverythingTheRendererCan) {
  Picture first = draw();
  EXPECT_EQ(takeFaults(), std::vector<std::string>{});

  View view = the<Cameras>().main()->view();
  size_t people = 0;
  std::map<std::type_index, size_t> seen;
  for (auto* r : the<Renderers>().all())
    if (Box3 b = r->bounds(); !b.empty() && view.sees(b)) ++seen[typeid(*r)];
  for (auto* p : the<Scenes>().all<WorldPlayer>()) people += p->object->inside<SkinnedRenderer>() != nullptr;
  EXPECT_GE(people, 60u);
  for (auto& kind :
       {std::type_index(typeid(ParticleSystem)), std::type_index(typeid(TrailRenderer)), std::type_index(typeid(GroundMark)),
        std::type_index(typeid(WorldText)), std::type_index(typeid(UnitShadow))})
    EXPECT_GT(seen[kind], 0u) << kind.name();

  // Bright stone, green meadow, blue water, a flame above it all.
  auto ground = [](f32 x, f32 z, f32 above = 0) { return Vec3{x, the<GroundHeight>().at(x, z) + above, z}; };
  Color all = mean(first, kWide / 2, kHigh / 2, kWide), flame = around(first, ground(128, 128, 2.1f), 5),
        water = around(first, ground(127.8f, 127.2f, 0.5f), 4), meadow = around(first, ground(129.5f, 134), 6);
  EXPECT_GT(bright(all), 0.3f);
  EXPECT_LT(bright(all), 0.6f);
  EXPECT_GT(flame.r, 0.85f);
  EXPECT_GT(flame.r, flame.b + 0.2f);
  EXPECT_GT(water.b, water.r + 0.1f);
  EXPECT_GT(meadow.g, meadow.b + 0.08f);

  // The figure in the window stands before felt: some of it is light, most is dark.
  auto* window = the<Scenes>().all<RawImage>().at(0);
  Rect* r = Rect::of(window->object);
  Vec2 middle = the<Canvases>().toPixels(r->toCanvas() * r->box().center());
  Color figure = mean(first, int(middle.x), kHigh - int(middle.y), 14),
        felt = mean(first, int(middle.x) - 42, kHigh - int(middle.y) - 40, 4);
  EXPECT_GT(bright(figure), bright(felt) + 0.1f);

  for (int i = 0; i < 10; ++i) the<Frame>().run(1 / 30.0);  // everything lives
  Picture later = draw();
  size_t moved = 0;
  for (size_t i = 0; i < first.pixels.size(); i += 4) moved += std::abs(first.pixels[i] - later.pixels[i]) > 12;
  EXPECT_GT(moved, size_t(kWide * kHigh) / 50);
  EXPECT_LT(moved, size_t(kWide * kHigh) / 2);

  the<Graphics>().renew();  // as after a phone has taken the card away
  EXPECT_TRUE(draw().pixels == later.pixels);
}
}  // namespace
