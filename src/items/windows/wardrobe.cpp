// What the player wears, beside a figure that wears the same.
#include "items/wardrobe.h"
#include "app/channels.h"
#include "app/settings_rows.h"
#include "character/character_manager.h"
#include "character/user_manager.h"
#include "items/equipment_slots.h"
#include "items/inventory.h"
#include "items/windows/shared_inventory.h"
#include "ui/window.h"
#include "units/channels.h"
#include "units/equipment.h"
#include "units/world_player.h"

namespace {
constexpr Vec3 kFigurePlace{-100, 0, -100};  // outside every map

struct UIWardrobe : UISharedInventory {
  Need<BoolEventChannelSO> _itemVisualEffectStateEvent{SettingChannel::ItemVisualEffect};
  Need<ByteEventChannelSO> _pkLevelEvent{kPKLevel};
  Need<UshortEventChannelSO> _skinIdEvent{kSkinId};
  Need<SceneObject> _slotsContainer;
  f32 _rotationForce = 10;  // degrees a click

  UIWardrobe() : UISharedInventory(StorageType::Wardrobe) {}

  void onCreate() override {
    UISharedInventory::onCreate();
    _pkLevelEvent->OnEventRaised.on(this, [this](u8 level) {
      if (_player) _player->SetPKLevel(level);
    });
    _skinIdEvent->OnEventRaised.on(this, &UIWardrobe::HandleSkinId);
    _itemVisualEffectStateEvent->OnEventRaised.on(this, &UIWardrobe::HandleItemVisualEffectState);
    the<UserManager>().OnChangeClass.on(this, &UIWardrobe::HandleChangeClass);
    std::vector<UIItemSlot*> cells;
    _slotsContainer->all(cells, true);
    for (auto* cell : cells) AddCell(cell->m_ID, *cell);
    CreatePlayer();
    auto& me = the<CharacterManager>();
    HandleChangeClass(me.Class, me.BaseClass);
    for (auto& [slot, item] : Storage().GetItems()) HandleUpdateItem(slot, item);
  }
  void onEnable() override {
    ShowSlots(the<CharacterManager>().BaseClass);  // the server may have said since what it does without
    if (!_player) return;
    _player->object->setActive(true);
    _player->VisualEffectList.clear();
    _player->UpdateVisualEffect();
  }
  void onDisable() override {
    if (_player) _player->object->setActive(false);
  }
  void onDestroy() override {
    if (_player) destroy(_player->object);
  }
  void OnClickRotate(bool left) {
    if (_player) _player->SetDirection(_player->LootAtDirection + (left ? -_rotationForce : _rotationForce), true);
  }

  void HandleRightClick(UIItemSlot& cell) override {
    UserManager::StorageItemMove(_storage, cell.RealSlot, StorageType::Inventory);
  }

 private:
  void CreatePlayer() {
    _player = WorldPlayer::CreatePreview(the<CharacterManager>().Class, {});
    if (!_player) return;
    _player->UpdateWeaponsOut(true);
    _player->SetPKLevel(the<UserManager>().PKLevel);
    _player->object->setPosition(kFigurePlace);
  }
  void ShowSlots(u8 baseClass) {
    for (auto& [slot, cell] : _slots) cell->object->setActive(HasEquipmentSlot(baseClass, slot));
  }
  void HandleChangeClass(u8 classByte, u8 baseClass) {
    ShowSlots(baseClass);
    if (!_player) return;
    _player->SetClass(classByte);
    _player->LoadModel();
  }
  void HandleSkinId(u16 model) {
    if (!_player) return;
    _player->SetBodyModel(model);
    _player->LoadModel();
  }
  void HandleItemVisualEffectState(bool on) {
    for (i32 slot = 0; _player && slot < EquipmentType::MAX; ++slot)
      if (auto* item = _player->GetEquipment(slot)) on ? item->CreateEffects() : item->RemoveEffects();
  }
  void HandleUpdateItem(i32 slot, const SharedItem& item) override {
    UISharedInventory::HandleUpdateItem(slot, item);
    if (_player) _player->CreateEquipment({.Slot = u8(slot), .ID = item->Id, .Attributes = item->GetPreviewAttributes()});
  }
  void HandleRemoveItem(i32 slot) override {
    UISharedInventory::HandleRemoveItem(slot);
    if (_player) _player->RemoveEquipment(u8(slot));
  }
  Ref<WorldPlayer> _player;
};
COMPONENT(UIWardrobe, UISharedInventory, _itemVisualEffectStateEvent, _pkLevelEvent, _skinIdEvent, _slotsContainer,
          _rotationForce, OnClickRotate)
}  // namespace
