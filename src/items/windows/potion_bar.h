// Four potions under the thumb: a tap drinks one, holding goes on drinking, a tap on an empty cell offers what the bag has.
#pragma once
#include "app/channels.h"
#include "items/windows/item_slot.h"
#include "ui/list.h"
#include "ui/window.h"

struct UIPotion : SingletonWindow<UIPotion> {
  Need<BoolEventChannelSO> _potionSideEvent{kPotionSide};
  Need<Rect> BarRect, ListRect;
  std::vector<Ref<UIItemSlot>> Slot;  // by potion key
  Need<SceneObject> ListWindow;
  Need<UIScrollRect> ScrollRect;
  i32 CurrentSlot = -1;  // a potion for it is being chosen

  void OnClick(UIItemSlot&);
  void OnClickEmpty(UIItemSlot&);
  void OnClickAssign(UIItemSlot& chosen);
  void Unbind(UIItemSlot&);
  void OpenList();
  void CloseList();
  void InitInstance() override;

 private:
  void HandleInitPotionBind();
  void HandleSide(bool right);
  void HandleUpdateSafeZone(bool isSafe, u16 map);
  bool _isFilling = false;  // cells change because others are bound
};

struct UIPotionSlot : UIScrollComponent {  // a cell of the bar, or a row of the list
  Need<UIItemSlot> _slot;
  Ref<Text> _nameText;
  bool IsList = false;
  f32 UseTime = 0.5f;  // seconds of holding until it goes on

  void OnClickAssign();
  void UpdateView(UIScrollViewItem&) override;
  u32 handles() const override { return Press; }
  void onPointerDown(PointerEvent&) override;
  void onPointerUp(PointerEvent&) override { IsClicking = false; }
  void onCreate() override;
  void onDisable() override;

 private:
  Routine UseC();
  bool IsClicking = false;
};
