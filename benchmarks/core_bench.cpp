/*
 * Measures the engine's core without graphics: signals, waiting and resumed routines, frame hooks,
 * copied trees and loaded templates. Most figures build a World, which is a client and its current
 * scene, and hang objects with Idle or Busy on it. The returned work keeps the World alive and
 * then runs one frame, one copy or one full load at a time.
 */
#include "benchmarks/bench.h"
#include "engine/core/client.h"
#include "engine/core/frame.h"
#include "engine/core/hooks.h"
#include "engine/core/scene.h"
#include "engine/template/template.h"

namespace {
struct Idle : Component {
  int value = 0;
};
COMPONENT(Idle, Component, value)
struct Busy : Component {
  int frames = 0;
  void onFrame() override { ++frames; }
  // Waits anew after each wake, so a routine never ends and can be resumed in every run.
  Routine wait(f64 s) {
    for (;;) co_await seconds(s);
  }
};
COMPONENT(Busy, Component, frames)

SceneObject* child(SceneObject* parent) {
  auto* o = new SceneObject("object");
  o->setParent(parent);
  return o;
}
struct World {
  Client client;
  // Needs client to exist already, so it must stay declared after it.
  SceneObject* root = the<Scenes>().current();
};
}  // namespace

FIGURE("core", "100,000 raises to 4 subscribers", "ms", 5) {
  struct Set {
    Signal<int> signal;
    Thing owner[4];
    // One run adds 4 * 4,999,950,000, far more than an int holds.
    i64 sum = 0;
  };
  auto s = std::make_shared<Set>();
  // The handler takes a plain pointer: a shared one, kept in the signal that s itself owns, would
  // never let s go.
  for (auto& o : s->owner) s->signal.on(&o, [p = s.get()](int i) { p->sum += i; });
  return [s] {
    for (int i = 0; i < 100000; ++i) s->signal.raise(i);
  };
}

FIGURE("core", "10,000 waiting routines, a frame", "ms", 0.05) {
  auto w = std::make_shared<World>();
  auto* b = child(w->root)->add<Busy>();
  // A wait of 1,000,000 s never comes due in frames of 0.001 s, so only the cost of waiting is
  // measured.
  for (int i = 0; i < 10000; ++i) b->start(b->wait(1e6));
  return [w] { the<Frame>().run(0.001); };
}

FIGURE("core", "10,000 routines resumed in one frame", "ms", 1) {
  auto w = std::make_shared<World>();
  auto* b = child(w->root)->add<Busy>();
  // Each frame of 0.6 s outlasts the wait of 0.5 s, so all routines come due in every run.
  for (int i = 0; i < 10000; ++i) b->start(b->wait(0.5));
  return [w] { the<Frame>().run(0.6); };
}

FIGURE("core", "10,000 objects with 1 % hooks, a frame", "ms", 0.02) {
  auto w = std::make_shared<World>();
  // Every hundredth object gets Busy, 100 in all. Both arms are cast to void because Idle* and
  // Busy* have no common type.
  for (int i = 0; i < 10000; ++i) i % 100 ? (void)child(w->root)->add<Idle>() : (void)child(w->root)->add<Busy>();
  return [w] { the<Frame>().run(0.001); };
}

FIGURE("core", "a window of 200 objects copied", "ms", 0.2) {
  auto w = std::make_shared<World>();
  auto source = std::shared_ptr<SceneObject>(SceneObject::templateRoot());
  // 20 rows with 9 children each make 200 objects. The children carry both components, the rows
  // only Idle.
  for (int i = 0; i < 20; ++i) {
    auto* row = child(source.get());
    row->add<Idle>();
    for (int k = 0; k < 9; ++k) child(row)->add<Idle>(), row->children().back()->add<Busy>();
  }
  return [w, source] {
    auto* o = copyTree(source.get(), w->root, false);
    destroy(o);
    the<Hooks>().free();
  };
}

FIGURE("core", "250 templates loaded and checked", "ms", 30) {
  auto w = std::make_shared<World>();
  // Nine small templates, r0 to r8, and 241 that nest 20 of them each, w0 to w240. The first
  // letter alone decides which text is given.
  struct Many : TemplateSource {
    std::optional<File> read(sv name) override {
      std::string text = "<o>";
      if (!name.starts_with('r'))
        for (int i = 0; i < 20; ++i)
          text += "<r" + std::to_string(i % 9) + " position=\"1 2 3\"><Idle value=\"7\"/></r" + std::to_string(i % 9) + ">";
      else text += "<o><Idle value=\"1\"/></o><o><Busy/></o><o/>";
      return File{std::string(name), text + "</o>"};
    }
    std::vector<std::string> names() const override {
      std::vector<std::string> all;
      for (int i = 0; i < 9; ++i) all.push_back("r" + std::to_string(i));
      for (int i = 0; i < 241; ++i) all.push_back("w" + std::to_string(i));
      return all;
    }
  };
  the<Templates>().add(std::make_unique<Many>());
  return [w] {
    // Forgetting first makes checkAll() load all 250 again; otherwise later runs could find them
    // loaded.
    the<Templates>().forget();
    the<Hooks>().free();
    the<Templates>().checkAll();
    if (!the<Templates>().problems().empty()) bench::missed(the<Templates>().problems()[0].text);
  };
}
