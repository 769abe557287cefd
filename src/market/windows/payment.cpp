// Where more of the shop's currency can be had.
#include "data/my_util.h"
#include "engine/core/parse.h"
#include "engine/ui/plain_text.h"
#include "market/payment_manager.h"
#include "net/packet_receiver.h"
#include "ui/extensions.h"
#include "ui/pool.h"
#include "ui/popup.h"
#include "ui/window.h"

namespace {
struct UIPaymentTalveranPackage : Component {
  Need<Image> _box, _frame;
  Need<Text> _nameText, _amountText, _bonusText, _priceText, _oldPriceText;
  Need<SceneObject> _old, _reduction;
  Need<UintEventChannelSO> _selectPackageEvent{kPaymentSelect};

  void SetData(const PaymentPackage& p, const Ref<Sprite>& box) {
    const i32 bonus = p.extra_talverans - p.talverans;
    const bool isReduced = p.price != p.extra_price;
    _id = p.id;
    _box->setSprite(box);
    _nameText->set(p.name);
    _amountText->set(MyUtil::BuildString(354, CurrencyConverter::ConvertToString(p.extra_talverans)));
    _bonusText->set(bonus ? MyUtil::BuildString(2817, CurrencyConverter::ConvertToString(bonus)) : "");
    _priceText->set(p.extra_price);
    _oldPriceText->set(isReduced ? p.price : "");
    _old->setActive(isReduced);
    _reduction->setActive(isReduced);
    Color color;
    const bool hasColor = parseHtmlColor(p.color, color);
    if (hasColor) _frame->setColor(color);
    _frame->object->setActive(hasColor);
  }
  void OnClick() { _selectPackageEvent->RaiseEvent(_id); }

 private:
  u32 _id = 0;
};
COMPONENT(UIPaymentTalveranPackage, Component, _box, _frame, _nameText, _amountText, _bonusText, _priceText, _oldPriceText, _old,
          _reduction, _selectPackageEvent, OnClick)

struct UIInGameShopPaymentMethod : Component {  // a way to pay
  i32 _id = 0;
  Need<Toggle> _toggle;
  Need<IntEventChannelSO> _inGameShopPaymentMethodSelectEvent{kPaymentMethod};
  void onCreate() override {
    _toggle->join(object->above<ToggleGroup>());
    _toggle->onValueChanged.on(this, [this](bool on) {
      if (on) _inGameShopPaymentMethodSelectEvent->RaiseEvent(_id);
    });
  }
};
COMPONENT(UIInGameShopPaymentMethod, Component, _id, _toggle, _inGameShopPaymentMethodSelectEvent)

struct UIPayment : Component {
  Need<UIWindow> _window;
  Need<ScrollView> _packages;
  Need<UIPool> _packagePool;
  Need<Text> _promoText;
  Need<CanvasGroup> _promoButton;
  std::vector<Ref<UIInGameShopPaymentMethod>> _methods;
  std::vector<Ref<Sprite>> _boxes;  // by place in the list; the last one stands for all that follow

  void onCreate() override {
    if (_boxes.empty()) throw std::runtime_error("the payment window has no pictures for its packages");
    using Type = PaymentManager::ProductType;
    the<PaymentEvents>().OnPurchase.on(this, [this](i32) { Show(PaymentManager::GetProductType()); });
    the<PaymentEvents>().OnBanner.on(this, [this] { Show(Type::OutApp); });
    the<PaymentEvents>().OnCoupon.on(this, [this](const std::string& coupon) {
      if (!coupon.empty()) Show(PaymentManager::GetProductType());
    });
    kPaymentMethod->OnEventRaised.on(this, [this](i32) { _packagePool->AddAll(_packages.get()); });
    the<PaymentEvents>().OnShopClosed.on(this, [this] { _window->Hide(); });
    the<PaymentEvents>().OnAddPackage.on(this, &UIPayment::HandleAddPackage);
    PacketReceiver::RegisterCallback(PacketCode::IN_GAME_SHOP_SHOW_POPUP_PROMO_PACKAGE, this, [](InPacket& p) {
      const i32 percent = p.GetUInt8();
      UIPopUpManager::Show(235, MyUtil::BuildString(2431, percent, MyUtil::SecToString(p.GetInt32(), false)));
    });
    PacketReceiver::RegisterCallback(PacketCode::IN_GAME_SHOP_SHOW_TEXT_PROMO_PACKAGE, this,
                                     [this](InPacket& p) { ShowPromo(p.GetUInt8()); });
    ShowPromo(0);
  }
  void HandleWindowState(bool) {
    _packagePool->AddAll(_packages.get());
    ShowPromo(0);
  }
  void HandleAddPackage(const PaymentPackage& p) {
    if (!_window->IsOpen()) return;
    if (p.icon_id == 0) _packagePool->AddAll(_packages.get());  // a new list
    if (auto* card = _packagePool->Get<UIPaymentTalveranPackage>(_packages.get()))
      card->SetData(p, _boxes[std::min(size_t(p.icon_id), _boxes.size() - 1)]);
  }
  void HandleClickPromo() { OutPacket(PacketCode::IN_GAME_SHOP_SHOW_TEXT_PROMO_PACKAGE).Send(); }

 private:
  void Show(PaymentManager::ProductType type) {  // the packages have been asked for already
    for (auto& method : _methods)
      if (method->_id == i32(type)) method->_toggle->set(true, false);
    _window->Show();
  }
  void ShowPromo(u8 percent) {
    _promoText->set(percent ? MyUtil::BuildString(2432, i32(percent)) : "");
    EngineExtensions::SetState(_promoButton.get(), percent, true, 1, 0);
  }
};
COMPONENT(UIPayment, Component, _window, _packages, _packagePool, _promoText, _promoButton, _methods, _boxes, HandleWindowState,
          HandleClickPromo)
}  // namespace
