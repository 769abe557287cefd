// How an element answers to the pointer: normal, highlighted, selected, pressed, and active while its toggle is on.
#pragma once
#include "engine/ui/control.h"
#include "engine/ui/tween.h"
#include "ui/effects.h"

// Holds four flags that can be true at the same time and reduces them to one state. A derived type
// supplies the look by overriding DoStateTransition().
struct UIStateTransition : PointerTarget {  // the shared part: which state it is
  // The values serve as table indices in pick(), so their order matters.
  enum class VisualState { Normal, Highlighted, Selected, Pressed, Active };
  // Without it onCreate() and onEnable() do not read the toggle, even if one is assigned.
  bool m_UseToggle = false;
  Ref<Toggle> m_TargetToggle;  // none: the one on the own object

  // instant is true on enabling and clearing, where no fade from an older look is wanted.
  virtual void DoStateTransition(VisualState, bool instant) { (void)instant; }
  virtual void InstantClearState() { DoStateTransition(VisualState::Normal, true); }
  void OnToggleValueChange(bool on);

  u32 handles() const override { return Enter | Press | Select; }
  void onPointerEnter(PointerEvent&) override { Set(m_Highlighted, true); }
  void onPointerExit(PointerEvent&) override { Set(m_Highlighted, false); }
  void onPointerDown(PointerEvent&) override;
  void onPointerUp(PointerEvent&) override;
  void onSelect() override { Set(m_Selected, true); }
  void onDeselect() override { Set(m_Selected, false); }
  void onCreate() override;
  void onEnable() override;
  void onDisable() override;

 protected:
  VisualState State() const;

 private:
  // flag is one of the members below. Writing them elsewhere changes the state without showing it.
  void Set(bool& flag, bool on);
  bool m_Highlighted = false, m_Selected = false, m_Pressed = false, m_Active = false;
};

struct UIHighlightTransition : UIStateTransition {
  // It also decides which target is used: m_TargetGraphic for ColorTint and SpriteSwap,
  // m_TargetObject for the others.
  ENUM_IN_CLASS(Transition, None, ColorTint, SpriteSwap, Animation, TextColor, RichTextColor)
  Transition m_Transition = Transition::ColorTint;
  Color m_NormalColor{1, 1, 1, 0}, m_HighlightedColor, m_SelectedColor, m_PressedColor, m_ActiveColor;
  // The multiplier applies to ColorTint only. SpriteSwap and Animation do not use the duration.
  f32 m_Duration = 0.1f, m_ColorMultiplier = 1;
  Ref<Sprite> m_HighlightedSprite, m_SelectedSprite, m_PressedSprite, m_ActiveSprite;
  // All five are used as names of animator states, m_ActiveBool too: Play() hashes the name and
  // switches to that state.
  std::string m_NormalTrigger = "Normal", m_HighlightedTrigger = "Highlighted", m_SelectedTrigger = "Selected",
              m_PressedTrigger = "Pressed", m_ActiveBool = "Active";
  Ref<Graphic> m_TargetGraphic;
  Ref<SceneObject> m_TargetObject;  // whose animator or text follows

  void DoStateTransition(VisualState, bool instant) override;
  // Does not rely on DoStateTransition(), which returns early when the object is no longer active
  // in the hierarchy.
  void InstantClearState() override;

 private:
  Color ColorOf(VisualState) const;
  Sprite* SpriteOf(VisualState) const;
  // Does nothing without a target object or when that has no Animator.
  void Play(const std::string& state);
  TweenRunner m_ColorTweenRunner;
};
struct UIPressTransition : UIHighlightTransition {  // pressed or not; nothing else
  u32 handles() const override { return Press; }
  void onPointerDown(PointerEvent&) override;
  void onPointerUp(PointerEvent&) override;
};
struct UIEffectTransition : UIStateTransition {  // the colour of an outline
  Ref<NicerOutline> m_TargetEffect;
  Color m_NormalColor, m_HighlightedColor{0.96f, 0.96f, 0.96f, 1}, m_SelectedColor{0.96f, 0.96f, 0.96f, 1},
      m_PressedColor{0.78f, 0.78f, 0.78f, 1}, m_ActiveColor{0.96f, 0.96f, 0.96f, 1};
  f32 m_Duration = 0.1f;
  void DoStateTransition(VisualState, bool instant) override;

 private:
  TweenRunner m_ColorTweenRunner;
};
