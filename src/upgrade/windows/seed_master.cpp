// Whoever makes seeds for sockets out of husks, and ripens one by means of a second.
#include "data/database.h"
#include "data/my_util.h"
#include "items/inventory.h"
#include "items/item_colors.h"
#include "net/packet_receiver.h"
#include "ui/number_input.h"
#include "ui/request.h"
#include "ui/window.h"
#include "units/npc_manager.h"
#include "upgrade/windows/mix_rows.h"
#include "upgrade/windows/socket_rows.h"
#include "upgrade/windows/upgrade_kit.h"

namespace {
struct SeedSphereUpgradeData {  // what it takes to ripen a seed of this level
  u8 Level = 0, SuccessRate = 0;
  i32 RewardsPoint = 0;
  bool RewardsPointCap = false;
  i64 Price = 0;
  std::vector<MixMaterials> MaterialsList;
};

struct UISeedMaster : Component {
  Need<UIWindow> _window;
  Need<SceneObject> _spinner;
  Need<UIUpgradeResult> _result;

  Need<SceneObject> _resultPreviewList, _materialListCreate;
  Need<UIPool> _resultPool, _materialPool;
  Need<UIUpgradeCost> _costCreate;
  Need<UINumberInput> _amountInput;
  Need<Button> _buttonCreate;

  Need<Toggle> _createToggle, _upgradeToggle;
  Need<UIItemSlot> _slotCurrent, _slotNext, _slotSacrifice;
  Need<CanvasGroup> _sacrificeGroup;
  Need<SceneObject> _materialListUpgrade;
  Need<UIUpgradeCost> _costUpgrade;
  Need<Button> _buttonUpgrade;

  Need<SceneObject> _seedSpherePanel, _seedSphereList;
  Need<UIPool> _seedSpherePool;
  Need<IntEventChannelSO> _selectSeedSphereEvent{kSeedMasterSelect};
  Need<Text> _socketText, _socketInfoText;

  void onCreate() override {
    NpcManager::TalkEndsWith(*_window);
    _amountInput->onValueChanged.on(this, [this](i64) { HandleValueChangedCreate(); });
    _amountInput->onEndEdit.on(this, [this](i64) { HandleValueChangedCreate(); });
    _amountInput->onValidate.on(this, [this](bool) { UpdateCreateButton(); });
    _selectSeedSphereEvent->OnEventRaised.on(this, &UISeedMaster::OnSelectSeedEvent);
    InventoryManager::Instance()->OnUpdateItems.on(this, [this] {
      if (!_window->IsOpen()) return;
      HandleValueChangedCreate();
      UpdateUpgradeUiData();
    });
    _slotCurrent->onLeftClick.on(this, [this](Ref<UIItemSlot>) { HandleSelectSlot(true); });
    _slotCurrent->onRightClick.on(this, [this](Ref<UIItemSlot>) { ClearUpgradeData(); });
    _slotSacrifice->onLeftClick.on(this, [this](Ref<UIItemSlot>) {
      if (_slotCurrent->IsAssigned()) HandleSelectSlot(false);
    });
    _slotSacrifice->onRightClick.on(this, [this](Ref<UIItemSlot>) { ClearSacrifice(); });
    PacketReceiver::RegisterCallback(PacketCode::SEED_MASTER_OPEN, this, &UISeedMaster::HandleOpen);
    _create.Listen(PacketCode::SEED_MASTER_CREATE, this, &UISeedMaster::HandleCreateResult);
    _create.Locks(*_buttonCreate);
    _ripen.Listen(PacketCode::SEED_MASTER_UPGRADE, this, &UISeedMaster::HandleUpgradeResult);
    _ripen.Locks(*_buttonUpgrade);
    for (auto* request : {&_create, &_ripen}) request->Shows(*_spinner);
  }
  void HandleWindowState(bool shown) {
    _result->Hide();
    if (shown) _amountInput->SetValue(1, true, false);
  }
  void HandleOpen(InPacket& p) {
    _window->Show();
    _successRateCreate = p.GetUInt8();
    _rewardPointsCreate = p.GetInt32();
    _rewardPointsCap = p.GetBool();
    _priceCreate = p.GetInt64();
    const u8 most = p.GetUInt8();
    ShowMaterials(_materialListCreate.get(), MixMaterials::Read(p, true));
    _resultPool->AddAll(_resultPreviewList.get());
    for (auto& result : MixResult::Read(p, true))
      if (auto* row = _resultPool->Get<UIMixResultItem>(_resultPreviewList.get())) row->SetData(result.Item, true);
    _seedSphereUpgradeData.clear();
    for (auto& d : p.GetList(p.GetUInt8(), [](InPacket& e) {
           SeedSphereUpgradeData d;
           d.Level = e.GetUInt8(), d.SuccessRate = e.GetUInt8();
           d.RewardsPoint = e.GetInt32(), d.RewardsPointCap = e.GetBool();
           d.Price = e.GetInt64(), d.MaterialsList = MixMaterials::Read(e, false);
           return d;
         }))
      _seedSphereUpgradeData[d.Level] = std::move(d);
    _amountInput->SetRange(1, std::max<i64>(most, 1));
    _amountInput->SetValue(1, true, false);
    if (_seedSphereUpgradeData.empty()) _createToggle->set(true);
    _upgradeToggle->object->setActive(!_seedSphereUpgradeData.empty());
    ClearUpgradeData();
  }

