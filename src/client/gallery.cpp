/*
 * Shows window templates outside the game, either live, rebuilt whenever a content file changes,
 * or as pictures that are checked along the way. runGallery() chooses by whether a folder for
 * pictures is given. show() builds one template on a canvas of its own, and the report functions
 * search that canvas and log what they find as errors. A log sink counts these for the exit code.
 * Display size, device kind, language and text source are global and carry over from one window or
 * shape to the next, so the order in writePictures() matters.
 */
#include "client/gallery.h"

#include <fstream>

#include "client/gallery_sample.h"
#include "data/language.h"
#include "engine/core/clock.h"
#include "engine/core/frame.h"
#include "engine/core/log.h"
#include "engine/core/scene.h"
#include "engine/platform/input.h"
#include "engine/platform/loop.h"
#include "engine/render/camera.h"
#include "engine/render/graphics.h"
#include "engine/template/template.h"
#include "engine/ui/canvas.h"
#include "engine/ui/control.h"
#include "engine/ui/text.h"
#include "ui/effects.h"
#include "ui/window.h"

// ---- what there is to see -----------------------------------------------------------------------------------------
static std::vector<std::string> everyWindow() {  // and whatever else has a sample; frames that others begin with are none
  auto kit = Client::current().environment.contentFolder / "kit";
  std::set<const Template*> frames;
  std::vector<std::string> all;
  auto names = the<Templates>().names();
  // A pass of its own, because a template may be named before the one that has it as its base.
  for (auto& n : names)
    if (Template* t = Template::find(n); t && t->base) frames.insert(t->base);
  for (auto& n : names) {
    Template* t = Template::find(n);
    bool window = t && t->root && t->root->get<UIWindow>() && !frames.contains(t) && !exists(kit / str(n, ".xml"));
    // A sample is enough by itself: such a template is listed even if it is a base, lies in the
    // kit or has no UIWindow.
    if (window || !sampleOf(n).empty()) all.push_back(n);
  }
  return all;
}

// Returns a canvas in every case, an empty one if the template is missing or its object is gone.
// The caller has to destroy it.
static SceneObject* show(sv name) {
  auto* canvas = new SceneObject("gallery");
  canvas->setParent(the<Scenes>().current());
  canvas->add<Rect>();
  canvas->add<Canvas>();
  Template* t = Template::find(name);
  if (!t || !t->root) return log(Log::Error, "no template \"", name, "\""), canvas;
  // Held by Ref, since the object may vanish in the frame that follows; the test after it depends
  // on that.
  Ref<SceneObject> o = t->make(canvas);
  the<Frame>().run(0);
  if (!o) return canvas;  // a piece that this device does not have
  if (auto* w = o->get<UIWindow>()) w->Show();
  if (auto* c = o->get<Canvas>()) c->setEnabled(true);  // screens that wait for an event
  playSample(name, *canvas);
  return canvas;
}

// ---- what is wrong with it ----------------------------------------------------------------------------------------
static void reportCutTexts(const std::string& name, SceneObject* canvas) {
  std::vector<Text*> texts;
  canvas->all(texts);
  for (auto* t : texts) {
    Rect* r = Rect::of(t->object);
    if (!r || t->overflow == Text::Overflow::Free || t->shown().empty()) continue;
    Vec2 room = r->extent(), size = t->measured();
    constexpr f32 kTolerance = 6;  // descenders of the last line
    // In a room 100 high a text of 106 still passes and one of 107 is reported. If a text both
    // leaves its room and cuts a word, only the first is said.
    const bool leaves = size.x > room.x + kTolerance || size.y > room.y + kTolerance;
    if (leaves || t->cutsWord())
      log(Log::Error, name, ": ", t->object->path(), leaves ? " is cut off: \"" : " cuts a word: \"", t->shown().substr(0, 40),
          "\"");
  }
}

