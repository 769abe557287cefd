// All that a player can do with an item of the bag, or with one that is worn. The server decides what comes of it.
#include "app/audio_manager.h"
#include "app/feature_manager.h"
#include "character/user_manager.h"
#include "data/item_color.h"
#include "data/my_util.h"
#include "items/chosen_item.h"
#include "items/inventory.h"
#include "items/item_packets.h"
#include "items/open_shop.h"
#include "items/wardrobe.h"
#include "items/windows/amount_box.h"
#include "items/windows/common_item_info.h"
#include "items/windows/disassemble_material.h"
#include "net/packet_receiver.h"
#include "net/sender.h"
#include "ui/popup.h"
#include "ui/request.h"
#include "ui/result_texts.h"
#include "upgrade/fyrl_manager.h"

namespace {
enum Action : i32 {
  EQUIP,
  UNEQUIP,
  UPGRADE,
  REPAIR,
  SPLIT,
  USE,
  SELL,
  DROP,
  RESTORE,
  PENTAGRAM,
  DISASSEMBLE,
  MULTIUSE,
  TAKE_ALONG
};
constexpr i32 DESTROY = 0;  // of the left buttons

bool isSellable(const Item& item) {
  if (!UIWindow::IsWindowOpen(WindowId::Vendor) || item.HasChainedId(ItemChainedFlag::SELL)) return false;
  const u8 type = the<OpenShop>().Type;
  return type <= 1 && item.HasChainedId(ItemChainedFlag::RETURN_NPC) == (type == 1);
}

struct UIItemInfo : UICommonItemInfo {
  Need<StringEventChannelSO> _playClipEvent{kPlayClip};
  Need<ItemEventChannelSO> _itemSellEvent{kItemSell}, _itemUpgradeEvent{kItemUpgrade}, _itemPentagramEvent{kItemPentagram},
      _disassembleSelectItemEvent{kDisassembleSelectItem};
  Need<SceneObject> _repairWindow, _restoreWindow, _disassembleWindow, _disassembleMaterialContent;
  Need<Text> _repairAmountText, _disassembleSuccessRateText, _disassembleMaterialNameText;
  Need<InputField> _repairAmountInput;
  Need<UIAmountBox> _splitWindow, _multiUseWindow;
  Need<UIPool> _disasembleMaterialTemplatePool;

  void onCreate() override {
    UICommonItemInfo::onCreate();
    Follow(*InventoryManager::Instance(), StorageType::Inventory);
    Follow(*WardrobeManager::Instance(), StorageType::Wardrobe);
    _repairAmountInput->onValueChanged.on(this, [this](std::string s) { HandleRepairInputValueChanged(s); });
    _disassembleSelectItemEvent->OnEventRaised.on(this, &UIItemInfo::HandleDisassembleSelectItem);
    the<UserManager>().OnRepair.on(this, [this] { _repair.Free(); });
    _repair.Locks(*_buttons[REPAIR]);
    PacketReceiver::RegisterCallback(PacketCode::ITEM_DISASSEMBLE, this, &UIItemInfo::HandleItemDisassemble);
    PacketReceiver::RegisterCallback(PacketCode::ITEM_DESTROY, this, [](InPacket& p) {
      const u8 storage = p.GetUInt8(), slot = p.GetUInt8();
      StorageManager::EndRequest(storage, slot);
    });
  }
  void HandleDisplay(Ref<UIItemSlot> picked) override {  // the boxes were about the item before
    CloseBoxes();
    _shown = picked ? ChosenItem(picked->m_SlotGroup, picked->RealSlot) : ChosenItem();
    _shown.OnChange(this, [this] {
      if (!_shown) _window->Hide();
    });
    UICommonItemInfo::HandleDisplay(picked);
  }
  void CloseBoxes() {
    for (auto* box : {&_repairWindow, &_restoreWindow, &_disassembleWindow}) (*box)->setActive(false);
    _splitWindow->Close();
    _multiUseWindow->Close();
  }

