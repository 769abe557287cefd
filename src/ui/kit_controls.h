// Value controls of the widget kit that windows drive from code.
#pragma once
#include "engine/ui/control.h"
#include "ui/slider_marks.h"

namespace UI {

struct IUIProgressBar : Component {  // what fills up: a window need not know how that looks
  virtual f32 fillAmount() const = 0;
  virtual void SetFillAmount(f32) = 0;  // 0 to 1
};
struct UIProgressBar : IUIProgressBar {
  ENUM_IN_CLASS(Type, Filled, Resize, Sprites)
  ENUM_IN_CLASS(FillSizing, Parent, Fixed)
  Type m_Type = Type::Filled;
  Ref<Image> m_TargetImage;
  std::vector<std::string> m_Sprites;  // names
  Ref<SceneObject> m_TargetTransform;
  FillSizing m_FillSizing = FillSizing::Parent;
  f32 m_MinWidth = 0, m_MaxWidth = 100, m_FillAmount = 1;
  i32 m_Steps = 0;  // 0: continuous
  Event<f32> onChange;

  f32 fillAmount() const override { return m_FillAmount; }
  void SetFillAmount(f32) override;
  i32 currentStep() const;
  void SetCurrentStep(i32);
  void SetSteps(i32 n) { m_Steps = n, Redraw(); }
  void AddFill() { Step(1); }
  void RemoveFill() { Step(-1); }
  void SetFillColor(Color);
  void onEnable() override { Redraw(); }

 private:
  void Step(i32 by);
  void Redraw();
};

// Which of these is the selected one; -1: none of them. Of equal ones it is that at the place that was chosen last.
i32 placeOf(const std::vector<std::string>& options, const std::string& selected, i32 last);

struct UISwitchSelect : Component {  // one of several texts, with arrows
  Need<Text> m_Text;
  Need<Button> m_PrevButton, m_NextButton;
  bool m_loop = true, use_validate = true;
  std::string m_SelectedItem;
  std::vector<std::string> m_Options;
  Signal<i32, std::string> onChange;

  const std::string& value() const { return m_SelectedItem; }
  i32 selectedOptionIndex() const { return placeOf(m_Options, m_SelectedItem, _place); }
  size_t OptionCount() const { return m_Options.size(); }
  bool IsNext() const { return _isNext; }
  i32 GetOptionIndex(sv) const;  // ignoring case; -1 when absent
  void SelectOption(sv);
  void SelectOptionByIndex(i32);
  void SetOptions(std::vector<std::string>, i32 chosen);  // tells nobody; a place that there is none at: nothing is chosen
  void AddOption(std::string s) { AddOptionAtIndex(std::move(s), -1); }
  void AddOptionAtIndex(std::string, i32);
  void RemoveOption(sv);
  void RemoveOptionAtIndex(i32);
  void RemoveOptions();
  void Continue() { _isNext ? OnNextButtonClick() : OnPrevButtonClick(); }
  void OnPrevButtonClick();
  void OnNextButtonClick();
  void SetColor(Color c) { m_Text->setColor(c); }
  void SetColor(i32 colorId);  // of the game's palette
  virtual void TriggerChangeEvent();
  void onCreate() override;

 private:
  void Validate();
  void UpdateButtons();
  bool _isNext = true;
  i32 _place = -1;  // that was chosen last
};

struct UISliderExtended : Slider {  // whole steps, each with a mark below it
  std::vector<std::string> m_Options;
  Ref<SceneObject> m_OptionsContObject;
  f32 m_OptionTextSize = 0;  // 0: as usual
  Color m_OptionTransitionColorNormal = kMarkNormal, m_OptionTransitionColorActive = kMarkActive;
  f32 m_OptionTransitionMultiplier = 1, m_OptionTransitionDuration = 0.1f;
  const std::vector<std::string>& options() const { return m_Options; }
  bool HasOptions() const { return !m_Options.empty(); }
  i32 selectedOptionIndex() const;
  Text* selectedOptionObject() const { return _marks.At(selectedOptionIndex()); }
  void setOptions(std::vector<std::string>);
  void SetOptions(i32 min, i32 max);  // min, min + 1, … without max
  void onEnable() override;

 private:
  void Rebuild();
  void Highlight();
  SliderMarks _marks;
};

}  // namespace UI