  // ---- making them
  void HandleValueChangedCreate() {
    const i64 amount = _amountInput->Value();
    _costCreate->SetPrice(UIUpgradeCost::PriceOf(amount, _priceCreate));
    _costCreate->SetSuccessRate(_successRateCreate);
    _costCreate->SetRewardPoints(_rewardPointsCreate, _rewardPointsCap);
    _hasMaterialsCreate = UpdateAmounts(_materialListCreate.get(), amount);
    UpdateCreateButton();
  }
  void UpdateCreateButton() {
    const i64 amount = _amountInput->Value();
    _buttonCreate->setInteractable(amount > 0 && UIUpgradeCost::IsAffordable(UIUpgradeCost::PriceOf(amount, _priceCreate)) &&
                                   _successRateCreate && _hasMaterialsCreate && _amountInput->IsValid());
  }
  void HandleClickCreate() {
    if (_window->IsOpen()) _create.Send(OutPacket(PacketCode::SEED_MASTER_CREATE).AddUInt16(u16(_amountInput->Value())));
  }
  void HandleCreateResult(InPacket& p) {
    const u8 code = p.GetUInt8();
    _result->Hide();
    ShowResult(code, p, kTitle, kMakingRefusals);
    if (code > kFailure || !_window->IsOpen()) return;
    if (code == kSuccess) {
      _result->AddItems(p, p.GetUInt16());
      _rewardPointsCap = p.GetBool();
      HandleValueChangedCreate();
      return _result->SetSuccess();
    }
    _result->SetFail();
  }

  // ---- ripening one
  void HandleUpdateTab(bool on) {
    if (!on) ClearUpgradeData();
  }
  void HandleSelectSlot(bool current) {
    _isCurrent = current;
    _seedSpherePanel->setActive(true);
    _socketText->setId(current ? 2221 : 2222);
    _seedSpherePool->AddAll(_seedSphereList.get());
    i32 count = 0;
    for (auto& [slot, item] : InventoryManager::Instance()->GetItems()) {
      const SocketSeed seed = SocketSeed::Of(*item);
      if (!seed || !_seedSphereUpgradeData.contains(seed.Seed->Level)) continue;
      if (!current && (slot == _current.Slot() || seed.Seed->Level != CurrentLevel())) continue;
      auto* row = _seedSpherePool->Get<UISeedSphereItem>(_seedSphereList.get());
      if (!row) break;
      row->SetData(slot);
      ++count;
    }
    _socketInfoText->object->setActive(!current && count == 0);
  }
  void CloseList() { _seedSpherePanel->setActive(false); }
  void OnSelectSeedEvent(i32 slot) {
    const ChosenItem chosen(StorageType::Inventory, slot);
    const SharedItem item = chosen.GetItem();
    if (!item || !SocketSeed::Of(*item)) return;
    (_isCurrent ? _current : _sacrifice) = chosen;
    chosen.OnChange(this, [this, isCurrent = _isCurrent] { ShowSeed(isCurrent); });
    if (_isCurrent) ClearSacrifice();
    ShowSeed(_isCurrent);
    CloseList();
  }
  void ShowSeed(bool isCurrent) {  // as it is by now: it may have ripened or gone, and other windows work on it, too
    const ChosenItem& seed = isCurrent ? _current : _sacrifice;
    if (!seed) return isCurrent ? ClearUpgradeData() : ClearSacrifice();
    Show(isCurrent ? *_slotCurrent : *_slotSacrifice, seed.GetItemCopy(), seed.Slot());
    if (isCurrent) {
      EngineExtensions::SetState(_sacrificeGroup.get(), true);
      _slotNext->Unassign();
      if (auto* ripe = DatabaseManager::GetItemSocketSeedNext(seed.GetItem()->Id)) {
        auto next = seed.GetItemCopy();
        next->Id = ripe->Id;
        Show(*_slotNext, std::move(next), 0);
      }
      auto costs = _seedSphereUpgradeData.find(CurrentLevel());
      _upgrade = costs == _seedSphereUpgradeData.end() ? SeedSphereUpgradeData() : costs->second;
      ShowMaterials(_materialListUpgrade.get(), _upgrade.MaterialsList);
    }
    UpdateUpgradeUiData();
  }
  void OnClickButtonUpgrade() {
    if (!_window->IsOpen() || !_current.Check() || !_sacrifice.Check()) return;
    const OutPacket request =
        OutPacket(PacketCode::SEED_MASTER_UPGRADE).AddUInt8(u8(_current.Slot())).AddUInt8(u8(_sacrifice.Slot()));
    if (!_ripen.Send(request)) return;
    for (auto* seed : {&_current, &_sacrifice}) seed->SetBusy(true);
  }
  void HandleUpgradeResult(InPacket& p) {
    const u8 slot = p.GetUInt8(), sacrifice = p.GetUInt8(), code = p.GetUInt8();
    for (u8 s : {slot, sacrifice}) InventoryManager::Instance()->SetBusy(s, false);
    if (code == kSuccess) StorageManager::EndUpgrade(StorageType::Inventory, slot);
    _result->Hide();
    constexpr ResultText kRefusals[] = {{2, 586}, {3, 587}, {4, 588}, {5, 589}, {6, 590}, {7, 591}, {8, 1307}};
    ShowResult(code, p, kTitle, kRefusals);
    if (code > kFailure || !_window->IsOpen()) return;
    const bool isOfThese = !_current || _current.Is(StorageType::Inventory, slot);  // else the player has chosen the next ones
    if (isOfThese) ClearSacrifice();
    if (code == kSuccess) {
      const bool isAtMaximum = p.GetBool();
      for (auto& [level, data] : _seedSphereUpgradeData) data.RewardsPointCap = isAtMaximum;
      if (_current && isOfThese) {
        _isCurrent = true;
        ShowSeed(true);
        CloseList();
      }
      return _result->SetSuccess();
    }
    if (isOfThese && _upgradeToggle->isOn) HandleSelectSlot(true);
    _result->SetFail();
  }

