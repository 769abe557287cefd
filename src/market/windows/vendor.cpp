// The shop of a merchant: what is for sale, what was sold to him and can be bought back, and repairs.
#include "character/user_manager.h"
#include "data/item_color.h"
#include "data/my_util.h"
#include "items/chosen_item.h"
#include "items/inventory.h"
#include "items/open_shop.h"
#include "items/windows/common_item_info.h"
#include "market/windows/channels.h"
#include "market/windows/goods_row.h"
#include "net/packet_receiver.h"
#include "net/sender.h"
#include "ui/popup.h"
#include "ui/request.h"
#include "ui/window.h"
#include "units/npc_manager.h"

namespace {
struct UIVendorItem : UIGoodsRow {
  bool _buyback = false;
};
COMPONENT(UIVendorItem, UIGoodsRow, _buyback)

struct Offer {
  u8 slot;
  SharedItem item;
};
Offer readOffer(InPacket& p) {
  const u8 slot = p.GetUInt8();
  const u16 currency = p.GetUInt16();
  const i64 price = p.GetInt64();
  auto item = std::make_shared<Item>(Item::ConvertFromPacket(p));
  item->CurrencyId = currency, item->Price = price;
  return {slot, std::move(item)};
}

struct UIVendor : Component {
  Need<UIWindow> _window;
  Need<StringEventChannelSO> _playClipEvent{kPlayClip};
  Need<ItemEventChannelSO> _itemSellEvent{kItemSell}, _itemBuyEvent{kVendorItemBuy}, _itemBuybackEvent{kVendorItemBuyback};
  Need<ScrollView> _itemScrollRect, _buybackItemScrollRect;
  Need<UIPool> _itemPool, _buybackItemPool;
  Need<SceneObject> _itemsWindow, _buybackWindow;
  Ref<Button> _buyButton;                  // the first one of the window about one thing
  std::vector<Ref<SceneObject>> _buttons;  // repair all, to what can be bought back, back to the goods

  void onCreate() override {
    if (_buttons.size() != 3) throw std::runtime_error("a shop needs three buttons");
    NpcManager::TalkEndsWith(*_window);
    _itemSellEvent->OnEventRaised.on(this, &UIVendor::HandleItemSell);
    _itemBuyEvent->OnEventRaised.on(this, &UIVendor::HandleItemBuy);
    _itemBuybackEvent->OnEventRaised.on(this, &UIVendor::HandleItemBuyback);
    InventoryManager::Instance()->OnItemChange.on(this, &UIVendor::AllowRepairs);
    PacketReceiver::RegisterCallback(PacketCode::NPC_ITEM_LIST, this, &UIVendor::HandleNpcItemList);
    _buy.Listen(PacketCode::NPC_ITEM_BUY, this, &UIVendor::HandleNpcItemBuy);
    if (_buyButton) _buy.Locks(*_buyButton);
    PacketReceiver::RegisterCallback(PacketCode::NPC_ITEM_SELL, this, &UIVendor::HandleNpcItemSell);
    the<UserManager>().OnRepair.on(this, [this] { _repair.Free(); });
    _repair.Locks(*_buttons[0]);
    _soldThings.Listen(PacketCode::ITEM_RECOVERY_LIST, this, &UIVendor::HandleRecoveryList);
    _buyBack.Listen(PacketCode::ITEM_RECOVERY_GET, this, &UIVendor::HandleRecoveryGet);
  }
  void HandleWindowState(bool shown) {
    if (!shown) return;
    _itemPool->AddAll(_itemScrollRect.get());
    _buybackItemPool->AddAll(_buybackItemScrollRect.get());
    ShowView(false);
    ShowButtons(false, false);
  }

  // ---- views
  void HandleClickItems() {
    ShowView(false);
    ShowButtons(true, false);
  }
  void HandleClickBuyback() {
    _buybackItemPool->AddAll(_buybackItemScrollRect.get());
    AskForSold();
    ShowView(true);
    ShowButtons(false, true);
  }
  void HandleNpcItemList(InPacket& p) {
    const u8 type = the<OpenShop>().Type = p.GetUInt8();
    ShowView(false);  // another merchant may be asked while the window is open
    ShowButtons(type == 0, false);
    Fill(p, *_itemPool, _itemScrollRect.get());
  }
  void HandleRecoveryList(InPacket& p) {
    BuybackManager::Instance()->RemoveItems();
    Fill(p, *_buybackItemPool, _buybackItemScrollRect.get());
  }

