// Lines such as "Price: 5.000" as rows: the names at the left, the values at the right. Works by its template alone, beside a
// text.
#include "engine/ui/text.h"
#include "ui/pool.h"

namespace {
struct UIFactRow : Component {
  Need<Text> _name, _value;
  Need<SceneObject> _seam;

  void Show(sv line) {
    const size_t colon = line.find(": ");
    _seam->setActive(line.empty());  // between groups
    _value->object->setActive(colon != line.npos);
    _name->set(std::string(line.substr(0, colon)));
    _name->setColor(colon == line.npos ? _alone : _named);
    if (colon != line.npos) _value->set(std::string(line.substr(colon + 2)));
  }
  Color _named, _alone;  // of names with a value, and of sentences
};
COMPONENT(UIFactRow, Component, _name, _value, _seam, _named, _alone)

struct UIFacts : Component {
  Need<Text> _text;  // not drawn itself
  Need<UIPool> _rowPool;

  void onLateFrame() override {
    const std::string& all = _text->shown();
    if (all == _seen) return;
    _seen = all;
    _rowPool->AddAll(object);
    for (sv left = _seen; !left.empty();) {
      constexpr sv kBreak = "<br>";
      const size_t end = std::min(left.find(kBreak), left.size());
      if (auto* row = _rowPool->Get<UIFactRow>(object)) row->Show(left.substr(0, end));
      left.remove_prefix(std::min(end + kBreak.size(), left.size()));
    }
  }

 private:
  std::string _seen;
};
COMPONENT(UIFacts, Component, _text, _rowPool)
}  // namespace
