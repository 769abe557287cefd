#include "market/payment_manager.h"

#include "assets/build_settings.h"
#include "engine/platform/device.h"
#include "engine/platform/http.h"
#include "net/login_data.h"
#include "net/network_manager.h"
#include "ui/popup.h"

COMPONENT(PaymentManager, Component, _spinner)

namespace {
constexpr i32 kTitle = 235;
}

void TellTooExpensive(InPacket& p, i32 title, i32 refusal) {
  if (!p.GetBool()) return UIPopUpManager::Show(title, refusal);
  UIPopUpManager::Show({.TypePopUp = PopUpData::FULL,
                        .Title = title,
                        .Content = 2709,
                        .Accept = 2710,
                        .Cancel = 609,
                        .OnAccept = [amount = p.GetInt32()] { the<PaymentEvents>().OnPurchase.raise(amount); }});
}

void PaymentManager::onCreate() {
  the<PaymentEvents>().OnPurchase.on(this, &PaymentManager::HandleClickPurchase);
  the<PaymentEvents>().OnBanner.on(this, &PaymentManager::HandleClickBanner);
  the<PaymentEvents>().OnCoupon.on(this, &PaymentManager::HandleCouponUse);
  kPaymentMethod->OnEventRaised.on(this, &PaymentManager::HandleMethod);
  kPaymentSelect->OnEventRaised.on(this, &PaymentManager::HandleSelectPackage);
  _packages.Listen(PacketCode::PAYMENT_PACKAGES_LIST, this, &PaymentManager::HandlePackageList);
  _transaction.Listen(PacketCode::PAYMENT_CREATE_TRANSACTION, this, &PaymentManager::HandlePackageTransaction);
  for (auto* request : {&_packages, &_transaction}) request->Shows(*_spinner);
  NetworkManager::Get().OnDisconnect.on(this, &PaymentManager::InitData);
}
PaymentManager::ProductType PaymentManager::GetProductType() { return IsHarmony() ? ProductType::Harmony : ProductType::Android; }

// ---- what is for sale
void PaymentManager::HandleClickPurchase(i32 amount) {
  InitData();
  AskForPackages(GetProductType(), amount);
}
void PaymentManager::HandleClickBanner() {
  InitData();
  _isExtra = true;
  AskForPackages(ProductType::OutApp, 0);
}
void PaymentManager::HandleCouponUse(const std::string& coupon) {
  InitData();
  _coupon = coupon;
  _isExtra = true;
  AskForPackages(GetProductType(), 0);
}
void PaymentManager::HandleMethod(i32 type) {  // the same packages, for whoever pays that way
  const bool isExtra = _isExtra;
  InitData();
  _isExtra = isExtra;
  AskForPackages(ProductType(type), 0);
}
void PaymentManager::InitData() {
  _transactionId.clear();
  _packageId = _promotionId = 0;
  _isExtra = false;
}
void PaymentManager::AskForPackages(ProductType type, i32 amount) {
  _packages.Ask(
      OutPacket(PacketCode::PAYMENT_PACKAGES_LIST).AddUInt8(u8(type)).AddString(_coupon).AddUInt8(_isExtra).AddInt32(amount));
}
void PaymentManager::HandlePackageList(InPacket& p) {
  enum Result : u8 { kListed, kRefused };
  const u8 result = p.GetUInt8();
  if (result == kRefused) {
    kPaymentDisplay->RaiseEvent(false);
    UIPopUpManager::Show(kTitle, p.GetString());
  }
  if (result != kListed) return;
  _endpoint = p.GetString();
  auto packages = p.GetList(p.GetUInt8(), [](InPacket& e) {
    PaymentPackage s;
    s.id = e.GetUInt32();
    s.name = e.GetString();
    s.price = e.GetString();
    s.talverans = e.GetInt32();
    s.extra_talverans = e.GetInt32();
    e.GetString();  // another name for what is given on top
    s.extra_price = e.GetString();
    s.color = e.GetString();
    return s;
  });
  for (i32 place = 0; auto& package : packages) {
    package.icon_id = place++;
    the<PaymentEvents>().OnAddPackage.raise(package);
  }
}

// ---- a transaction
void PaymentManager::HandleSelectPackage(u32 id) {
  if (!_transactionId.empty() || _packageId) return;  // one at a time
  if (_transaction.Ask(OutPacket(PacketCode::PAYMENT_CREATE_TRANSACTION).AddUInt32(id))) _packageId = id;
}
void PaymentManager::HandlePackageTransaction(InPacket& p) {
  enum Result : u8 { kOpened, kRefused, kOpenedWithToken };
  if (!_packageId || _transaction.IsOutdated()) return;  // nobody waits for it any more
  const u32 package = std::exchange(_packageId, 0);
  switch (p.GetUInt8()) {
    case kOpened:
      _transactionId = p.GetString();
      _promotionId = p.GetUInt32();
      return Purchase(
          str(_endpoint, "/", package, "/", _coupon.empty() ? "empty" : escapedForAddress(_coupon), "?", PageQuery()));
    case kOpenedWithToken: {
      const u32 page = p.GetUInt32();
      _transactionId = p.GetString();
      return Purchase(str(_endpoint, page, "?jwt=", escapedForAddress(_transactionId)));
    }
    case kRefused: return UIPopUpManager::Show(kTitle, p.GetString());
  }
}
std::string PaymentManager::PageQuery() const {
  auto& device = the<Device>();
  return str("account_id=", the<LoginData>().AccountID, "&uuid=", escapedForAddress(device.identifier),
             "&device_model=", escapedForAddress(device.model), "&device_name=", escapedForAddress(device.name),
             "&isMobile=1&promotion_id=", _promotionId);
}
void PaymentManager::Purchase(std::string address) {
  auto end = [this] { InitData(); };
  UIPopUpManager::Show({.TypePopUp = PopUpData::FULL,
                        .Title = kTitle,
                        .Content = 1398,
                        .Accept = 98,
                        .Cancel = 99,
                        .OnAccept =
                            [end, address = std::string(trimmed(address))] {
                              the<UrlOpener>()(address);
                              end();
                            },
                        .OnCancel = end,
                        .Source = object});
}
