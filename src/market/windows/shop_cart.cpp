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
  Need<VoidEventChannelSO> _OnSendCartItemUpdate{kShopCartUpdate};

  u32 Id() const { return _id; }
  void onCreate() override {
    _quantity->onEndEdit.on(this, [this](i64 value) { SendQuantity(i32(value)); });
  }
  void UpdateView(UIScrollViewItem& i) override {
    auto& entry = static_cast<CartShopItem&>(i);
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
  void OnClickUse() { OutPacket(PacketCode::IN_GAME_SHOP_PACKAGE_SELECT).AddUInt32(_id).Send(); }
  void OnClickRemove() { SendQuantity(0); }

 private:
  void SendQuantity(i32 quantity) {
    OutPacket(PacketCode::IN_GAME_SHOP_CART_ITEM_UPDATE).AddUInt32(_id).AddInt32(quantity).Send();
    _OnSendCartItemUpdate->RaiseEvent();
  }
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
          _OnSendCartItemUpdate, OnClickUse, OnClickRemove)

struct UiShopCartButton : Component {  // with how many packages are in the cart; a new one makes it pulse
  Need<CanvasGroup> _button;
  Need<SceneObject> _counter, _pulse;
  Need<Text> _counterText;

  void SetCartAmount(i32 count) {
    EngineExtensions::SetState(_button.get(), count > 0);
    _counter->setActive(count > 0);
    _counterText->set(count > 0 ? str(count) : "");
    if (count > std::exchange(_amount, count) && !_effectC.running()) _effectC = start(PulseC());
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
  Need<VoidEventChannelSO> _OnSendCartItemUpdate{kShopCartUpdate};

  void onCreate() override {
    _window->OnStateChangeEvent.on(this, [this](bool) { Close(); });
    _OnSendCartItemUpdate->OnEventRaised.on(this, [this] { _spinner->setActive(true); });
    PacketReceiver::RegisterCallback(PacketCode::IN_GAME_SHOP_CART_OPEN, this, &UIShopCart::HandleCartOpen);
    PacketReceiver::RegisterCallback(PacketCode::IN_GAME_SHOP_CART_COUNT_UPDATE, this, &UIShopCart::HandleCartAmount);
    PacketReceiver::RegisterCallback(PacketCode::IN_GAME_SHOP_CART_ITEM_UPDATE, this, &UIShopCart::HandleCartItemUpdate);
    PacketReceiver::RegisterCallback(PacketCode::IN_GAME_SHOP_CART_PURCHASE, this, &UIShopCart::HandleCartPurchase);
    PacketReceiver::RegisterCallback(PacketCode::IN_GAME_SHOP_CART_CLEAR, this,
                                     [this](InPacket&) { _cartSpinner->setActive(false); });
    _cartButton->SetCartAmount(0);
    Close();
  }
  void Close() { object->setActive(false); }
  void HandleClickOpen() {
    object->setActive(true);
    _cartSpinner->setActive(true);
    OutPacket(PacketCode::IN_GAME_SHOP_CART_OPEN).Send();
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
    _cartSpinner->setActive(false);
    _spinner->setActive(false);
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
    _spinner->setActive(false);
    if (p.GetUInt8() != 0) return;
    const u32 id = p.GetUInt32();
    const bool removed = p.GetBool();
    for (auto& i : _scrollRect->Data()) {
      auto& entry = static_cast<CartShopItem&>(*i);
      if (entry.PackageId != id) continue;
      if (removed) return _scrollRect->RemoveItem(&entry);
      entry.ReadState(p);
      return _scrollRect->UpdateHolder(&entry);
    }
  }
  void HandleClickClear() {
    OutPacket(PacketCode::IN_GAME_SHOP_CART_CLEAR).Send();
    _cartSpinner->setActive(true);
  }

  // ---- buying it
  void HandleClickCartPurchase() {
    if (_cartState) return Purchase(false);
    Ask(2715, false);
  }
  void HandleCartPurchase(InPacket& p) {
    enum Result : u8 { kAccepted, kTooExpensive, kRefused };
    _spinner->setActive(false);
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
  void Purchase(bool confirmed) {
    OutPacket(PacketCode::IN_GAME_SHOP_CART_PURCHASE).AddBool(confirmed).Send();
    if (!confirmed) _spinner->setActive(true);
  }
  bool _cartState = false;  // all of it can be bought
};
COMPONENT(UIShopCart, Component, _window, _cartSpinner, _spinner, _scrollRect, _cartButton, _total, _disclaimerText,
          _checkoutButton, _OnSendCartItemUpdate, Close, HandleClickOpen, HandleClickClear, HandleClickCartPurchase)
}  // namespace
