#include "data/database.h"
#include "data/my_util.h"
#include "items/inventory.h"
#include "ui/popup.h"
#include "upgrade/windows/item_upgrade.h"

using Tab = UIItemUpgradeTab;

void UIItemUpgrade::RegisterAnswers() {
  for (i32 tab = 0; tab < Tab::Count; ++tab) {
    if (tab == Tab::SEED || tab == Tab::QUELT) continue;
    const auto& kind = UpgradeKind::Of(tab);
    if (tab != Tab::HARMONY_BONUS)
      Requirements.Listen(kind.Requirements, [this, tab](InPacket& p) { HandleRequirements(tab, p); });
    Upgrading.Listen(kind.Action, [this, tab](InPacket& p) { HandleResult(tab, p); });
  }
  Upgrading.Listen(PacketCode::HARMONY_ENHANCED_REMOVE, [this](InPacket& p) { HandleResult(Tab::HARMONY, p); });
  Upgrading.Locks(*_upgradeButton);
  for (auto* request : {&Requirements, &Upgrading}) {
    request->Shows(*_informationSpinner);
    request->OnWait = [this](bool) { UpdateButtonState(); };
  }
}

// ---- what it costs ------------------------------------------------------------------------------------------------
void UIItemUpgrade::RequestRequirements() {
  if (_currentId == Tab::None || !IsUpgradeAvailable()) return;
  OutPacket request = _item.Write(OutPacket(UpgradeKind::Of(_currentId).Requirements));
  if (_currentId == Tab::HARMONY) request.AddUInt8(RemovesHarmony() ? 0 : 255);
  if (_currentId == Tab::HARMONY_BONUS) request.AddUInt8(_harmonyBonusLow->isOn ? 1 : 2);
  AskForCosts(request);
  if (_currentId == Tab::SEED) Requirements.Free();  // a socket is chosen first
}
void UIItemUpgrade::AskForCosts(const OutPacket& request) {
  SetCosts({});
  Requirements.Ask(request);
}
void UIItemUpgrade::HandleRequirements(i32 tab, InPacket& p) {
  const bool isHarmony = tab == Tab::HARMONY && _currentId == Tab::HARMONY_BONUS;
  if (!_window->IsOpen() || (tab != _currentId && !isHarmony)) return;  // the player has turned to another tab
  if (Requirements.IsOutdated()) return;                                // or chosen another item
  if (tab == Tab::UPGRADE) {
    auto next = std::make_shared<Item>(Item::ConvertFromPacket(p));
    if (_slotCurrent->IsAssigned())
      if (auto* sealed = DatabaseManager::GetItemSealedMastery(_slotCurrent->GetItem()->Id))
        next->UpgradeType = sealed->UpgradeType;
    _available = _slotCurrent->IsAssigned() && _slotNext->Assign(std::move(next));
    ShowChange();
  }
  SetCosts(UpgradeKind::Of(tab).Read(p));
  if (tab == Tab::HARMONY) UpdateSlot(true);
  if (tab == Tab::SOCKET_EXPANSION && _slotCurrent->IsAssigned()) {
    LoadStars(_costs.MaxLevel);
    UpdateStars(ItemUpgrade::GetStars(tab, *_slotCurrent->GetItem()));
  }
}
void UIItemUpgrade::SetCosts(UpgradeCosts costs) {
  RemoveMaterials();
  _costs = std::move(costs);
  std::erase_if(_costs.Materials, [](auto& m) { return m.Amount < 1; });
  for (auto& material : _costs.Materials) {
    auto* row = _materialPool->Get<UIItemSlot>(_materialPanel.get());
    if (!row) break;
    row->onLeftClick.body().signal = {};
    row->onLeftClick.on(this, &UIItemUpgrade::HandleClick);
    row->Assign(std::make_shared<Item>(material.Id));
    _materials.emplace_back(row);
  }
  UpdateMaterials();
  _cost->SetPrice(_costs.Price);
  UpdateSuccessRateText();
  _cost->SetRewardPoints(_costs.RewardPoints, _costs.RewardPointsCap);
  UpdateButtonState();
}
void UIItemUpgrade::RemoveMaterials() {
  _materialPool->AddAll(_materialPanel.get());
  _materials.clear();
}
void UIItemUpgrade::UpdateMaterials() {
  for (size_t i = 0; i < _materials.size(); ++i)
    _materials[i]->UpdateMaterial(_costs.Materials[i].Id, _costs.Materials[i].Amount);
}
void UIItemUpgrade::UpdateSuccessRateText() {
  const bool luck = _currentId == Tab::LEVEL && _talismanOfLuck->IsOn();
  _cost->SetSuccessRate(_costs.SuccessRate + (luck ? UITalisman::kLuckBonus : 0));
}
void UIItemUpgrade::UpdateButtonState() {
  auto owned = [](const UpgradeMaterial& m) { return InventoryManager::Instance()->GetItemAmount(m.Id) >= m.Amount; };
  _upgradeButton->setInteractable(
      !Requirements.IsWaiting() && !_item.IsBusy() && _costs.SuccessRate && UIUpgradeCost::IsAffordable(_costs.Price) &&
      std::all_of(_costs.Materials.begin(), _costs.Materials.end(), owned) && IsUpgradeAvailable() && _available);
}

