// What is in a package of the cash shop, beside the page: buying it, its marks, and putting it into the cart.
#include "app/audio_manager.h"
#include "assets/object_pool.h"
#include "data/my_util.h"
#include "engine/core/clock.h"
#include "engine/ui/plain_text.h"
#include "items/tooltip.h"
#include "market/payment_manager.h"
#include "market/windows/channels.h"
#include "market/windows/shop_rows.h"
#include "net/packet_receiver.h"
#include "ui/extensions.h"
#include "ui/pool.h"
#include "ui/popup.h"
#include "ui/tab.h"
#include "ui/tooltip.h"
#include "ui/window.h"

namespace {
constexpr i32 kTitle = 235, kCart = 2703;

struct UIShopMark : Component {  // a button that is on or off, as the server has it
  Need<Image> _icon;
  Need<UIToolTip> _tip;
  std::vector<Ref<Sprite>> _sprites;  // off, on
  std::vector<i32> _textIds;          // what a touch will do
  void onCreate() override {
    if (_sprites.size() != 2 || _textIds.size() != 2) throw std::runtime_error("a mark needs two pictures and two texts");
  }
  void Set(bool on) {
    _isOn = on;
    _icon->setSprite(_sprites[on]);
    _tip->TextID = _textIds[on];
  }
  bool IsOn() const { return _isOn; }

 private:
  bool _isOn = false;
};
COMPONENT(UIShopMark, Component, _icon, _tip, _sprites, _textIds)

struct UIShopPackageInfo : Component {
  Need<UIWindow> _window;
  Need<SceneObject> _packages, _products, _productDetail, _spinner;
  Need<UIPool> _productPool;
  Need<Image> _icon, _productIcon;
  Need<Text> _nameText, _productText, _toolTipText;
  Need<UIPrice> _price;
  Need<CanvasGroup> _buyButton, _listButtons;
  Need<Button> _addButton;
  Need<UIShopMark> _favourite, _wish;
  Need<UintEventChannelSO> _inGameShopPackageSelectEvent{kShopPackage};
  Need<ItemEventChannelSO> _inGameShopProductSelectEvent{kShopProduct};

  void onCreate() override {
    _window->OnStateChangeEvent.on(this, [this](bool) { Close(); });
    _inGameShopPackageSelectEvent->OnEventRaised.on(this, &UIShopPackageInfo::ShowCard);
    _inGameShopProductSelectEvent->OnEventRaised.on(this, &UIShopPackageInfo::HandleProductSelect);
    PacketReceiver::RegisterCallback(PacketCode::IN_GAME_SHOP_PACKAGE_SELECT, this, &UIShopPackageInfo::HandlePackageSelect);
    _buy.Listen(PacketCode::IN_GAME_SHOP_BUY, this, &UIShopPackageInfo::HandleBuy);
    _buy.Locks(*_buyButton);
    _addToCart.Listen(PacketCode::IN_GAME_SHOP_CART_ADD_PACKAGE, this, &UIShopPackageInfo::HandleAddCartPackage);
    _addToCart.Locks(*_addButton);
    _addToCart.Shows(*_spinner);
    _favouriteAsked.Listen(*_favourite);
    _wishAsked.Listen(*_wish);
    PacketReceiver::RegisterCallback(PacketCode::IN_GAME_SHOP_PACKAGE_FAVOURITE, this, [this](InPacket& p) {
      const u32 id = p.GetUInt32();
      const bool on = p.GetBool();
      if (auto* card = FindCard(id)) card->HandlePackageFavourite(on);
      if (id == _selectedPackageId) _favourite->Set(on);
    });
    PacketReceiver::RegisterCallback(PacketCode::IN_GAME_SHOP_PACKAGE_WISH_LIST, this, [this](InPacket& p) {
      const u32 id = p.GetUInt32();
      const bool on = p.GetBool();
      if (auto* card = FindCard(id)) card->HandlePackageWish(on);
      if (id == _selectedPackageId) _wish->Set(on);
    });
    Close();
  }
  void Close() {
    object->setActive(false);
    _productPool->AddAll(_products.get());
  }

  // ---- what it shows
  void ShowCard(u32 id) {
    auto* card = FindCard(id);
    if (!card) return;
    auto& package = card->Data();
    Show(id, package.displayItem, package.name, card->Price(), package.currency, package.products);
    MyUtil::SetCanvasGroup(_buyButton.get(), true, false);
    MyUtil::SetCanvasGroup(_listButtons.get(), true, false);
    _favourite->Set(card->IsFav());
    _wish->Set(card->IsWish());
  }
  void HandlePackageSelect(InPacket& p) {  // from the cart: the package need not be on the page
    if (p.GetUInt8() != 0) return UIPopUpManager::Show(kCart, 2717);
    const u32 id = p.GetUInt32();
    const u16 displayItem = p.GetUInt16();
    const std::string name = ShopPackage::NameOf(id, p.GetString());
    const i32 price = p.GetInt32();
    const u16 currency = p.GetUInt16(), flags = p.GetUInt16();
    const bool canBuy = p.GetBool(), canList = p.GetBool();
    if (!_window->IsOpen()) return;
    Show(id, displayItem, name, price, currency, ShopPackage::ReadProducts(p));
    MyUtil::SetCanvasGroup(_buyButton.get(), canBuy, false);
    MyUtil::SetCanvasGroup(_listButtons.get(), canList, false);
    _favourite->Set(flags & InGameShopClientFlag::FAVOURITE);
    _wish->Set(flags & InGameShopClientFlag::WISH_LIST);
  }
  void onFrame() override {  // its discount may end, also while the player is asked or looks at another page
    if (Time::wall() >= _reducedUntil) ShowPrice(_fullPrice, _currency);
  }
  void HandleProductSelect(const Ref<UIItemSlot>& slot) {
    const Item* item = slot ? slot->GetItem().get() : nullptr;
    _productDetail->setActive(item);
    _toolTipText->set("");
    if (!item) return;
    _productIcon->setSprite(item->GetIcon());
    _productText->set(slot->GetItemName());
    ItemToolTipManager::Build(_toolTipText.get(), {.Item = item, .StorageType = slot->m_SlotGroup});
  }

