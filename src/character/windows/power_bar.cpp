#include "character/windows/power_bar.h"

#include <charconv>

COMPONENT(UIComboPointsProgressBar, Component, _fillImages)
COMPONENT(PowerVariable, Component, Fill, ComboFill, Text)

i32 UIComboPointsProgressBar::FractionalPart(f64 number, i32 position) {
  char digits[400];
  auto end = std::to_chars(digits, std::end(digits), number, std::chars_format::fixed, 5).ptr;
  const char* digit = std::find(digits, end, '.') + position;
  return digit < end && position > 0 && *digit >= '0' && *digit <= '9' ? *digit - '0' : 0;
}
void UIComboPointsProgressBar::SetFillAmount(f32 amount) {
  const i32 full = amount > 0.99f ? i32(_fillImages.size()) : FractionalPart(amount, 1);
  for (i32 i = 0; i < i32(_fillImages.size()); ++i)
    _fillImages[size_t(i)]->setFill(i < full ? 1 : i == full ? f32(FractionalPart(amount, 2)) / 10 : 0);
}
void PowerVariable::Set(f32 fraction, std::string words) {
  fraction = clamp01(fraction);
  if (Fill) Fill->SetFillAmount(fraction);
  if (ComboFill) ComboFill->SetFillAmount(fraction);
  if (Text) Text->set(std::move(words));
}
