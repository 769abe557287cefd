// A shop whose goods stand in sections, each with a currency of its own, and which takes back what it sold.
#include "data/language.h"
#include "items/inventory.h"
#include "market/windows/channels.h"
#include "market/windows/goods_row.h"
#include "net/packet_receiver.h"
#include "ui/choice_row.h"
#include "ui/extensions.h"
#include "ui/pool.h"
#include "ui/request.h"
#include "ui/window.h"
#include "units/npc_manager.h"

namespace {
constexpr i32 ITEMS_PER_PAGE = 8, REFUND_ITEMS_PER_PAGE = 8;
constexpr i32 kUnaffordable = 2, kHint = 10;  // in the palette

// ---- rows ---------------------------------------------------------------------------------------------------------
struct VendorExtensionSectionModel : UIScrollViewItem {
  u8 Id = 0;
  std::string Text;
  bool IsOn = false;
};
struct UIVendorExtensionSection : UIChoiceRow {
  Need<Text> _nameText;
  Need<ByteEventChannelSO> _selectEvent{kVendorSection};

  void UpdateView(UIScrollViewItem& i) override {
    auto& section = static_cast<VendorExtensionSectionModel&>(i);
    _id = section.Id;
    const std::string& known = LanguageManager::GetText(LanguageFile::VendorSections, _id);
    _nameText->set(known.empty() ? section.Text : known);
    ShowChoice(section.IsOn);
  }

 private:
  void HandleChoice(bool on) override {
    if (on) _selectEvent->RaiseEvent(_id);
  }
  u8 _id = 0;
};
COMPONENT(UIVendorExtensionSection, UIChoiceRow, _nameText, _selectEvent)

struct UIVendorExtensionItem : UIGoodsRow {
  void SetData(u8 section, i32 slot, const Item& item) {
    const u16 currency = item.VendorExtensionCurrency;
    const i64 price = item.VendorExtensionPrice;
    Show(std::make_shared<Item>(item.CreateCopy()), StorageType::VendorExtension, slot, currency, price);
    _slot->Slot = section;
    if (InventoryManager::Instance()->HasEnoughCurrency(currency, price)) _currency->SetColor({});
    else _currency->SetColorId(kUnaffordable);
  }
};
COMPONENT(UIVendorExtensionItem, UIGoodsRow)

struct UIVendorExtensionRefundItem : UIGoodsRow {
  Need<IntEventChannelSO> _selectEvent{kVendorRefundSelect};
  void SetData(i32 slot, const Item& item, bool chosen) {
    Show(std::make_shared<Item>(item.CreateCopy()), StorageType::VendorExtensionRefund, slot, item.VendorExtensionCurrency,
         item.VendorExtensionPrice);
    _toggle->set(chosen, false);
  }
  void HandleClick() override {
    _selectEvent->RaiseEvent(SlotId());
    UIGoodsRow::HandleClick();
  }
};
COMPONENT(UIVendorExtensionRefundItem, UIGoodsRow, _selectEvent)

// ---- the window ---------------------------------------------------------------------------------------------------
struct UIVendorExtension : Component {
  using Goods = std::map<i32, SharedItem>;  // by the server's slot
  struct SectionData {
    u8 Id = 0;
    std::string Text;
    Goods Items;
  };
  Need<UIWindow> _window;
  Need<SceneObject> _spinner;

  Need<Toggle> _purchaseToggle;
  Need<UIScrollRectGrid> _sectionScrollRect;
  Need<SceneObject> _itemContent;
  Need<UIPool> _itemTemplatePool;
  Need<UIPage> _itemPage;
  Need<ByteEventChannelSO> _selectSectionEvent{kVendorSection};
  Need<ItemEventChannelSO> _itemBuyEvent{kVendorExtensionBuy};

  Need<Toggle> _refundToggle;
  Need<SceneObject> _refundItemContent;
  Need<UIPool> _refundItemTemplatePool;
  Need<IntEventChannelSO> _refundItemSelectEvent{kVendorRefundSelect};
  Need<ItemEventChannelSO> _itemRefundEvent{kVendorExtensionRefund};
  Need<UIPage> _refundItemPage;
  Need<Text> _refundEmptyText;

