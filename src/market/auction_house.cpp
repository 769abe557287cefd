#include "market/auction_house.h"

#include "data/language.h"
#include "net/packet_receiver.h"

std::span<const AuctionHouseSearchFlag::Row> AuctionHouseSearchFlag::Kinds() {
  constexpr auto bit = [](i32 n) { return u64(1) << n; };
  static constexpr Row rows[] = {
      {bit(6), 1250},  {bit(7), 1251},  {bit(38), 2564}, {bit(39), 2010}, {bit(8), 1252},  {bit(9), 1253},  {bit(10), 1254},
      {bit(11), 1255}, {bit(19), 1263}, {bit(12), 1256}, {bit(13), 1257}, {bit(14), 1258}, {bit(15), 1259}, {bit(35), 1764},
      {bit(16), 1260}, {bit(17), 1261}, {bit(18), 1262}, {bit(36), 2519}, {bit(37), 2520}, {bit(20), 1264}, {bit(21), 1265},
      {bit(22), 1266}, {bit(23), 1267}, {bit(24), 1268}, {bit(25), 1269}, {bit(26), 1270}, {bit(27), 1271}, {bit(28), 1272},
      {bit(29), 1273}, {bit(34), 1763}, {bit(30), 1274}, {bit(32), 1495}, {bit(33), 1496},
  };
  return rows;
}
std::span<const AuctionHouseSearchFlag::Row> AuctionHouseSearchFlag::Elements() {
  static constexpr Row rows[] = {{2, 112}, {4, 113}, {8, 114}, {16, 115}, {32, 116}};
  return rows;
}

void AuctionHouseSearch::Write(OutPacket& p) const {
  for (auto& r : ranges) p.AddUInt8(r.min).AddUInt8(r.max);
  p.AddUInt64(flags).AddUInt8(elements).AddInt32(i32(items.size()));
  for (u16 id : items) p.AddUInt16(id);
  p.AddUInt8(u8(currencies.size()));
  for (u16 id : currencies) p.AddUInt16(id);
}
AuctionHouseSearch AuctionHouseSearch::Read(InPacket& p) {
  AuctionHouseSearch s;
  auto readId = [](InPacket& e) { return e.GetUInt16(); };
  for (auto& r : s.ranges) {
    r.min = p.GetUInt8();
    r.max = p.GetUInt8();
  }
  s.flags = p.GetUInt64();
  s.elements = p.GetUInt8();
  s.items = p.GetList(p.GetInt32(), readId);
  s.currencies = p.GetList(p.GetUInt8(), readId);
  return s;
}

std::string AuctionHouse::CurrencyData::Name() const { return LanguageManager::GetText(LanguageFile::ItemName, Id); }
void AuctionHouse::HandleCurrencyList(InPacket& p) {
  _currencyList = p.GetList([](InPacket& e) {
    const u16 id = e.GetUInt16();
    return CurrencyData{id, e.GetInt32()};
  });
  OnCurrencyList.raise();
}

PACKETS(Always, {AUCTION_HOUSE_CURRENCY_LIST, to<&AuctionHouse::HandleCurrencyList>})
