// The root of the interface: what the world asks of it, and small companions that join windows, tabs and channels.
#pragma once
#include "engine/core/wanted.h"
#include "ui/keys.h"
#include "ui/tab.h"

class InPacket;

struct UIKeyBind;

struct UIManager : SingletonSimple<UIManager> {
  Wanted InputDisabled;                         // a cover lies over all: no key and no step meanwhile
  Signal<> OnKeyWhileDisabled;                  // any of them
  static void RegisterKeyBind(UIKeyBind&);      // the first one has its key, also when others follow
  static bool IsTerrainClickAllowed(bool tap);  // may a touch move the character?
  static bool IsAllowedToClickObject();
  void EnableInput(const Thing* by = nullptr) { InputDisabled.set(by ? *by : *this, false); }
  void DisableInput(const Thing* by = nullptr) { InputDisabled.set(by ? *by : *this, true); }  // until he enables it, or is gone
  static void CreateQuitTimer();  // five seconds until the server lets the player go
  static void CreateEffect(i32 id, SceneObject* rect);
  void InitInstance() override;
  void onFrame() override;
};

namespace UIUtility {
UIWindow* NewestWindow();  // the one on top of those that Escape closes
void CloseNewestWindow();
}  // namespace UIUtility

struct WindowEvent : Component {  // channels on an object of their own
  Ref<UIWindow> _window;
  Ref<BoolEventChannelSO> _windowToggleEvent;
  Ref<VoidEventChannelSO> _windowDisplayEvent;
  void onCreate() override;
};
struct UIToggleWindowAndTab : Component {
  Ref<UIWindow> window;
  Ref<UITab> tab;
  void Toggle();
};
struct UIKeyBind : Component {  // a key that opens a window, and closes it again; beside a tab, the window with that page
  Need<UIWindow> _window;
  KeyUse _key = KeyUse::None;  // its row
  void Press();
  void onCreate() override { UIManager::RegisterKeyBind(*this); }
};
struct UICloseAndShowWindow : Component {
  Ref<UIWindow> m_CloseWindow, m_ShowWindow;
  void CloseAndShow();
};
struct UIAlwaysOnTop : Component {
  i32 m_Order = 0;
};
struct UISafeShow : Component {  // hidden until the world has loaded
  Need<CanvasGroup> _canvasGroup;
  void onCreate() override;
};
