// One bar of a frame with its words: a power of the player, the life of a target.
#pragma once
#include "engine/ui/text.h"
#include "ui/kit_controls.h"

struct UIComboPointsProgressBar : Component {  // a row of cells that fill one after the other
  std::vector<Ref<Image>> _fillImages;         // ten
  void SetFillAmount(f32);
  static i32 FractionalPart(f64 number, i32 position);  // a digit behind the point, as it is written with five of them
};

struct PowerVariable : Component {  // any of its parts may be missing
  Ref<UI::UIProgressBar> Fill;
  Ref<UIComboPointsProgressBar> ComboFill;
  Ref<::Text> Text;
  void Set(f32 fraction, std::string words);
};
