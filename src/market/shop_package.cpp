#include "market/shop_package.h"

#include "data/language.h"
#include "net/packet.h"

std::string ShopPackage::NameOf(u32 package, const std::string& sent) {
  const std::string& known = LanguageManager::GetText(LanguageFile::InGameShopPackage, i32(package));
  return known.empty() ? sent : known;
}
std::vector<ShopProduct> ShopPackage::ReadProducts(InPacket& p) {
  return p.GetList(p.GetUInt8(), [](InPacket& e) {
    auto item = std::make_shared<Item>(Item::ConvertFromPacket(e));
    return ShopProduct{std::move(item), e.GetInt32()};
  });
}
ShopPackage ShopPackage::Read(InPacket& p) {
  using enum InGameShopClientFlag::Flag;
  ShopPackage s;
  s.id = p.GetUInt32();
  s.currency = p.GetUInt16();
  s.price = p.GetInt32();
  s.displayItem = p.GetUInt16();
  s.flags = p.GetUInt16();
  s.name = NameOf(s.id, p.GetString());
  if (s.Has(AMOUNT)) {
    s.limit = p.GetInt32();
    s.bought = p.GetInt32();
  }
  if (s.Has(DISCOUNT)) {
    s.discount = std::min<u8>(p.GetUInt8(), 100);
    s.discountSeconds = p.GetInt32();
  }
  if (s.Has(LIMITED)) s.secondsLeft = p.GetInt32();
  if (s.Has(EXCHANGE)) p.GetInt32();  // when it can be traded again
  s.color = p.GetString();
  s.products = ReadProducts(p);
  if (s.Has(RIBBON)) s.ribbon = p.GetUInt8();
  return s;
}
i32 ShopPackage::Duration() const {
  const i32 first = products.empty() ? 0 : products.front().Duration;
  const bool shared = std::all_of(products.begin(), products.end(), [&](auto& p) { return p.Duration == first; });
  return shared && first > 0 ? first : 0;
}
