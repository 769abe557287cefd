#include "data/database.h"
#include "data/engine_extensions.h"
#include "data/my_util.h"
#include "items/inventory.h"
#include "net/packet_receiver.h"
#include "ui/popup.h"
#include "upgrade/windows/item_upgrade.h"

using Tab = UIItemUpgradeTab;
enum Step : u8 { Insert = 1, Remove = 2 };

void UIItemUpgrade::RegisterSockets() {
  _selectSocketEvent->OnEventRaised.on(this, &UIItemUpgrade::HandleSelectSocket);
  _selectSeedSphereEvent->OnEventRaised.on(this, &UIItemUpgrade::HandleSelectSeedSphere);
  _selectQueltSocketEvent->OnEventRaised.on(this, &UIItemUpgrade::HandleSelectQueltSocket);
  PacketReceiver::RegisterCallback(PacketCode::ITEM_UPGRADE_SEED_SPHERE_LIST, this,
                                   [this](InPacket& p) { _allowedSeeds = p.GetList([](InPacket& e) { return e.GetUInt8(); }); });
  PacketReceiver::RegisterCallback(PacketCode::ITEM_SEED_SPHERE_UPGRADE_REQUIREMENTS, this, [this](InPacket& p) {
    p.GetUInt8();  // the step
    if (_selectedSocket >= 0) HandleRequirements(Tab::SEED, p);
  });
  PacketReceiver::RegisterCallback(PacketCode::ITEM_SEED_SPHERE_UPGRADE, this, &UIItemUpgrade::HandleSocketResult);
  PacketReceiver::RegisterCallback(PacketCode::QUELT_UPGRADE_DATA, this, [this](InPacket& p) {
    _queltUpgradeData = p.GetList([](InPacket& e) {
      const u8 rank = e.GetUInt8(), type = e.GetUInt8();
      const f32 rate = e.GetFloat();
      const i64 price = e.GetInt64();
      const u16 material = e.GetUInt16();
      return QueltUpgradeData{rank, type, rate, price, material, e.GetInt32()};
    });
    if (_currentId != Tab::QUELT) return;
    _isWaiting = false;
    UpdateButtonState();
  });
  for (auto code : {PacketCode::QUELT_UPGRADE_LEVEL, PacketCode::QUELT_UPGRADE_RANK})
    PacketReceiver::RegisterCallback(code, this, &UIItemUpgrade::HandleQueltResult);
}

// ---- seeds --------------------------------------------------------------------------------------------------------
void UIItemUpgrade::ShowSockets() {
  ShowCosts(false, false);
  _socketPanel->setActive(true);
  _socketInformation->setActive(false);
  _seedSpherePanel->setActive(false);
  _selectedSocket = -1, _seed = {};
}
void UIItemUpgrade::HandleClickSocketBack() {
  ShowSockets();
  _socketText->set("");
  SetCosts({});
  UpdateSlot(false);
}
void UIItemUpgrade::UpdateSockets(const Item& item) {
  for (auto& row : _sockets) row->SetData(item.GetSocketOption(row->_id));
}
void UIItemUpgrade::PreviewSocket(Item& item) const {
  if (!item.GetSocketOption(_selectedSocket)) return;
  if (_seed.Slot() < 0) return item.SetSocketOption(_selectedSocket, SocketSeed::kEmpty, 0);
  auto sphere = _seed.GetItem();
  if (const SocketSeed seed = sphere ? SocketSeed::Of(*sphere) : SocketSeed())
    item.SetSocketOption(_selectedSocket, seed.Option->Id, seed.Seed->Level);
}

