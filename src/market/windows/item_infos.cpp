// What the windows about one item offer in shops, in a trade and on the market.
#include "data/language.h"
#include "data/my_util.h"
#include "items/inventory.h"
#include "items/windows/common_item_info.h"
#include "market/windows/channels.h"
#include "ui/popup.h"
#include "ui/request.h"

namespace {
std::string currencyName(u16 id) { return LanguageManager::GetText(LanguageFile::ItemName, id); }

struct UIWindowState : Component {  // tells others whether the window beside it is shown
  Need<UIWindow> _window;
  Need<BoolEventChannelSO> _stateEvent;
  void onCreate() override {
    _window->OnStateChangeEvent.on(this, [this](bool shown) { _stateEvent->RaiseEvent(shown); });
  }
};
COMPONENT(UIWindowState, Component, _window, _stateEvent)

struct UIMarketItemInfo : UICommonItemInfo {  // closes with the window of the list it belongs to
  Need<BoolEventChannelSO> _listWindowStateEvent;
  void onCreate() override {
    UICommonItemInfo::onCreate();
    _listWindowStateEvent->OnEventRaised.on(this, [this](bool) { _window->Hide(); });
  }
};
COMPONENT(UIMarketItemInfo, UICommonItemInfo, _listWindowStateEvent)

struct UITradeItemInfo : UIMarketItemInfo {  // also as soon as the partner has exchanged what it tells of
  void Display(UIItemSlot& picked) override { _cell = &picked, _told = picked.GetItem(); }
  void onLateFrame() override {
    if (_cell && _cell->GetItem() != _told) _window->Hide();
    UIMarketItemInfo::onLateFrame();
  }

 private:
  Ref<UIItemSlot> _cell;
  SharedItem _told;
};
COMPONENT(UITradeItemInfo, UIMarketItemInfo)

struct UIVendorItemInfo : UIMarketItemInfo {
  enum Buttons { kBuy, kBuyback };
  Need<ItemEventChannelSO> _itemBuyEvent{kVendorItemBuy}, _itemBuybackEvent{kVendorItemBuyback};
  void onCreate() override {
    UIMarketItemInfo::onCreate();
    Follow(*BuybackManager::Instance(), StorageType::Buyback);
  }
  void Display(UIItemSlot& slot) override {
    if (slot.m_SlotGroup == StorageType::Vendor) EnableButton(kBuy);
    if (slot.m_SlotGroup == StorageType::Buyback) EnableButton(kBuyback);
  }
  void HandleClickBuy() { _itemBuyEvent->RaiseEvent(_slot.get()); }  // and another one
  void HandleClickBuyback() {
    _itemBuybackEvent->RaiseEvent(_slot.get());
    _window->Hide();
  }
};
COMPONENT(UIVendorItemInfo, UIMarketItemInfo, _itemBuyEvent, _itemBuybackEvent, HandleClickBuy, HandleClickBuyback)

struct UIVendorExtensionItemInfo : UIMarketItemInfo {
  enum Buttons { kBuy, kRefund };
  Need<Text> _priceText;
  Need<ItemEventChannelSO> _itemBuyEvent{kVendorExtensionBuy}, _itemBuybackEvent{kVendorExtensionRefund};
  void Display(UIItemSlot& slot) override {
    using Builder = StringBuilderManager;
    const Item* item = slot.GetItem().get();
    const bool affordable =
        item && InventoryManager::Instance()->HasEnoughCurrency(item->VendorExtensionCurrency, item->VendorExtensionPrice);
    Builder::Clear();
    if (item) {
      Builder::AppendFormatColor(1908, ItemColorType::ARCHANGEL, currencyName(item->VendorExtensionCurrency),
                                 CurrencyConverter::ConvertToString(item->VendorExtensionPrice));
      Builder::AppendLine();
      if (!affordable) Builder::AppendColor(1909, ItemColorType::LOW_LEVEL);
    }
    _priceText->set(Builder::ToString(true));
    if (slot.m_SlotGroup == StorageType::VendorExtensionRefund) EnableButton(kRefund);
    if (slot.m_SlotGroup == StorageType::VendorExtension && affordable) EnableButton(kBuy);
  }
  void HandleClickBuy() { Raise(*_itemBuyEvent); }
  void HandleClickRefund() { Raise(*_itemBuybackEvent); }

 private:
  void Raise(ItemEventChannelSO& request) {
    request.RaiseEvent(_slot.get());
    _window->Hide();
  }
};
COMPONENT(UIVendorExtensionItemInfo, UIMarketItemInfo, _priceText, _itemBuyEvent, _itemBuybackEvent, HandleClickBuy,
          HandleClickRefund)

struct UIAuctionHouseItemInfo : UIMarketItemInfo {
  enum Buttons { kBuy, kCancel };
  Need<Text> _priceText;
  Need<UintEventChannelSO> _itemRemovedEvent{kAuctionItemRemoved};
  void onCreate() override {
    UIMarketItemInfo::onCreate();
    _itemRemovedEvent->OnEventRaised.on(this, [this](u32 id) {
      _cancel.Free();
      if (!_slot->IsAssigned() || _slot->GetItem()->AuctionHouseId != id) return;
      _slot->Unassign();
      _window->Hide();
    });
    _buy.Listen(PacketCode::AUCTION_HOUSE_BUY);  // the market tells of both
    _cancel.Listen(PacketCode::AUCTION_HOUSE_CANCEL);
    _buy.Locks(*_buttons.at(kBuy));
    _cancel.Locks(*_buttons.at(kCancel));
    _listWindowStateEvent->OnEventRaised.on(this, [this](bool) { _buy.Free(), _cancel.Free(); });
  }
  void Display(UIItemSlot& slot) override {
    const Item* item = slot.GetItem().get();
    _priceText->set(
        item ? str(CurrencyConverter::ConvertToString(item->AuctionHouseBuy), " (", currencyName(item->AuctionHouseCurrency), ")")
             : "");
    EnableButton(slot.m_SlotGroup == StorageType::AuctionHouseSell ? kCancel : kBuy);
  }
  void HandleClickBuy() {
    if (!_slot->IsAssigned()) return;
    UIPopUpManager::Show({.TypePopUp = PopUpData::FULL,
                          .Title = {290, Item::GetName(*_slot->GetItem(), false, false)},
                          .Content = 1853,
                          .Accept = 98,
                          .Cancel = 99,
                          .OnAccept =
                              [this, id = Listing()] {
                                _window->Hide();  // which would free what waits
                                _buy.Send(OutPacket(PacketCode::AUCTION_HOUSE_BUY).AddUInt32(id).AddInt64(0));
                              },
                          .Source = object,
                          .While = Unchanged([this] { return Listing(); })});
  }
  void HandleClickCancel() {
    if (!_slot->IsAssigned()) return;
    const u32 id = Listing();
    _window->Hide();
    _cancel.Send(OutPacket(PacketCode::AUCTION_HOUSE_CANCEL).AddUInt32(id));
  }

 private:
  u32 Listing() const { return _slot->IsAssigned() ? _slot->GetItem()->AuctionHouseId : 0; }
  Request _buy{this}, _cancel{this};  // the list shows the thing until the answer comes
};
COMPONENT(UIAuctionHouseItemInfo, UIMarketItemInfo, _priceText, _itemRemovedEvent, HandleClickBuy, HandleClickCancel)
}  // namespace
