#include "ui/buttons.h"

#include "engine/core/clock.h"
#include "ui/world_events.h"

COMPONENT(UICheckBox, Component, Toggle, ID, OnValueChange)
COMPONENT(UIToggleExtension, Component, _toggle, _id)
COMPONENT(UIToggleSound, Component, Toggle, AudioClip, IgnoreCheck)
COMPONENT(UIButtonSound, Component, Button, _playClipEvent, AudioClip)
COMPONENT(UIButtonHeld, PointerTarget, Button)
COMPONENT(UIButtonExtension, Component, Button, DisableOnClick, DisableTime, RestoreOnEnable, onClick, OnClick, EnableButton,
          DisableButton)
COMPONENT(UIBusy, Component, Button, _words, _stitches)
COMPONENT(UIClickable, PointerTarget, onClick)
COMPONENT(UIButtonTexture, PointerTarget, onMouseEnter, onMouseExit, onMouseDown)
COMPONENT(UIButtons, Component, _window, Hide)
COMPONENT(UIBasicTab, Component, GroupID, ID, Tab, OnValueChanged)
COMPONENT(UITabEffect, Component, _uiTab, _effectImage, OnTabSelected)

void UIToggleExtension::onCreate() {
  _toggle->onValueChanged.on(this, [this](bool on) { onValueChanged.raise(_id, on); });
}
void UIToggleSound::onCreate() {
  if (!Toggle) Toggle = object->get<::Toggle>();
  if (!Toggle || AudioClip == UIClip::None) return;
  Toggle->onValueChanged.on(this, [this](bool on) {
    if (on || IgnoreCheck) the<UISounds>().OnPlay.raise(std::string(nameOf(AudioClip)));
  });
}
void UIButtonSound::onCreate() {
  if (!Button) Button = object->get<::Button>();
  if (!Button || !_playClipEvent || AudioClip == UIClip::None) return;
  Button->onClick.on(this, [this] { _playClipEvent->RaiseEvent(std::string(nameOf(AudioClip))); });
}

void UIButtonHeld::onPointerDown(PointerEvent&) {
  IsHeld = true;
  if (!_routine.running()) _routine = start(RepeatC());
}
Routine UIButtonHeld::RepeatC() {
  while (IsHeld) {
    Button->click();
    co_await nextFrame();
  }
}
void UIButtonHeld::onPointerUp(PointerEvent&) { onDisable(); }
void UIButtonHeld::onDisable() {
  IsHeld = false;
  _routine.stop();
}

void UIButtonTexture::Show(const Ref<Sprite>& sprite) {
  if (auto* image = object->get<Image>(); image && sprite) image->setOverride(sprite);
}
void UIButtons::onCreate() { the<WorldEvents>().OnWorldTeleport.on(this, &UIButtons::Hide); }

void UIButtonExtension::OnClick() {
  if (DisableOnClick) {
    Button->setInteractable(false);
    later(&UIButtonExtension::EnableButton, DisableTime);
  }
  onClick.raise();
}
void UIButtonExtension::SetButtonStatus(bool on) {
  cancel(&UIButtonExtension::EnableButton);
  Button->setInteractable(on);
}
void UIButtonExtension::onEnable() {
  if (RestoreOnEnable) EnableButton();
}

void UIBusy::Show(bool on) {
  Button->setDisabledAlpha(on ? 1 : 0.5f);
  _words->setActive(!on);
  _stitches->setActive(on);
}

void UITabEffect::onEnable() { _effectImage->setAlpha(0); }
void UITabEffect::onDisable() {
  _routine.stop();
  if (_effectImage) _effectImage->setAlpha(0);
}
void UITabEffect::SetStateEffect(bool on) {
  if (!on || _uiTab->isOn) return onDisable();
  _effectImage->setAlpha(0.75f);
  if (!_routine.running()) _routine = start(PulseC());
}
void UITabEffect::OnTabSelected(bool on) {
  if (on) SetStateEffect(false);
}
Routine UITabEffect::PulseC() {
  for (f64 begin = Time::now();;) {
    f64 t = std::fmod(Time::now() - begin, 1.0);  // up and down, half a second each
    _effectImage->setAlpha(f32(0.75 + 0.5 * std::min(t, 1 - t)));
    co_await nextFrame();
  }
}
void MyUtil::SetTabState(const std::vector<Ref<UIBasicTab>>& all, i32 index) {
  for (auto& t : all) t->Toggle(false);
  if (index >= 0 && size_t(index) < all.size()) all[size_t(index)]->Toggle(true);
}
