#include "data/engine_extensions.h"
#include "data/item_color.h"
#include "data/language.h"
#include "upgrade/windows/mount_row.h"
#include "upgrade/windows/pet_trainer.h"

COMPONENT(UIMountOptions, Component, _trainer, _option, _slotOption, _optionTitle, _optionsText, HandleClickOption)

namespace {
constexpr PacketCode kCodes[] = {PacketCode::GUARDIAN_MOUNT_OPTION_CHANGE, PacketCode::GUARDIAN_MOUNT_OPTION_CHANGE_REMOVE};
}

void UIMountOptions::onCreate() {
  _slotOption->onLeftClick.on(this, [this](Ref<UIItemSlot>) { _trainer->HandleSelectSlot(); });
  _slotOption->onRightClick.on(this, [this](Ref<UIItemSlot>) { Assign({}); });
  for (Way way : {Change, Remove}) {
    _request[way].Listen(kCodes[way], [this, way](InPacket& p) { HandleResult(way, p); });
    _request[way].Shows(*_trainer->_spinner);
    _request[way].Locks(*_option->_button);
  }
}
void UIMountOptions::Read(InPacket& p) {
  for (auto& all : _guardianOptionChangeData) {
    all.clear();
    for (auto& [type, costs] : p.GetList(p.GetUInt8(), [](InPacket& e) {
           std::pair<i32, MixCosts> entry{e.GetUInt8(), {}};
           MixCosts& c = entry.second;
           const u16 material = e.GetUInt16();
           c.Materials.push_back({.Item = std::make_shared<Item>(material), .Amount = e.GetInt32()});
           c.SuccessRate = e.GetUInt8();
           c.RewardPoints = e.GetInt32(), c.RewardPointsCap = e.GetBool();
           c.Price = e.GetInt64();
           return entry;
         }))
      all.insert_or_assign(type, std::move(costs));
  }
}
const MixCosts* UIMountOptions::FindCosts(const Item& mount) const {
  auto at = _guardianOptionChangeData[_way].find(GuardianMount::GetType(mount));
  return at == _guardianOptionChangeData[_way].end() ? nullptr : &at->second;
}
bool UIMountOptions::IsFitting(const Item& mount) const {
  const i32 changes = mount.GuardianMountOptionChangeCount;
  return GuardianMount::Is(mount) && FindCosts(mount) &&
         (_way == Remove ? changes > 0 : changes < mount.GuardianMountOptionChangeCountMax);
}

void UIMountOptions::Show(std::optional<Way> way) {
  _option->object->setActive(way.has_value());
  if (way) {
    _way = *way;
    _optionTitle->setId(_way == Remove ? 1951 : 1947);
    _option->SetButtonText(_way == Remove ? 201502 : 202435);
  }
  Assign({});
}
void UIMountOptions::Assign(const ChosenItem& mount) {
  _mount = mount;
  mount.OnChange(this, &UIMountOptions::ClearGuardianOptionChangeData);
  ClearGuardianOptionChangeData();
}
void UIMountOptions::ClearGuardianOptionChangeData() {
  const SharedItem mount = _mount.GetItem();
  const MixCosts* costs = mount ? FindCosts(*mount) : nullptr;
  if (mount) UIPetTrainer::Put(*_slotOption, _mount);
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
  Refresh();
}
void UIMountOptions::Refresh() {
  auto mount = _mount.GetItem();
  _option->Refresh(1);
  const MixCosts* costs = mount && IsFitting(*mount) ? FindCosts(*mount) : nullptr;
  _option->SetButton(costs && costs->SuccessRate);
}

void UIMountOptions::HandleClickOption() {
  if (_trainer->IsOpen() && _mount.Check()) _request[_way].Send(_mount.Write(OutPacket(kCodes[_way])));
}
void UIMountOptions::HandleResult(Way way, InPacket& p) {
  const u8 storage = p.GetUInt8(), slot = p.GetUInt8(), code = p.GetUInt8();
  StorageManager::SetBusy(storage, slot, false);
  constexpr ResultText kRefusals[] = {{2, 586}, {3, 587}, {5, 589}, {6, 590}, {7, 599}, {8, 1307}};
  if (code > UIPetTrainer::kFailure) return ShowResult(code, p, UIPetTrainer::kTitle, kRefusals);
  if (code == UIPetTrainer::kSuccess) {
    const bool isAtMaximum = p.GetBool();
    for (auto& [type, costs] : _guardianOptionChangeData[way]) costs.RewardPointsCap = isAtMaximum;
  }
  ClearGuardianOptionChangeData();
  _trainer->_result->Hide();
  _trainer->SetResult(code == UIPetTrainer::kSuccess);
}
