// The tab of the market where the player offers a thing of the bag: which one, its price and its currency.
#include "data/defines.h"
#include "data/my_util.h"
#include "items/chosen_item.h"
#include "items/inventory.h"
#include "items/tooltip.h"
#include "market/auction_house.h"
#include "market/fee.h"
#include "market/windows/channels.h"
#include "market/windows/item_lines.h"
#include "net/packet_receiver.h"
#include "ui/choice_row.h"
#include "ui/extensions.h"
#include "ui/kit_displays.h"
#include "ui/language_listener.h"
#include "ui/popup.h"
#include "ui/request.h"
#include "ui/window.h"

namespace {
constexpr i32 kTitle = 290, kNone = -1;

// ---- the bag ------------------------------------------------------------------------------------------------------
struct AuctionHouseInventoryItem : UIScrollViewItem {
  i32 SlotId = 0;
  bool IsOn = false;
};
struct UIAuctionHouseInventoryItem : UIChoiceRow {
  Need<CanvasGroup> _panel;
  Need<UIItemSlot> Slot;
  Need<Text> _nameText, _attributeText;
  Need<IntEventChannelSO> _sellEvent{kAuctionSell};

  void UpdateView(UIScrollViewItem& i) override {
    auto& model = static_cast<AuctionHouseInventoryItem&>(i);
    auto item = InventoryManager::Instance()->GetItemCopy(_slotId = model.SlotId);
    if (!item) return;
    const bool busy = InventoryManager::Instance()->IsBusy(_slotId);
    Slot->Assign(item);
    Slot->SetBusy(busy);
    EngineExtensions::SetState(_panel.get(), !busy);
    _nameText->set(Slot->GetItemName());
    _attributeText->set(MarketAttributes(*item));
    _attributeText->object->setActive(!_attributeText->text.empty());
    ShowChoice(model.IsOn);
  }

 private:
  void HandleChoice(bool on) override {
    if (on) _sellEvent->RaiseEvent(_slotId);
  }
  i32 _slotId = kNone;
};
COMPONENT(UIAuctionHouseInventoryItem, UIChoiceRow, _panel, Slot, _nameText, _attributeText, _sellEvent)

// ---- the form -----------------------------------------------------------------------------------------------------
struct UIAuctionHouseSell : Component {
  Need<UIWindow> _window;
  Need<IntEventChannelSO> _sellEvent{kAuctionSell};
  Need<UIScrollRect> _inventoryList;
  Need<SceneObject> _emptyNote, _spinner;
  Need<UIItemSlot> _slot;
  Need<Text> _nameText, _toolTipText, _feeText;
  Need<InputField> _priceField;
  Need<UI::UISelectField> _currencySelect;  // the first option is none
  Need<CanvasGroup> _sellButton;

  void onCreate() override {
    _sellEvent->OnEventRaised.on(this, &UIAuctionHouseSell::Choose);
    _currencySelect->onChange.on(this, [this](i32, const std::string&) { UpdateSellButtonState(); });
    _priceField->onValueChanged.on(this, [this](const std::string&) { UpdateSellButtonState(); });
    _priceField->onEndEdit.on(this, &UIAuctionHouseSell::HandleBuyInputChange);
    the<AuctionHouse>().OnCurrencyList.on(this, &UIAuctionHouseSell::FillCurrencies);
    FollowLanguage(this, [this] { FillCurrencies(); });
    FillCurrencies();
    _sell.Listen(PacketCode::AUCTION_HOUSE_SELL, this, &UIAuctionHouseSell::HandleAnswer);
    _sell.Shows(*_spinner);
    _sell.Locks(*_sellButton);
    _sell.OnWait = [this](bool on) { StorageManager::SetBusy(StorageType::Inventory, _sellSlotId, on); };
    auto& bag = *InventoryManager::Instance();
    bag.OnItemUpdate.on(this, [this](i32 slot, const SharedItem&) { RefreshRow(slot); });
    bag.OnItemRemove.on(this, &UIAuctionHouseSell::HandleItemRemove);
    bag.OnItemBusy.on(this, [this](i32 slot, bool busy) {
      if (IsChosen(slot)) _slot->SetBusy(busy);
      RefreshRow(slot);
    });
    bag.OnItemPrice.on(this, [this](i32 slot, i64 price) {
      if (!IsChosen(slot)) return;
      _slot->GetItem()->Price = price;
      UpdateSellButtonState();
    });
  }
  void HandleTab(bool on) {
    if (!on || !_window->IsOpen()) return;
    ClearForm();
    ResetPrice();
    FillList();
  }

