#include "client/gallery.h"

#include <fstream>

#include "engine/core/clock.h"
#include "engine/core/frame.h"
#include "engine/core/log.h"
#include "engine/core/scene.h"
#include "engine/platform/loop.h"
#include "engine/platform/window.h"
#include "engine/render/graphics.h"
#include "engine/template/template.h"
#include "engine/ui/canvas.h"
#include "engine/ui/text.h"
#include "net/network_manager_css.h"
#include "net/packet_receiver.h"
#include "net/packet_text.h"
#include "ui/window.h"

static SceneObject* makeCanvas() {
  auto* root = new SceneObject("gallery");
  root->setParent(the<Scenes>().current());
  root->add<Rect>();
  root->add<Canvas>();
  return root;
}
static SceneObject* show(sv name, SceneObject* canvas) {
  Template* t = Template::find(name);
  SceneObject* o = t ? t->make(canvas) : nullptr;
  if (!o) return log(Log::Error, "no template \"", name, "\""), nullptr;
  the<Frame>().run(0);
  if (auto* w = o->get<UIWindow>()) w->Show();
  if (auto* c = o->get<Canvas>()) c->setEnabled(true);  // screens that wait for an event
  return o;
}

// What a window shows in the gallery stands beside its template, NAME.sample: packets as they would arrive.
//   game NOTIFICATION_LIST i32 1 3 …      connect ANNOUNCEMENT_DATA …
static void playSample(sv name) {
  std::filesystem::path file;
  for (auto& e : std::filesystem::recursive_directory_iterator(Client::current().environment.contentFolder))
    if (e.path().filename() == str(name, ".sample")) file = e.path();
  std::ifstream in(file);
  int number = 0;
  for (std::string line; std::getline(in, line);) try {
      ++number;
      sv rest = trimmed(line);
      if (rest.empty() || rest[0] == '#') continue;
      bool game = takeWord(rest) == "game";
      OutPacket p = parsePacket(rest, game);
      InPacket arrived(p.Code(), p.Payload());
      if (game) PacketReceiver::ReceivePacket(arrived);
      else NetworkManagerCSS::ReceivePacket(arrived);
    } catch (const std::exception& e) {
      log(Log::Error, file.string(), ":", number, ": ", e.what());
    }
}

// Texts that do not fit where they stand.
static int reportCutTexts(const std::string& name, SceneObject* canvas, bool phone) {
  int cut = 0;
  std::vector<Text*> texts;
  canvas->all(texts);
  for (auto* t : texts) {
    Rect* r = Rect::of(t->object);
    if (!r || t->overflow == Text::Overflow::Free || t->shown().empty()) continue;
    Vec2 room = r->extent(), size = t->measured();
    constexpr f32 kTolerance = 6;  // descenders of the last line
    if (size.x <= room.x + kTolerance && size.y <= room.y + kTolerance) continue;
    log(Log::Error, name, phone ? " (phone): " : ": ", t->object->path(), " is cut off: \"", t->shown().substr(0, 40), "\"");
    ++cut;
  }
  return cut;
}

static int writePictures(const Options& o, const std::vector<std::string>& names) {
  int cut = 0;
  std::filesystem::create_directories(o.pictures);
  for (bool phone : {false, true}) {
    Client::current().environment.isMobile = phone;
    int w = phone ? 2400 : 1280, h = phone ? 1080 : 720;
    the<Canvases>().setDisplay({f32(w), f32(h)}, {{0, 0}, {f32(w), f32(h)}}, phone);
    RenderTarget target(w, h, true);
    for (auto& name : names) {
      auto* canvas = makeCanvas();
      show(name, canvas);
      playSample(name);
      for (int i = 0; i < 20; ++i) the<Frame>().run(1 / 30.0);
      cut += reportCutTexts(name, canvas, phone);
      auto& g = the<Graphics>();
      g.begin(&target, w, h);
      g.clear({0.27f, 0.33f, 0.27f, 1});
      g.drawCanvases();
      auto png = writePng(g.read());
      auto file = std::filesystem::path(o.pictures) / str(name, phone ? "-phone" : "-desktop", ".png");
      std::ofstream(file, std::ios::binary).write(reinterpret_cast<char*>(png.data()), i64(png.size()));
      destroy(canvas);
      the<Frame>().run(0);
      g.endFrame();
    }
  }
  return cut;
}

int runGallery(const Options& o) {
  loadData();
  auto& templates = the<Templates>();
  std::vector<std::string> names{o.gallery};
  if (o.gallery.empty() || o.gallery == "all") {
    names.clear();
    for (auto& n : templates.names())
      if (Template* t = Template::find(n); t && t->root && t->root->get<UIWindow>() && n != "window") names.push_back(n);
  }
  if (!o.pictures.empty()) {
    if (!the<Graphics>().start()) return 1;
    the<Glyphs>().wait = true;
    int cut = writePictures(o, names);
    templates.checkAll();
    for (auto& p : templates.problems()) std::printf("%s:%d: %s\n", p.file.c_str(), p.line, p.text.c_str());
    return templates.problems().empty() && cut == 0 && takeFaults().empty() ? 0 : 1;
  }
  // A changed file shows at once: the folder of templates is read directly, not the bundle.
  auto canvas = Ref<SceneObject>(makeCanvas());
  auto folder = Client::current().environment.contentFolder;
  auto newest = [&] {
    auto t = std::filesystem::file_time_type::min();
    std::error_code ignored;
    for (auto& e : std::filesystem::recursive_directory_iterator(folder, ignored)) t = std::max(t, e.last_write_time(ignored));
    return t;
  };
  auto seen = newest();
  for (auto& n : names) show(n, canvas.get()), playSample(n);
  f64 next = 0;
  the<Loop>().beforeFrame = [&] {
    if (Clock::real() < next) return;
    next = Clock::real() + 0.1;
    if (auto t = newest(); t != seen) {
      seen = t;
      destroy(canvas.get());
      templates.forget();
      canvas = makeCanvas();
      for (auto& n : names) show(n, canvas.get()), playSample(n);
    }
  };
  the<Loop>().run();
  return 0;
}
