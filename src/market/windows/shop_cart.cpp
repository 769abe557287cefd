// The cart of the cash shop. The server keeps it; the list shows what it tells.
#include "data/my_util.h"
#include "engine/core/clock.h"
#include "engine/ui/plain_text.h"
#include "market/payment_manager.h"
#include "market/windows/channels.h"
#include "market/windows/shop_rows.h"
#include "net/packet_receiver.h"
#include "ui/extensions.h"
#include "ui/list.h"
#include "ui/number_input.h"
#include "ui/popup.h"
#include "ui/request.h"
#include "ui/window.h"

namespace {
constexpr i32 kTitle = 2703, kAccept = 284, kCancel = 609;

struct CartShopItem : UIScrollViewItem {
  u32 PackageId = 0;
  SharedItem Item;
  std::string PackageName;
  u8 PackageState = 0;
  i32 Quantity = 0, MaxValue = 0;
  i64 OldPrice = 0, Price = 0;  // of one
  u16 CurrencyId = ItemRecord::kNone;

  void ReadState(InPacket& p) {
    PackageState = p.GetUInt8();
    Quantity = p.GetInt32();
    OldPrice = p.GetInt64();
    Price = p.GetInt64();
    MaxValue = p.GetInt32();
  }
};
i64 times(i64 price, i32 count) { return i64(u64(price) * u64(i64(count))); }

struct UICartShopItem : UIScrollComponent {
  Need<CanvasGroup> _panel;
  Need<Image> _background;
  Need<UIItemSlot> _slot;
  Need<Text> _nameText, _durationText;
  Need<UINumberInput> _quantity;
  Need<UIPrice> _total, _unit;

  u32 Id() const { return _id; }
  void onCreate() override {
    _quantity->onEndEdit.on(this, [this](i64 value) { SendQuantity(i32(value)); });
  }
  void UpdateView(UIScrollViewItem& i) override {
    auto& entry = static_cast<CartShopItem&>(i);
    if (entry.PackageId != _id) _quantity->_numberInput->leave();  // what is being typed is for the one before
    _id = entry.PackageId;
    _slot->m_SlotGroup = StorageType::ShopProduct;
    _slot->Assign(entry.Item);
    const std::string name = ShopPackage::NameOf(_id, entry.PackageName);
    _nameText->set(name.empty() ? _slot->GetItemName() : asPlain(name));
    const i32 lasts = entry.Item->BuffDuration > 0 ? entry.Item->BuffDuration : entry.Item->GetRemainTimer(ItemTimer::EXPIRE);
    _durationText->set(ShopDuration(lasts));
    _durationText->object->setActive(lasts > 0);
    _quantity->SetRange(entry.MaxValue ? 1 : 0, entry.MaxValue);
    _quantity->SetValue(entry.Quantity, false, false);
    _total->Show(times(entry.Price, entry.Quantity), entry.CurrencyId, times(entry.OldPrice, entry.Quantity));
    _unit->Show(entry.Price, entry.CurrencyId, entry.OldPrice);
    ShowState(entry.PackageState);
  }
  void OnClickUse();
  void OnClickRemove() { SendQuantity(0); }

 private:
  void SendQuantity(i32 quantity);
  void ShowState(u8 state) {
    constexpr struct {
      bool usable;
      i32 color;  // of the palette; 0: no background
      f32 alpha;
    } looks[] = {{true, 0, 0}, {false, 2, 0.4f}, {true, 4, 0.2f}, {false, 3, 0.2f}};
    if (state >= std::size(looks)) return;
    auto& look = looks[state];
    EngineExtensions::SetState(_panel.get(), look.usable);
    _background->object->setActive(look.color);
    if (!look.color) return;
    EngineExtensions::SetColorId(*_background, look.color);
    _background->setAlpha(look.alpha);
  }
  u32 _id = 0;
};
COMPONENT(UICartShopItem, UIScrollComponent, _panel, _background, _slot, _nameText, _durationText, _quantity, _total, _unit,
          OnClickUse, OnClickRemove)

struct UiShopCartButton : Component {  // with how many packages are in the cart; a new one makes it pulse
  Need<CanvasGroup> _button;
  Need<SceneObject> _counter, _pulse;
  Need<Text> _counterText;