  // ---- what can be done with it
  void HandleClickPackagePurchase() {
    auto* card = FindCard(_selectedPackageId);
    if (card && card->object != _card.get()) ShowCard(card->Id());  // its page has come again, perhaps with another price
    UIPopUpManager::Show({.TypePopUp = PopUpData::FULL,
                          .Title = kTitle,
                          .Content = MyUtil::BuildString(_isBound ? 1583 : 350, _nameText->text, _cost),
                          .Accept = 351,
                          .Cancel = 352,
                          .OnAccept =
                              [this, id = _selectedPackageId] {
                                _buy.Send(OutPacket(PacketCode::IN_GAME_SHOP_BUY).AddUInt32(id));
                                Close();
                              },
                          .Source = object,
                          .While = Unchanged([this] { return std::pair(_selectedPackageId, _cost); })});
  }
  void HandleBuy(InPacket& p) {
    enum Result : u8 { kBought, kTooExpensive = 4 };
    constexpr ResultText kAnswers[] = {{0, 344}, {1, 345}, {2, 346}, {3, 347}, {5, 349}, {6, 1346}};
    const u8 result = p.GetUInt8();
    if (result == kBought) {
      auto* card = FindCard(p.GetUInt32());
      const i32 limit = p.GetInt32(), bought = p.GetInt32();
      if (card) card->UpdateAmount(bought, limit);
    }
    if (result == kTooExpensive) return TellTooExpensive(p, kTitle, 2357);
    ShowResult(result, p, kTitle, kAnswers);
  }
  void HandleClickFavourite() { _favouriteAsked.Send(_selectedPackageId, !_favourite->IsOn()); }
  void HandleClickWish() { _wishAsked.Send(_selectedPackageId, !_wish->IsOn()); }
  void HandleClickAddCartPackage() {
    if (_addToCart.Send(OutPacket(PacketCode::IN_GAME_SHOP_CART_ADD_PACKAGE).AddUInt32(_selectedPackageId)))
      _addedPackageId = _selectedPackageId;
  }
  void HandleAddCartPackage(InPacket& p) {
    constexpr ResultText kRefusals[] = {{1, 2705}, {2, 2706}, {3, 2712}};
    if (const u8 result = p.GetUInt8()) return ShowResult(result, p, kCart, kRefusals);
    AudioManager::PlayClip({.Asset = "GetItem", .Force = true});
    if (_addedPackageId.value_or(_selectedPackageId) == _selectedPackageId) Close();  // else another one is looked at by now
  }

 private:
  UIInGameShopPackage* FindCard(u32 id) const { return FindPackageInList(*_packages, id); }
  void ShowPrice(i32 price, u16 currency) {
    const std::string& money = LanguageManager::GetText(LanguageFile::ItemName, currency);
    _cost = price > 0 ? str(CurrencyConverter::ConvertToString(price), " ", money) : TextManager::GetText(353);
    _price->Show(price, currency);
    _currency = currency;
    _reducedUntil = INFINITY;
  }
  void Show(u32 id, u16 displayItem, const std::string& name, i32 price, u16 currency, const std::vector<ShopProduct>& products) {
    _selectedPackageId = id;
    auto has = [&](u32 flag) { return products.size() == 1 && products[0].Item->HasChainedId(flag); };
    _isBound = has(ItemChainedFlag::EXCHANGE) || has(ItemChainedFlag::EXCHANGE_TIME);
    HandleProductSelect({});
    EngineExtensions::SetItemIcon(*_icon, displayItem);
    _nameText->set(name.empty() ? Item::GetItemNameWithColor(Item(displayItem)) : asPlain(name));
    ShowPrice(price, currency);
    auto* card = FindCard(id);
    _card = card ? card->object : nullptr;
    if (card && card->Price() == price) _reducedUntil = card->ReducedUntil(), _fullPrice = card->Data().price;
    _productPool->AddAll(_products.get());
    object->setActive(true);
    for (bool first = true; auto& product : products)
      if (auto* row = _productPool->Get<UIInGameShopProduct>(_products.get()))
        row->SetData(product.Item, product.Duration, std::exchange(first, false));
  }
  u32 _selectedPackageId = 0;
  std::optional<u32> _addedPackageId;  // to the cart, the last one
  Spawned _card;                       // that the page had as this was told
  std::string _cost;
  i32 _fullPrice = 0;  // once its discount is over
  f64 _reducedUntil = INFINITY;
  u16 _currency = ItemRecord::kNone;
  bool _isBound = false;  // what is in it can't be given away
  Request _buy{this}, _addToCart{this};
  ShopMarkRequest _favouriteAsked{this, PacketCode::IN_GAME_SHOP_PACKAGE_FAVOURITE},
      _wishAsked{this, PacketCode::IN_GAME_SHOP_PACKAGE_WISH_LIST};
};
COMPONENT(UIShopPackageInfo, Component, _window, _packages, _products, _productDetail, _spinner, _productPool, _icon,
          _productIcon, _nameText, _productText, _toolTipText, _price, _buyButton, _listButtons, _addButton, _favourite, _wish,
          _inGameShopPackageSelectEvent, _inGameShopProductSelectEvent, Close, HandleClickPackagePurchase, HandleClickFavourite,
          HandleClickWish, HandleClickAddCartPackage)
}  // namespace
