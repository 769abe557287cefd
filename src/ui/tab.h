// A toggle that stands for one page of a window.
#pragma once
#include "engine/ui/control.h"
#include "engine/ui/tween.h"
#include "ui/window.h"

struct UIScrollRect;

// By state; templates write all seven, or two: for off and on.
struct ColorBlockExtended {
  Color m_NormalColor = colorOf(0x808080FF), m_HighlightedColor = colorOf(0xAEAEAEFF), m_PressedColor = m_NormalColor;
  Color m_ActiveColor = colorOf(0xE1E1E1FF), m_ActiveHighlightedColor = colorOf(0xE1E1E1E1),
        m_ActivePressedColor = m_ActiveHighlightedColor;
  Color m_DisabledColor = colorOf(0x40404080);
  f32 m_ColorMultiplier = 1, m_FadeDuration = 0.1f;
  Color Of(const Toggle&) const;
};
bool parse(sv, ColorBlockExtended&);

struct UITab : Toggle {
  ENUM_IN_CLASS(Tint, None, ColorTint)
  Ref<SceneObject> m_TargetContent;
  Ref<CanvasGroup> m_TargetCanvasGroup;
  Ref<NestedCanvas> m_TargetNestedCanvas;
  Tint m_ImageTransition = Tint::None;  // beside the sprites that every toggle has
  ColorBlockExtended m_ImageColors;
  Ref<Text> m_RichTextTarget;
  Tint m_TextTransition = Tint::ColorTint;
  ColorBlockExtended m_TextColors;

  void Activate() { set(true); }
  void ForceStatus(bool on);  // without telling anybody
  void onCreate() override;
  void onEnable() override;

 protected:
  void show() override;

 private:
  bool _instant = false;
  TweenRunner m_ColorTweenRunner;
};

namespace MyUtil {  // of several, the one at the index is on and the others are off; -1: all are off
void SetCanvasGroup(CanvasGroup*, bool value, bool objectToo);
void SetCanvasGroupList(const std::vector<Ref<CanvasGroup>>&, i32 index, bool objectToo);
void SetNestedCanvas(const std::vector<Ref<NestedCanvas>>&, i32 index);
void SetTabState(const std::vector<Ref<UITab>>&, bool state);  // the first one to the state, the others off
void SetTabState(const std::vector<Ref<UITab>>&, i32 index);
void SetTabState(const std::map<i32, Ref<UITab>>&, i32 id);
void SetScrollRect(const std::vector<Ref<UIScrollRect>>&, i32 index);  // the others do not scroll meanwhile
}  // namespace MyUtil
