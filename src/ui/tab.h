// A toggle that stands for one page of a window.
#pragma once
#include "engine/ui/control.h"
#include "ui/window.h"

struct UIScrollRect;

struct UITab : Toggle {
  Ref<SceneObject> m_TargetContent;
  Ref<CanvasGroup> m_TargetCanvasGroup;
  Ref<NestedCanvas> m_TargetNestedCanvas;
  Ref<Text> m_RichTextTarget;
  Color m_TextNormal{0.784f, 0.769f, 0.706f, 1}, m_TextActive{0.043f, 0.067f, 0.075f, 1};

  void Activate() { set(true); }
  void ForceStatus(bool on);  // without telling anybody
  void onCreate() override;
  void onEnable() override;

 protected:
  void show() override;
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
