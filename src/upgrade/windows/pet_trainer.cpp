#include "upgrade/windows/pet_trainer.h"

#include "data/language.h"
#include "items/inventory.h"
#include "net/packet_receiver.h"
#include "ui/popup.h"
#include "units/npc_manager.h"

namespace {
struct UIPetTrainerListItem : UIMixList {};
COMPONENT(UIPetTrainerListItem, UIMixList)
}  // namespace
COMPONENT(UIPetTrainer, Component, _window, _spinner, _result, _entries, _selectEntryEvent, _selectMountEvent, _breeding,
          _raising, _options, _mountPool, _mountPanel, _mountList, HandleWindowState, CloseMounts)

void UIPetTrainer::onCreate() {
  NpcManager::TalkEndsWith(*_window);
  _selectEntryEvent->OnEventRaised.on(this, &UIPetTrainer::HandleSelectEntry);
  _selectMountEvent->OnEventRaised.on(this, &UIPetTrainer::HandleSelectMount);
  InventoryManager::Instance()->OnUpdateItems.on(this, [this] {
    if (IsOpen()) _breeding->Refresh(), _raising->Refresh(), _options->Refresh();
  });
  PacketReceiver::RegisterCallback(PacketCode::PET_TRAINER_OPEN, this, &UIPetTrainer::HandleOpen);
}
void UIPetTrainer::HandleWindowState(bool) {
  _result->Hide();
  CloseMounts();
}

// ---- the list -----------------------------------------------------------------------------------------------------
void UIPetTrainer::HandleOpen(InPacket& p) {
  _window->Show();
  std::vector<ScrollItem> entries = _breeding->Read(p);
  auto add = [&](i32 id, i32 textId) { entries.push_back(std::make_shared<RecipeEntry>(id, TextManager::GetText(textId))); };
  if (_raising->Read(p)) add(kUpgrade, 1928);
  _options->Read(p);
  if (_options->IsOffered(UIMountOptions::Change)) add(kChange, 1947);
  if (_options->IsOffered(UIMountOptions::Remove)) add(kRemove, 1951);
  const i32 first = entries.empty() ? 0 : static_cast<RecipeEntry&>(*entries.front()).Id;
  _entries->SetItems(std::move(entries));
  HandleSelectEntry(first);
}
void UIPetTrainer::HandleSelectEntry(i32 id) {
  RecipeEntry::Choose(*_entries, id);
  _sectionId = id;
  _result->Hide();
  CloseMounts();
  _breeding->Show(id);
  _raising->Show(id == kUpgrade);
  if (id == kChange || id == kRemove) _options->Show(id == kRemove ? UIMountOptions::Remove : UIMountOptions::Change);
  else _options->Show({});
}

// ---- the mounts of the bag ----------------------------------------------------------------------------------------
bool UIPetTrainer::IsFitting(const Item& item) const {
  if (!GuardianMount::Is(item)) return false;
  return _sectionId == kUpgrade ? _raising->IsFitting(item) : _options->IsFitting(item);
}
void UIPetTrainer::HandleSelectSlot() {
  _mountPanel->setActive(true);  // new rows forget what they are given while they are hidden
  _mountPool->AddAll(_mountList.get());
  bool isAny = false;
  for (auto& [slot, item] : InventoryManager::Instance()->GetItems()) {
    if (!IsFitting(*item)) continue;
    auto* row = _mountPool->Get<UIGuardianMountItem>(_mountList.get());
    if (!row) break;
    row->SetData(slot, std::make_shared<Item>(item->CreateCopy()));
    isAny = true;
  }
  _mountPanel->setActive(isAny);
  if (!isAny) UIPopUpManager::Show(kTitle, 2225);
}
void UIPetTrainer::HandleSelectMount(i32 slot) {
  const ChosenItem mount(StorageType::Inventory, slot);
  if (!mount) return;
  if (_sectionId == kUpgrade) {
    if (!_raising->Assign(mount)) return;
  } else if (_sectionId < 0) {
    _options->Assign(mount);
  }
  CloseMounts();
}

// ---- for the sections ---------------------------------------------------------------------------------------------
void UIPetTrainer::Put(UIItemSlot& cell, const ChosenItem& mount) {
  cell.Assign(mount.GetItemCopy());
  cell.m_ID = cell.RealSlot = mount.Slot();
}
bool UIPetTrainer::ReadMade(InPacket& p) {
  _result->AddItems(p, p.GetUInt16());
  return p.GetBool();
}