void UIItemUpgrade::HandleSelectSocket(i32 socket) {
  auto item = GetItem();
  if (_currentId != Tab::SEED || socket < 0 || socket >= ItemDefine::MAX_SOCKET_SLOT || !item || item->IsBusy) return;
  _selectedSocket = socket, _seed = {};
  SetCosts({});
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
  ShowSocketInformation(MyUtil::BuildString(561, socket + 1) + "\n" +
                        EngineExtensions::SetColorID(TextManager::GetText(1884), ItemColorType::DISABLED));
  Wait(_item.Write(OutPacket(PacketCode::ITEM_SEED_SPHERE_UPGRADE_REQUIREMENTS).AddUInt8(Remove)).AddUInt8(u8(socket)));
}
void UIItemUpgrade::ShowSocketInformation(const std::string& text) {
  _seedSpherePanel->setActive(false);
  _socketPanel->setActive(false);
  ShowCosts(true, true);
  _socketInformation->setActive(true);
  _socketText->set(text);
  UpdateSlot(true);
}
void UIItemUpgrade::UpdateSeedSphereList() {
  _seedSpherePool->AddAll(_seedSphereList.get());
  i32 count = 0;
  if (auto item = GetItem(); item && item->GetItemInfo())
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
void UIItemUpgrade::HandleSelectSeedSphere(i32 slot) {
  const ChosenItem chosen(StorageType::Inventory, slot);
  auto sphere = chosen.GetItem();
  const SocketSeed seed = sphere ? SocketSeed::Of(*sphere) : SocketSeed();
  if (!seed || _currentId != Tab::SEED || _selectedSocket < 0) return;
  _seed = chosen;
  _seed.OnChange(this, [this] {
    if (_seed.Slot() >= 0 && !_seed && _window->IsOpen() && !_isPending) HandleClickSocketBack();
  });
  ShowSocketInformation(MyUtil::BuildString(561, _selectedSocket + 1) + "\n" + Item::GetName(*sphere, false, false) + "\n" +
                        seed.GetText());
  Wait(_seed.Write(OutPacket(PacketCode::ITEM_SEED_SPHERE_UPGRADE_REQUIREMENTS).AddUInt8(Insert)).AddUInt8(u8(_selectedSocket)));
}
void UIItemUpgrade::HandleSocketResult(InPacket& p) {
  const u8 code = p.GetUInt8();
  p.GetUInt8();  // the step
  const u8 storage = p.GetUInt8(), slot = p.GetUInt8();
  if (_currentId == Tab::SEED && _window->IsOpen()) HandleClickSocketBack();
  Conclude(Tab::SEED, code, storage, slot);
}

// ---- gems ---------------------------------------------------------------------------------------------------------
const QueltUpgradeData* UIItemUpgrade::GetQueltUpgradeData(i32 type, i32 rank) const {
  auto at =
      std::find_if(_queltUpgradeData.begin(), _queltUpgradeData.end(), [=](auto& d) { return d.Type == type && d.Rank == rank; });
  return at == _queltUpgradeData.end() ? nullptr : &*at;
}
namespace {
std::string optionText(const Database::ItemQuelt* row, i32 level) {
  const std::string name = row ? LanguageManager::GetText(LanguageFile::ItemQueltOptionName, row->Id) : "";
  return name.empty() ? "" : EngineExtensions::SetColorID(format(name, row->GetValue(level)), ItemColorType::OPTION);
}
std::string askToOpen(const Item& gem, i32 socket, const QueltUpgradeData& offer, const std::string& material) {
  std::string text = EngineExtensions::SetColorID(TextManager::GetText(624), ItemColorType::OPTION) + "\n\n";
  text += MyUtil::BuildString(1471, socket + 1, 0) + "\n";
  for (auto* row : DatabaseManager::GetItemQuelt(gem.Id, socket + 1))
    if (const std::string option = optionText(row, 0); !option.empty()) text += option + "\n";
  return text + "\n" +
         MyUtil::BuildString(1486, offer.SuccessRate, CurrencyConverter::ConvertToString(offer.Price), material,
                             offer.MaterialAmount);
}
std::string askToRaise(const Item& gem, i32 socket, const QueltUpgradeData& offer, const std::string& material) {
  const auto entry = *gem.GetQueltOption(socket);
  auto* row = DatabaseManager::GetItemQuelt(gem.Id, socket + 1, entry.Id);
  return MyUtil::BuildString(1485, entry.Grade, optionText(row, entry.Grade), entry.Grade + 1, optionText(row, entry.Grade + 1),
                             offer.SuccessRate, CurrencyConverter::ConvertToString(offer.Price), material, offer.MaterialAmount);
}
}  // namespace

void UIItemUpgrade::HandleSelectQueltSocket(i32 socket) {
  auto item = GetItem();
  if (socket < 0 || socket >= ItemDefine::MAX_QUELT_RANK || !item) return;
  const auto type = QueltUpgradeData::GetType(*item, socket);
  const auto* offer = GetQueltUpgradeData(type, socket);
  if (!offer) return;
  const bool opens = type == QueltUpgradeData::OpenRank;
  const std::string& material = LanguageManager::GetText(LanguageFile::ItemName, offer->MaterialID);
  const OutPacket action =
      _item.Write(OutPacket(opens ? PacketCode::QUELT_UPGRADE_RANK : PacketCode::QUELT_UPGRADE_LEVEL)).AddUInt8(u8(socket));
  UIPopUpManager::Show({.TypePopUp = PopUpData::FULL,
                        .Title = opens ? 1483 : 1482,
                        .Content = (opens ? askToOpen : askToRaise)(*item, socket, *offer, material),
                        .OnAccept =
                            [this, action, gem = _item] {
                              if (gem.Check() && !gem.IsBusy()) Send(action);
                            },
                        .Source = Ref<SceneObject>(object)});
}
void UIItemUpgrade::HandleQueltResult(InPacket& p) {
  enum Code : u8 { Done, TooExpensive = 2, NoMaterial = 3 };
  const u8 storage = p.GetUInt8(), slot = p.GetUInt8();
  p.GetUInt8();  // the rank
  const u8 code = p.GetUInt8();
  SetPending(false);
  StorageManager::SetBusy(storage, slot, false);
  if (code == TooExpensive) UIPopUpManager::Show(0, 479);
  if (code == NoMaterial) UIPopUpManager::Show(0, 599);
  if (code != Done) return;
  if (_window->IsOpen() && _item.Is(storage, slot)) SetResult(p.GetBool());
  UpdateContent(false, true, true);
}
