#include "ui/tab.h"

#include "ui/extensions.h"
#include "ui/list.h"

COMPONENT(UITab, Toggle, m_TargetContent, m_TargetCanvasGroup, m_TargetNestedCanvas, m_RichTextTarget, m_TextNormal, m_TextActive, Activate)

void UITab::onCreate() {
  if (!group) group = object->above<ToggleGroup>();
}
void UITab::onEnable() { Toggle::onEnable(); }
void UITab::ForceStatus(bool on) { set(on, false); }
void UITab::show() {
  Toggle::show();
  if (m_TargetContent) m_TargetContent->setActive(isOn);
  MyUtil::SetCanvasGroup(m_TargetCanvasGroup.get(), isOn, false);
  if (m_TargetNestedCanvas) m_TargetNestedCanvas->SetEnabled(isOn);
  if (m_RichTextTarget) m_RichTextTarget->setColor(isOn ? m_TextActive : m_TextNormal);
}

void MyUtil::SetCanvasGroup(CanvasGroup* g, bool value, bool objectToo) {
  if (!g) return;
  EngineExtensions::SetState(g, value, true, 1, 0);
  if (objectToo) g->object->setActive(value);
}
template <class List, class Set>
static void onlyOne(const List& all, i32 index, Set set) {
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
