#include <epoxy/gl.h>

#include "engine/core/log.h"
#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"
#include "tests/render/stage.h"

namespace {
TEST_F(Stage, PixelsAndPlacesAreEachOthersInverse) {
  for (bool flat : {false, true}) {
    camera->orthographic = flat;
    camera->area = {0.5f, 0, 1, 0.5f};
    for (Vec3 p : {Vec3{0, 0, 0}, {1, 0.5f, -0.7f}, {-0.4f, 1, 0.9f}}) {
      Vec3 pixel = camera->pixelOf(p);
      Ray r = camera->rayAt({pixel.x, pixel.y});
      Vec3 to = p - r.from;
      EXPECT_LT(length(to - r.way * dot(to, r.way)), 1e-3f);
      EXPECT_GT(pixel.z, 0);
    }
    EXPECT_NEAR(camera->pixelOf({}).x, 150, 0.01);
    EXPECT_NEAR(camera->pixelOf({}).y, 37.5f, 0.01);
    EXPECT_LT(camera->pixelOf({20, 28, -20}).z, 0);
  }
}

// A figure in a panel: a layer that the main camera does not see, a clear background, a corner of the screen with its own view.
TEST_F(Stage, EachCameraSeesItsLayersInItsPlace) {
  add<MeshRenderer>()->mesh = ball("Lit", colorOf(0xC04040FF));
  auto* hidden = add<MeshRenderer>();
  hidden->mesh = ball("Unit", colorOf(0x40C040FF), 0, 0.9f);
  hidden->object->layer = 5;
  camera->layers = ~(1u << 5);
  RenderTarget panel(60, 60, true, 4);
  auto* second = camera->object->add<Camera>();
  second->layers = 1u << 5;
  second->fieldOfView = 12;
  second->background = {0, 0, 0, 0};
  second->target = &panel;
  Color middle = at(draw(), 100, 75);
  EXPECT_GT(middle.r, middle.g * 1.5f);

  panel.release();  // as while nobody looks at it
  draw();
  the<Graphics>().begin(&panel, 0, 0);
  Picture p = the<Graphics>().read();
  EXPECT_GT(at(p, 30, 30).g, at(p, 30, 30).r * 1.5f);
  EXPECT_EQ(at(p, 30, 30).a, 1);
  EXPECT_EQ(at(p, 2, 2), (Color{0, 0, 0, 0}));

  second->target = {};
  second->order = 1;
  second->clear = Camera::Clear::Depth;
  second->area = {0, 0, 0.5f, 0.5f};
  p = draw();
  EXPECT_GT(at(p, 100, 75).r, at(p, 100, 75).g);  // as before
  EXPECT_GT(at(p, 50, 112).g, at(p, 50, 112).r * 1.5f);
}

// A window may lie across several monitors, and be larger than what the card draws into.
TEST_F(Stage, AWindowMayBeLargerThanTheCardDraws) {
  static constexpr GLint kMost = 256;
  GLint most = 0;
  glGetIntegerv(GL_MAX_TEXTURE_SIZE, &most);  // the first call finds the function
  static const auto real = epoxy_glGetIntegerv;
  epoxy_glGetIntegerv = [](GLenum what, GLint* value) {
    if (what == GL_MAX_TEXTURE_SIZE || what == GL_MAX_RENDERBUFFER_SIZE) *value = kMost;
    else real(what, value);
  };
  add<MeshRenderer>()->mesh = ball("Lit", colorOf(0xC04040FF));
  the<Cameras>().effects.bloom.active = true;
  screen = std::make_unique<RenderTarget>(4000, 200, true);
  const Picture p = draw();
  epoxy_glGetIntegerv = real;
  ASSERT_EQ(Vec2i(p.width, p.height), (Vec2i{kMost, 200}));
  EXPECT_GT(at(p, 128, 100).r, at(p, 128, 100).g * 1.5f);
}

TEST_F(Stage, APictureThatFailsIsNotTheEnd) {
  draw();
  static const auto real = epoxy_glCheckFramebufferStatus;
  epoxy_glCheckFramebufferStatus = [](GLenum) -> GLenum { return GL_FRAMEBUFFER_UNSUPPORTED; };
  std::vector<std::string> faults;
  const LogSink before = setLogSink([&](Log, sv text) { faults.emplace_back(text); });
  screen = std::make_unique<RenderTarget>(100, 100, true);
  draw(), draw();
  epoxy_glCheckFramebufferStatus = real;
  setLogSink(before);
  EXPECT_EQ(std::ranges::count_if(faults, [](auto& f) { return f.ends_with("100 x 100"); }), 2) << "the screen's and the world's";
}

// What stands still casts a shadow that is kept: it must follow when something comes or goes.
TEST_F(Stage, ShadowsFollowWhatComesAndGoes) {
  auto* ground = add<MeshRenderer>();
  ground->mesh = floor(4, colorOf(0x909090FF));
  Color lit = at(draw(), 100, 75);
  auto* roof = add<MeshRenderer>(normalized(Vec3{-0.30f, 1.12f, -0.86f}) * 5);
  roof->mesh = box("Lit", {0.5f, 0.05f, 0.5f}, {});
  EXPECT_EQ(at(draw(), 100, 75), lit);
  roof->setStill(true);
  Color dark = at(draw(), 100, 75);
  EXPECT_LT(dark.r, lit.r * 0.8f);
  roof->object->setActive(false);
  EXPECT_EQ(at(draw(), 100, 75), lit);
}

TEST_F(Stage, PostEffects) {
  light->vignette = 0.5f;
  add<MeshRenderer>()->mesh = floor(4, colorOf(0x3A4048FF));
  Mesh* lamp = ball("Lit", colorOf(0xFFB060FF));
  for (auto& v : lamp->data.vertices) v.surface[2] = 255;
  add<MeshRenderer>({0, 0.5f, 0})->mesh = lamp;
  auto& e = the<Cameras>().effects;
  e.bloom.active = e.vignette.active = e.chromaticAberration.active = e.liftGammaGain.active = true;
  e.vignette.color = {1, 0, 0, 0.1f};
  e.vignette.intensity = 0.7f;
  e.chromaticAberration.intensity = 3;
  e.liftGammaGain.gamma = {-0.1f, -0.1f, -0.1f, -0.1f};
  expect("post");
  the<Cameras>().resolution = 0.5f;
  EXPECT_EQ(draw().width, 200);
}

// Images of the canvas with materials of their own, on top of plain ones.
TEST_F(Stage, InterfaceMaterials) {
  Sprite s;
  s.texture = texture(16, 16, [](int x, int y) { return (x ^ y) & 2 ? 0x4A8CC0FF : 0x2A4C70FF; });
  s.place = {{0, 0}, {1, 1}};
  s.size = {100, 100};
  auto* canvas = object("canvas");
  canvas->add<Rect>();
  canvas->add<Canvas>();
  Material* all[] = {nullptr, material("InterfaceEffects"), material("InterfaceEffects"), material("InterfaceEffects")};
  all[1]->set(Material::id("_Round"), 1.f);
  all[2]->set(Material::id("_ShineLocation"), 0.5f);
  all[3]->set(Material::id("_Contrast"), 3.f);
  for (f32 x = 0; auto* m : all) {
    auto* o = object("image", canvas);
    auto* r = o->add<Rect>();
    r->at = {x++ * 620 + 60, -700};
    r->size = {560, 560};
    auto* i = o->add<Image>();
    i->sprite = &s;
    if (m) i->material = m;
  }
  frames(2);
  the<Graphics>().begin(screen.get(), 0, 0);
  the<Graphics>().clear({0.1f, 0.1f, 0.1f, 1});
  the<Graphics>().drawCanvases();
  expect("interface", the<Graphics>().read());
}
}  // namespace
