/*
 * Measures what the canvases cost: frames in which nothing or every text changes, a window opened
 * and closed, and a long list scrolled. Screen sets up a client, a display and one canvas;
 * Elements and LongList fill that canvas and run it warm in their constructors. The work returned
 * by a figure holds its screen through a shared pointer, so the scene outlives the preparation and
 * only update(), change() or step() is timed. The peer draws the same words with Dear ImGui.
 */
#include "benchmarks/bench.h"
#include "client/start.h"
#include "engine/core/frame.h"
#include "engine/core/scene.h"
#include "engine/template/template.h"
#include "engine/ui/canvas.h"
#include "engine/ui/control.h"
#include "engine/ui/layout.h"
#include "ui/list.h"

#if __has_include(<imgui/imgui.h>)
#include <imgui/imgui.h>
#endif

namespace {
struct Screen {
  Client client;
  // Made after client and gone before it, as members follow the order of declaration.
  SceneObject* canvas = new SceneObject("canvas");
  Screen() {
    openBuiltIn();
    the<Canvases>().setDisplay({1280, 720}, {{0, 0}, {1280, 720}}, false);
    the<Glyphs>().wait = true;
    canvas->setParent(the<Scenes>().current());
    canvas->add<Rect>();
    canvas->add<Canvas>();
  }
};
struct Elements : Screen {  // 60 columns and 40 rows of short texts
  std::vector<Text*> texts;
  std::vector<std::string> words;
  size_t round = 0;
  explicit Elements(sv first) {
    // 7919 shares no factor with 1,000,000, so all 9,600 numbers differ and a changed text never
    // gets the word it had.
    for (int i = 0; i < 9600; ++i) words.push_back(std::string(first) + std::to_string(i * 7919 % 1000000));
    for (int i = 0; i < 2400; ++i) {
      auto* o = new SceneObject("element");
      o->setParent(canvas);
      Rect* r = o->add<Rect>();
      // Element 61 is column 1 of row 1 and lands at 42, -35. The peer counts y downwards and so
      // has +35.
      r->setAt({f32(i % 60) * 42, f32(i / 60) * -35.f});
      r->setSize({300, 30});  // one line each, as the peer writes them
      texts.push_back(o->add<Text>());
      texts.back()->plain = true;
    }
    // Rounds 1 to 5 pick the quarters 1, 2, 3, 0 and 1 of the words, so each word has been shown
    // once, with waiting on, before anything is measured.
    for (int i = 0; i < 5; ++i) change();
    the<Glyphs>().wait = false;
  }
  // Shifts every element by 2,400 words: element 5 shows word 2405 in round 1 and word 5 again in
  // round 4. The largest index is 2399 + 7200 = 9599, the last word.
  void change() {
    ++round;
    for (size_t i = 0; i < texts.size(); ++i) texts[i]->set(words[(i + round % 4 * 2400) % words.size()]);
    the<Canvases>().update();
  }
};

#ifdef IMGUI_VERSION
// ImGui's context is global: it is made with Gui and destroyed with the last copy of the returned
// work.
bench::Work immediate() {  // the same texts, built anew each frame
  struct Gui {
    std::vector<std::string> words;
    size_t round = 0;
    Gui() {
      ImGui::CreateContext();
      auto& io = ImGui::GetIO();
      io.DisplaySize = {2560, 1440};
      // Without a file name ImGui neither reads nor writes its window settings.
      io.IniFilename = nullptr;
      unsigned char* pixels;
      int w, h;
      // Asking for the pixels builds the font atlas, which no renderer backend does here; the
      // pixels themselves go unused.
      io.Fonts->GetTexDataAsRGBA32(&pixels, &w, &h);
      for (int i = 0; i < 9600; ++i) words.push_back("Gold " + std::to_string(i * 7919 % 1000000));
    }
    ~Gui() { ImGui::DestroyContext(); }
    void frame() {
      ++round;
      ImGui::GetIO().DeltaTime = 1 / 60.f;
      ImGui::NewFrame();
      for (size_t i = 0; i < 2400; ++i) {  // four windows: one holds at most 65,536 corners
        // A text has at most 11 characters of four corners, so a window stays below 600 * 44 =
        // 26,400, while one window for all could reach 105,600. Ten rows of 35 fit its height of
        // 360.
        if (i % 600 == 0) {
          ImGui::SetNextWindowPos({0, float(i / 600) * 360});
          ImGui::SetNextWindowSize({2560, 360});
          // The title is also the window's identity; "0", "600", "1200" and "1800" come back each
          // frame, so the same four windows are reused.
          ImGui::Begin(std::to_string(i).c_str());
        }
        ImGui::SetCursorPos({float(i % 60) * 42, float(i % 600 / 60) * 35});
        ImGui::TextUnformatted(words[(i + round % 4 * 2400) % words.size()].c_str());
        if (i % 600 == 599) ImGui::End();
      }
      // Ends the frame and builds the draw lists; nothing goes to a graphics card.
      ImGui::Render();
    }
  };
  auto gui = std::make_shared<Gui>();
  return [gui] { gui->frame(); };
}
#else
// missed() throws, so the return is never reached and the whole figure, ours included, is reported
// as not measured.
bench::Work immediate() {
  bench::missed("libimgui-dev is not installed");
  return {};
}
#endif

struct Row : UIScrollViewItem {
  std::string words;
};
// The cast holds only because LongList puts nothing but Row into the list.
struct BenchRow : UIScrollComponent {
  void UpdateView(UIScrollViewItem& i) override { object->get<Text>()->set(static_cast<Row&>(i).words); }
};
COMPONENT(BenchRow, UIScrollComponent)
struct Rows : TemplateSource {
  std::optional<File> read(sv name) override {
    if (name != "bench-row") return {};
    return File{"bench-row", "<o size=\"600 40\"><Text plain=\"true\"/><BenchRow/><ContentFit/></o>"};
  }
  std::vector<std::string> names() const override { return {"bench-row"}; }
};
// The list stays inactive while it is put together: its view, row template and IsContentFit are
// set before setActive(true), and the items come last.
struct LongList : Screen {
  ScrollView* view;
  f32 at = 0;
  LongList() {
    the<Templates>().add(std::make_unique<Rows>());
    auto* o = new SceneObject("list");
    o->setActive(false);
    o->setParent(canvas);
    o->add<Rect>()->setSize({600, 800});
    o->add<Mask>();
    auto* content = new SceneObject("content");
    content->setParent(o);
    content->add<Rect>()->setSize({600, 0});
    view = o->add<ScrollView>();
    view->content = content;
    auto* list = o->add<UIScrollRect>();
    list->_view = view;
    list->_rowTemplate = Template::find("bench-row");
    list->IsContentFit = true;
    o->setActive(true);
    std::vector<ScrollItem> all;
    for (int i = 0; i < 10000; ++i) {
      auto row = std::make_shared<Row>();
      // Row i gets i % 5 + 1 sentences, so the heights repeat in fives and the list cannot count
      // on one height.
      for (int k = 0; k <= i % 5; ++k) row->words += "Somebody says " + std::to_string(i * 13) + " things, one after the other. ";
      all.push_back(row);
    }
    list->SetItems(std::move(all));
    for (int i = 0; i < 30; ++i) step();
  }
  // The offset only grows. Thirty steps here, one to warm up and nine rounds of 200 bring it to
  // 1,831 * 37 = 67,747.
  void step() {
    view->setOffset({0, at += 37});
    the<Frame>().run(1 / 60.0);
  }
};
}  // namespace