  // ---- which buttons there are
  void Display(UIItemSlot& slot) override {
    const bool isInBag = slot.m_SlotGroup == StorageType::Inventory;
    auto* info = slot.IsAssigned() ? slot.GetItem()->GetItemInfo() : nullptr;
    if (!info || (!isInBag && slot.m_SlotGroup != StorageType::Wardrobe)) return;
    const Item& item = *slot.GetItem();
    auto can = [&](u32 flag) { return item.HasChainedId(flag); };
    const bool isBroken = item.GetRemainTimer(ItemTimer::BROKEN) >= 1;
    const std::pair<Action, bool> actions[] = {
        {TAKE_ALONG, isInBag && FyrlManager::PlaceFor(item.Id) >= 0},
        {EQUIP, isInBag && info->Slot != -1},
        {UNEQUIP, !isInBag},
        {UPGRADE, can(ItemChainedFlag::UPGRADE_AVAILABLE)},
        {REPAIR, can(ItemChainedFlag::REPAIR)},
        {SPLIT, isInBag && info->IsStackable() && item.durability >= 2},
        {USE, isInBag && can(ItemChainedFlag::USABLE)},
        {SELL, isSellable(item)},
        {DROP, isInBag && can(ItemChainedFlag::DROP)},
        {RESTORE, isBroken},
        {PENTAGRAM, info->Kind2 == ItemKind2::PENTAGRAM && !FeatureManager::IsFeatureDisabled(i32(FeatureId::Elemental))},
        {DISASSEMBLE, isInBag && can(ItemChainedFlag::DISASSEMBLE)},
        {MULTIUSE, isInBag && can(ItemChainedFlag::MULTIUSE)},
    };
    for (auto [action, possible] : actions)
      if (possible) EnableButton(action);
    if (isInBag && can(ItemChainedFlag::DESTROY)) EnableLeftButton(DESTROY);
    if (!can(ItemChainedFlag::REPAIR)) _repairWindow->setActive(false);
    if (!isBroken) _restoreWindow->setActive(false);
  }
  void HandleUpdateItem(i32 slot, const SharedItem& item) override {
    UICommonItemInfo::HandleUpdateItem(slot, item);
    const i32 pile = _slot->GetItem()->durability;
    _splitWindow->Adjust(pile - 1);
    _multiUseWindow->Adjust(pile);
  }

  // ---- at once
  void HandleClickEquip() {
    if (!IsAllowed(StorageType::Inventory)) return;
    if (WardrobeManager::Instance()->PutOn(StorageType::Inventory, _slot->RealSlot)) _window->Hide();
  }
  void HandleClickTakeAlong() {
    if (IsAllowed(StorageType::Inventory) && FyrlManager::TakeAlong(_slot->RealSlot)) _window->Hide();
  }
  void HandleClickUnequip() {
    if (!IsAllowed(StorageType::Wardrobe)) return;
    if (UserManager::StorageItemMove(StorageType::Wardrobe, _slot->RealSlot, StorageType::Inventory)) _window->Hide();
  }
  void HandleClickUpgrade() {
    if (IsAllowed()) _itemUpgradeEvent->RaiseEvent(_slot);
  }
  void HandleClickPentagram() {
    if (IsAllowed()) _itemPentagramEvent->RaiseEvent(_slot);
  }
  void HandleClickUse() {
    if (IsAllowed(StorageType::Inventory)) UserManager::ItemUse(_slot->RealSlot);
  }
  void HandleClickSell() {
    if (!IsAllowed()) return;
    _itemSellEvent->RaiseEvent(_slot);
    _window->Hide();
  }
  void HandleClickDrop() {
    if (!IsAllowed(StorageType::Inventory)) return;
    UserManager::ItemDrop(_slot->RealSlot);
    _window->Hide();
  }
  void HandleClickDestroy() {
    if (!IsAllowed()) return;
    Ask(PopUpData::CHECKBOX, 1395, 2443, [this](const ChosenItem& item) {
      Request(item, PacketCode::ITEM_DESTROY).Send();
      _window->Hide();
    });
  }

