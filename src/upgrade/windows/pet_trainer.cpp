// Whoever breeds pets by recipes, and trains guardian mounts: raises them, and changes or removes their options.
#include "data/engine_extensions.h"
#include "data/item_color.h"
#include "data/language.h"
#include "items/inventory.h"
#include "net/packet_receiver.h"
#include "ui/number_input.h"
#include "ui/popup.h"
#include "ui/window.h"
#include "units/npc_manager.h"
#include "upgrade/windows/mount_row.h"
#include "upgrade/windows/recipes.h"

namespace {
const ChannelName<IntEventChannelSO> kEntrySelect{"PetTrainer/SelectEntryEvent"};

struct UIPetTrainerListItem : UIMixList {};
COMPONENT(UIPetTrainerListItem, UIMixList)

// ---- what the server offers ---------------------------------------------------------------------------------------
struct MixPetUpgradeInformation : MixCosts {  // for mounts of this id and level
  u16 Id = 0;
  u8 Level = 0;
  std::vector<u16> Results;
};
using GuardianOptionChangeData = std::map<i32, MixCosts>;  // by type of mount

MixPetUpgradeInformation readUpgrade(InPacket& p) {
  MixPetUpgradeInformation u;
  u.Id = p.GetUInt16(), u.Level = p.GetUInt8();
  u.Materials = MixMaterials::Read(p, false);
  u.Price = p.GetInt64(), u.SuccessRate = p.GetUInt8();
  u.RewardPoints = p.GetInt32(), u.RewardPointsCap = p.GetBool();
  u.Results = p.GetList(p.GetUInt8(), [](InPacket& e) { return e.GetUInt16(); });
  return u;
}
GuardianOptionChangeData readOptionCosts(InPacket& p) {
  GuardianOptionChangeData all;
  for (auto& [type, costs] : p.GetList(p.GetUInt8(), [](InPacket& e) {
         std::pair<i32, MixCosts> c{e.GetUInt8(), {}};
         const u16 material = e.GetUInt16();
         c.second.Materials.push_back({.Item = std::make_shared<Item>(material), .Amount = e.GetInt32()});
         c.second.SuccessRate = e.GetUInt8();
         c.second.RewardPoints = e.GetInt32(), c.second.RewardPointsCap = e.GetBool();
         c.second.Price = e.GetInt64();
         return c;
       }))
    all.insert_or_assign(type, std::move(costs));
  return all;
}

// ---- the window ---------------------------------------------------------------------------------------------------
struct UIPetTrainer : Component {
  Need<UIWindow> _window;
  Need<SceneObject> _spinner;
  Need<UIUpgradeResult> _result;
  Need<UIScrollRect> _entries;
  Need<IntEventChannelSO> _selectEntryEvent{kEntrySelect}, _selectMountEvent{kMountSelect};
  Need<UIRecipeSection> _create, _upgrade, _option;
  Need<UIPool> _resultPool, _mountPool;

  Need<Text> _nameText;
  Need<SceneObject> _resultListCreate, _resultListUpgrade;
  Need<UINumberInput> _amountInput;
  Need<UIItemSlot> _slotCurrent, _slotOption;
  Need<Text> _optionTitle, _optionsText;
  Need<SceneObject> _mountPanel, _mountList;

