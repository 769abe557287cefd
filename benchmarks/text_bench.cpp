#include "benchmarks/bench.h"
#include "engine/core/client.h"
#include "engine/text/layout.h"

namespace {
struct Many {
  Client client;
  std::vector<std::string> texts;
  std::vector<TextLayout> layouts{2400};
  int round = 0;
  explicit Many(bool shaped) {
    for (int i = 0; i < 9600; ++i) texts.push_back((shaped ? "\u0645\u0631" : "Gold ") + std::to_string(i * 7919));
    the<Glyphs>().wait = true;
    for (int k = 0; k < 4; ++k) run();
    the<Glyphs>().wait = false;
  }
  void run() {
    ++round;
    for (size_t i = 0; i < layouts.size(); ++i) {
      sv text = texts[(i + size_t(round % 4) * 2400) % texts.size()];
      TextRun one{0, u32(text.size()), {}, 28, 0, Face::Sans};
      the<Glyphs>().layout({text, {&one, 1}, 300, 38, 0, Align::Left, 1}, layouts[i]);
    }
  }
};
}  // namespace

FIGURE("canvas", "2,400 short texts laid out", "ms", 1.2) {
  auto m = std::make_shared<Many>(false);
  return [m] { m->run(); };
}
FIGURE("canvas", "2,400 short texts that need shaping", "ms", 12) {
  auto m = std::make_shared<Many>(true);
  return [m] { m->run(); };
}