  // ---- what is sold
  void Choose(i32 slot) {
    const ChosenItem chosen(StorageType::Inventory, slot);
    auto item = chosen.GetItemCopy();
    if (!item || chosen.IsBusy()) return;
    _chosen = chosen;
    _chosen.OnChange(this, &UIAuctionHouseSell::HandleChange);
    const bool likeLast = _lastSoldItem && _lastSoldItem->Id == item->Id && _lastSoldItem->durability == item->durability;
    _slot->Assign(std::move(item));
    _slot->m_SlotGroup = StorageType::Inventory;
    _slot->m_ID = _slot->RealSlot = slot;
    _nameText->set(_slot->GetItemName());
    ItemToolTipManager::Build(_toolTipText.get(), {.Item = _slot->GetItem().get(), .StorageType = StorageType::Inventory});
    if (!likeLast) ResetPrice();
    MarkRow(slot);
    UpdateSellButtonState();
  }
  void HandleBuyInputChange(const std::string& text) {
    if (text.empty()) return;
    const i64 price = std::max<i64>(Price(), 0);
    _priceField->set(str(price), false);
    UpdateSellButtonState();
  }
  void HandleClickSell() {
    auto* currency = Currency();
    if (!_slot->IsAssigned() || _slot->IsBusy() || !currency) return;
    const Item& item = *_slot->GetItem();
    const i64 price = Price(), amount = AmountOf(item);
    const i64 fee = MarketFee(price, currency->Charge);
    const std::string name = _slot->GetItemName(), asked = CurrencyConverter::ConvertToString(price);
    UIPopUpManager::Show({.TypePopUp = PopUpData::CHECKBOX,
                          .Title = kTitle,
                          .Content = fee < 1 ? MyUtil::BuildString(2574, name, amount, asked, currency->Name())
                                             : MyUtil::BuildString(2575, name, amount, asked, currency->Charge,
                                                                   CurrencyConverter::ConvertToString(price - fee)),
                          .Accept = 608,
                          .Cancel = 609,
                          .OnAccept =
                              [this, sold = _chosen, amount, price, id = currency->Id] {
                                if (sold && AmountOf(*sold.GetItem()) != amount) return HandleClickSell();  // the pile has grown
                                Sell(sold, price, id);
                              },
                          .Source = object,
                          .While = Unchanged([this] { return _chosen; })});
  }

 private:
  // ---- the list
  void FillList() {
    std::vector<ScrollItem> rows;
    for (auto& [slot, item] : InventoryManager::Instance()->GetItems()) {
      if (!item->HasChainedId(ItemChainedFlag::AUCTION)) continue;
      auto model = std::make_shared<AuctionHouseInventoryItem>();
      model->SlotId = slot;
      rows.push_back(std::move(model));
      StorageManager::RequestItemPrice(StorageType::Inventory, slot);
    }
    const i32 first = rows.empty() ? kNone : static_cast<AuctionHouseInventoryItem&>(*rows.front()).SlotId;
    _emptyNote->setActive(rows.empty());
    _inventoryList->SetItems(std::move(rows));
    Choose(first);
  }
  AuctionHouseInventoryItem* FindRow(i32 slot) const {
    for (auto& i : _inventoryList->Data())
      if (auto* model = static_cast<AuctionHouseInventoryItem*>(i.get()); model->SlotId == slot) return model;
    return nullptr;
  }
  void MarkRow(i32 slot) {  // as the chosen one
    for (auto& i : _inventoryList->Data()) {
      auto& model = static_cast<AuctionHouseInventoryItem&>(*i);
      if (std::exchange(model.IsOn, model.SlotId == slot) != model.IsOn) _inventoryList->UpdateHolder(&model);
    }
  }
  void RefreshRow(i32 slot) {
    if (auto* row = FindRow(slot)) _inventoryList->UpdateHolder(row);
  }
  void HandleItemRemove(i32 slot) {
    if (auto* row = FindRow(slot)) _inventoryList->RemoveItem(row);
    _emptyNote->setActive(_inventoryList->Count() == 0);
  }
  void HandleChange() {
    if (auto now = _chosen.GetItemCopy()) {
      _slot->Assign(std::move(now));
      _nameText->set(_slot->GetItemName());
    } else {
      ClearForm();
      if (_inventoryList->Count() == 0) ResetPrice();
    }
    UpdateSellButtonState();
  }

