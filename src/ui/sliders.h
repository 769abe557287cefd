// Value choices: a slider with a label, its step buttons, a range with two thumbs, options with arrows.
#pragma once
#include "engine/ui/control.h"
#include "ui/slider_marks.h"

struct SliderValue {  // renames or remaps one value of a slider
  f32 Value = 0, Value_Mod = 0;
  std::string Name;
  i32 NameID = 0;
};
RECORD(SliderValue, Value, Value_Mod, Name, NameID)

struct UISlider : Component {
  Need<::Slider> Slider;
  Ref<Text> ValueText;
  std::string ValueTextAdd;
  i32 ID = 0;
  std::vector<SliderValue> ValueMod;
  Signal<i32, f32> onPageChange;  // id, value
  f32 Value = -1;

  f32 GetValue() const { return Slider->value; }
  void SetValue(f32 v) { Slider->set(v); }
  void SetValueRange(f32 min, f32 max) { Slider->setRange(min, max); }
  void ResetValue(bool toMax) { SetValue(toMax ? Slider->most : Slider->least); }
  void SetMinValue(f32);
  void OnClickChange(bool up);
  void AddListener(std::function<void(i32)> f) { _onChangeValue.push_back(std::move(f)); }
  bool interactable() const { return Slider->interactable; }
  void SetInteractable(bool on) { Slider->setInteractable(on); }
  void onCreate() override;
  void onFirstFrame() override;

 private:
  void UpdateValue(bool quiet);
  std::vector<std::function<void(i32)>> _onChangeValue;
};

struct UISliderButtons : Component {
  Need<Slider> _slider;
  Need<Button> _buttonZoomMinus, _buttonZoomPlus;
  f32 _valueChange = 0.1f;
  void AddListenersToButtons(std::function<void()> minus, std::function<void()> plus);  // in place of the usual steps
  void OnClickZoomMinus() { Step(-1); }
  void OnClickZoomPlus() { Step(1); }
  void onFirstFrame() override;

 private:
  void Step(f32 direction);
  bool _hasParentSettings = false;
};

struct UISliderRange : Component {  // the thumbs may cross
  Need<Slider> _minSlider, _maxSlider;
  Ref<SceneObject> _fillRectTransform, _optionsRectTransform;
  i32 _minValue = 0, _maxValue = 0;
  f32 _optionTextSize = 0, _optionTextActiveSize = 0;  // of the marks below it; 0: as usual
  Color _optionTransitionColorNormal = kMarkNormal, _optionTransitionColorActive = kMarkActive;
  f32 _optionTransitionMultiplier = 1, _optionTransitionDuration = 0.1f;

  i32 MinValue() const { return std::min(At(*_minSlider), At(*_maxSlider)); }
  i32 MaxValue() const { return std::max(At(*_minSlider), At(*_maxSlider)); }
  void SetValueRange(i32 min, i32 max);
  void SetValues(i32 min, i32 max);
  void Init() { SetValues(_minValue, _maxValue); }
  Event<> onValueChanged;
  void onCreate() override;
  void onEnable() override { Redraw(); }

 private:
  static i32 At(const Slider& s) { return saturate<i32>(roundEven(s.value)); }
  void Redraw();
  SliderMarks _options;
};

struct OptionSelectItem {
  i32 TextId = 0;
  std::string Name, Value;
  bool LiteralKey = false, IsDebug = false;
};
RECORD(OptionSelectItem, TextId, Name, Value, LiteralKey, IsDebug)

struct UIOptionSelect : Component {
  Ref<Text> LabelText;
  Need<Text> ValueText;
  bool IsCarousel = false;
  std::vector<OptionSelectItem> _items;
  i32 CurrentOption = 0, DefaultOption = 0;
  std::string HiddenValue;

  i32 AddOption(OptionSelectItem);  // gives its id
  i32 AddOption(std::string name, std::string value) { return AddOption({0, std::move(name), std::move(value), false, false}); }
  i32 AddOption(i32 textId, std::string value) { return AddOption({textId, "", std::move(value), false, false}); }
  void AddOptions(const std::vector<OptionSelectItem>&);  // those for developers are left out
  void AddListener(std::function<void(const std::string&)> f) { _onValueChange.push_back(std::move(f)); }
  void SetCurrentOption(i32 id, bool notify);
  std::string GetValue() const;
  i32 GetValueInt() const;
  void SetLabel(std::string);
  void UpdateDefault() { DefaultOption = CurrentOption; }
  void OnClick(bool next);
  void onCreate() override;

 private:
  void Translate();
  std::vector<OptionSelectItem> _options;
  std::vector<std::function<void(const std::string&)>> _onValueChange;
};
