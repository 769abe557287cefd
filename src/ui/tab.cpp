/*
 * Drives tabs, and groups of interface parts of which at most one is on. UITab::show() spreads
 * isOn to the page object, the canvas group and the nested canvas, then fades image and text to
 * the colour that Of() picks for the toggle's state. The MyUtil functions work on whole lists:
 * they switch every entry off and then the chosen one on, by index or by key.
 */
#include "ui/tab.h"

#include "ui/extensions.h"
#include "ui/list.h"

COMPONENT(UITab, Toggle, m_TargetContent, m_TargetCanvasGroup, m_TargetNestedCanvas, m_ImageTransition, m_ImageColors,
          m_RichTextTarget, m_TextTransition, m_TextColors, Activate)

void UITab::onCreate() {
  if (!group) group = object->above<ToggleGroup>();
}
void UITab::onEnable() {
  // A show() reached from Toggle::onEnable() sees this flag and fades in 0 seconds, so a tab that
  // appears has its colours at once. It has to be reset afterwards, or later changes would not
  // fade either.
  _instant = true;
  Toggle::onEnable();
  _instant = false;
}
void UITab::ForceStatus(bool on) { set(on, false); }
void UITab::show() {
  Toggle::show();
  if (m_TargetContent) m_TargetContent->setActive(isOn);
  MyUtil::SetCanvasGroup(m_TargetCanvasGroup.get(), isOn, false);
  if (m_TargetNestedCanvas) m_TargetNestedCanvas->SetEnabled(isOn);
  auto* image = target ? target.get() : object->get<Image>();
  if (image && m_ImageTransition == Tint::ColorTint)
    image->fade(m_ImageColors.Of(*this), _instant ? 0 : m_ImageColors.m_FadeDuration);
  if (!m_RichTextTarget || m_TextTransition == Tint::None) return;
  Color to = m_TextColors.Of(*this);
  f32 seconds = _instant ? 0 : m_TextColors.m_FadeDuration;
  // The step holds its own Ref and tests it each time, since the text may be gone before the fade
  // ends.
  m_ColorTweenRunner.start(*this, Tween::color(m_RichTextTarget->color, to, seconds, [text = m_RichTextTarget](Color c) {
    if (text) text->setColor(c);
  }));
}

Color ColorBlockExtended::Of(const Toggle& t) const {
  // Disabled wins over pressed, and pressed over hovered; isOn only chooses between the two
  // colours of a step, and disabled has just one.
  Color c = !t.interactable ? m_DisabledColor
            : t.isPressed() ? (t.isOn ? m_ActivePressedColor : m_PressedColor)
            : t.isHovered() ? (t.isOn ? m_ActiveHighlightedColor : m_HighlightedColor)
                            : (t.isOn ? m_ActiveColor : m_NormalColor);
  return {c.r * m_ColorMultiplier, c.g * m_ColorMultiplier, c.b * m_ColorMultiplier, c.a};
}
bool parse(sv s, ColorBlockExtended& b) {
  std::vector<Color> all;
  for (sv word : split(s, ' '))
    if (!parse(word, all.emplace_back())) return false;
  // Two words are spread over the order of to[] below: the first is for normal, highlighted,
  // pressed and disabled, the second for the three active colours. b is written only once seven
  // colours are there, so a failed parse leaves it as it was.
  if (all.size() == 2) all = {all[0], all[0], all[0], all[1], all[1], all[1], all[0]};
  if (all.size() != 7) return false;
  Color* to[] = {&b.m_NormalColor,        &b.m_HighlightedColor, &b.m_PressedColor, &b.m_ActiveColor, &b.m_ActiveHighlightedColor,
                 &b.m_ActivePressedColor, &b.m_DisabledColor};
  for (size_t i = 0; i < 7; ++i) *to[i] = all[i];
  return true;
}

void MyUtil::SetCanvasGroup(CanvasGroup* g, bool value, bool objectToo) {
  if (!g) return;
  EngineExtensions::SetState(g, value, true, 1, 0);
  if (objectToo) g->object->setActive(value);
}
template <class List, class Set>
static void onlyOne(const List& all, i32 index, Set set) {
  // The chosen entry is switched off too before it goes on: three entries with index 1 give off,
  // off, off, on. An index of -1 or past the end leaves all off.
  for (auto& one : all) set(one, false);
  if (index >= 0 && size_t(index) < all.size()) set(all[size_t(index)], true);
}
void MyUtil::SetCanvasGroupList(const std::vector<Ref<CanvasGroup>>& all, i32 index, bool objectToo) {
  onlyOne(all, index, [&](auto& g, bool on) { SetCanvasGroup(g.get(), on, objectToo); });
}
void MyUtil::SetNestedCanvas(const std::vector<Ref<NestedCanvas>>& all, i32 index) {
  onlyOne(all, index, [](auto& c, bool on) {
    if (c) c->SetEnabled(on);
  });
}
static void setTab(const Ref<UITab>& t, bool on) {
  if (t) t->set(on);
}
void MyUtil::SetTabState(const std::vector<Ref<UITab>>& all, i32 index) { onlyOne(all, index, setTab); }
void MyUtil::SetTabState(const std::map<i32, Ref<UITab>>& all, i32 id) {
  for (auto& [_, tab] : all) setTab(tab, false);
  if (auto chosen = all.find(id); chosen != all.end()) setTab(chosen->second, true);
}
void MyUtil::SetScrollRect(const std::vector<Ref<UIScrollRect>>& all, i32 index) {
  onlyOne(all, index, [](auto& list, bool on) { on ? list->Resume() : list->Stop(); });
}
void MyUtil::SetTabState(const std::vector<Ref<UITab>>& all, bool state) { SetTabState(all, state ? 0 : -1); }