  void SetCartAmount(i32 count) {
    EngineExtensions::SetState(_button.get(), count > 0);
    _counter->setActive(count > 0);
    _counterText->set(count > 0 ? str(count) : "");
    if (count > std::exchange(_amount, count) && isRunning() && !_effectC.running()) _effectC = start(PulseC());
  }
  void onDisable() override {
    stopRoutines();
    _pulse->setLocalScale({1, 1, 1});
  }

 private:
  Routine PulseC() {
    constexpr f64 kHalf = 0.15;
    const f64 begin = Time::now();
    for (f64 t = 0; t < 2 * kHalf; t = Time::now() - begin) {
      const f32 scale = 1 + 0.5f * f32(std::clamp(1 - std::abs(t - kHalf) / kHalf, 0.0, 1.0));
      _pulse->setLocalScale({scale, scale, scale});
      co_await endOfFrame();
    }
    _pulse->setLocalScale({1, 1, 1});
  }
  i32 _amount = 0;
  RoutineHandle _effectC;
};
COMPONENT(UiShopCartButton, Component, _button, _counter, _pulse, _counterText)

struct UIShopCart : Component {
  Need<UIWindow> _window;
  Need<SceneObject> _cartSpinner, _spinner;
  Need<UIScrollRect> _scrollRect;
  Need<UiShopCartButton> _cartButton;
  Need<UIPrice> _total;
  Need<Text> _disclaimerText;
  Need<CanvasGroup> _checkoutButton;
  Need<Button> _clearButton;

  void onCreate() override {
    _window->OnStateChangeEvent.on(this, [this](bool) { Close(); });
    PacketReceiver::RegisterCallback(PacketCode::IN_GAME_SHOP_CART_COUNT_UPDATE, this, &UIShopCart::HandleCartAmount);
    _list.Listen(PacketCode::IN_GAME_SHOP_CART_OPEN, this, &UIShopCart::HandleCartOpen);
    _clear.Listen(PacketCode::IN_GAME_SHOP_CART_CLEAR);
    _clear.Locks(*_clearButton);
    for (auto* request : {&_list, &_clear}) request->Shows(*_cartSpinner);
    _details.Listen(PacketCode::IN_GAME_SHOP_PACKAGE_SELECT);  // which the panel about packages shows
    _quantity.Listen(PacketCode::IN_GAME_SHOP_CART_ITEM_UPDATE, this, &UIShopCart::HandleCartItemUpdate);
    _purchase.Listen(PacketCode::IN_GAME_SHOP_CART_PURCHASE, this, &UIShopCart::HandleCartPurchase);
    _purchase.Locks(*_checkoutButton);
    for (auto* request : {&_details, &_quantity, &_purchase}) request->Shows(*_spinner);
    _cartButton->SetCartAmount(0);
    Close();
  }
  void Close() { object->setActive(false); }
  void HandleClickOpen() {
    object->setActive(true);
    _list.Ask(OutPacket(PacketCode::IN_GAME_SHOP_CART_OPEN));
  }
  void AskForDetails(u32 package) { _details.Ask(OutPacket(PacketCode::IN_GAME_SHOP_PACKAGE_SELECT).AddUInt32(package)); }
  void SetQuantity(u32 package, i32 quantity) {
    if (_quantity.Ask(OutPacket(PacketCode::IN_GAME_SHOP_CART_ITEM_UPDATE).AddUInt32(package).AddInt32(quantity)))
      _changed.push_back(package);
  }
  void HandleCartOpen(InPacket& p) {
    const u16 currency = p.GetUInt16();
    _scrollRect->SetItems(p.GetList(p.GetInt32(), [currency](InPacket& e) -> ScrollItem {
      auto entry = std::make_shared<CartShopItem>();
      entry->CurrencyId = currency;
      entry->PackageId = e.GetUInt32();
      entry->Item = std::make_shared<Item>(Item::ConvertFromPacket(e));
      entry->PackageName = e.GetString();
      entry->ReadState(e);
      return entry;
    }));
    object->setActive(true);
  }
  void HandleCartAmount(InPacket& p) {
    constexpr i32 kWarning = 2;  // in the palette
    const i32 count = p.GetInt32();
    const i64 total = p.GetInt64();
    const u16 currency = p.GetUInt16();
    _cartState = p.GetBool();
    EngineExtensions::SetState(_checkoutButton.get(), p.GetBool());
    _cartButton->SetCartAmount(count);
    _total->Show(total, currency);
    if (count <= 0) Close();
    _disclaimerText->set(_cartState ? "" : TextManager::GetText(2713));
    EngineExtensions::SetColorId(*_disclaimerText, kWarning);
  }
  void HandleCartItemUpdate(InPacket& p) {
    const bool isRefused = p.GetUInt8() != 0;  // the row tells again how many there are
    const u32 id = !isRefused ? p.GetUInt32() : _changed.empty() ? 0 : _changed.front();
    const bool removed = !isRefused && p.GetBool();
    if (auto asked = std::ranges::find(_changed, id); asked != _changed.end()) _changed.erase(asked);
    if (!_quantity.IsWaiting()) _changed.clear();
    for (auto& i : _scrollRect->Data()) {
      auto& entry = static_cast<CartShopItem&>(*i);
      if (entry.PackageId != id) continue;
      if (removed) return _scrollRect->RemoveItem(&entry);
      if (!isRefused) entry.ReadState(p);
      if (std::ranges::count(_changed, id)) return;  // the player has pressed again: the last answer counts
      return _scrollRect->UpdateHolder(&entry);
    }
  }
  void HandleClickClear() { _clear.Send(OutPacket(PacketCode::IN_GAME_SHOP_CART_CLEAR)); }