FIGURE("canvas", "2,400 elements unchanged, a frame", "ms", 0.1, nullptr, 0, 10) {
  auto e = std::make_shared<Elements>("Gold ");
  return [e] { the<Canvases>().update(); };
}
// The peer is immediate, our time may be at most 1.0 of its time, and 25 rounds of 20 runs are
// taken.
FIGURE("canvas", "2,400 elements, all texts changed", "ms", 1.2, immediate, 1.0, 20, 0, 25) {
  auto e = std::make_shared<Elements>("Gold ");
  return [e] { e->change(); };
}
// Arabic letters change their form with their neighbours, so these texts cannot be set letter by
// letter as "Gold" can.
FIGURE("canvas", "2,400 elements, all texts changed, all need shaping", "ms", 12) {
  auto e = std::make_shared<Elements>("\u0645\u0631");
  return [e] { e->change(); };
}
FIGURE("canvas", "a window with 200 objects opened", "ms", 2) {
  auto s = std::make_shared<Screen>();
  loadData();
  Template* t = Template::find("settings-window");
  // missed() throws, so the work below is only made with a template that was found.
  if (!t || t->objects < 200) bench::missed("the settings window has fewer objects");
  // The window is destroyed within the run, so its removal counts too and windows do not pile up
  // from run to run.
  return [s, t] {
    auto* o = t->make(s->canvas);
    the<Canvases>().update();
    destroy(o);
  };
}
// One round scrolls 200 * 37 = 7,400, which spreads the cost of the frames that do bring new rows
// over all of them.
FIGURE("canvas", "a frame of scrolling through 10,000 rows of differing height", "ms", 1, nullptr, 0,
       200) {  // most frames bring no new row
  auto l = std::make_shared<LongList>();
  return [l] { l->step(); };
}
