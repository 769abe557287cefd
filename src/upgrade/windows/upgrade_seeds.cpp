#include "data/database.h"
#include "data/engine_extensions.h"
#include "data/my_util.h"
#include "items/inventory.h"
#include "upgrade/windows/item_upgrade.h"

COMPONENT(UIUpgradeSeeds, Component, _upgrade, _socketPanel, _socketInformation, _seedSpherePanel, _seedSphereList,
          _seedSphereEmpty, _sockets, _socketText, _upgradeButtonText, _seedSpherePool, _selectSocketEvent,
          _selectSeedSphereEvent, HandleClickSocketBack)

using Tab = UIItemUpgradeTab;
enum Step : u8 { Insert = 1, Remove = 2 };

void UIUpgradeSeeds::onCreate() {
  _selectSocketEvent->OnEventRaised.on(this, &UIUpgradeSeeds::HandleSelectSocket);
  _selectSeedSphereEvent->OnEventRaised.on(this, &UIUpgradeSeeds::HandleSelectSeedSphere);
  auto& requirements = _upgrade->Requirements;
  requirements.Listen(PacketCode::ITEM_UPGRADE_SEED_SPHERE_LIST, [this](InPacket& p) {
    _allowedSeeds = p.GetList([](InPacket& e) { return e.GetUInt8(); });
    if (_seedSpherePanel->active()) UpdateSeedSphereList();  // the player was faster
  });
  requirements.Listen(PacketCode::ITEM_SEED_SPHERE_UPGRADE_REQUIREMENTS, [this](InPacket& p) {
    p.GetUInt8();  // the step
    if (_selectedSocket >= 0) _upgrade->HandleRequirements(Tab::SEED, p);
  });
  _upgrade->Upgrading.Listen(PacketCode::ITEM_SEED_SPHERE_UPGRADE, this, &UIUpgradeSeeds::HandleResult);
}

// ---- what is shown ------------------------------------------------------------------------------------------------
void UIUpgradeSeeds::ShowSockets() {
  _upgrade->ShowCosts(false, false);
  _socketPanel->setActive(true);
  _socketInformation->setActive(false);
  _seedSpherePanel->setActive(false);
  _selectedSocket = -1, _seed = {};
}
void UIUpgradeSeeds::Hide() {
  for (auto* panel : {&_socketPanel, &_seedSpherePanel, &_socketInformation}) (*panel)->setActive(false);
  _socketText->set("");
}
bool UIUpgradeSeeds::Check() {
  if (_selectedSocket < 0) return false;
  if (_seed.Slot() < 0 || _seed.Check()) return true;
  HandleClickSocketBack();
  return false;
}
OutPacket UIUpgradeSeeds::GetAction(const ChosenItem& item) const {
  const bool inserts = _seed.Slot() >= 0;
  return item.Write(OutPacket(PacketCode::ITEM_SEED_SPHERE_UPGRADE).AddUInt8(inserts ? Insert : Remove))
      .AddUInt8(u8(_selectedSocket))
      .AddUInt8(inserts ? u8(_seed.Slot()) : u8(0));
}
void UIUpgradeSeeds::HandleClickSocketBack() {
  ShowSockets();
  _socketText->set("");
  _upgrade->SetCosts({});
  _upgrade->UpdateSlot(false);
}
void UIUpgradeSeeds::Update(const Item& item) {
  for (auto& row : _sockets) row->SetData(item.GetSocketOption(row->_id));
}
void UIUpgradeSeeds::Preview(Item& item) const {
  if (!item.GetSocketOption(_selectedSocket)) return;
  if (_seed.Slot() < 0) return item.SetSocketOption(_selectedSocket, SocketSeed::kEmpty, 0);
  auto sphere = _seed.GetItem();
  if (const SocketSeed seed = sphere ? SocketSeed::Of(*sphere) : SocketSeed())
    item.SetSocketOption(_selectedSocket, seed.Option->Id, seed.Seed->Level);
}