// ---- the upgrade --------------------------------------------------------------------------------------------------
void UIItemUpgrade::HandleClickUpgrade() {
  auto item = GetItem();
  if (!item || item->IsBusy || !IsUpgradeAvailable() || !_costs.SuccessRate) return;
  if (_currentId == Tab::LEVEL && _costs.Warning && !_talismanOfAssembly->IsOn())
    return _agreePanel->Ask(TextManager::GetText(202415), [this] { Upgrade(); });
  if (_currentId == Tab::HARMONY && item->harmony) {
    auto* row = DatabaseManager::GetItemHarmony(item->GetHarmonyType(), item->GetHarmonyID());
    const std::string option = row ? formatted(LanguageManager::GetText(LanguageFile::ItemHarmonyToolTip, row->UniqueId),
                                               row->Value[item->GetHarmonyLevel()])
                                   : "";
    return _agreePanel->Ask(MyUtil::BuildString(1963, ItemColorType::GetColorString(ItemColorType::LEVEL), option),
                            [this] { Upgrade(); });
  }
  Upgrade();
}
void UIItemUpgrade::Upgrade() {
  auto item = GetItem();
  if (!item || item->IsBusy || !IsUpgradeAvailable()) return;
  if (_currentId == Tab::SEED && !_seeds->Check()) return;
  const OutPacket action = GetAction();
  const i32 question = ItemUpgrade::GetQuestion(_currentId, *item, RemovesHarmony());
  if (_currentId == Tab::UPGRADE && _costs.Warning)
    Ask({.TypePopUp = PopUpData::CHECKBOX, .Title = 539, .Content = 2768}, action);
  else if (question) Ask({.TypePopUp = PopUpData::FULL, .Title = 1348, .Content = question}, action);
  else Send(action);
}
OutPacket UIItemUpgrade::GetAction() const {
  if (_currentId == Tab::SEED) return _seeds->GetAction(_item);
  const bool removesHarmony = _currentId == Tab::HARMONY && RemovesHarmony();
  OutPacket action =
      _item.Write(OutPacket(removesHarmony ? PacketCode::HARMONY_ENHANCED_REMOVE : UpgradeKind::Of(_currentId).Action));
  if (_currentId == Tab::LEVEL) action.AddBool(_talismanOfLuck->IsOn()).AddBool(_talismanOfAssembly->IsOn());
  if (_currentId == Tab::HARMONY_BONUS) action.AddBool(_harmonyBonusHigh->isOn);
  return action;
}
void UIItemUpgrade::Ask(PopUpData question, const OutPacket& action) {  // meanwhile the item stays where it is
  question.Title.About = _item.Name();
  question.Source = Ref<SceneObject>(object);
  question.While = Unchanged([this] { return std::tuple(_item, _currentId, RemovesHarmony()); });
  question.Holds = [self = Ref(this), item = _item](bool on) {
    item.SetBusy(on);
    if (!self) return;
    self->_upgradeButton->object->get<UIBusy>()->Show(on);
    self->UpdateButtonState();
  };
  question.OnAccept = [this, action] { Send(action); };
  UIPopUpManager::Show(std::move(question));
}
void UIItemUpgrade::Send(const OutPacket& action) {
  if (!Upgrading.Send(action)) return;
  _item.SetBusy(true);
  UpdateButtonState();
}

void UIItemUpgrade::HandleResult(i32 tab, InPacket& p) {
  const auto& kind = UpgradeKind::Of(tab);
  std::array<u8, 3> head;
  for (u8& field : head) field = p.GetUInt8();
  const bool codeFirst = kind.Order == UpgradeKind::CodeFirst;
  const u8 code = head[codeFirst ? 0 : 2], storage = head[codeFirst ? 1 : 0], slot = head[codeFirst ? 2 : 1];
  Conclude(tab, code, storage, slot);
}
void UIItemUpgrade::Conclude(i32 tab, u8 code, u8 storage, u8 slot) {
  enum Code : u8 { Success, Failure };
  if (code == Success) StorageManager::EndUpgrade(storage, slot);
  else StorageManager::SetBusy(storage, slot, false);
  if (code == Success || code == Failure) {
    const bool isShown = _window->IsOpen() && _item.Is(storage, slot);
    UpdateContent(false, code == Success || tab != Tab::LEVEL, true);
    if (isShown) SetResult(code == Success);
  } else if (auto* refusal = FindResult(code, UpgradeKind::Of(tab).Refusals)) {
    UIPopUpManager::Show(UpgradeKind::Of(tab).Title, refusal->text);
  }
  UpdateButtonState();
}
