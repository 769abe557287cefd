#include "engine/render/camera.h"

#include "engine/core/client.h"
#include "engine/core/frame.h"
#include "engine/render/light.h"
#include "engine/render/world_drawing.h"
#include "engine/text/layout.h"
#include "engine/ui/canvas.h"

CONTENT_COMPONENT(Camera, Component, order, layers, fieldOfView, nearPlane, farPlane, orthographic, height, clear, background,
                  area)

void Camera::onEnable() { the<Cameras>().all_.push_back(this); }
void Camera::onDisable() { std::erase(the<Cameras>().all_, this); }
Camera* Cameras::main() const {
  Camera* main = nullptr;
  for (auto* c : all_)
    if (!c->target && (!main || c->order < main->order)) main = c;
  return main;
}

Vec2 Camera::pixels() const { return target ? Vec2{f32(target->width()), f32(target->height())} : the<Canvases>().pixels(); }

View Camera::view() const {
  View v;
  Quat q = object->rotation();
  v.eye = object->position();
  v.right = q * Vec3{1, 0, 0};
  v.up = q * Vec3{0, 1, 0};
  v.forward = q * Vec3{0, 0, 1};
  v.orthographic = orthographic;
  Vec2 size = pixels();
  f32 w = std::max(size.x * (area.z - area.x), 1.f), h = std::max(size.y * (area.w - area.y), 1.f), aspect = w / h;
  v.unitsPerPixel = (orthographic ? height : 2 * std::tan(fieldOfView * kDegrees / 2)) / h;
  Mat4 lens = orthographic
                  ? ::orthographic(-height * aspect / 2, height * aspect / 2, -height / 2, height / 2, nearPlane, farPlane)
                  : perspective(fieldOfView, aspect, nearPlane, farPlane);
  v.toClip = lens * viewFrom(v.eye, q);
  v.setPlanes();
  return v;
}

Ray Camera::rayAt(Vec2 p) const {
  View v = view();
  Vec2 size = pixels();
  f32 x = p.x - size.x * (area.x + area.z) / 2, y = p.y - size.y * (area.y + area.w) / 2;
  Vec3 aside = v.right * (x * v.unitsPerPixel) + v.up * (y * v.unitsPerPixel);
  if (orthographic) return {v.eye + aside, v.forward};
  return {v.eye, normalized(v.forward + aside)};
}
Vec3 Camera::pixelOf(Vec3 w) const {
  View v = view();
  Vec2 size = pixels();
  Vec3 to = w - v.eye;
  f32 far = dot(to, v.forward), scale = v.pixelAt(w);
  return {dot(to, v.right) / scale + size.x * (area.x + area.z) / 2, dot(to, v.up) / scale + size.y * (area.y + area.w) / 2, far};
}

static void drawCamera(const Camera& c, bool glows, WorldDrawing::What what) {
  Graphics& g = the<Graphics>();
  Vec2i size = g.size();
  auto edge = [](f32 part, i32 of) { return i32(std::lround(part * f32(of))); };
  i32 x = edge(c.area.x, size.x), y = edge(c.area.y, size.y), w = edge(c.area.z, size.x) - x, h = edge(c.area.w, size.y) - y;
  if (w <= 0 || h <= 0) return;
  glViewport(x, y, w, h);
  glEnable(GL_SCISSOR_TEST);
  glScissor(x, y, w, h);
  if (what != WorldDrawing::What::Above) {
    if (c.clear == Camera::Clear::Color) g.clear(c.background);
    if (c.clear == Camera::Clear::Depth) g.clearDepth();
  }
  glDisable(GL_SCISSOR_TEST);
  the<WorldDrawing>().draw(c, glows, what);
  glViewport(0, 0, size.x, size.y);
}

void Camera::draw() {
  if (!target || !the<Graphics>().ready()) return;
  the<Graphics>().begin(target.get(), 0, 0);
  drawCamera(*this, false, WorldDrawing::What::All);
}