void UIUpgradeSeeds::HandleSelectSocket(i32 socket) {
  auto item = _upgrade->Chosen().GetItem();
  if (!_upgrade->IsShown(Tab::SEED) || socket < 0 || socket >= ItemDefine::MAX_SOCKET_SLOT || !item || item->IsBusy) return;
  _selectedSocket = socket, _seed = {};
  _upgrade->SetCosts({});
  auto entry = item->GetSocketOption(socket);
  if (!entry) return;
  if (entry->Id == SocketSeed::kEmpty) {
    _upgradeButtonText->setId(559);
    _socketPanel->setActive(false);
    _socketInformation->setActive(true);
    _socketText->set(MyUtil::BuildString(561, socket + 1));
    _seedSpherePanel->setActive(true);
    return UpdateSeedSphereList();
  }
  _upgradeButtonText->setId(571);
  ShowInformation(MyUtil::BuildString(561, socket + 1) + "\n" +
                  EngineExtensions::SetColorID(TextManager::GetText(1884), ItemColorType::DISABLED));
  _upgrade->AskForCosts(_upgrade->Chosen()
                            .Write(OutPacket(PacketCode::ITEM_SEED_SPHERE_UPGRADE_REQUIREMENTS).AddUInt8(Remove))
                            .AddUInt8(u8(socket)));
}
void UIUpgradeSeeds::ShowInformation(const std::string& text) {
  _seedSpherePanel->setActive(false);
  _socketPanel->setActive(false);
  _upgrade->ShowCosts(true, true);
  _socketInformation->setActive(true);
  _socketText->set(text);
  _upgrade->UpdateSlot(true);
}
void UIUpgradeSeeds::UpdateSeedSphereList() {
  _seedSpherePool->AddAll(_seedSphereList.get());
  i32 count = 0;
  if (auto item = _upgrade->Chosen().GetItem(); item && item->GetItemInfo())
    for (auto& [slot, sphere] : InventoryManager::Instance()->GetItems()) {
      const SocketSeed seed = SocketSeed::Of(*sphere);
      if (!seed || item->IsSocketOption(seed.Option->Id)) continue;
      if (std::find(_allowedSeeds.begin(), _allowedSeeds.end(), seed.Seed->Type) == _allowedSeeds.end()) continue;
      auto* row = _seedSpherePool->Get<UISeedSphereItem>(_seedSphereList.get());
      if (!row) break;
      row->_selectSeedSphereEvent = _selectSeedSphereEvent;
      row->SetData(slot);
      ++count;
    }
  _seedSphereEmpty->setActive(count == 0);
}
void UIUpgradeSeeds::HandleSelectSeedSphere(i32 slot) {
  const ChosenItem chosen(StorageType::Inventory, slot);
  auto sphere = chosen.GetItem();
  const SocketSeed seed = sphere ? SocketSeed::Of(*sphere) : SocketSeed();
  if (!seed || !_upgrade->IsShown(Tab::SEED) || _selectedSocket < 0) return;
  _seed = chosen;
  _seed.OnChange(this, [this] {
    if (_seed.Slot() >= 0 && !_seed && _upgrade->IsShown(Tab::SEED) && !_upgrade->Chosen().IsBusy()) HandleClickSocketBack();
  });
  ShowInformation(MyUtil::BuildString(561, _selectedSocket + 1) + "\n" + Item::GetName(*sphere, false, false) + "\n" +
                  seed.GetText());
  _upgrade->AskForCosts(
      _seed.Write(OutPacket(PacketCode::ITEM_SEED_SPHERE_UPGRADE_REQUIREMENTS).AddUInt8(Insert)).AddUInt8(u8(_selectedSocket)));
}
void UIUpgradeSeeds::HandleResult(InPacket& p) {
  const u8 code = p.GetUInt8();
  p.GetUInt8();  // the step
  const u8 storage = p.GetUInt8(), slot = p.GetUInt8();
  if (_upgrade->IsShown(Tab::SEED) && _upgrade->Chosen().Is(storage, slot)) HandleClickSocketBack();
  _upgrade->Conclude(Tab::SEED, code, storage, slot);
}