  void onCreate() override {
    NpcManager::TalkEndsWith(*_window);
    EngineExtensions::SetColorId(*_refundEmptyText, kHint);
    _itemPage->_onPageChanged.on(this, &UIVendorExtension::HandlePageChanged);
    _refundToggle->onValueChanged.on(this, &UIVendorExtension::HandleRefundValueChanged);
    _refundItemPage->_onPageChanged.on(this, &UIVendorExtension::HandleRefundPageChanged);
    _selectSectionEvent->OnEventRaised.on(this, &UIVendorExtension::HandleSelectSection);
    _itemBuyEvent->OnEventRaised.on(this, &UIVendorExtension::HandleItemBuy);
    _refundItemSelectEvent->OnEventRaised.on(this, [this](i32 slot) { _refundSlotId = slot; });
    _itemRefundEvent->OnEventRaised.on(this, &UIVendorExtension::HandleItemRefund);
    PacketReceiver::RegisterCallback(PacketCode::VENDOR_EXTENSION_OPEN, this, &UIVendorExtension::HandleOpen);
    _buy.Listen(PacketCode::VENDOR_EXTENSION_PURCHASE, this, &UIVendorExtension::HandlePurchase);
    _return.Listen(PacketCode::VENDOR_EXTENSION_REFUND, this, &UIVendorExtension::HandleRefund);
    for (auto* request : {&_buy, &_return}) request->Shows(*_spinner);
    auto& bag = *InventoryManager::Instance();
    bag.OnItemUpdate.on(this, &UIVendorExtension::HandleInventoryItemUpdate);
    bag.OnItemRemove.on(this, &UIVendorExtension::HandleInventoryItemRemove);
  }
  void HandleWindowState(bool shown) {
    if (shown) _purchaseToggle->set(true);
  }

  // ---- goods
  void HandleOpen(InPacket& p) {
    _window->Show();
    for (auto* request : {&_buy, &_return}) request->Free();  // it may be open already: new goods are an answer, too
    _selectedSection = 0;
    _sections = p.GetList(p.GetUInt8(), [](InPacket& e) {
      const u8 id = e.GetUInt8();
      return SectionData{id, e.GetString(), {}};
    });
    struct Good {
      u8 section, slot;
      SharedItem item;
    };
    auto goods = p.GetList(p.GetInt32(), [](InPacket& e) {
      const u8 section = e.GetUInt8(), slot = e.GetUInt8();
      auto item = std::make_shared<Item>(Item::ConvertFromPacket(e));
      item->VendorExtensionCurrency = e.GetUInt16();
      item->VendorExtensionPrice = e.GetInt64();
      return Good{section, slot, std::move(item)};
    });
    for (auto& good : goods)
      if (auto* section = Find(good.section)) section->Items[good.slot] = std::move(good.item);

    std::vector<ScrollItem> rows;
    for (auto& section : _sections) {
      auto row = std::make_shared<VendorExtensionSectionModel>();
      row->Id = section.Id, row->Text = section.Text, row->IsOn = rows.empty();
      rows.push_back(std::move(row));
    }
    _sectionScrollRect->SetItems(std::move(rows));
    HandleSelectSection(_sections.empty() ? u8(0) : _sections.front().Id);
  }
  void HandleSelectSection(u8 id) {
    _selectedSection = id;
    for (auto& row : _sectionScrollRect->Data()) {
      auto& section = static_cast<VendorExtensionSectionModel&>(*row);
      section.IsOn = section.Id == id;
    }
    auto* section = Find(id);
    _itemPage->SetPageData(section ? i32(section->Items.size()) : 0, ITEMS_PER_PAGE);
    HandlePageChanged(1);
  }
  void HandlePageChanged(i32 page) {
    _itemTemplatePool->AddAll(_itemContent.get());
    if (auto* section = Find(_selectedSection))
      EachOfPage(section->Items, page, ITEMS_PER_PAGE, [&](i32 slot, const Item& item) {
        if (auto* row = _itemTemplatePool->Get<UIVendorExtensionItem>(_itemContent.get()))
          row->SetData(_selectedSection, slot, item);
      });
  }
  void HandleItemBuy(Ref<UIItemSlot> slot) {
    if (slot && _window->IsOpen() && !_return.IsWaiting())
      _buy.Send(OutPacket(PacketCode::VENDOR_EXTENSION_PURCHASE).AddUInt8(slot->Slot).AddUInt8(u8(slot->RealSlot)));
  }
  void HandlePurchase(InPacket& p) {
    constexpr ResultText kAnswers[] = {{0, 1903}, {1, 1904}, {2, 1905}, {3, 1906}, {4, 1907}};
    const u8 result = p.GetUInt8();
    ShowResult(result, p, 1901, kAnswers);
    if (result == 0) HandlePageChanged(_itemPage->CurrentPage());  // the player can afford less now
  }

