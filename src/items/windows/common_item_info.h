// Base of the windows that tell all about one item and offer what can be done with it. They stand beside the list it was chosen
// in.
#pragma once
#include "items/windows/item_slot.h"
#include "ui/window.h"

struct UICommonItemInfo : Component {
  Need<UIWindow> _window;
  Need<ItemEventChannelSO> _itemInfoEvent;
  Need<UIItemSlot> _slot;  // has a copy of what was picked
  Need<Text> _nameText, _informationToolTip;
  Need<SceneObject> _buttonsParent;
  std::vector<Ref<SceneObject>> _buttons;

  void onCreate() override;
  void HandleDisplay(Ref<UIItemSlot>);  // none: hides

 protected:
  virtual void Display(UIItemSlot&) {}  // chooses the buttons
  void EnableButton(i32 index);
  void DisableButtons();
  void BuildTooltip();
};