 private:
  enum Code : u8 { kSuccess, kFailure };
  static constexpr i32 kTitle = 1924;

  void ShowMaterials(SceneObject* list, const std::vector<MixMaterials>& materials) {
    _materialPool->AddAll(list);
    for (auto& m : materials)
      if (auto* row = _materialPool->Get<UIMixMaterialItem>(list)) row->SetData(m);
  }
  static bool UpdateAmounts(SceneObject* list, i64 count) {  // whether there is enough of all
    std::vector<UIMixMaterialItem*> rows;
    list->all(rows, true);
    for (auto* row : rows) row->UpdateAmount(count);
    return std::all_of(rows.begin(), rows.end(), [](auto* row) { return row->IsValid || row->IsSelectable(); });
  }
  static void Show(UIItemSlot& slot, SharedItem seed, i32 realSlot) {
    const auto* kind = DatabaseManager::GetItemSocketSeed(seed->Id);
    slot.Assign(std::move(seed));
    slot.RealSlot = realSlot;
    if (kind) slot.SetFrameColor(ItemSocketType::GetColor(kind->Type));
  }
  i32 CurrentLevel() const {
    auto* seed = _slotCurrent->IsAssigned() ? DatabaseManager::GetItemSocketSeed(_slotCurrent->GetItem()->Id) : nullptr;
    return seed ? seed->Level : 0;
  }
  void ClearSacrifice() {
    _sacrifice = {};
    _slotSacrifice->Unassign();
    UpdateUpgradeUiData();
  }
  void ClearUpgradeData() {
    _current = _sacrifice = {};
    for (auto* slot : {&_slotCurrent, &_slotNext, &_slotSacrifice}) (*slot)->Unassign();
    EngineExtensions::SetState(_sacrificeGroup.get(), false);
    CloseList();
    _upgrade = {};
    ShowMaterials(_materialListUpgrade.get(), {});
    UpdateUpgradeUiData();
  }
  void UpdateUpgradeUiData() {
    _costUpgrade->SetPrice(_upgrade.Price);
    _costUpgrade->SetSuccessRate(_upgrade.SuccessRate);
    _costUpgrade->SetRewardPoints(_slotCurrent->IsAssigned() ? _upgrade.RewardsPoint : 0, _upgrade.RewardsPointCap);
    const bool hasMaterials = UpdateAmounts(_materialListUpgrade.get(), 1);
    _buttonUpgrade->setInteractable(_slotCurrent->IsAssigned() && _slotSacrifice->IsAssigned() && hasMaterials &&
                                    UIUpgradeCost::IsAffordable(_upgrade.Price) && _upgrade.SuccessRate);
  }

  u8 _successRateCreate = 0;  // percent; 0: impossible
  i32 _rewardPointsCreate = 0;
  bool _rewardPointsCap = false, _hasMaterialsCreate = false;
  i64 _priceCreate = 0;  // for one
  std::map<u8, SeedSphereUpgradeData> _seedSphereUpgradeData;
  SeedSphereUpgradeData _upgrade;  // of the chosen seed
  ChosenItem _current, _sacrifice;
  bool _isCurrent = true;  // the next choice is the seed to ripen, not the one to give up
  Request _create{this}, _ripen{this};
};
COMPONENT(UISeedMaster, Component, _window, _spinner, _result, _resultPreviewList, _materialListCreate, _resultPool,
          _materialPool, _costCreate, _amountInput, _buttonCreate, _createToggle, _upgradeToggle, _slotCurrent, _slotNext,
          _slotSacrifice, _sacrificeGroup, _materialListUpgrade, _costUpgrade, _buttonUpgrade, _seedSpherePanel, _seedSphereList,
          _seedSpherePool, _selectSeedSphereEvent, _socketText, _socketInfoText, HandleWindowState, HandleClickCreate,
          HandleUpdateTab, CloseList, OnClickButtonUpgrade)
}  // namespace