// Of a control that can be touched, all of its picture is its own.
static bool isCutOff(const SceneObject* o, Vec2 at) {
  // Goes up from the object itself: a point outside an enabled mask belongs to a part that is
  // clipped away, like a row scrolled out of its list.
  for (; o; o = o->parent())
    if (auto* m = o->get<Mask>(); m && m->enabled && !Rect::of(o)->contains(at)) return true;
  return false;
}
static void reportTakenTouches(const std::string& name, SceneObject* canvas) {
  std::vector<Control*> controls;
  canvas->all(controls);
  for (auto* c : controls) {
    const Rect& r = *Rect::of(c->object);
    // part is a share of the control's box: in one of 200 by 40, {0.5, 0.05} lies 100 across and 2
    // up from its minimum corner. The answer is null where the control is clipped or nothing is
    // hit.
    auto whoTakes = [&](Vec2 part) -> const Control* {
      const Vec2 at = r.toCanvas() * (r.box().min + part * r.box().size());
      const SceneObject* there = isCutOff(c->object, at) ? nullptr : the<Pointers>().hit(at);
      return there ? there->above<Control>() : nullptr;
    };
    // If even the middle goes to something else, the control is covered as a whole, as under a
    // dialog; only partial overlaps are of interest here.
    if (!c->usable() || whoTakes({0.5f, 0.5f}) != c) continue;
    // Four points just inside the edges. A control nested in the other, either way round, may
    // share its touches, and one report for each control is enough.
    for (Vec2 part : {Vec2{0.5f, 0.05f}, {0.5f, 0.95f}, {0.05f, 0.5f}, {0.95f, 0.5f}})
      if (auto* other = whoTakes(part); other && !other->object->isUnder(c->object) && !c->object->isUnder(other->object)) {
        log(Log::Error, name, ": ", other->object->path(), " takes touches on ", c->object->path());
        break;
      }
  }
}

static bool isSeen(const SceneObject* o) {
  // One group faded to nothing hides everything below it, however far up it is.
  for (; o; o = o->parent())
    if (auto* g = o->get<CanvasGroup>(); g && g->shownAlpha() <= 0) return false;
  return true;
}
// Texts with words by their objects; of alike ones by their order.
static std::map<std::string, std::string> textsOf(SceneObject& canvas) {
  std::vector<Text*> texts;
  canvas.all(texts);
  std::map<std::string, std::string> all;
  for (auto* t : texts) {
    // Without a letter there is nothing to translate, as in "12/30". The cast is needed because
    // isalpha() must not be given a negative char.
    if (!isSeen(t->object) || std::ranges::none_of(t->shown(), [](char c) { return std::isalpha(u8(c)); })) continue;
    std::string path = t->object->path();
    // The second text at a path "A/B" is kept as "A/B 2", the third as "A/B 3". Maps of two
    // canvases can be compared only because like texts come in the same order.
    for (int i = 2; all.contains(path); ++i) path = str(t->object->path(), " ", i);
    all[path] = t->shown();
  }
  return all;
}

// After a change of language all says what is said now. The HUD does so where it is; windows close and are opened again.
static SceneObject* changeLanguage(const std::string& name, sv language, SceneObject* canvas) {
  // Three states are compared: the texts before the change, those after it in the same objects,
  // and those of a newly built window.
  auto before = textsOf(*canvas);
  LanguageManager::ChangeLanguage(language, false);
  for (int i = 0; i < 6; ++i) the<Frame>().run(1);  // clocks go on, passing messages pass
  if (auto* w = canvas->children()[0]->get<UIWindow>(); w && Rect::of(w->object)->place.empty()) {
    w->Hide();
    w->Show();
    playSample(name, *canvas, true);  // what the server tells whoever opens it
    for (int i = 0; i < 20; ++i) the<Frame>().run(1 / 30.0);
  }
  auto after = textsOf(*canvas);
  // The canvas handed in ends here; the caller has to go on with the one returned.
  destroy(canvas);
  the<Frame>().run(0);
  canvas = show(name);
  for (int i = 0; i < 20; ++i) the<Frame>().run(1 / 30.0);
  // Reported if the old object kept its former text while a new one says something else: "Close",
  // "Close", "Cerrar". A word alike in both languages passes, and a path unknown before compares
  // with an empty text, which no collected one equals.
  for (auto& [path, text] : textsOf(*canvas))
    if (auto old = after.find(path); old != after.end() && old->second != text && old->second == before[path])
      log(Log::Error, name, ": ", path, " still says \"", old->second.substr(0, 40), "\", not \"", text.substr(0, 40), '"');
  return canvas;
}

