// A toggle that stands for one page of a window.
#pragma once
#include "engine/ui/control.h"
#include "ui/window.h"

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

namespace MyUtil {
void SetCanvasGroup(CanvasGroup*, bool value, bool objectToo);
void SetCanvasGroupList(const std::vector<Ref<CanvasGroup>>&, i32 index, bool objectToo);
void SetNestedCanvas(const std::vector<Ref<NestedCanvas>>&, i32 index);
void SetTabState(const std::vector<Ref<UITab>>&, bool state);  // the first one to the state, the others off
void SetTabState(const std::vector<Ref<UITab>>&, i32 index);
}  // namespace MyUtil