  // ---- what can be returned
  void HandleRefundValueChanged(bool on) {
    if (!on) return;
    _refundSlotId = -1;
    _refundItemPage->SetPageData(i32(Returnable().size()), REFUND_ITEMS_PER_PAGE);
    HandleRefundPageChanged(1);
  }
  void HandleRefundPageChanged(i32 page) {
    _refundItems.clear();
    _refundItemTemplatePool->AddAll(_refundItemContent.get());
    EachOfPage(Returnable(), page, REFUND_ITEMS_PER_PAGE, [&](i32 slot, const Item& item) {
      auto* row = _refundItemTemplatePool->Get<UIVendorExtensionRefundItem>(_refundItemContent.get());
      if (!row) return;
      row->SetData(slot, item, slot == _refundSlotId);
      _refundItems[slot] = row;
    });
    _refundEmptyText->object->setActive(_refundItems.empty());
  }
  void HandleItemRefund(Ref<UIItemSlot> slot) {
    if (slot && _window->IsOpen() && !_buy.IsWaiting() && !StorageManager::IsBusy(StorageType::Inventory, slot->RealSlot) &&
        _return.Send(OutPacket(PacketCode::VENDOR_EXTENSION_REFUND).AddUInt8(u8(slot->RealSlot))))
      StorageManager::SetBusy(StorageType::Inventory, slot->RealSlot, true);
  }
  void HandleRefund(InPacket& p) {
    const u8 slot = p.GetUInt8(), result = p.GetUInt8();
    StorageManager::SetBusy(StorageType::Inventory, slot, false);
    if (result == 0 && slot == _refundSlotId) _refundSlotId = -1;
    constexpr ResultText kAnswers[] = {{0, 1915}, {1, 1912}, {3, 1913}, {4, 1907}};
    ShowResult(result, p, 1901, kAnswers);
  }
  void HandleInventoryItemUpdate(i32 slot, const SharedItem& now) {
    if (!now->HasChainedId(ItemChainedFlag::RETURN_NPC)) return HandleInventoryItemRemove(slot);
    auto row = _refundItems.find(slot);
    if (row == _refundItems.end() || !row->second || row->second->_slot->GetItem()->Id == now->Id) return;
    if (slot == _refundSlotId) _refundSlotId = -1;
    HandleRefundPageChanged(_refundItemPage->CurrentPage());  // another thing lies there
  }
  void HandleInventoryItemRemove(i32 slot) {
    auto row = _refundItems.find(slot);
    if (row == _refundItems.end() || !_window->IsOpen() || !_refundToggle->isOn) return;
    if (row->second) _refundItemTemplatePool->Add(row->second->object);
    _refundItems.erase(row);
    _refundEmptyText->object->setActive(_refundItems.empty());
  }

 private:
  SectionData* Find(u8 id) {
    auto at = std::find_if(_sections.begin(), _sections.end(), [id](auto& s) { return s.Id == id; });
    return at == _sections.end() ? nullptr : &*at;
  }
  static Goods Returnable() {
    Goods all = InventoryManager::Instance()->GetItems();
    std::erase_if(all, [](auto& i) { return !i.second->HasChainedId(ItemChainedFlag::RETURN_NPC); });
    return all;
  }
  template <class F>
  static void EachOfPage(const Goods& all, i32 page, i32 perPage, F f) {
    i32 number = 0;
    for (auto& [slot, item] : all)
      if (number++ / perPage + 1 == page) f(slot, *item);
  }
  std::vector<SectionData> _sections;
  u8 _selectedSection = 0;
  std::map<i32, Ref<UIVendorExtensionRefundItem>> _refundItems;  // by slot of the bag
  i32 _refundSlotId = -1;
  Request _buy{this}, _return{this};
};
COMPONENT(UIVendorExtension, Component, _window, _spinner, _purchaseToggle, _sectionScrollRect, _itemContent, _itemTemplatePool,
          _itemPage, _selectSectionEvent, _itemBuyEvent, _refundToggle, _refundItemContent, _refundItemTemplatePool,
          _refundItemSelectEvent, _itemRefundEvent, _refundItemPage, _refundEmptyText, HandleWindowState)
}  // namespace
