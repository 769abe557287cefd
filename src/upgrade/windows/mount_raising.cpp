#include "items/inventory.h"
#include "ui/popup.h"
#include "upgrade/windows/mount_row.h"
#include "upgrade/windows/pet_trainer.h"

COMPONENT(UIMountRaising, Component, _trainer, _upgrade, _slotCurrent, _resultListUpgrade, _resultPool, HandleClickUpgrade)

void UIMountRaising::onCreate() {
  _slotCurrent->onLeftClick.on(this, [this](Ref<UIItemSlot>) { _trainer->HandleSelectSlot(); });
  _slotCurrent->onRightClick.on(this, [this](Ref<UIItemSlot>) { Clear(); });
  _raise.Listen(PacketCode::PET_TRAINER_UPGRADE, this, &UIMountRaising::HandleResult);
  _raise.Shows(*_trainer->_spinner);
  _raise.Locks(*_upgrade->_button);
}
bool UIMountRaising::Read(InPacket& p) {
  _mixPetUpgradeInformations = p.GetList(p.GetUInt8(), [](InPacket& e) {
    MixPetUpgradeInformation u;
    u.Id = e.GetUInt16(), u.Level = e.GetUInt8();
    u.Materials = MixMaterials::Read(e, false);
    u.Price = e.GetInt64(), u.SuccessRate = e.GetUInt8();
    u.RewardPoints = e.GetInt32(), u.RewardPointsCap = e.GetBool();
    u.Results = e.GetList(e.GetUInt8(), [](InPacket& r) { return r.GetUInt16(); });
    return u;
  });
  return !_mixPetUpgradeInformations.empty();
}
const MixPetUpgradeInformation* UIMountRaising::Find(const Item& mount) const {
  for (auto& u : _mixPetUpgradeInformations)
    if (u.Id == mount.Id && u.Level == mount.level) return &u;
  return nullptr;
}

void UIMountRaising::Show(bool on) {
  _upgrade->object->setActive(on);
  Clear();
}
bool UIMountRaising::Assign(const ChosenItem& mount) {
  Clear();
  _mount = mount;
  mount.OnChange(this, [this] {
    if (_mount && Find(*_mount.GetItem())) UIPetTrainer::Put(*_slotCurrent, _mount);
    else Clear();
  });
  UIPetTrainer::Put(*_slotCurrent, mount);
  const Item& item = *mount.GetItem();
  const auto* upgrade = Find(item);
  if (!upgrade) return false;
  _upgrade->Show(*upgrade);
  for (u16 id : upgrade->Results) {
    auto result = std::make_shared<Item>(id);
    if (auto* info = result->GetItemInfo()) result->durability = info->IsStackable() ? 1 : info->Durability;
    result->UndrawnOptions |= Item::GUARDIAN_MOUNT;
    const bool hasElite = item.GuardianMountEliteOption != GuardianMount::kNoElite;
    result->GuardianMountEliteOption = hasElite ? GuardianMount::kAnyElite : GuardianMount::kNoElite;
    result->Convert();
    if (auto* row = _resultPool->Get<UIMixResultItem>(_resultListUpgrade.get())) row->SetData(std::move(result), true);
  }
  Refresh();
  return true;
}
void UIMountRaising::Refresh() {
  auto mount = _mount.GetItem();
  const auto* upgrade = mount ? Find(*mount) : nullptr;
  _upgrade->Refresh(1);
  _upgrade->SetButton(upgrade && upgrade->SuccessRate);
}
void UIMountRaising::Clear() {
  _mount = {};
  _slotCurrent->Unassign();
  _resultPool->AddAll(_resultListUpgrade.get());
  _upgrade->Show({});
  Refresh();
}

void UIMountRaising::HandleClickUpgrade() {
  auto accept = [this, mount = _mount] {
    if (_trainer->IsOpen() && mount.Check()) _raise.Send(OutPacket(PacketCode::PET_TRAINER_UPGRADE).AddUInt8(u8(mount.Slot())));
  };
  UIPopUpManager::Show({.TypePopUp = PopUpData::FULL,
                        .Title = {1332, _mount.Name()},
                        .Content = 2234,
                        .OnAccept = accept,
                        .Source = Ref<SceneObject>(object),
                        .While = Unchanged([this] { return _mount; })});
}
void UIMountRaising::HandleResult(InPacket& p) {
  const u8 slot = p.GetUInt8(), code = p.GetUInt8();
  InventoryManager::Instance()->SetBusy(slot, false);
  if (code > UIPetTrainer::kFailure) return ShowResult(code, p, UIPetTrainer::kTitle, kMakingRefusals);
  _trainer->_result->Hide();
  if (code == UIPetTrainer::kSuccess) {
    const bool isAtMaximum = _trainer->ReadMade(p);
    for (auto& upgrade : _mixPetUpgradeInformations) upgrade.RewardPointsCap = isAtMaximum;
  }
  if (!_mount || _mount.Is(StorageType::Inventory, slot)) Clear();  // else the player has chosen the next one
  _trainer->SetResult(code == UIPetTrainer::kSuccess);
}
