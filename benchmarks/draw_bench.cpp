/*
 * Measures drawing: the showcase scene, the town at three settings, one figure's animation and a
 * ray among colliders. Showcase and Town start the graphics, make an off-screen target and only
 * then load and build their scene. Their draw() runs a frame, draws into that target and waits for
 * the card, so the stopwatch covers the card's work too. collect() leaves the card out and shows
 * what the frame and the draw list cost alone.
 */
#include <epoxy/gl.h>

#include "app/gameplay_settings.h"
#include "assets/asset_manager.h"
#include "benchmarks/bench.h"
#include "benchmarks/figure.h"
#include "client/start.h"
#include "engine/animation/animator.h"
#include "engine/core/client.h"
#include "engine/core/clock.h"
#include "engine/core/frame.h"
#include "engine/core/scene.h"
#include "engine/physics/colliders.h"
#include "engine/render/camera.h"
#include "engine/render/draw_list.h"
#include "engine/render/renderer.h"
#include "engine/template/template.h"
#include "engine/text/layout.h"
#include "engine/ui/canvas.h"
#include "map/camera.h"
#include "map/map_editor.h"
#include "map/world_manager.h"

namespace {
struct Showcase {  // the scene of that name, as the program shows it
  Client client;
  std::unique_ptr<RenderTarget> screen;
  DrawList list;
  static constexpr f64 kStep = 0.05;  // so that the camera goes all the way round while it is measured
  Showcase() {
    if (!the<Graphics>().start()) bench::missed("no graphics");
    constexpr int w = 1280, h = 720;
    screen = std::make_unique<RenderTarget>(w, h, true);
    the<Canvases>().setDisplay({w, h}, {{}, {w, h}}, false);
    the<Glyphs>().wait = true;  // the first picture is whole
    openBuiltIn();
    loadData();
    the<Scenes>().load("showcase");
  }
  void draw() {
    the<Frame>().run(kStep);
    auto& g = the<Graphics>();
    g.begin(screen.get(), 0, 0);
    the<Cameras>().draw(screen.get(), 0, 0);
    g.begin(screen.get(), 0, 0);
    g.drawCanvases();
    g.endFrame();
    // OpenGL only queues its commands; this waits until they are carried out.
    glFinish();
  }
  // The list is filled anew for each camera, with those renderers whose box is not empty and lies
  // in its view.
  void collect() {  // what the game's own thread has to do before the card's driver takes over
    the<Frame>().run(0.016);
    for (auto* c : the<Cameras>().all()) {
      list.clear();
      list.view = c->view();
      for (auto* r : the<Renderers>().all())
        if (Box3 b = r->bounds(); !b.empty() && list.view.sees(b)) r->draw(list);
    }
  }
};
}  // namespace
// The last value is the limit for 99 of 100 runs. It also makes run() take 200 rounds, which is
// 200 * 0.05 = 10 s of the scene.
FIGURE("draw", "the showcase, 1280 x 720", "ms", 100, nullptr, 0, 1, 150) {
  auto c = std::make_shared<Showcase>();
  return [c] { c->draw(); };
}
FIGURE("draw", "the same without drawing", "ms", 5, nullptr, 0, 1, 10) {
  auto c = std::make_shared<Showcase>();
  return [c] { c->collect(); };
}

namespace {
struct Town {  // where players begin, as they see it
  Client client;
  std::unique_ptr<RenderTarget> screen;
  Camera* camera = nullptr;
  explicit Town(i32 percent) {  // of both sliders of the settings
    if (!the<Graphics>().start()) bench::missed("no graphics");
    screen = std::make_unique<RenderTarget>(1280, 720, true);
    openBuiltIn();
    loadData();
    AssetManager::AddAssetBundle("world1", Bundle::open(std::filesystem::path(BUNDLE_FOLDER) / "content" / "world1"));
    auto* map = new SceneObject("map");
    map->setParent(the<Scenes>().current());
    AssetManager::GetAssetBundle("world1")->findTemplate("world1")->make(map);
    // Inactive until MapEditor has been given its bundle, so it does not become active without
    // one.
    map->setActive(false);
    map->add<MapEditor>()->bundle = "world1";
    map->setActive(true);
    the<GameplaySettingsEvents>().OnMapObjectViewDistance.raise(percent);
    the<GameplaySettingsEvents>().OnTerrainQuality.raise(percent);
    // Gives the point on the ground at that place; the world is centred on it and the camera looks
    // at it.
    Vec3 at = WorldManager::GetHeight(130, 127);
    WorldManager::ChangeCoordinate(at.x, at.z);
    auto* eye = new SceneObject("eye");
    eye->setParent(the<Scenes>().current());
    eye->setPosition(at + CameraFollow::kOffset);
    eye->lookAt(at);
    camera = eye->add<Camera>();
    camera->fieldOfView = 25;
    camera->target = screen.get();
  }
  // Draws through its one camera alone, so no canvases are part of this figure.
  void draw() {
    the<Frame>().run(0.016);
    camera->draw();
    the<Graphics>().begin(nullptr, 1, 1);
    glFinish();
  }
};
template <i32 percent>
bench::Work town() {
  auto t = std::make_shared<Town>(percent);
  return [t] { t->draw(); };
}
}  // namespace
// The map is built in the preparation; only draw() is timed.
FIGURE("draw", "the town", "ms", 150) { return town<100>(); }
FIGURE("draw", "the town, things half as far and the ground half as fine", "ms", 120) { return town<50>(); }
FIGURE("draw", "the town, both at their least", "ms", 120) { return town<0>(); }

FIGURE("draw", "first picture of the showcase, from nothing", "ms", 1000) {
  // The showcase is built and destroyed within the run, so starting the graphics and loading the
  // data count as well.
  return [] { Showcase().draw(); };
}

FIGURE("draw", "animation of one figure", "us", 4, nullptr, 0, 2000) {
  auto client = std::make_shared<Client>();
  openBuiltIn();
  auto* o = new SceneObject;
  o->setParent(the<Scenes>().current());
  auto* a = o->add<Animator>();
  a->setController(AnimationController::find("people"));
  a->restart(stateHash("Unk46"));
  // One frame lets the animator take up its state before its bones are counted.
  the<Frame>().run(0.016);
  // Fewer than 35 bones would make the animation look cheaper than it is.
  if (a->bones().size() < kBones) bench::missed("nobody moves");
  return [client, a] {
    the<Frame>().run(0.016);
    a->bones();
  };
}

FIGURE("draw", "a ray among 4,000 colliders", "us", 8, nullptr, 0, 10000) {
  auto client = std::make_shared<Client>();
  // A grid of 64 columns, 4 apart, with boxes and capsules in turn.
  for (int i = 0; i < 4000; ++i) {
    auto* o = new SceneObject;
    o->setParent(the<Scenes>().current());
    o->setPosition({f32(i % 64) * 4, 0, f32(i / 64) * 4});
    if (i % 2) o->add<CapsuleCollider>();
    else o->add<BoxCollider>();
  }
  the<Frame>().run(0.016);
  return [client, i = 0]() mutable {  // from where the game's camera is, each time elsewhere
    // 37 and 4,000 share no factor, so every collider is aimed at once before one comes again.
    i = (i + 37) % 4000;
    // The start is about 20 away from the collider aimed at, well within the reach of 250, so each
    // ray must meet something.
    Vec3 to{f32(i % 64) * 4, 0, f32(i / 64) * 4}, from = to + Vec3{10, 14, -10};
    if (!the<Colliders>().nearest({from, normalized(to - from)}, 250)) bench::missed("a ray met nothing");
  };
}