  void onCreate() override {
    _selectEntryEvent->OnEventRaised.on(this, &UIPetTrainer::HandleSelectEntry);
    _selectMountEvent->OnEventRaised.on(this, &UIPetTrainer::HandleSelectMount);
    _amountInput->onValueChanged.on(this, [this](i64) { RefreshCreate(); });
    _amountInput->onEndEdit.on(this, [this](i64) { RefreshCreate(); });
    _amountInput->onValidate.on(this, [this](bool) { RefreshCreate(); });
    for (auto* slot : {&_slotCurrent, &_slotOption})
      (*slot)->onLeftClick.on(this, [this](Ref<UIItemSlot>) { HandleSelectSlot(); });
    _slotCurrent->onRightClick.on(this, [this](Ref<UIItemSlot>) { ClearUpgrade(); });
    _slotOption->onRightClick.on(this, [this](Ref<UIItemSlot>) { ClearOption(); });
    InventoryManager::Instance()->OnUpdateItems.on(this, [this] {
      if (_window->IsOpen()) RefreshCreate(), RefreshUpgrade(), RefreshOption();
    });
    PacketReceiver::RegisterCallback(PacketCode::PET_TRAINER_OPEN, this, &UIPetTrainer::HandleOpen);
    PacketReceiver::RegisterCallback(PacketCode::PET_TRAINER_CREATE, this, &UIPetTrainer::HandleCreateResult);
    PacketReceiver::RegisterCallback(PacketCode::PET_TRAINER_UPGRADE, this, &UIPetTrainer::HandleUpgradeResult);
    PacketReceiver::RegisterCallback(PacketCode::GUARDIAN_MOUNT_OPTION_CHANGE, this,
                                     [this](InPacket& p) { HandleOptionResult(p, _guardianOptionChangeData); });
    PacketReceiver::RegisterCallback(PacketCode::GUARDIAN_MOUNT_OPTION_CHANGE_REMOVE, this,
                                     [this](InPacket& p) { HandleOptionResult(p, _guardianOptionChangeRemoveData); });
  }
  void HandleWindowState(bool shown) {
    _spinner->setActive(false);
    _result->Hide();
    CloseMounts();
    if (!shown) NpcManager::CloseInterface();
  }
  void HandleOpen(InPacket& p) {
    _window->Show();
    _mixList.clear();
    std::vector<ScrollItem> entries;
    auto add = [&](i32 id, std::string name, std::optional<Timer> ends = {}) {
      entries.push_back(std::make_shared<RecipeEntry>(id, std::move(name), ends));
    };
    for (auto& recipe : p.GetList(p.GetUInt8(), [](InPacket& e) { return MixInformation::Read(e, MixInformation::PetTrainer); }))
      if (const u16 id = recipe.Id; _mixList.try_emplace(id, std::move(recipe)).second)
        add(id, _mixList[id].Name, _mixList[id].Ends);
    _mixPetUpgradeInformations = p.GetList(p.GetUInt8(), readUpgrade);
    _guardianOptionChangeData = readOptionCosts(p);
    _guardianOptionChangeRemoveData = readOptionCosts(p);
    if (!_mixPetUpgradeInformations.empty()) add(kUpgrade, TextManager::GetText(1928));
    if (!_guardianOptionChangeData.empty()) add(kChange, TextManager::GetText(1947));
    if (!_guardianOptionChangeRemoveData.empty()) add(kRemove, TextManager::GetText(1951));
    const i32 first = entries.empty() ? 0 : static_cast<RecipeEntry&>(*entries.front()).Id;
    _entries->SetItems(std::move(entries));
    _mixId = kNone;
    HandleSelectEntry(first);
  }
  void HandleSelectEntry(i32 id) {
    RecipeEntry::Choose(*_entries, id);
    _sectionId = id;
    _create->object->setActive(id > 0);
    _upgrade->object->setActive(id == kUpgrade);
    _option->object->setActive(id == kChange || id == kRemove);
    _result->Hide();
    CloseMounts();
    ClearUpgrade();
    ClearOption();
    if (id > 0) return SelectRecipe(id);
    _optionTitle->setId(id == kRemove ? 1951 : 1947);
    _option->SetButtonText(id == kRemove ? 201502 : 202435);
  }

  // ---- breeding
  void SelectRecipe(i32 id) {
    auto at = _mixList.find(u16(id));
    if (at == _mixList.end()) return;
    const MixInformation& recipe = at->second;
    _mixId = recipe.Id;
    _nameText->set(recipe.Name);
    _create->Show(recipe);
    _resultPool->AddAll(_resultListCreate.get());
    for (auto& result : recipe.Results) AddResult(_resultListCreate.get(), result.Item);
    const i64 most = std::max<i64>(recipe.MaxAmount, 1);
    _amountInput->SetRange(1, most);
    _amountInput->object->setActive(most > 1);
    _amountInput->SetValue(1, false, false);
    RefreshCreate();
  }
  void RefreshCreate() {
    auto at = _mixList.find(_mixId);
    _create->Refresh(_amountInput->Value());
    _create->SetButton(at != _mixList.end() && !at->second.IsOver() && at->second.TotalSuccessRate() > 0 &&
                       _amountInput->Value() > 0 && _amountInput->IsValid());
  }
  void HandleClickCreate() {
    auto at = _mixList.find(_mixId);
    if (!_window->IsOpen() || at == _mixList.end() || at->second.IsOver()) return RefreshCreate();
    Send(OutPacket(PacketCode::PET_TRAINER_CREATE).AddUInt16(_mixId).AddUInt16(u16(_amountInput->Value())));
  }
  void HandleCreateResult(InPacket& p) {
    const u8 code = p.GetUInt8();
    _spinner->setActive(false);
    if (code > kFailure) return Refuse(code);
    _result->Hide();
    if (code == kFailure) {
      SelectRecipe(_mixId);
      return _result->SetFail();
    }
    const bool isAtMaximum = ReadMade(p);
    for (auto& [id, recipe] : _mixList) recipe.RewardPointsCap = isAtMaximum;
    _create->SetRewardPointsCap(isAtMaximum);
    RefreshCreate();
    _result->SetSuccess();
  }

