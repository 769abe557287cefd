// Scenes that OGRE draws, too: the same picture at the same size, both in turn. What counts is how long a player waits for it.
// That needs a calm machine: where others keep all processors busy, threads that work side by side gain nothing, and the
// figures' share rises towards the work's, 0.9.
#include <epoxy/gl.h>
#include <unistd.h>

#include "benchmarks/bench.h"
#include "benchmarks/figure.h"
#include "engine/core/client.h"
#include "engine/core/clock.h"
#include "engine/core/frame.h"
#include "engine/core/scene.h"
#include "engine/model/pose.h"
#include "engine/render/camera.h"
#include "engine/render/particles.h"
#include "engine/render/renderer.h"

namespace {
struct Leaning : PoseSource {
  std::vector<Mat4> all = std::vector<Mat4>(kBones);
  std::span<const Mat4> bones() const override { return all; }
};
COMPONENT(Leaning, PoseSource)

struct World {
  Client client;
  std::unique_ptr<RenderTarget> screen;
  std::unique_ptr<Mesh> mesh;
  Texture dot;
  Sprite sprite;
  std::vector<Leaning*> poses;
  Camera* camera;

  explicit World(int samples = 4) {
    if (!the<Graphics>().start()) bench::missed("no graphics");
    screen = std::make_unique<RenderTarget>(1280, 720, true, samples);
    auto* eye = object({10, 14, -10});
    eye->lookAt({});
    camera = eye->add<Camera>();
    camera->background = {0.5f, 0.6f, 0.7f, 1};
    camera->target = screen.get();
  }
  SceneObject* object(Vec3 at) {
    auto* o = new SceneObject;
    o->setParent(the<Scenes>().current());
    o->setPosition(at);
    return o;
  }
  void addFigures(int count) {
    MeshData d = benchFigure();
    addBackSides(d);
    mesh = Mesh::of(std::move(d));
    for (int i = 0; i < count; ++i) {
      auto* o = object(benchPlace(i));
      poses.push_back(o->add<Leaning>());
      o->add<SkinnedRenderer>()->mesh = mesh.get();
    }
  }
  void draw() {
    f32 time = f32(Time::now());
    for (size_t i = 0; i < poses.size(); ++i) {
      Mat4 m, up = placement({0, 1.85f / (kBones - 1), 0}, {}, {1, 1, 1});
      for (int b = 0; b < kBones; ++b) {
        m = (b ? m * up : m) * placement({}, aroundAxis({0, 0, 1}, benchLean(b, time, int(i))), {1, 1, 1});
        poses[i]->all[size_t(b)] = m * placement({0, -1.85f / (kBones - 1) * f32(b), 0}, {}, {1, 1, 1});
      }
    }
    the<Frame>().run(0.016);
    camera->draw();
    the<Graphics>().begin(nullptr, 1, 1);  // resolves
    glFinish();
    the<Graphics>().endFrame();
  }
};

// A peer draws a frame for each byte it gets, and says how long it took.
struct Peer {
  int to = -1, from = -1, process = -1;
  explicit Peer(const char* scene) {
    std::string program = PEERS "/peer_ogre";
    if (!std::filesystem::exists(program)) bench::missed("OGRE is not installed");
    int in[2], out[2];
    if (pipe(in) || pipe(out)) bench::missed("no pipe");
    process = fork();
    if (process == 0) {
      dup2(in[0], 0), dup2(out[1], 1);
      for (int f : {in[0], in[1], out[0], out[1]}) close(f);
      execlp("xvfb-run", "xvfb-run", "-a", "-s", "-screen 0 1280x720x24", program.c_str(), scene, nullptr);
      _exit(1);
    }
    close(in[0]), close(out[1]);
    to = in[1], from = out[0];
  }
  ~Peer() { close(to), close(from); }  // it ends by itself
  void draw() {
    char c = 'd';
    f64 seconds = 0;
    if (write(to, &c, 1) != 1 || read(from, &seconds, sizeof seconds) != sizeof seconds) bench::missed("OGRE draws nothing");
    bench::took(seconds);
  }
};
template <int kind>
bench::Work peer() {
  auto p = std::make_shared<Peer>(kind ? "particles" : "figures");
  return [p] { p->draw(); };
}
}  // namespace

FIGURE("draw", "100 skinned figures of 830 triangles, a frame", "ms", 30, peer<0>, 0.8, 1, 0, 120) {
  auto w = std::make_shared<World>();
  w->addFigures(kFigures);
  return [w] { w->draw(); };
}
FIGURE("draw", "100 particle systems with 100 each, a frame", "ms", 15, peer<1>, 0.7, 1, 0, 120) {
  auto w = std::make_shared<World>(0);
  w->dot.load = [] { return Picture{kDot, kDot, benchDot()}; };
  w->sprite.texture = &w->dot;
  w->sprite.place = {{0, 0}, {1, 1}};
  for (int i = 0; i < 100; ++i) {
    auto* o = w->object(benchPlace(i));
    o->setActive(false);
    auto* p = o->add<ParticleSystem>();
    p->sprite = &w->sprite;
    p->rate = 100;
    p->startSpeed = {1, 2};
    p->startSize = {0.15f, 0.15f};
    p->shape = ParticleSystem::Shape::Cone;
    p->shapeRadius = 0;
    p->shapeAngle = 40;
    p->prewarm = true;
    o->setActive(true);
  }
  return [w] { w->draw(); };
}
