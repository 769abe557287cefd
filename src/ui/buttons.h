// Small behaviours beside buttons, toggles and tabs: ids in events, sounds, repetition while held, a pause after a click.
#pragma once
#include "assets/channel.h"
#include "assets/named_channels.h"
#include "engine/ui/tween.h"
#include "ui/tab.h"

struct UICheckBox : Component {
  Need<::Toggle> Toggle;
  i32 ID = 0;
  Signal<i32, bool> onPageChange;
  bool isOn() const { return Toggle->isOn; }
  void SetOn(bool on) { Toggle->set(on); }
  void OnValueChange(bool on) { onPageChange.raise(ID, on); }
};
struct UIToggleExtension : Component {
  Need<Toggle> _toggle;
  i32 _id = 0;
  Signal<i32, bool> onValueChanged;
  void SetId(i32 id) { _id = id; }
  bool isOn() const { return _toggle->isOn; }
  void SetOn(bool on) { _toggle->set(on); }
  bool isInteractable() const { return _toggle->interactable; }
  void SetInteractable(bool on) { _toggle->setInteractable(on); }
  void onCreate() override;
};
struct UISounds {                     // the<UISounds>(): what the interface asks of the sound
  Signal<const std::string&> OnPlay;  // a clip's name; it begins anew when it already plays
};

struct UIToggleSound : Component {
  Ref<::Toggle> Toggle;
  UIClip AudioClip = UIClip::iButtonClick;
  bool IgnoreCheck = false;  // sounds when it goes off, too
  void onCreate() override;
};
struct UIButtonSound : Component {
  Ref<::Button> Button;
  Ref<StringEventChannelSO> _playClipEvent{kPlayClip};
  UIClip AudioClip = UIClip::iButtonClick;
  void onCreate() override;
};
struct UIButtonHeld : PointerTarget {  // clicks every frame while it is pressed
  Need<::Button> Button;
  bool IsHeld = false;
  u32 handles() const override { return Press; }
  void onPointerDown(PointerEvent&) override;
  void onPointerUp(PointerEvent&) override;
  void onDisable() override;

 private:
  Routine RepeatC();
  RoutineHandle _routine;
};
struct UIButtonExtension : Component {  // may stay off for a while after a click
  Need<::Button> Button;
  bool DisableOnClick = false, RestoreOnEnable = false;
  f32 DisableTime = 10;
  Event<> onClick;
  void OnClick();
  void EnableButton() { SetButtonStatus(true); }
  void DisableButton() { SetButtonStatus(false); }
  void SetButtonStatus(bool);
  void RemoveAllListeners() { onClick.body().signal = {}; }
  void onEnable() override;
};
struct UIBusy : Component {  // running stitches take the place of a button's words until the answer is there
  Need<::Button> Button;
  Need<SceneObject> _words, _stitches;
  void Show(bool);  // a request does when it locks the button
};
struct UIClickable : PointerTarget {
  Event<PointerEvent&> onClick;
  u32 handles() const override { return Press | Click; }
  void onPointerClick(PointerEvent& e) override { onClick.raise(e); }
};
struct UIButtonTexture : PointerTarget {  // another picture while the pointer is over it, or presses
  Ref<Sprite> onMouseEnter, onMouseExit, onMouseDown;
  u32 handles() const override { return Enter | Press; }
  void onPointerEnter(PointerEvent&) override { Show(onMouseEnter); }
  void onPointerExit(PointerEvent&) override { Show(onMouseExit); }
  void onPointerDown(PointerEvent&) override { Show(onMouseDown); }
  void onPointerUp(PointerEvent&) override { Show(onMouseEnter); }

 private:
  void Show(const Ref<Sprite>&);
};
struct UIButtons : Component {  // a bar of buttons that goes away when the player is moved to another place
  Need<UIWindow> _window;
  void Hide() { _window->Hide(); }
  void onCreate() override;
};
struct UIBasicTab : Component {
  i32 GroupID = 0, ID = 0;
  Ref<UITab> Tab;
  Signal<i32, i32, bool> onValueChange;
  bool IsOn() const { return Tab && Tab->isOn; }
  void Toggle(bool on) {
    if (Tab) Tab->set(on);
  }
  void OnValueChanged(bool on) { onValueChange.raise(GroupID, ID, on); }
};
struct UITabEffect : Component {  // a highlight that pulses until its tab is chosen
  Need<UITab> _uiTab;
  Need<Image> _effectImage;
  void SetStateEffect(bool);
  void OnTabSelected(bool on);
  void onEnable() override;
  void onDisable() override;

 private:
  Routine PulseC();
  RoutineHandle _routine;
};
namespace MyUtil {
void SetTabState(const std::vector<Ref<UIBasicTab>>&, i32 index);
}
