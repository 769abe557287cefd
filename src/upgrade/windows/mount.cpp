// The mount that the player rides, or the first of the bag that would let him: gets on it, and off.
#include "character/user_manager.h"
#include "engine/ui/control.h"
#include "items/inventory.h"
#include "items/wardrobe.h"
#include "ui/window.h"
#include "units/equipment_data.h"
#include "upgrade/windows/mount_row.h"

namespace {
bool isMount(const Item& item) {
  auto* info = item.GetItemInfo();
  return info && info->Slot == EquipmentType::MOUNT;
}

struct UIMount : SingletonWindow<UIMount> {
  Need<Button> ButtonMount, ButtonUnmount;
  Need<UIItemSlot> _slot;
  Need<Text> _infoText;
  Need<SceneObject> _emptyText;

  void onCreate() override {
    SingletonWindow::onCreate();
    for (StorageManager* storage :
         {static_cast<StorageManager*>(InventoryManager::Instance()), static_cast<StorageManager*>(WardrobeManager::Instance())})
      storage->OnUpdateItems.on(this, [this] {
        if (IsOpen()) Refresh();
      });
  }
  void Show() override {
    SingletonWindow::Show();
    Refresh();
  }
  void SetState(u8 state) {
    if (state == 0) Hide();
  }
  void OnClickMount() {
    if (_mount.Check()) WardrobeManager::Instance()->PutOn(_mount.Storage(), _mount.Slot());  // or it says why not
  }
  void OnClickUnmount() {
    if (_mount.Check()) UserManager::StorageItemMove(_mount.Storage(), _mount.Slot(), StorageType::Inventory);
  }

 private:
  void Refresh() {
    _mount = ChosenItem(StorageType::Wardrobe, EquipmentType::MOUNT);
    const bool isRiding = bool(_mount);
    bool isUsable = false;
    if (!isRiding)
      for (auto& [slot, item] : InventoryManager::Instance()->GetItems()) {
        if (isUsable || !isMount(*item)) continue;
        isUsable = WardrobeManager::Instance()->GetEquipSlot(item) >= 0;
        if (isUsable || !_mount) _mount = ChosenItem(StorageType::Inventory, slot);
      }
    ButtonMount->object->setActive(!isRiding);
    ButtonMount->setInteractable(bool(_mount));
    ButtonUnmount->object->setActive(isRiding);
    _emptyText->setActive(!_mount);
    if (_mount) _slot->Assign(_mount.GetItemCopy());
    else _slot->Unassign();
    _infoText->set(_mount ? GuardianMount::Describe(*_mount.GetItem()) : "");
  }
  ChosenItem _mount;
};
COMPONENT(UIMount, UIWindow, ButtonMount, ButtonUnmount, _slot, _infoText, _emptyText, OnClickMount, OnClickUnmount)
}  // namespace