  // ---- the mounts of the bag
  void HandleSelectSlot() {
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
  void CloseMounts() { _mountPanel->setActive(false); }
  void HandleSelectMount(i32 slot) {
    const ChosenItem mount(StorageType::Inventory, slot);
    if (!mount) return;
    if (_sectionId == kUpgrade) {
      if (!ShowUpgrade(mount)) return;
    } else if (_sectionId == kChange || _sectionId == kRemove) {
      _optionMount = mount;
      mount.OnChange(this, &UIPetTrainer::ClearGuardianOptionChangeData);
      ClearGuardianOptionChangeData();
    }
    CloseMounts();
  }

  // ---- raising a mount
  bool ShowUpgrade(const ChosenItem& mount) {
    ClearUpgrade();
    _upgradeMount = mount;
    mount.OnChange(this, [this] {
      if (_upgradeMount && FindUpgrade(*_upgradeMount.GetItem())) Assign(*_slotCurrent, _upgradeMount);
      else ClearUpgrade();
    });
    Assign(*_slotCurrent, mount);
    const Item& item = *mount.GetItem();
    const auto* upgrade = FindUpgrade(item);
    if (!upgrade) return false;
    _upgrade->Show(*upgrade);
    for (u16 id : upgrade->Results) {
      auto result = std::make_shared<Item>(id);
      if (auto* info = result->GetItemInfo()) result->durability = info->IsStackable() ? 1 : info->Durability;
      result->UndrawnOptions |= Item::GUARDIAN_MOUNT;
      const bool hasElite = item.GuardianMountEliteOption != GuardianMount::kNoElite;
      result->GuardianMountEliteOption = hasElite ? GuardianMount::kAnyElite : GuardianMount::kNoElite;
      result->Convert();
      AddResult(_resultListUpgrade.get(), std::move(result));
    }
    RefreshUpgrade();
    return true;
  }
  void RefreshUpgrade() {
    auto mount = _upgradeMount.GetItem();
    const auto* upgrade = mount ? FindUpgrade(*mount) : nullptr;
    _upgrade->Refresh(1);
    _upgrade->SetButton(upgrade && upgrade->SuccessRate);
  }
  void ClearUpgrade() {
    _upgradeMount = {};
    _slotCurrent->Unassign();
    _resultPool->AddAll(_resultListUpgrade.get());
    _upgrade->Show({});
    RefreshUpgrade();
  }
  void HandleClickUpgrade() {
    UIPopUpManager::Show({.TypePopUp = PopUpData::FULL,
                          .Title = 1332,
                          .Content = 2234,
                          .OnAccept =
                              [this, mount = _upgradeMount] {
                                if (_window->IsOpen() && mount.Check())
                                  Send(OutPacket(PacketCode::PET_TRAINER_UPGRADE).AddUInt8(u8(mount.Slot())));
                              },
                          .Source = Ref<SceneObject>(object)});
  }
  void HandleUpgradeResult(InPacket& p) {
    const u8 slot = p.GetUInt8(), code = p.GetUInt8();
    _spinner->setActive(false);
    InventoryManager::Instance()->SetBusy(slot, false);
    if (code > kFailure) return Refuse(code);
    _result->Hide();
    if (code == kSuccess) {
      const bool isAtMaximum = ReadMade(p);
      for (auto& upgrade : _mixPetUpgradeInformations) upgrade.RewardPointsCap = isAtMaximum;
    }
    ClearUpgrade();
    code == kSuccess ? _result->SetSuccess() : _result->SetFail();
  }

  // ---- its options
  void ClearGuardianOptionChangeData() {  // draws them anew; the mount may have gone
    const SharedItem mount = _optionMount.GetItem();
    const MixCosts* costs = mount ? FindOptionCosts(*mount) : nullptr;
    if (mount) Assign(*_slotOption, _optionMount);
    else _slotOption->Unassign();
    _option->Show(costs ? *costs : MixCosts());
    GuardianMount::Lines lines;
    if (mount) {
      GuardianMount::AddChanges(lines, *mount);
      if (!lines.empty()) {
        if (mount->GuardianMountOptionChangeCount >= mount->GuardianMountOptionChangeCountMax)
          lines.push_back(EngineExtensions::SetColorID(TextManager::GetText(1949), ItemColorType::LOW_LEVEL));
        lines.emplace_back();
      }
      GuardianMount::AddOptions(lines, *mount);
    }
    _optionsText->set(GuardianMount::Join(lines));
    RefreshOption();
  }
  void RefreshOption() {
    auto mount = _optionMount.GetItem();
    _option->Refresh(1);
    const MixCosts* costs = mount && IsFitting(*mount) ? FindOptionCosts(*mount) : nullptr;
    _option->SetButton(costs && costs->SuccessRate);
  }
  void ClearOption() {
    _optionMount = {};
    ClearGuardianOptionChangeData();
  }
  void HandleClickOption() {
    if (!_window->IsOpen() || !_optionMount.Check()) return;
    Send(_optionMount.Write(OutPacket(_sectionId == kRemove ? PacketCode::GUARDIAN_MOUNT_OPTION_CHANGE_REMOVE
                                                            : PacketCode::GUARDIAN_MOUNT_OPTION_CHANGE)));
  }
  void HandleOptionResult(InPacket& p, GuardianOptionChangeData& costs) {
    const u8 storage = p.GetUInt8(), slot = p.GetUInt8(), code = p.GetUInt8();
    _spinner->setActive(false);
    StorageManager::SetBusy(storage, slot, false);
    if (code > kFailure) {
      constexpr i32 kRefusals[] = {0, 0, 586, 587, 0, 589, 590, 599, 1307};
      if (code < std::size(kRefusals) && kRefusals[code]) UIPopUpManager::Show(kTitle, kRefusals[code]);
      return;
    }
    if (code == kSuccess) {
      const bool isAtMaximum = p.GetBool();
      for (auto& [type, c] : costs) c.RewardPointsCap = isAtMaximum;
    }
    ClearGuardianOptionChangeData();
    _result->Hide();
    code == kSuccess ? _result->SetSuccess() : _result->SetFail();
  }

 private:
  enum Section : i32 { kRemove = -3, kChange, kUpgrade };  // above 0: a recipe
  enum Code : u8 { kSuccess, kFailure };
  static constexpr i32 kTitle = 1927;
  static constexpr u16 kNone = 0xFFFF;

  void Send(const OutPacket& request) {
    _spinner->setActive(true);
    request.Send();
  }
  bool ReadMade(InPacket& p) {  // whether the player can hold no more reward points
    _result->AddItems(p, p.GetUInt16());
    return p.GetBool();
  }
  static void Refuse(u8 code) {
    constexpr u8 kLastText = 10, kUnnamed = 11;
    if (code <= kLastText) UIPopUpManager::Show(kTitle, 841 + code);
    else if (code == kUnnamed) UIPopUpManager::Show(kTitle, "");
  }
  void AddResult(SceneObject* list, SharedItem item) {
    if (auto* row = _resultPool->Get<UIMixResultItem>(list)) row->SetData(std::move(item), true);
  }
  static void Assign(UIItemSlot& cell, const ChosenItem& mount) {
    cell.Assign(mount.GetItemCopy());
    cell.m_ID = cell.RealSlot = mount.Slot();
  }
  const MixPetUpgradeInformation* FindUpgrade(const Item& mount) const {
    for (auto& u : _mixPetUpgradeInformations)
      if (u.Id == mount.Id && u.Level == mount.level) return &u;
    return nullptr;
  }
  const MixCosts* FindOptionCosts(const Item& mount) const {
    auto& all = _sectionId == kChange ? _guardianOptionChangeData : _guardianOptionChangeRemoveData;
    auto at = all.find(GuardianMount::GetType(mount));
    return at == all.end() ? nullptr : &at->second;
  }
  bool IsFitting(const Item& item) const {  // for what is chosen in the list
    if (!GuardianMount::Is(item)) return false;
    const i32 changes = item.GuardianMountOptionChangeCount;
    switch (_sectionId) {
      case kUpgrade: return FindUpgrade(item);
      case kChange: return changes < item.GuardianMountOptionChangeCountMax && FindOptionCosts(item);
      case kRemove: return changes > 0 && FindOptionCosts(item);
      default: return false;
    }
  }

  std::map<u16, MixInformation> _mixList;
  u16 _mixId = kNone;
  i32 _sectionId = 0;
  std::vector<MixPetUpgradeInformation> _mixPetUpgradeInformations;
  GuardianOptionChangeData _guardianOptionChangeData, _guardianOptionChangeRemoveData;
  ChosenItem _upgradeMount, _optionMount;
};
COMPONENT(UIPetTrainer, Component, _window, _spinner, _result, _entries, _selectEntryEvent, _selectMountEvent, _create, _upgrade,
          _option, _resultPool, _mountPool, _nameText, _resultListCreate, _resultListUpgrade, _amountInput, _slotCurrent,
          _slotOption, _optionTitle, _optionsText, _mountPanel, _mountList, HandleWindowState, HandleClickCreate, CloseMounts,
          HandleClickUpgrade, HandleClickOption)
}  // namespace