UsedClasses::UsedClasses() {
  std::vector<Component*> parts;
  for (auto& n : the<Templates>().names())
    if (Template* t = Template::find(n); t && t->root) t->root->all(parts, true);
  for (auto* c : parts) all_.insert(c->info);
}
bool UsedClasses::has(const ClassInfo& c) const {
  // A base class counts as used when a template has a class derived from it.
  return std::ranges::any_of(all_, [&](auto* used) { return used == &c || used->derivesFrom(c); });
}

// The component of a window is registered like any other: one that no template has could never be seen.
static void reportLostWindows() {
  const UsedClasses used;
  // A window either derives from UIWindow or has a needed field of that kind, and so works beside
  // one.
  auto isWindow = [window = classNamed("UIWindow")](const ClassInfo& c) {
    return c.derivesFrom(*window) ||
           std::any_of(c.fields.begin(), c.fields.end(), [](auto& f) { return f.kind->needed && f.kind->name == "UIWindow"; });
  };
  for (auto& n : classNames())
    if (auto* c = classNamed(n); isWindow(*c) && !used.has(*c)) log(Log::Error, "no template uses ", n);
}

// ---- pictures -----------------------------------------------------------------------------------------------------
// Translations are longer than English by up to two fifths: every text by number grows by that much.
static void lengthenTexts() {
  auto& source = the<TextSource>();
  // Wraps the lookup that was there, so a second call would lengthen the texts twice.
  source.find = [find = source.find](i32 id) {
    std::string s = find(id);
    // The first two fifths are repeated: "Inventory!" has 10 bytes and becomes "Inventory!Inve". A
    // cut within a UTF-8 character moves on to its end.
    size_t more = s.size() * 2 / 5;
    while (more < s.size() && (u8(s[more]) & 0xC0) == 0x80) ++more;
    // Texts with tags or placeholders stay as they are, since a repeated part could cut one in two
    // or bring it in twice.
    return s.find_first_of("<{") == s.npos ? s + s.substr(0, more) : s;
  };
  ++source.version;
}

static void writePictures(const std::string& folder, const std::vector<std::string>& names) {
  // The shape with long texts has to stay last, because nothing undoes lengthenTexts().
  struct {
    const char* name;
    int width, height;
    bool phone, longTexts;
    const char* language;  // that is changed to
  } shapes[] = {{"desktop", 1280, 720, false, false, ""},
                {"spanish", 1920, 1080, true, false, "Spanish"},
                {"phone", 2400, 1080, true, false, ""},
                {"tablet", 1440, 1080, true, true, ""}};
  std::filesystem::create_directories(folder);
  for (auto& s : shapes) {
    // Device kind and display are set before any window is built, as show() may yield other pieces
    // on a phone.
    Client::current().environment.isMobile = s.phone;
    Vec2 size{f32(s.width), f32(s.height)};
    the<Canvases>().setDisplay(size, {{0, 0}, size}, s.phone);
    if (s.longTexts) lengthenTexts();
    RenderTarget target(s.width, s.height, true);
    for (auto& name : names) {
      auto* canvas = show(name);
      // Two thirds of a second in steps of a thirtieth, so that what moves on opening can move
      // before it is checked and drawn.
      for (int i = 0; i < 20; ++i) the<Frame>().run(1 / 30.0);
      if (*s.language) canvas = changeLanguage(name, s.language, canvas);
      reportCutTexts(str(name, '-', s.name), canvas);
      reportTakenTouches(str(name, '-', s.name), canvas);
      auto& g = the<Graphics>();
      the<Cameras>().draw(&target, s.width, s.height);  // figures in windows
      g.begin(&target, s.width, s.height);
      g.clear({0.27f, 0.33f, 0.27f, 1});
      g.drawCanvases();
      auto png = writePng(g.read());
      std::ofstream(std::filesystem::path(folder) / str(name, '-', s.name, ".png"), std::ios::binary)
          .write(reinterpret_cast<char*>(png.data()), i64(png.size()));
      destroy(canvas);
      // Back to English before the next window is shown, as changeLanguage() takes its first texts
      // from that state.
      if (*s.language) LanguageManager::ChangeLanguage("English", false);
      the<Frame>().run(0);
      g.endFrame();
    }
  }
}

