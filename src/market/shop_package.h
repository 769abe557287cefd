// A package of the cash shop as the server describes it.
// The shop is one window with a component for each of its parts: pages, the chosen package, cart, bought things, search, banner.
// More of its currency comes through PaymentManager, which opens the payment page in the system's browser.
#pragma once
#include "items/item.h"

struct InGameShopClientFlag {
  enum Flag : u16 { EXCHANGE = 1, DISCOUNT = 2, LIMITED = 4, AMOUNT = 8, RIBBON = 16, FAVOURITE = 32, WISH_LIST = 64 };
};

struct ShopProduct {
  SharedItem Item;
  i32 Duration = 0;  // seconds; 0 or less: for good
};

struct ShopPackage {  // what its flags leave out is 0
  u32 id = 0;
  u16 currency = ItemRecord::kNone, displayItem = ItemRecord::kNone, flags = 0;
  i32 price = 0;  // before the discount
  std::string name;
  i32 limit = 0, bought = 0;
  u8 discount = 0;  // percent
  i32 discountSeconds = 0, secondsLeft = 0;
  std::string color;
  std::vector<ShopProduct> products;
  u8 ribbon = 0;

  static ShopPackage Read(InPacket&);
  static std::vector<ShopProduct> ReadProducts(InPacket&);
  static std::string NameOf(u32 package, const std::string& sent);  // in the player's language, where that knows it

  bool Has(InGameShopClientFlag::Flag f) const { return flags & f; }
  i32 FinalPrice() const { return price > 0 ? i32(price - i64(price) * discount / 100) : price; }
  i32 Duration() const;  // that all products share; 0 when they don't
};
