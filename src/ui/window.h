// The base of every window: shown or hidden, focus, sounds, and a registry by id. Windows are independent: none is modal,
// the last one focused is drawn on top.
#pragma once
#include "assets/channel.h"
#include "assets/named_channels.h"
#include "assets/singleton.h"
#include "engine/ui/canvas.h"
#include "engine/ui/pointer.h"

ENUM(VisualState, Shown, Hidden)
ENUM(WindowId, None, Inventory, Warehouse, Equipment, AuctionHouse, InGameShop, ItemInfo, FyrlInfo, Trade, Vendor, PlayerRequest,
     VendorItemInfo, AuctionHouseItemInfo, AuctionHouseBid, TradeItemInfo, Character, Skill, SkillUpgrade, Mix, ClassTrainer,
     VendorExtension, VendorExtensionItemInfo, VelmoraCase, Tesseract)
ENUM(UIClip, None, iButtonClick, iButtonError, iButtonMove, iCreateWindow, iFLogInAlert, iFMailAlert, iFMSGAlert, iWhisper,
     iDuelWindow, iRepair, SnowMine_Attack, EatApple, DrinkPotion, iDuelStart, WarHorn, BattleVictory, WarDefeat, DuelDefeat,
     DuelVictory, Jewel, SendMine_Attack, MineFail)

struct NestedCanvas : Component {  // a canvas and its pointer caster, switched together
  Ref<::Canvas> Canvas;
  Ref<PointerCaster> RayCaster;
  bool Enabled() const { return Canvas && Canvas->isEnabled(); }
  void SetEnabled(bool);
  void onCreate() override;
};

struct UIWindow : PointerTarget {
  VisualState m_StartingState = VisualState::Hidden;
  WindowId _windowId = WindowId::None;
  Ref<BoolEventChannelSO> m_ToggleEvent;
  Ref<VoidEventChannelSO> m_DisplayEvent, _disconnectEvent;
  Ref<StringEventChannelSO> _playClipEvent{kPlayClip};
  UIClip m_OpenClip = UIClip::None, m_CloseClip = UIClip::None;
  bool m_CloseOnMoveOn = false;  // as the results of an arena: they are read on the way home, too
  bool m_CloseOnEscape = false, m_FocusAllowReparent = true, m_FocusOnShow = true;
  Event<bool> OnStateChangeEvent;
  std::function<void()> OnShow, OnHide;

  virtual void Toggle() { IsOpen() ? Hide() : Show(); }
  void Toggle(bool show) { show ? Show() : Hide(); }
  virtual void Show();
  virtual void Hide();
  void Focus();
  bool IsOpen() const { return m_CurrentVisualState == VisualState::Shown; }
  bool IsCloseOnEscape() const { return m_CloseOnEscape; }

  static UIWindow* GetWindow(WindowId);
  static bool IsWindowOpen(WindowId);
  static bool IsWindowOpen();  // any registered one
  static void Open(WindowId);
  static UIWindow* FocusedWindow();

  u32 handles() const override { return Press | Select | Within; }
  void onPressWithin() override { Focus(); }
  void onPointerDown(PointerEvent&) override { Focus(); }
  void onSelect() override { Focus(); }
  void onCreate() override;
  void onFirstFrame() override;
  void onDestroy() override;

 protected:
  void UpdateVisualState(VisualState);  // no sound, events or focus
  void SetCanvas(bool on, bool objectToo);
  Ref<::NestedCanvas> NestedCanvas;
  VisualState m_CurrentVisualState = VisualState::Hidden;

 private:
  void PlayClip(UIClip);
  bool m_IsFocused = false;
  i32 _journeys = 0;  // to other maps since it was shown; for m_CloseOnMoveOn
};

template <class T>
struct SingletonWindow : SceneSingleton<T, UIWindow> {};

namespace UIUtility {
void BringToFront(SceneObject*);  // under its canvas, below what is always on top
SceneObject* CanvasAbove(SceneObject*);
}  // namespace UIUtility