// ---- live: a changed file shows at once; Left and Right turn from one window to the next, O shows what it is made of --
static void showOutlines(SceneObject* canvas) {
  std::vector<Graphic*> all;
  canvas->all(all, true);
  for (auto* g : all) g->object->getOrAdd<UIDrawVertices>();
}
static void runLive(const std::vector<std::string>& names) {
  auto newest = [folder = Client::current().environment.contentFolder] {
    auto t = std::filesystem::file_time_type::min();
    std::error_code ignored;
    // If a file's time cannot be read, last_write_time() gives the smallest value, which does not
    // change the maximum.
    for (auto& e : std::filesystem::recursive_directory_iterator(folder, ignored)) t = std::max(t, e.last_write_time(ignored));
    return t;
  };
  auto seen = newest();
  size_t at = 0;
  f64 next = 0;
  bool outlines = false;
  Ref<SceneObject> canvas;
  auto turn = [&] {
    destroy(canvas.get());
    if (!names.empty()) canvas = show(names[at % names.size()]);
    if (outlines && canvas) showOutlines(canvas.get());
  };
  turn();
  the<Pointers>();  // listens to the frame from now on
  the<Loop>().beforeFrame = [&] {
    auto& keys = the<Input>();
    int by = keys.pressed(Key::Right) - keys.pressed(Key::Left);
    // The size is added first so that a step to the left cannot go below zero: with five windows,
    // from 0 it gives 0 + 5 - 1 = 4, the last one. Both keys at once cancel out.
    if (by) at += names.size() + size_t(by), turn();
    if (keys.pressed(Key::O)) outlines = !outlines, turn();
    // Keys are read in every frame, but the folder is searched at most ten times a second.
    if (Clock::real() < next) return;
    next = Clock::real() + 0.1;
    // Any difference counts, not just a later time: deleting the newest file makes the value
    // smaller.
    if (auto t = newest(); t != seen) {
      seen = t;
      // The old templates have to go and the design be read again before turn() builds the window,
      // or it would be made from what was loaded earlier.
      the<Templates>().forget();
      readDesign(Client::current().environment.contentFolder);
      turn();
    }
  };
  the<Loop>().run();
}

int runGallery(const Options& o) {
  loadData();
  signIn();
  std::atomic<int> errors = 0;
  // Set after loadData() and signIn(), so errors logged by those two do not count.
  setLogSink([&errors](Log level, sv) { errors += level == Log::Error; });
  bool all = o.gallery.empty() || o.gallery == "all";
  auto names = all ? everyWindow() : std::vector{o.gallery};
  // The live gallery returns 0 whatever was logged; only the run with pictures judges.
  if (o.pictures.empty()) return runLive(names), setLogSink({}), 0;
  if (!the<Graphics>().start()) return 1;
  the<Glyphs>().wait = true;
  writePictures(o.pictures, names);
  // These look at all templates and classes, whichever windows were chosen, so they are left out
  // when a single one was asked for.
  if (all) {
    the<Templates>().checkAll();
    reportLostWindows();
  }
  setLogSink({});
  return errors == 0 && the<Templates>().problems().empty() && takeFaults().empty() ? 0 : 1;
}
