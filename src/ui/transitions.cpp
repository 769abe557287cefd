/*
 * Turns pointer, selection and toggle events into one visual state and shows it. The events go
 * through Set(), which changes a flag and calls DoStateTransition() only when State() gives a new
 * result; the derived types turn that into a tint, a sprite, an animation or a colour. Enabling
 * reads the toggle and applies the state without a fade, and disabling lets go of the toggle and
 * resets the look. UIPressTransition goes past the flags, straight from event to look.
 */
#include "ui/transitions.h"

#include "engine/animation/animator.h"

COMPONENT(UIStateTransition, PointerTarget, m_UseToggle, m_TargetToggle)
COMPONENT(UIHighlightTransition, UIStateTransition, m_Transition, m_NormalColor, m_HighlightedColor, m_SelectedColor,
          m_PressedColor, m_ActiveColor, m_Duration, m_ColorMultiplier, m_HighlightedSprite, m_SelectedSprite, m_PressedSprite,
          m_ActiveSprite, m_NormalTrigger, m_HighlightedTrigger, m_SelectedTrigger, m_PressedTrigger, m_ActiveBool,
          m_TargetGraphic, m_TargetObject)
COMPONENT(UIPressTransition, UIHighlightTransition)
COMPONENT(UIEffectTransition, UIStateTransition, m_TargetEffect, m_NormalColor, m_HighlightedColor, m_SelectedColor,
          m_PressedColor, m_ActiveColor, m_Duration)

// ---- which state --------------------------------------------------------------------------------------------------
void UIStateTransition::onCreate() {
  if (!m_UseToggle) return;
  if (!m_TargetToggle) m_TargetToggle = object->get<Toggle>();
  if (m_TargetToggle) m_Active = m_TargetToggle->isOn;
}
void UIStateTransition::onEnable() {
  if (m_UseToggle && m_TargetToggle) {
    // Read again on each enabling: the listener is off while the component is disabled, and the
    // toggle may have changed meanwhile.
    m_Active = m_TargetToggle->isOn;
    m_TargetToggle->onValueChanged.on(this, &UIStateTransition::OnToggleValueChange);
  }
  DoStateTransition(m_Active ? VisualState::Active : VisualState::Normal, true);
}
void UIStateTransition::onDisable() {
  if (m_TargetToggle) m_TargetToggle->onValueChanged.off(this);
  // Written directly and not through Set(), so no fade starts for something that is being switched
  // off. m_Active is not reset here.
  m_Highlighted = m_Selected = m_Pressed = false;
  InstantClearState();
}
UIStateTransition::VisualState UIStateTransition::State() const {
  // The first match wins. While the toggle is on, hovering or selecting changes nothing to be
  // seen, and only a press shows.
  return m_Pressed       ? VisualState::Pressed
         : m_Active      ? VisualState::Active
         : m_Selected    ? VisualState::Selected
         : m_Highlighted ? VisualState::Highlighted
                         : VisualState::Normal;
}
void UIStateTransition::Set(bool& flag, bool on) {
  // The results are compared, not the flags: a pointer that leaves during a press clears
  // m_Highlighted, but the state is Pressed before and after, so nothing is redrawn.
  VisualState before = State();
  flag = on;
  if (State() != before) DoStateTransition(State(), false);
}
void UIStateTransition::onPointerDown(PointerEvent& e) {
  // A press counts only if the pointer was seen to enter first. Leaving does not end it; the
  // release of the left button does.
  if (e.button == PointerButton::Left && m_Highlighted) Set(m_Pressed, true);
}
void UIStateTransition::onPointerUp(PointerEvent& e) {
  if (e.button == PointerButton::Left) Set(m_Pressed, false);
}
void UIStateTransition::OnToggleValueChange(bool on) { Set(m_Active, on); }

