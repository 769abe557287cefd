// Labels at the stops of a slider; those that are chosen are brighter.
#pragma once
#include "engine/ui/text.h"

class SliderMarks {
 public:
  static constexpr size_t kMost = 101;  // more could not be told apart: none are made

  struct Look {
    f32 size = 0, activeSize = 0;  // 0: that of the style "number"
    Color normal, active;
    f32 multiplier = 1, seconds = 0.1f;
  };
  void Build(SceneObject* row,
             const std::vector<std::string>& labels);  // from the left to the right end, in place of earlier ones
  void Show(const Look&, i32 first, i32 last);         // of the active ones
  Text* At(i32 i) const { return i >= 0 && size_t(i) < _marks.size() ? _marks[size_t(i)].get() : nullptr; }

 private:
  std::vector<Ref<Text>> _marks;
};
inline constexpr Color kMarkNormal{0.573f, 0.596f, 0.561f, 1}, kMarkActive{0.953f, 0.925f, 0.867f, 1};