  // ---- buying it
  void HandleClickCartPurchase() {
    if (_cartState) return Purchase(false);
    Ask(2715, false);
  }
  void HandleCartPurchase(InPacket& p) {
    enum Result : u8 { kAccepted, kTooExpensive, kRefused };
    const u8 result = p.GetUInt8();
    if (result == kAccepted) return p.GetBool() ? Close() : Ask(2719, true);
    if (result == kTooExpensive) return TellTooExpensive(p, kTitle, 2711);
    if (result == kRefused) UIPopUpManager::Show(kTitle, 2707);
  }

 private:
  void Ask(i32 question, bool confirmed) {
    UIPopUpManager::Show({.TypePopUp = PopUpData::FULL,
                          .Title = kTitle,
                          .Content = question,
                          .Accept = kAccept,
                          .Cancel = kCancel,
                          .OnAccept = [this, confirmed] { Purchase(confirmed); },
                          .Source = object});
  }
  void Purchase(bool confirmed) { _purchase.Send(OutPacket(PacketCode::IN_GAME_SHOP_CART_PURCHASE).AddBool(confirmed)); }
  bool _cartState = false;    // all of it can be bought
  std::vector<u32> _changed;  // packages whose quantity was asked for, once for each answer that is still to come
  Request _list{this}, _clear{this}, _details{this}, _quantity{this}, _purchase{this};
};
COMPONENT(UIShopCart, Component, _window, _cartSpinner, _spinner, _scrollRect, _cartButton, _total, _disclaimerText,
          _checkoutButton, _clearButton, Close, HandleClickOpen, HandleClickClear, HandleClickCartPurchase)

void UICartShopItem::OnClickUse() { object->above<UIShopCart>()->AskForDetails(_id); }
void UICartShopItem::SendQuantity(i32 quantity) { object->above<UIShopCart>()->SetQuantity(_id, quantity); }
}  // namespace