// ---- what it looks like -------------------------------------------------------------------------------------------
template <class T>
static const T& pick(UIStateTransition::VisualState s, const T& normal, const T& highlighted, const T& selected, const T& pressed,
                     const T& active) {
  // Indexed by the value of VisualState, so this order and the enum have to change together.
  const T* all[] = {&normal, &highlighted, &selected, &pressed, &active};
  return *all[size_t(s)];
}
Color UIHighlightTransition::ColorOf(VisualState s) const {
  return pick(s, m_NormalColor, m_HighlightedColor, m_SelectedColor, m_PressedColor, m_ActiveColor);
}
Sprite* UIHighlightTransition::SpriteOf(VisualState s) const {
  // There is no sprite field for Normal; this empty Ref stands in its place and gives null.
  static const Ref<Sprite> own;
  return pick(s, own, m_HighlightedSprite, m_SelectedSprite, m_PressedSprite, m_ActiveSprite).get();
}
void UIHighlightTransition::Play(const std::string& state) {
  if (auto* a = m_TargetObject ? m_TargetObject->get<Animator>() : nullptr) a->switchTo(stateHash(state));
}
void UIHighlightTransition::DoStateTransition(VisualState s, bool instant) {
  // Nothing is lost by skipping an inactive object, since onEnable() applies the state anew.
  if (!object->activeInHierarchy()) return;
  f32 seconds = instant ? 0 : m_Duration;
  switch (m_Transition) {
    case Transition::None: return;
    case Transition::ColorTint: {
      // The multiplier's alpha is 1, so it changes brightness but not transparency: 0.5 turns {1,
      // 0.8, 0, 1} into {0.5, 0.4, 0, 1}.
      Color c = ColorOf(s) * Color{m_ColorMultiplier, m_ColorMultiplier, m_ColorMultiplier, 1};
      if (m_TargetGraphic) m_TargetGraphic->fade(c, seconds);
      return;
    }
    case Transition::SpriteSwap:
      if (auto* image = dynamic_cast<Image*>(m_TargetGraphic.get())) image->setOverride(SpriteOf(s));
      return;
    case Transition::Animation:
      return Play(pick(s, m_NormalTrigger, m_HighlightedTrigger, m_SelectedTrigger, m_PressedTrigger, m_ActiveBool));
    case Transition::TextColor:
    case Transition::RichTextColor: {
      auto* text = m_TargetObject ? m_TargetObject->get<Text>() : nullptr;
      if (!text) return;
      // from is the text's colour at this moment, so a change in the middle of a fade goes on from
      // the colour reached, without a jump.
      m_ColorTweenRunner.start(
          *this,
          {.seconds = seconds, .unscaled = true, .changed = [text = Ref<Text>(text), from = text->color, to = ColorOf(s)](f32 t) {
             if (text) text->setColor(mix(from, to, t));
           }});
    }
  }
}
void UIHighlightTransition::InstantClearState() {
  // Stopped first, or a running fade would write over the normal colour set below.
  m_ColorTweenRunner.stop();
  if (m_Transition == Transition::ColorTint && m_TargetGraphic) m_TargetGraphic->fade({}, 0);
  if (auto* image = dynamic_cast<Image*>(m_TargetGraphic.get()); image && m_Transition == Transition::SpriteSwap)
    image->setOverride({});
  if (m_Transition == Transition::Animation) Play(m_NormalTrigger);
  // Covers TextColor and RichTextColor, the last two values; one added behind them would be
  // treated as text too.
  if (m_Transition >= Transition::TextColor && m_TargetObject)
    if (auto* text = m_TargetObject->get<Text>()) text->setColor(m_NormalColor);
}
// The base version asks for m_Highlighted, which stays false here because only Press is handled.
// So both methods set the look themselves and leave the flags alone.
void UIPressTransition::onPointerDown(PointerEvent&) { DoStateTransition(VisualState::Pressed, false); }
void UIPressTransition::onPointerUp(PointerEvent&) { DoStateTransition(VisualState::Normal, false); }

void UIEffectTransition::DoStateTransition(VisualState s, bool instant) {
  if (!object->activeInHierarchy() || !m_TargetEffect) return;
  Color to = pick(s, m_NormalColor, m_HighlightedColor, m_SelectedColor, m_PressedColor, m_ActiveColor);
  m_ColorTweenRunner.start(*this, {.seconds = instant ? 0 : m_Duration,
                                   .unscaled = true,
                                   .changed = [effect = m_TargetEffect, from = m_TargetEffect->m_EffectColor, to](f32 t) {
                                     if (!effect) return;
                                     effect->m_EffectColor = mix(from, to, t);
                                     // Writing the field does not redraw anything by itself, so
                                     // each step asks for it.
                                     if (Rect* r = Rect::of(effect->object)) r->redraw();
                                   }});
}