  // ---- buying
  void HandleItemBuy(Ref<UIItemSlot> slot) {
    if (!slot || !_window->IsOpen()) return;
    auto* info = slot->IsAssigned() ? slot->GetItem()->GetItemInfo() : nullptr;
    _buy.Repeats = info && info->IsStackable();
    _buy.Send(OutPacket(PacketCode::NPC_ITEM_BUY).AddUInt8(u8(slot->RealSlot)).AddInt32(1));
  }
  void HandleNpcItemBuy(InPacket& p) {
    constexpr ResultText kRefusals[] = {{1, 995}, {2, 992}, {3, 993}, {4, 994}};
    if (const u8 result = p.GetUInt8()) return ShowResult(result, p, 991, kRefusals);
    _playClipEvent->RaiseEvent("GetItem");
  }
  void HandleItemBuyback(Ref<UIItemSlot> slot) {
    const ChosenItem sold = slot ? ChosenItem(StorageType::Buyback, slot->RealSlot) : ChosenItem();
    if (_buyBack.IsWaiting() || !sold) return;
    const Item& item = *sold.GetItem();
    const std::string color = ItemColorType::GetColorString(ItemColorType::LEVEL);
    UIPopUpManager::Show({.TypePopUp = PopUpData::FULL,
                          .Title = {477, sold.Name()},
                          .Content = MyUtil::BuildString(1863, str("<color=#", color, ">", item.Price, "</color>"),
                                                         LanguageManager::GetText(LanguageFile::ItemName, item.CurrencyId)),
                          .Accept = 98,
                          .Cancel = 99,
                          .OnAccept =
                              [this, sold] {
                                if (sold.Check())
                                  _buyBack.Send(OutPacket(PacketCode::ITEM_RECOVERY_GET).AddUInt8(u8(sold.Slot())));
                              },
                          .Source = Ref(_buybackWindow.get())});
  }
  void HandleRecoveryGet(InPacket& p) {
    constexpr ResultText kRefusals[] = {{1, 478}, {2, 479}, {3, 480}};
    const u8 result = p.GetUInt8(), slot = p.GetUInt8();
    if (result != 0) return ShowResult(result, p, 477, kRefusals);
    BuybackManager::Instance()->RemoveItem(slot);
    std::vector<UIVendorItem*> rows;
    _buybackWindow->all(rows, true);
    for (auto* row : rows)
      if (row->SlotId() == slot) return _buybackItemPool->Add(row->object);
  }

  // ---- selling and repairs
  void HandleItemSell(Ref<UIItemSlot> slot) {
    if (slot && slot->m_SlotGroup == StorageType::Inventory && !StorageManager::IsBusy(StorageType::Inventory, slot->RealSlot))
      UserManager::ItemSell(slot->RealSlot);
  }
  void HandleNpcItemSell(InPacket& p) {
    enum Result { kSold, kWait = 3 };
    const u8 storage = p.GetUInt8(), slot = p.GetUInt8(), result = p.GetUInt8();
    StorageManager::SetBusy(storage, slot, false);
    if (result == kWait) TellWait(p.GetInt64());
    if (result == kSold && _buybackWindow->activeInHierarchy()) AskForSold();  // it is there, and others may have moved
  }
  void HandleClickRepairAll() {
    constexpr u8 kAll = 255;
    _repair.Send(Sender::ItemRepair(StorageType::Inventory, kAll));
  }

 private:
  void AskForSold() { _soldThings.Ask(OutPacket(PacketCode::ITEM_RECOVERY_LIST)); }
  void ShowView(bool buyback) {
    _itemsWindow->setActive(!buyback);
    _buybackWindow->setActive(buyback);
  }
  void ShowButtons(bool sale, bool buyback) {
    _buttons[0]->setActive(sale);
    _buttons[1]->setActive(sale);
    _buttons[2]->setActive(buyback);
    AllowRepairs();
  }
  void AllowRepairs() {  // while there is anything to repair
    auto isWorn = [](auto& at) { return at.second->HasChainedId(ItemChainedFlag::REPAIR); };
    if (auto* repairAll = _buttons[0]->get<Button>())
      repairAll->setInteractable(std::ranges::any_of(InventoryManager::Instance()->GetItems(), isWorn));
  }
  static void Fill(InPacket& p, UIPool& pool, ScrollView* list) {
    pool.AddAll(list);
    for (auto& offer : p.GetList(p.GetUInt8(), readOffer)) {
      auto* row = pool.Get<UIVendorItem>(list);
      if (!row) return;
      const u8 group = row->_buyback ? StorageType::Buyback : StorageType::Vendor;
      if (row->_buyback) BuybackManager::Instance()->AddItem(offer.slot, offer.item);
      row->Show(offer.item, group, offer.slot, offer.item->CurrencyId, offer.item->Price);
    }
  }
  Request _buy{this}, _soldThings{this}, _buyBack{this}, _repair{this};
};
COMPONENT(UIVendor, Component, _window, _playClipEvent, _itemSellEvent, _itemBuyEvent, _itemBuybackEvent, _itemScrollRect,
          _buybackItemScrollRect, _itemPool, _buybackItemPool, _itemsWindow, _buybackWindow, _buyButton, _buttons,
          HandleWindowState, HandleClickRepairAll, HandleClickBuyback, HandleClickItems)
}  // namespace
