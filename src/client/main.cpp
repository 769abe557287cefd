/*
 * Starts the program and chooses what this run is for. main turns the options into an Environment,
 * creates the Client from it and then either hands a link over, prints the fields of a component
 * or template, shows the gallery, draws a scene to files or enters the loop. All but the last
 * return before the loop starts.
 */
#include "app/saved_window.h"
#include "client/drive.h"
#include "client/gallery.h"
#include "client/pictures.h"
#include "client/start.h"
#include "engine/audio/device.h"
#include "engine/core/clock.h"
#include "engine/core/fields.h"
#include "engine/core/frame.h"
#include "engine/core/log.h"
#include "engine/core/scene.h"
#include "engine/platform/app_links.h"
#include "engine/platform/device.h"
#include "engine/platform/loop.h"
#include "engine/platform/window.h"
#include "engine/render/graphics.h"
#include "engine/template/template.h"
#include "net/network_settings.h"

// A template wins over a class of the same name. The result is the exit status of the program.
static int printFields(sv name) {
  Template* t = Template::find(name);
  auto* c = classNamed(name);
  if (!t && !c) return std::fprintf(stderr, "no component or template %.*s\n", int(name.size()), name.data()), 1;
  if (t) {
    for (auto& [attribute, to] : t->exposed) std::printf("%-28s %s\n", attribute.c_str(), to.c_str());
    if (!t->root) return 1;
    for (auto* part : t->root->components()) std::printf("%-28s component\n", part->info->name);
    return 0;
  }
  // A default instance is made just to look at: a needed reference that is still null in it is one
  // that a template must set.
  std::unique_ptr<Component> usual(c->make());  // fields may have a value by themselves
  for (auto& f : c->fields) {
    bool missing = f.kind->needed && !static_cast<RawRef*>(f.in(usual.get()))->thing();
    std::printf("%-28s %.*s%s\n", f.name, int(f.kind->name.size()), f.kind->name.data(), missing ? ", must be set" : "");
  }
  for (auto& o : c->ops) std::printf("%-28s operation\n", o.name);
  if (!UsedClasses().has(*c)) std::printf("(no template uses it)\n");
  return 0;
}

int main(int argc, char** argv) try {
  Options o = readOptions(argc, argv);
  Environment e;
  e.isMobile = o.phone;
  e.headless = o.headless;
  bool atWork = o.showGallery || !o.fields.empty();  // on templates: from their files
  if (!atWork) useDesktopFolders(e);
  else e.contentFolder = std::filesystem::current_path() / "content/ui";
  constexpr u64 kSoonFull = 512 << 20;  // bytes that another program may take within our first seconds
  // Has to be in the environment before the graphics driver starts, because the driver reads it
  // then.
  if (!e.cacheFolder.empty() && freeBytes(e.cacheFolder) < kSoonFull)
    setenv("MESA_SHADER_CACHE_DISABLE", "true", 1);  // on a full disk the driver's own cache ends the program
  Client client(e);
  if (!o.link.empty() && the<AppLinks>().handOver(o.link)) return 0;
  openBuiltIn();  // before the window: its letters take the fonts that are there
  bool window = !o.headless && o.pictures.empty() && o.fields.empty();
  if (window) {
    SavedWindow saved{o.width, o.height, false};
    // The remembered size is for the ordinary desktop run; phone mode and the gallery keep the
    // size from the options.
    if (!o.phone && !o.showGallery) saved = SavedWindow::Read(o.width, o.height);
    the<Window>().open(client.environment.productName, saved.width, saved.height);
    if (saved.isFull) the<Window>().setFullScreen(true);
    the<Graphics>().useWindow([] { the<Window>().makeCurrent(); });
    the<AudioDevice>().openCard();
  }
  if (!o.fields.empty()) return printFields(o.fields);
  if (o.showGallery) return runGallery(o);
  if (!o.accountService.empty()) the<NetworkSettings>().accountService = o.accountService;
  if (!o.scene.empty()) loadData();
  if (!o.scene.empty() && !o.pictures.empty()) return drawScene(o);
  the<Scenes>().step = 0.006;  // seconds
  the<Scenes>().load(o.scene.empty() ? "scene-update" : o.scene);
  auto& links = the<AppLinks>();
  links.listen();
  if (window) links.registerScheme();
  // Delivered only after the first scene is loaded and listening has begun.
  if (!o.link.empty()) links.deliver(o.link);
  if (o.drive) the<Drive>().start();
  // Captures o by reference, which holds because run() returns before main's locals end.
  the<Loop>().beforeFrame = [&] {
    if (o.drive) the<Drive>().step();
    if (o.seconds > 0 && Time::unscaledNow() >= o.seconds) the<Frame>().quit();
  };
  the<Loop>().run();
  return 0;
} catch (const std::exception& e) {
  std::fprintf(stderr, "%s\n", e.what());
  return 1;
}
