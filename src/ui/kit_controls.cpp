#include "ui/kit_controls.h"

#include "engine/core/log.h"
#include "engine/core/unicode.h"
#include "ui/extensions.h"

namespace UI {

COMPONENT(UIProgressBar, Component, m_Type, m_TargetImage, m_Sprites, m_TargetTransform, m_FillSizing, m_MinWidth, m_MaxWidth,
          m_FillAmount, m_Steps, onChange, AddFill, RemoveFill)
COMPONENT(UISwitchSelect, Component, m_Text, m_PrevButton, m_NextButton, m_loop, use_validate, m_SelectedItem, m_Options,
          OnPrevButtonClick, OnNextButtonClick)
COMPONENT(UISliderExtended, Slider, m_Options, m_OptionsContObject, m_OptionTextSize, m_OptionTransitionColorNormal,
          m_OptionTransitionColorActive, m_OptionTransitionMultiplier, m_OptionTransitionDuration)

// ---- UIProgressBar ------------------------------------------------------------------------------------------------
void UIProgressBar::SetFillAmount(f32 v) {
  v = clamp01(v);
  if (v == m_FillAmount) return;
  m_FillAmount = v;
  Redraw();
  onChange.raise(v);
}
void UIProgressBar::Redraw() {
  if (!isRunning()) return;
  f32 shown = m_FillAmount;
  if (m_Steps >= 1) {
    f32 n = f32(std::max(m_Steps - 1, 1));
    shown = f32(roundEven(shown * n)) / n;
  }
  if (m_Type == Type::Filled && m_TargetImage) {
    if (m_TargetImage->filled == Image::Fill::None) m_TargetImage->filled = Image::Fill::Right;
    m_TargetImage->setFill(shown);
  } else if (m_Type == Type::Resize && m_TargetTransform) {
    Rect* r = Rect::of(m_TargetTransform.get());
    if (m_FillSizing == FillSizing::Fixed) return r->setWidth(mix(m_MinWidth, m_MaxWidth, shown));
    f32 from = r->pivot.x * (1 - shown);  // a share of the parent, whatever its width becomes
    r->setAnchor({{from, r->anchor.min.y}, {from + shown, r->anchor.max.y}});
    r->setSize({0, r->size.y});
  } else if (m_Type == Type::Sprites && m_TargetImage && !m_Sprites.empty()) {
    i32 index = saturate<i32>(roundEven(shown * f32(m_Sprites.size()))) - 1;
    m_TargetImage->setSprite(index < 0 ? nullptr : Sprite::find(m_Sprites[size_t(index)]));
    m_TargetImage->setAlpha(index < 0 ? 0 : 1);
  }
}
i32 UIProgressBar::currentStep() const { return m_Steps < 1 ? 0 : saturate<i32>(roundEven(m_FillAmount * f32(m_Steps - 1))); }
void UIProgressBar::SetCurrentStep(i32 s) {
  if (m_Steps >= 1) SetFillAmount(f32(std::clamp(s, 0, m_Steps)) / f32(std::max(m_Steps - 1, 1)));
}
void UIProgressBar::Step(i32 by) {
  if (m_Steps >= 1) SetCurrentStep(currentStep() + by);
  else SetFillAmount(m_FillAmount + f32(by) * 0.1f);
}
void UIProgressBar::SetFillColor(Color c) {
  if (m_TargetImage) m_TargetImage->setColor(c);
}

// ---- UISwitchSelect -----------------------------------------------------------------------------------------------
i32 placeOf(const std::vector<std::string>& options, const std::string& selected, i32 last) {
  if (last >= 0 && size_t(last) < options.size() && options[size_t(last)] == selected) return last;
  auto at = std::find(options.begin(), options.end(), selected);
  return at == options.end() ? -1 : i32(at - options.begin());
}
void UISwitchSelect::onCreate() {
  m_Text->set(m_SelectedItem);
  m_PrevButton->onClick.on(this, &UISwitchSelect::OnPrevButtonClick);
  m_NextButton->onClick.on(this, &UISwitchSelect::OnNextButtonClick);
  UpdateButtons();
}
i32 UISwitchSelect::GetOptionIndex(sv s) const {
  if (s.empty()) return -1;
  std::string wanted = lowerCase(s);
  for (size_t i = 0; i < m_Options.size(); ++i)
    if (lowerCase(m_Options[i]) == wanted) return i32(i);
  return -1;
}
void UISwitchSelect::SelectOptionByIndex(i32 i) {
  if (i < 0 || size_t(i) >= m_Options.size()) return;
  if (!use_validate || i != selectedOptionIndex()) {
    _place = i;
    m_SelectedItem = m_Options[size_t(i)];
    TriggerChangeEvent();
  }
  UpdateButtons();
}
void UISwitchSelect::SelectOption(sv s) { SelectOptionByIndex(GetOptionIndex(s)); }
void UISwitchSelect::TriggerChangeEvent() {
  m_Text->set(m_SelectedItem);
  onChange.raise(selectedOptionIndex(), m_SelectedItem);
}
void UISwitchSelect::SetColor(i32 colorId) { EngineExtensions::SetColorId(*m_Text, colorId); }
void UISwitchSelect::OnNextButtonClick() {
  i32 i = selectedOptionIndex(), last = i32(m_Options.size()) - 1;
  _isNext = true;
  if (i < last || m_loop) SelectOptionByIndex(i < last ? i + 1 : 0);
}
void UISwitchSelect::OnPrevButtonClick() {
  i32 i = selectedOptionIndex(), last = i32(m_Options.size()) - 1;
  _isNext = false;
  if (i > 0 || m_loop) SelectOptionByIndex(i > 0 ? i - 1 : last);
}
void UISwitchSelect::UpdateButtons() {
  i32 i = selectedOptionIndex();
  m_PrevButton->object->setActive(m_loop || i > 0);
  m_NextButton->object->setActive(m_loop || i < i32(m_Options.size()) - 1);
}
void UISwitchSelect::SetOptions(std::vector<std::string> all, i32 chosen) {
  m_Options = std::move(all);
  _place = chosen;
  m_SelectedItem = chosen >= 0 && size_t(chosen) < m_Options.size() ? m_Options[size_t(chosen)] : "";
  _isNext = true;
  m_Text->set(m_SelectedItem);
  UpdateButtons();
}
void UISwitchSelect::AddOptionAtIndex(std::string s, i32 i) {
  bool inside = i >= 0 && size_t(i) < m_Options.size();
  m_Options.insert(inside ? m_Options.begin() + i : m_Options.end(), std::move(s));
  Validate();
}
void UISwitchSelect::RemoveOptionAtIndex(i32 i) {
  if (i < 0 || size_t(i) >= m_Options.size()) return;
  m_Options.erase(m_Options.begin() + i);
  Validate();
}
void UISwitchSelect::RemoveOption(sv s) {
  if (auto i = std::find(m_Options.begin(), m_Options.end(), s); i != m_Options.end())
    RemoveOptionAtIndex(i32(i - m_Options.begin()));
}
void UISwitchSelect::RemoveOptions() {
  m_Options.clear();
  _isNext = true;
  Validate();
}
void UISwitchSelect::Validate() {
  if (selectedOptionIndex() < 0) SelectOptionByIndex(0);
  UpdateButtons();
}

// ---- UISliderExtended ---------------------------------------------------------------------------------------------
void UISliderExtended::onEnable() {
  onValueChanged.off(this);
  onValueChanged.on(this, [this](f32) { Highlight(); });
  Rebuild();
  Slider::onEnable();
}
i32 UISliderExtended::selectedOptionIndex() const {
  i32 i = saturate<i32>(roundEven(value));
  return i >= 0 && size_t(i) < m_Options.size() ? i : 0;
}
void UISliderExtended::setOptions(std::vector<std::string> o) {
  m_Options = std::move(o);
  Rebuild();
}
void UISliderExtended::SetOptions(i32 min, i32 max) {
  std::vector<std::string> all;
  for (i32 i = min; i < max && all.size() < 1000; ++i) all.push_back(str(i));
  setOptions(std::move(all));
}
void UISliderExtended::Rebuild() {
  whole = true;
  setRange(0, f32(std::max<size_t>(m_Options.size(), 1) - 1));
  _marks.Build(m_OptionsContObject.get(), m_Options);
  Highlight();
}
void UISliderExtended::Highlight() {
  i32 chosen = selectedOptionIndex();
  _marks.Show({m_OptionTextSize, m_OptionTextSize, m_OptionTransitionColorNormal, m_OptionTransitionColorActive,
               m_OptionTransitionMultiplier, m_OptionTransitionDuration},
              chosen, chosen);
}

}  // namespace UI
