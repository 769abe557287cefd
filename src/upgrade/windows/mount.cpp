// The mount that the player rides, or the one of the bag that he would choose: gets on it, and off.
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
      storage->OnUpdateItems.on(this, &UIMount::Refresh);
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
    if (isRiding) _ridden = _mount.GetItem();
    if (!IsOpen()) return;
    auto traits = [](const Item& i) { return std::tie(i.Id, i.level, i.GuardianMountOptions, i.GuardianMountEliteOption); };
    auto worth = [&](const SharedItem& mount) {  // it lets him, he got off one like it, this very one; it can be trained, and is
      const bool isUsable = WardrobeManager::Instance()->GetEquipSlot(mount) >= 0;
      return std::tuple(isUsable, mount->Id == _ridden->Id, traits(*mount) == traits(*_ridden), GuardianMount::Is(*mount),
                        mount->level);
    };
    if (!isRiding)
      for (auto& [slot, item] : InventoryManager::Instance()->GetItems())
        if (isMount(*item) && (!_mount || worth(item) > worth(_mount.GetItem())))
          _mount = ChosenItem(StorageType::Inventory, slot);
    ButtonMount->object->setActive(!isRiding);
    ButtonMount->setInteractable(bool(_mount));
    ButtonUnmount->object->setActive(isRiding);
    _emptyText->setActive(!_mount);
    if (_mount) _slot->Assign(_mount.GetItemCopy());
    else _slot->Unassign();
    _infoText->set(_mount ? GuardianMount::Describe(*_mount.GetItem()) : "");
  }
  ChosenItem _mount;
  SharedItem _ridden = std::make_shared<Item>();  // the last one
};
COMPONENT(UIMount, UIWindow, ButtonMount, ButtonUnmount, _slot, _infoText, _emptyText, OnClickMount, OnClickUnmount)
}  // namespace
