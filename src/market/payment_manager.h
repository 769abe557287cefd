// Buys the shop's currency: the server lists what there is and opens a transaction, the payment itself happens on a page in the
// system's browser. Addresses carry what a payment needs and are never logged.
#pragma once
#include "assets/channel.h"
#include "ui/request.h"

struct PaymentPackage {  // prices are texts as the server writes them
  u32 id = 0;
  std::string name, price, extra_price, color;
  i32 talverans = 0, extra_talverans = 0;  // usually, and now
  i32 icon_id = 0;                         // its place in the list
};

inline const ChannelName<IntEventChannelSO> kPaymentMethod{"Payment/MethodSelectEvent"};  // a ProductType
inline const ChannelName<UintEventChannelSO> kPaymentSelect{"Payment/SelectPackageEvent"};
inline const ChannelName<BoolEventChannelSO> kPaymentDisplay{"Payment/DisplayWindowEvent"};

// A purchase was refused; when the server names an amount, that much more can be bought at once.
void TellTooExpensive(InPacket&, i32 title, i32 refusal);

struct PaymentEvents {     // the<PaymentEvents>()
  Signal<i32> OnPurchase;  // the player wants some: the amount that is missing, or 0
  Signal<> OnBanner;       // what the banner offers
  Signal<const std::string&> OnCoupon;
  Signal<> OnShopClosed;
  Signal<const PaymentPackage&> OnAddPackage;  // one after the other, when the list has come
};

struct PaymentManager : Component {
  enum class ProductType : u8 { OutApp, Android, Harmony, IOS };
  Need<SceneObject> _spinner;
  static ProductType GetProductType();
  void onCreate() override;

 private:
  void HandleClickPurchase(i32 amount);
  void HandleClickBanner();
  void HandleCouponUse(const std::string& coupon);
  void HandleMethod(i32 type);
  void HandleSelectPackage(u32 id);
  void HandlePackageList(InPacket&);
  void HandlePackageTransaction(InPacket&);

  void InitData();
  void AskForPackages(ProductType, i32 amount);
  void Purchase(std::string address);
  std::string PageQuery() const;

  std::string _endpoint;  // where the payment page is
  std::string _coupon, _transactionId;
  u32 _packageId = 0;  // whose transaction is awaited; 0: none
  u32 _promotionId = 0;
  bool _isExtra = false;  // by a banner or a coupon
  Request _packages{this}, _transaction{this};
};
