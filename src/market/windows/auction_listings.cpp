#include "market/windows/auction_listings.h"

#include "data/my_util.h"
#include "engine/core/clock.h"
#include "engine/ui/plain_text.h"
#include "market/windows/channels.h"
#include "market/windows/item_lines.h"
#include "net/packet_receiver.h"
#include "ui/currency.h"
#include "ui/list.h"
#include "ui/time_left.h"

namespace {
struct Listing {
  u32 id = 0;
  SharedItem item;
  i64 seconds = 0;
  std::string seller;
};
Listing readListing(InPacket& p, bool withSeller) {
  Listing l;
  l.id = p.GetUInt32();
  l.item = std::make_shared<Item>(Item::ConvertFromPacket(p));
  l.item->AuctionHouseId = l.id;
  l.item->AuctionHouseCurrency = p.GetUInt16();
  l.item->AuctionHouseBuy = p.GetInt64();
  l.seconds = p.GetInt64();
  if (withSeller) l.seller = p.GetString();
  return l;
}

struct UIAuctionHouseItem : PointerTarget {
  Need<Toggle> _toggle;
  Need<UIItemSlot> Slot;
  Need<Text> _nameText, _attributeText;
  Need<UITimeLeft> _time;
  Need<UICurrency> _final;
  Ref<Text> _ownerText;  // rows of a search have these two
  Ref<Button> _sendMail;
  Need<ItemEventChannelSO> _itemInfoEvent{kAuctionItemInfo};
  Ref<StringEventChannelSO> _sendMailEvent;

  u32 Id() const { return _id; }
  bool IsOwn() const { return !_ownerText; }
  void onCreate() override {
    _toggle->join(object->above<ToggleGroup>());
    if (_sendMail)
      _sendMail->onClick.on(this, [this] {
        if (_sendMailEvent && !_ownerName.empty()) _sendMailEvent->RaiseEvent(_ownerName);
      });
  }
  void Show(Listing l) {
    _id = l.id;
    _ownerName = l.seller;
    const Item& item = *l.item;
    _toggle->set(false, false);
    Slot->Assign(l.item);
    Slot->m_SlotGroup = IsOwn() ? StorageType::AuctionHouseSell : StorageType::AuctionHouseBuy;
    _nameText->set(MarketName(item));
    _attributeText->set(MarketAttributes(item));
    _attributeText->object->setActive(!_attributeText->text.empty());
    _final->SetCurrency(item.AuctionHouseCurrency);
    _final->SetValue(item.AuctionHouseBuy);
    _final->object->setActive(item.AuctionHouseBuy > 0);
    _time->Start(l.seconds, Time::wall());
    if (_ownerText)
      _ownerText->set(MyUtil::BuildString(
          1846,
          formatted("<color=#{0}>{1}</color>", ItemColorType::GetColorString(ItemColorType::TOOLTIP), asPlain(_ownerName))));
  }
  u32 handles() const override { return Click; }
  void onPointerClick(PointerEvent&) override { _itemInfoEvent->RaiseEvent(Slot.get()); }

 private:
  u32 _id = 0;
  std::string _ownerName;
};
COMPONENT(UIAuctionHouseItem, PointerTarget, _toggle, Slot, _nameText, _attributeText, _time, _final, _ownerText, _sendMail,
          _itemInfoEvent, _sendMailEvent)
}  // namespace

COMPONENT(UIAuctionListings, Component, _window, _tab, _scrollRect, _pool, _page, _spinner, _emptyText, _itemRemovedEvent, _own,
          HandleTab)

void UIAuctionListings::onCreate() {
  _pageAsked.Listen(_own ? PacketCode::AUCTION_HOUSE_SELL_LIST : PacketCode::AUCTION_HOUSE_SEARCH_LIST_NEW, this,
                    &UIAuctionListings::HandleList);
  _pageAsked.Shows(*_spinner);
  PacketReceiver::RegisterCallback(PacketCode::AUCTION_HOUSE_UPDATE, this, &UIAuctionListings::HandleItemUpdate);
  _page->_onPageChanged.on(this, &UIAuctionListings::SendPage);
  Clear();
}
void UIAuctionListings::HandleTab(bool on) {
  if (!_window->IsOpen() || !on) return;
  if (!_own) return _emptyText->object->setActive(false);  // the last results stay
  Clear();
  _page->SetPages(1, 0);
  SendPage(1);
}
void UIAuctionListings::SendPage(i32 page) {
  _pageAsked.Ask(OutPacket(_own ? PacketCode::AUCTION_HOUSE_SELL_LIST : PacketCode::AUCTION_HOUSE_SEARCH_LIST).AddInt32(page));
}
void UIAuctionListings::Clear() {
  _pool->AddAll(_scrollRect.get());
  _emptyText->object->setActive(false);
}

void UIAuctionListings::HandleList(InPacket& p) {
  if (!_window->IsOpen() || !_tab->isOn || _pageAsked.IsOutdated()) return;
  const u16 count = p.GetUInt16();
  const i32 page = p.GetInt32(), pages = p.GetInt32();
  auto listings = p.GetList(count, [this](InPacket& e) { return readListing(e, !_own); });
  Clear();
  for (auto& listing : listings)
    if (auto* row = _pool->Get<UIAuctionHouseItem>(_scrollRect.get())) row->Show(std::move(listing));
  _scrollRect->setPosition({0, 1});
  _emptyText->object->setActive(listings.empty());
  _page->SetPages(page, pages);
}
void UIAuctionListings::HandleItemUpdate(InPacket& p) {
  enum Kind : u8 { kChanged };
  const u8 kind = p.GetUInt8();
  const u32 id = p.GetUInt32();
  if (!_window->IsOpen() || kind == kChanged) return;
  std::vector<UIAuctionHouseItem*> rows;
  _scrollRect->object->all(rows, true);
  auto gone = std::ranges::find(rows, id, &UIAuctionHouseItem::Id);
  if (gone == rows.end()) return;
  _itemRemovedEvent->RaiseEvent(id);
  _pool->Add((*gone)->object);
  if (rows.size() > 1 || !_tab->isOn) return;
  _emptyText->object->setActive(true);
  if (auto page = _page->Neighbour()) SendPage(*page);
}