  // ---- the form
  bool IsChosen(i32 slot) const { return _chosen.Is(StorageType::Inventory, slot); }
  void ClearForm() {
    _chosen = {};
    MarkRow(kNone);
    _slot->Unassign();
    _nameText->set("");
    _toolTipText->set("");
  }
  void ResetPrice() {
    _priceField->set("0", false);
    if (!_currencySelect->m_Options.empty()) _currencySelect->SelectOption(_currencySelect->m_Options.front());
    EngineExtensions::SetState(_sellButton.get(), false);
    _feeText->set(MyUtil::BuildString(1540, 0, 0));
  }
  void FillCurrencies() {
    const i32 before = std::max(_currencySelect->selectedOptionIndex(), 0);
    std::vector<std::string> names{"-"};
    for (auto& c : the<AuctionHouse>().Currencies()) names.push_back(c.Name());
    const std::string chosen = names[size_t(before) < names.size() ? size_t(before) : 0];
    _currencySelect->setOptions(std::move(names));
    _currencySelect->SelectOption(chosen);
  }
  i64 Price() const {
    i64 price = 0;
    return parse(trimmed(_priceField->text), price) ? price : 0;
  }
  const AuctionHouse::CurrencyData* Currency() const {
    auto& all = the<AuctionHouse>().Currencies();
    const i32 option = _currencySelect->selectedOptionIndex();
    return option >= 1 && option <= i32(all.size()) ? &all[size_t(option) - 1] : nullptr;
  }
  void UpdateSellButtonState() {
    auto* currency = Currency();
    const bool ready = currency && _slot->IsAssigned() && Price() > 0;
    _feeText->set(ready && currency->Charge > 0 ? MyUtil::BuildString(2517, currency->Charge) : "");
    EngineExtensions::SetState(_sellButton.get(), ready && _slot->GetItem()->Id != currency->Id);
  }

  // ---- selling
  static i64 AmountOf(const Item& item) {
    auto* info = item.GetItemInfo();
    return info && info->IsStackable() ? item.durability : 1;
  }
  void Sell(const ChosenItem& sold, i64 price, u16 currency) {
    auto& known = the<AuctionHouse>().Currencies();
    if (!sold.Check()) return;
    if (std::none_of(known.begin(), known.end(), [&](auto& c) { return c.Id == currency; }))
      return UIPopUpManager::Show(kTitle, 610);
    if (price <= 0) return UIPopUpManager::Show(kTitle, 612);
    if (_sell.IsWaiting()) return;
    _lastSoldItem = sold.GetItemCopy();
    _sellSlotId = sold.Slot();
    _sell.Send(OutPacket(PacketCode::AUCTION_HOUSE_SELL).AddUInt8(u8(sold.Slot())).AddUInt16(currency).AddInt64(price));
  }
  void HandleAnswer(InPacket& p) {
    constexpr ResultText kAnswers[] = {{0, 1866, ResultText::LongDuration},
                                       {1, 319},
                                       {2, 1166},
                                       {3, 1167},
                                       {4, 1168},
                                       {5, 586},
                                       {6, 587},
                                       {7, 587},
                                       {8, 587},
                                       {9, 1306},
                                       {11, 1541},
                                       {12, 0, ResultText::Locked},
                                       {13, 2451},
                                       {14, 2484, ResultText::Number}};
    ShowResult(p, kTitle, kAnswers);
  }
  ChosenItem _chosen;
  SharedItem _lastSoldItem;  // a copy
  i32 _sellSlotId = kNone;   // what was offered last
  Request _sell{this};
};
COMPONENT(UIAuctionHouseSell, Component, _window, _sellEvent, _inventoryList, _emptyNote, _spinner, _slot, _nameText,
          _toolTipText, _feeText, _priceField, _currencySelect, _sellButton, HandleTab, HandleClickSell)
}  // namespace