  // ---- repairing: what is not paid in gold can be repaired in part
  void HandleClickRepair() {
    if (!IsAllowed() || !_slot->IsAssigned()) return;
    const Item& item = *_slot->GetItem();
    if (item.RepairCurrency == CURRENCY_TYPE::ZEN || item.Id != Item::kPickaxe) return SendRepair(0);
    _repairWindow->setActive(true);
    _repairAmountText->set(
        MyUtil::BuildString(1529, item.RepairPrice, LanguageManager::GetText(LanguageFile::ItemName, item.RepairCurrency)));
    _repairAmountInput->set("");
  }
  void HandleRepairInputValueChanged(const std::string& typed) {
    i64 amount;
    if (typed.empty() || !_slot->IsAssigned()) return;
    if (!parse(typed, amount)) return _repairAmountInput->set("");
    _repairAmountInput->set(str(std::max<i64>(std::min(amount, _slot->GetItem()->RepairPrice), 1)));
  }
  void HandleClickRepairContinue() {
    if (_slot->IsBusy() || !_shown.Check()) return;
    if (i64 amount; parse(_repairAmountInput->text, amount)) SendRepair(amount);
    _repairWindow->setActive(false);
  }

  // ---- piles
  void HandleClickSplit() {
    if (IsAllowed(StorageType::Inventory) && Pile() >= 2) _splitWindow->Open(Pile() - 1);
  }
  void HandleClickSplitContinue() {
    auto amount = _splitWindow->Amount();
    if (_slot->IsBusy() || !amount || *amount >= Pile() || !_shown.Check()) return;
    _shown.SetBusy(true);
    Sender::SendItemSplit(_slot->m_SlotGroup, u8(_slot->RealSlot), u16(*amount));
    _splitWindow->Rest();
  }
  void HandleClickMultiUse() {
    if (IsAllowed(StorageType::Inventory) && Pile() >= 1) _multiUseWindow->Open(Pile());
  }
  void HandleClickMultiUseContinue() {
    auto amount = _multiUseWindow->Amount();
    if (_slot->IsBusy() || !amount || *amount > Pile() || !_shown.Check()) return;
    _shown.SetBusy(true);
    Sender::SendMultiUse(_slot->m_SlotGroup, u8(_slot->RealSlot), u16(*amount));
    _multiUseWindow->Close();
  }

  // ---- broken items
  void HandleClickRestore() { _restoreWindow->setActive(true); }
  void HandleClickRestoreContinue() {
    if (_slot->IsBusy() || !_shown.Check()) return;
    Request(_shown, PacketCode::BROKEN_ITEM_RESTORE).Send();
    _restoreWindow->setActive(false);
  }