// ---- the screen ---------------------------------------------------------------------------------------------------
namespace {
struct ScreenTargets {  // the<ScreenTargets>(): ends before the<Graphics>(), unlike the cameras
  std::unique_ptr<RenderTarget> world, small[2];
};
struct Passes {  // over whole targets
  Gpu& gpu = the<Graphics>().gpu();
  GpuShader& use(sv name, const Texture& from) {
    GpuShader& s = gpu.use(*the<Shaders>().find(name), Points::Screen);
    gpu.apply(s, nullptr);
    gpu.bind(Gpu::kSprites, from.graphicsId);
    return s;
  }
  void draw() { glDrawArrays(GL_TRIANGLES, 0, 3); }
};
}  // namespace

// The picture's glow, at a quarter of its size, in the first of two targets.
static const Texture& glowOf(const Texture& picture, std::unique_ptr<RenderTarget> (&small)[2]) {
  int w = std::max(picture.width / 4, 1), h = std::max(picture.height / 4, 1);
  for (auto& t : small) RenderTarget::fit(t, w, h, false);
  Passes p;
  for (int pass = 0; pass < 4; ++pass) {  // across and down, twice
    bool down = pass % 2;
    the<Graphics>().begin(small[down ? 0 : 1].get(), 0, 0);
    GpuShader& s = p.use(pass ? "Blur" : "BlurFirst", pass ? small[down ? 1 : 0]->texture : picture);
    f32 step = pass < 2 ? 1 : 2.2f;
    setUniform(s.program.at("_Values"), down ? Vec4{0, step / f32(h), 0, 0} : Vec4{step / f32(w), 0, 0, 0});
    s.look = 0;
    p.draw();
  }
  return small[0]->texture;
}

void Cameras::draw(RenderTarget* screen, int width, int height) {
  Graphics& g = the<Graphics>();
  if (screen) width = screen->width(), height = screen->height();
  std::vector<Camera*> onScreen;
  for (auto* c : all_) {
    if (!c->layers) continue;
    if (c->target && !the<Frame>().halfway()) c->draw();  // windows of a scene that is being made may be closed at once
    if (!c->target && !covered) onScreen.push_back(c);
  }
  int w = std::max(int(f32(width) * resolution), 1), h = std::max(int(f32(height) * resolution), 1);
  auto& [world, small] = the<ScreenTargets>();
  const bool quick = g.gpu().software() && !the<Glyphs>().wait;  // smooth edges cost the processor most of a frame
  RenderTarget::fit(world, w, h, true, quick ? 0 : 4);
  world->prepare();  // also before there is a world: it takes a while
  if (onScreen.empty()) {
    g.begin(screen, width, height);
    return;
  }
  std::stable_sort(onScreen.begin(), onScreen.end(), [](auto* a, auto* b) { return a->order < b->order; });
  bool glows = effects.bloom.active;
  g.begin(world.get(), 0, 0);
  g.clear({0, 0, 0, 1});
  for (auto* c : onScreen) drawCamera(*c, glows, WorldDrawing::What::World);

  g.begin(screen, width, height);  // resolves the world's picture
  const MapLight& light = the<Lights>().map();
  const Texture* glow = nullptr;
  if (glows) {
    glow = &glowOf(world->texture, small);
    g.begin(screen, width, height);
  }
  Passes p;
  GpuShader& s = p.use(effects.chromaticAberration.active ? "PostSplit" : "Post", world->texture);
  auto& v = effects.vignette;
  f32 begins = 1.05f - v.intensity * (0.5f + 0.5f * v.smoothness);
  setUniform(s.program.at("_Values"), Vec4{glows ? light.glow * effects.bloom.intensity : 0, light.vignette, begins, 0});
  setUniform(s.program.at("_Vignette"), v.active ? v.color.withAlpha(0.85f) : Color{0, 0, 0, 0});
  setUniform(s.program.at("_Split"), effects.chromaticAberration.intensity);
  s.look = 0;
  if (glow) p.gpu.bind(Gpu::kFirstOfMaterial, glow->graphicsId);
  p.draw();
  for (auto* c : onScreen) drawCamera(*c, false, WorldDrawing::What::Above);
}
