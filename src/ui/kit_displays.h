// Controls of the widget kit that work by their template alone.
#pragma once
#include "engine/template/template.h"
#include "engine/ui/control.h"
#include "engine/ui/tween.h"
#include "ui/kit_controls.h"

namespace UI {

struct UISelectField : Toggle {  // drops a list of options while it is on
  ENUM_IN_CLASS(Direction, Auto, Down, Up)
  ENUM_IN_CLASS(ListAnimationType, None, Fade, Animation)
  std::vector<std::string> m_Options;
  std::string m_SelectedItem;
  Need<Text> m_Label;
  Need<Template> m_ListTemplate, m_RowTemplate;  // the list has an element "options" for the rows
  Direction m_Direction = Direction::Auto;
  ListAnimationType m_ListAnimationType = ListAnimationType::Fade;
  f32 scrollHeight = 300;
  Color listBackgroundColor = kHidden, listSeparatorColor = kHidden;  // by ColorSchemeElement_SelectField
  Signal<i32, std::string> onChange;

  i32 selectedOptionIndex() const;  // -1: none of them
  void SelectOption(sv);
  void setOptions(std::vector<std::string>);
  void Close();
  void onCreate() override;
  void onDisable() override;

 private:
  static constexpr Color kHidden{1, 1, 1, 0};
  void Open();
  void Choose(size_t);
  i32 _place = -1;  // that was chosen last
  Ref<SceneObject> m_List, m_Blocker;
  TweenRunner _fade;
};

struct UISelectRow : Component {  // one option in the list
  Need<Text> label;
  Need<Button> button;
};

struct StepFill {  // the bar's amount at one step, in place of an even share
  i32 index = 0;
  f32 amount = 0;
};
RECORD(StepFill, index, amount)
struct UIStepBar : Component {  // passed steps, and a bubble with the number of the last one
  i32 m_StepsCount = 5, m_CurrentStep = 0;
  Need<Image> m_FillImage;
  Ref<SceneObject> m_StepsGrid, m_BubbleRect;
  Ref<Text> m_BubbleText;
  Ref<Sprite> m_SeparatorSprite, m_SeparatorSpriteActive;
  std::vector<StepFill> m_OverrideFillList;
  void SetStep(i32);
  void onEnable() override;

 private:
  f32 Amount() const;
};

struct UIBulletBar : IUIProgressBar {  // a row, column or arc of bullets that fill one after the other
  ENUM_IN_CLASS(BarType, Horizontal, Vertical, Radial)
  BarType m_BarType = BarType::Horizontal;
  Ref<Sprite> m_BulletSprite, m_BulletSpriteActive;
  i32 m_BulletCount = 10;
  f32 m_AngleMin = 0, m_AngleMax = 360, m_Distance = 100, m_FillAmount = 1;
  bool m_InvertFill = true;
  f32 fillAmount() const override { return m_FillAmount; }
  void SetFillAmount(f32) override;
  void onEnable() override;

 private:
  void Construct();
  std::vector<Ref<SceneObject>> m_Fills;
};

struct UIPagination : Component {  // pages are the children of one element; only one is shown
  Need<SceneObject> m_PagesContainer;
  Ref<Button> m_ButtonPrev, m_ButtonNext;
  Ref<Text> m_LabelText;
  Color m_LabelActiveColor;
  void OnPrevClick() { Turn(-1); }
  void OnNextClick() { Turn(1); }
  void onFirstFrame() override;

 private:
  void Turn(i32 by);
  size_t m_ActivePage = 0;
};

struct UIToggle_OnOff : PointerTarget {  // beside a toggle: two words, and a knob that moves
  ENUM_IN_CLASS(Transition, SpriteSwap, Reposition)
  Need<Toggle> m_Toggle;
  Ref<Text> m_TextOn, m_TextOff;
  Transition m_Transition = Transition::Reposition;
  Ref<Image> m_Target, m_PressOverlay;
  Ref<Sprite> m_ActiveSprite;
  Vec2 m_InactivePosition, m_ActivePosition;
  bool m_InstaOut = true;
  u32 handles() const override { return Press; }
  void onPointerDown(PointerEvent&) override;
  void onPointerUp(PointerEvent&) override;
  void onEnable() override;

 private:
  void OnValueChanged(bool on);
};

struct UISliderDisplayValue : Component {
  ENUM_IN_CLASS(DisplayValue, Raw, Percentage)
  Need<Slider> m_slider;
  Need<Text> m_Text;
  DisplayValue m_Display = DisplayValue::Percentage;
  std::string m_Format = "0", m_Append = "%";
  void SetValue(f32);
  void onEnable() override;
  void onDisable() override;
};
struct UITextSetValue : Component {
  Need<Text> m_Text;
  std::string floatFormat = "0.00";
  void SetFloat(f32);
};
struct UIInputCaretOffset : Component {  // beside a field whose caret stands too near to its letters
  Vec2 m_Offset;
  void onCreate() override;
};
struct UIInputEvent : Component {
  std::string m_InputName;
  Event<> m_OnButton, m_OnButtonDown, m_OnButtonUp;
  void onFrame() override;
};

}  // namespace UI
