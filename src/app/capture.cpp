// Pictures for the makers of content, from scenes that hold these components: models with a transparent ground, large shots.
#include "engine/core/client.h"
#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "engine/core/scene.h"
#include "engine/platform/input.h"
#include "engine/platform/loop.h"
#include "engine/render/camera.h"

#include <fstream>

namespace {
namespace fs = std::filesystem;

void writePicture(const fs::path& file, const Picture& picture) {
  auto png = writePng(picture);
  std::ofstream out(file, std::ios::binary);
  if (!out.write(reinterpret_cast<char*>(png.data()), i64(png.size())).flush())
    throw std::runtime_error(str(file.string(), ": the picture cannot be written"));
}
Picture shot(Camera& camera, int width, int height) {
  RenderTarget target(width, height, true, 4);
  auto before = std::exchange(camera.target, &target);
  camera.draw();
  auto& g = the<Graphics>();
  g.begin(&target, width, height);
  Picture picture = g.read();
  camera.target = before;
  return picture;
}

struct zzTransparencyCapture {  // one shot before black, one before white: what differs shines through
  static Color getColor(Color black, Color white) {
    f32 alpha = 1 + black.r - white.r;
    return alpha <= 0 ? Color{0, 0, 0, 0} : Color{black.r / alpha, black.g / alpha, black.b / alpha, alpha};
  }
  static Picture capture(Camera& camera, int width, int height) {
    auto clear = std::exchange(camera.clear, Camera::Clear::Color);
    Color background = camera.background;
    camera.background = {0, 0, 0, 1};
    Picture black = shot(camera, width, height);
    camera.background = {1, 1, 1, 1};
    Picture white = shot(camera, width, height);
    camera.background = background;
    camera.clear = clear;
    auto at = [](const Picture& p, size_t i) {
      return Color{f32(p.pixels[i]) / 255, f32(p.pixels[i + 1]) / 255, f32(p.pixels[i + 2]) / 255, 1};
    };
    for (size_t i = 0; i + 3 < white.pixels.size(); i += 4) {
      Color c = getColor(at(black, i), at(white, i));
      for (auto [k, v] : {std::pair{0, c.r}, {1, c.g}, {2, c.b}, {3, c.a}})
        white.pixels[i + size_t(k)] = u8(std::lround(clamp01(v) * 255));
    }
    return white;
  }
  static void captureScreenshot(const fs::path& file) {
    auto& cameras = the<Cameras>().all();
    if (cameras.empty()) return;
    Vec2 size = cameras[0]->pixels();
    writePicture(file, capture(*cameras[0], int(size.x), int(size.y)));
  }
};

struct TransparencyCaptureToFile : Component {  // key C
  void onLateFrame() override {
    if (the<Input>().pressed(Key::C)) zzTransparencyCapture::captureScreenshot("capture.png");
  }
};
COMPONENT(TransparencyCaptureToFile, Component)

struct ScreenshotSimple : Component {  // key K, or on request
  i32 resWidth = 1920, resHeight = 1080;
  u32 _layerMask = ~0u;
  void TakeHiResShot() { takeHiResShot = true; }
  static std::string ScreenShotName(int width, int height) {
    std::time_t now = std::time(nullptr);
    std::tm local{};
    localtime_r(&now, &local);
    char time[32];
    std::strftime(time, sizeof time, "%Y-%m-%d_%H-%M-%S", &local);
    return (Client::current().environment.dataFolder / "screenshots" / str("screen_", width, "x", height, "_", time, ".png"))
        .string();
  }
  void onLateFrame() override {
    auto* camera = object->get<Camera>();
    if (!camera || (!std::exchange(takeHiResShot, false) && !the<Input>().pressed(Key::K))) return;
    u32 layers = std::exchange(camera->layers, _layerMask);
    std::string file = ScreenShotName(resWidth, resHeight);
    Picture picture = shot(*camera, std::clamp(resWidth, 1, 8192), std::clamp(resHeight, 1, 8192));
    camera->layers = layers;
    writePicture(file, picture);
    log(Log::Info, "Took screenshot to: ", file);
  }

 private:
  bool takeHiResShot = false;
};
COMPONENT(ScreenshotSimple, Component, resWidth, resHeight, _layerMask, TakeHiResShot)

struct ScreenShot : Component {  // key C: the view, or each child of a chosen object by itself, named after its item
  Need<Camera> _cameraTransform;
  Ref<SceneObject> Parent;
  bool _monster = false;

  void onCreate() override {
    the<Loop>().framesPerSecond = 30;
    LoadItems();
    if (!Parent) return;
    for (auto* o : Parent->children()) {
      subjects.push_back(o);
      o->setActive(false);
    }
  }
  void onFrame() override {
    if (the<Input>().pressed(Key::C)) start(Parent ? CaptureC() : CaptureSimple());
  }

 private:
  void LoadItems() {  // lines of group, index, name of the model
    fs::path file = Client::current().environment.dataFolder / "Editor Default Resources/Database/Item.txt";
    std::ifstream in(file);
    if (!in) return log(Log::Warning, file.string(), ": no list of items");
    for (std::string line; std::getline(in, line);) {
      if (line.starts_with('#')) continue;
      std::istringstream cells(line);
      i32 group, index;
      std::string model;
      if (!(cells >> group >> index >> model)) return log(Log::Warning, file.string(), ": \"", line, "\" is no item");
      _items.try_emplace(model, str("Item_", group, "_", index));
    }
  }
  std::string GetName(const std::string& name) const {
    auto item = _monster ? _items.end() : _items.find(name);
    if (item != _items.end()) return item->second;
    return name.empty() ? str("Screenshot_.", f32(Time::now())) : name;
  }
  void Capture(const std::string& name) {
    Vec2 size = _cameraTransform->pixels();
    fs::path file = Client::current().environment.dataFolder / "ScreenShots" / (name + ".png");
    writePicture(file, zzTransparencyCapture::capture(*_cameraTransform, int(size.x), int(size.y)));
    log(Log::Info, "ScreenShot: ", name);
  }
  Routine CaptureC() {
    for (auto& subject : subjects) {
      if (!subject) continue;
      subject->setActive(true);
      co_await nextFrame();
      Capture(GetName(subject->name));
      if (subject) subject->setActive(false);
    }
  }
  Routine CaptureSimple() {
    co_await nextFrame();
    Capture(GetName(""));
  }
  std::map<std::string, std::string, std::less<>> _items;  // model -> file
  std::vector<Ref<SceneObject>> subjects;
};
COMPONENT(ScreenShot, Component, _cameraTransform, Parent, _monster)
}  // namespace
