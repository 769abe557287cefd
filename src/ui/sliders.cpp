#include "ui/sliders.h"

#include "data/language.h"
#include "engine/core/log.h"
#include "engine/core/parse.h"
#include "ui/language_listener.h"

COMPONENT(UISlider, Component, Slider, ValueText, ValueTextAdd, ID, ValueMod, OnClickChange)
COMPONENT(UISliderButtons, Component, _slider, _buttonZoomMinus, _buttonZoomPlus, _valueChange, OnClickZoomMinus, OnClickZoomPlus)
COMPONENT(UISliderRange, Component, _minSlider, _maxSlider, _fillRectTransform, _optionsRectTransform, _minValue, _maxValue,
          _optionTextSize, _optionTextActiveSize, _optionTransitionColorNormal, _optionTransitionColorActive,
          _optionTransitionMultiplier, _optionTransitionDuration, onValueChanged)
COMPONENT(UIOptionSelect, Component, LabelText, ValueText, IsCarousel, _items, OnClick)

// ---- UISlider -----------------------------------------------------------------------------------------------------
void UISlider::onCreate() {
  Slider->onValueChanged.on(this, [this](f32) { UpdateValue(false); });
  FollowLanguage(this, [this] { UpdateValue(true); });
}
void UISlider::onFirstFrame() {
  Value = -1;
  UpdateValue(false);
}
void UISlider::UpdateValue(bool quiet) {
  f32 at = Slider->value;
  if (!quiet && at == Value) return;
  Value = at;
  auto mod = std::find_if(ValueMod.begin(), ValueMod.end(), [&](auto& m) { return m.Value == at; });
  if (mod != ValueMod.end()) Value = mod->Value_Mod;
  if (ValueText) {
    std::string text = str(Value) + ValueTextAdd;
    if (mod != ValueMod.end() && !mod->Name.empty()) text = mod->Name;
    if (mod != ValueMod.end() && mod->NameID) text = TextManager::GetText(mod->NameID);
    ValueText->set(text);
  }
  if (quiet) return;
  onPageChange.raise(ID, Value);
  for (auto& f : std::vector(_onChangeValue)) f(saturate<i32>(Value));
}
void UISlider::SetMinValue(f32 v) {
  if (Slider->value < v) Slider->set(v, false);
  UpdateValue(false);
}
void UISlider::OnClickChange(bool up) {
  f32 to = Slider->value + (up ? 1.f : -1.f);
  if (to >= Slider->least && to <= Slider->most) Slider->set(to);
}

// ---- UISliderButtons ----------------------------------------------------------------------------------------------
void UISliderButtons::AddListenersToButtons(std::function<void()> minus, std::function<void()> plus) {
  _hasParentSettings = true;
  _buttonZoomMinus->onClick.on(this, std::move(minus));
  _buttonZoomPlus->onClick.on(this, std::move(plus));
}
void UISliderButtons::onFirstFrame() {
  if (!_hasParentSettings) AddListenersToButtons([this] { OnClickZoomMinus(); }, [this] { OnClickZoomPlus(); });
}
void UISliderButtons::Step(f32 direction) {
  Slider& s = *_slider;
  f32 step = s.whole ? 1 : _valueChange;  // a slider over options goes from one to the next
  s.set(std::clamp(s.value + direction * step, s.least, s.most));
}

// ---- UISliderRange ------------------------------------------------------------------------------------------------
void UISliderRange::onCreate() {
  for (auto* s : {_minSlider.get(), _maxSlider.get()})
    s->onValueChanged.on(this, [this](f32) {
      Redraw();
      onValueChanged.raise();
    });
  SetValueRange(_minValue, _maxValue);
}
void UISliderRange::SetValueRange(i32, i32 max) {
  _minValue = 0;
  _maxValue = std::max(max, 0);
  for (auto* s : {_minSlider.get(), _maxSlider.get()}) s->setRange(0, f32(_maxValue));
  std::vector<std::string> labels;
  for (i32 v = 0; _maxValue > 0 && v <= _maxValue && labels.size() <= SliderMarks::kMost; ++v) labels.push_back(str(v));
  _options.Build(_optionsRectTransform.get(), labels);
  Redraw();
}
void UISliderRange::SetValues(i32 min, i32 max) {
  _minSlider->set(f32(min));
  _maxSlider->set(f32(max));
  Redraw();
}
void UISliderRange::Redraw() {
  _options.Show({_optionTextSize, _optionTextActiveSize, _optionTransitionColorNormal, _optionTransitionColorActive,
                 _optionTransitionMultiplier, _optionTransitionDuration},
                MinValue(), MaxValue());
  Rect* fill = _fillRectTransform ? Rect::of(_fillRectTransform.get()) : nullptr;
  if (!fill) return;
  f32 a = _minSlider->fraction(), b = _maxSlider->fraction();
  Anchor anchor = fill->anchor;
  anchor.min.x = std::min(a, b), anchor.max.x = std::max(a, b);
  fill->setAnchor(anchor);
}

// ---- UIOptionSelect -----------------------------------------------------------------------------------------------
void UIOptionSelect::onCreate() {
  AddOptions(_items);
  FollowLanguage(this, [this] { Translate(); });
  Translate();
}
i32 UIOptionSelect::AddOption(OptionSelectItem i) {
  if (i.LiteralKey) i.Name = str(i.TextId), i.TextId = 0;
  else if (i.TextId) i.Name = TextManager::GetText(i.TextId);
  if (i.Value.empty()) i.Value = object->name;
  _options.push_back(std::move(i));
  return i32(_options.size()) - 1;
}
void UIOptionSelect::AddOptions(const std::vector<OptionSelectItem>& all) {
  for (auto& i : all)
    if (!i.IsDebug) AddOption(i);
}
void UIOptionSelect::Translate() {
  for (auto& o : _options)
    if (o.TextId) o.Name = TextManager::GetText(o.TextId);
  SetCurrentOption(CurrentOption, false);
}
void UIOptionSelect::SetCurrentOption(i32 id, bool notify) {
  if (id < 0 || size_t(id) >= _options.size()) return;
  CurrentOption = id;
  ValueText->set(_options[size_t(id)].Name);
  std::string value = GetValue();
  if (notify)
    for (auto& f : std::vector(_onValueChange)) f(value);
}
std::string UIOptionSelect::GetValue() const {
  return CurrentOption >= 0 && size_t(CurrentOption) < _options.size() ? _options[size_t(CurrentOption)].Value : "";
}
i32 UIOptionSelect::GetValueInt() const {
  i32 v = 0;
  return parse(GetValue(), v) ? v : 0;
}
void UIOptionSelect::SetLabel(std::string s) {
  if (LabelText) LabelText->set(std::move(s));
}
void UIOptionSelect::OnClick(bool next) {
  i32 last = i32(_options.size()) - 1, to = CurrentOption + (next ? 1 : -1);
  if (to < 0) to = IsCarousel ? last : 0;
  if (to > last) to = IsCarousel ? 0 : last;
  SetCurrentOption(to, true);
}