  // ---- taking apart: first the server tells what may come of it
  enum Step : u8 { PREVIEW, RESULT };
  void HandleClickDisassemble() {
    if (!IsAllowed(StorageType::Inventory)) return;
    OutPacket(PacketCode::ITEM_DISASSEMBLE).AddUInt8(_slot->m_SlotGroup).AddUInt8(u8(_slot->RealSlot)).AddUInt8(PREVIEW).Send();
    RemoveMaterials();
    _disassembleWindow->setActive(true);
  }
  void HandleClickDisassembleAccept() {
    Ask(PopUpData::FULL, 0, 1420, [this](const ChosenItem& item) {
      Request(item, PacketCode::ITEM_DISASSEMBLE).AddUInt8(RESULT).Send();
      _disassembleWindow->setActive(false);
    });
  }
  void HandleItemDisassemble(InPacket& p) {
    constexpr u8 SUCCESS = 0;
    constexpr ResultText refusals[] = {{1, 1421}, {2, 855},  {3, 856}, {4, 857},
                                       {5, 858},  {6, 1422}, {7, 870}, {8, 0, ResultText::Locked}};
    const u8 storage = p.GetUInt8(), slot = p.GetUInt8(), step = p.GetUInt8(), code = p.GetUInt8();
    if (step == RESULT) StorageManager::EndRequest(storage, slot);
    if (code != SUCCESS) return ShowResult(code, p, kItemTitle, refusals);
    if (step == RESULT) return AudioManager::PlayClip(p.GetBool() ? "MixSuccess" : "MixFail02");
    if (step != PREVIEW || _slot->m_SlotGroup != storage || _slot->RealSlot != slot) return;
    RemoveMaterials();
    _disassembleSuccessRateText->set(MyUtil::BuildString(1424, p.GetUInt8()));
    while (!p.IsEmpty()) {
      auto* row = _disasembleMaterialTemplatePool->Get<UIDisassembleMaterial>(_disassembleMaterialContent.get());
      if (!row) break;
      const u16 id = p.GetUInt16();
      const i32 least = p.GetInt32(), most = p.GetInt32();
      row->SetItem(id, least, most);
      if (_disassembleMaterialNameText->text.empty()) _disassembleMaterialNameText->set(Item::GetNameFull(Item(id)));
    }
  }
  void HandleDisassembleSelectItem(Ref<UIItemSlot> material) {
    if (material) _disassembleMaterialNameText->set(material->GetItemName());
  }
  void RemoveMaterials() {
    _disasembleMaterialTemplatePool->AddAll(_disassembleMaterialContent.get());
    _disassembleMaterialNameText->set("");
    _disassembleSuccessRateText->set("");
  }

 private:
  i32 Pile() const { return _slot->IsAssigned() ? _slot->GetItem()->durability : 0; }
  bool IsAllowed() const { return _window->IsOpen() && !_slot->IsBusy(); }
  bool IsAllowed(u8 group) const { return IsAllowed() && _slot->m_SlotGroup == group; }

  void SendRepair(i64 amount) {
    if (_repair.Send(Sender::ItemRepair(_slot->m_SlotGroup, u8(_slot->RealSlot), amount))) _playClipEvent->RaiseEvent("iRepair");
  }
  void Ask(PopUpData::PopUpType type, i32 title, i32 content, std::function<void(const ChosenItem&)> accepted) {
    UIPopUpManager::Show({.TypePopUp = type,
                          .Title = {title, _shown.Name()},
                          .Content = content,
                          .OnAccept =
                              [item = _shown, accepted] {
                                if (item.Check()) accepted(item);
                              },
                          .Source = Ref<SceneObject>(object),
                          .While = Unchanged([this] { return std::pair(_shown, _shown.Name()); })});  // not what was in a box
  }
  static OutPacket Request(const ChosenItem& item, PacketCode code) {
    item.SetBusy(true);
    return item.Write(OutPacket(code));
  }
  ChosenItem _shown;
  ::Request _repair{this};
};
COMPONENT(UIItemInfo, UICommonItemInfo, _playClipEvent, _itemSellEvent, _itemUpgradeEvent, _itemPentagramEvent,
          _disassembleSelectItemEvent, _repairWindow, _restoreWindow, _disassembleWindow, _disassembleMaterialContent,
          _repairAmountText, _disassembleSuccessRateText, _disassembleMaterialNameText, _repairAmountInput, _splitWindow,
          _multiUseWindow, _disasembleMaterialTemplatePool, HandleClickEquip, HandleClickTakeAlong, HandleClickUnequip,
          HandleClickUpgrade, HandleClickRepair, HandleClickSplit, HandleClickUse, HandleClickSell, HandleClickDrop,
          HandleClickRestore, HandleClickPentagram, HandleClickDisassemble, HandleClickMultiUse, HandleClickDestroy,
          HandleClickRepairContinue, HandleClickSplitContinue, HandleClickMultiUseContinue, HandleClickRestoreContinue,
          HandleClickDisassembleAccept, CloseBoxes)
}  // namespace
