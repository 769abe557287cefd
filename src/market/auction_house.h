// The market where players sell things to each other: what can be searched for, and what one pays with.
#pragma once
#include "engine/core/client.h"
#include "engine/core/signal.h"

class InPacket;
class OutPacket;

struct AuctionHouseSearchFlag {
  enum : u64 { LUCK = 1, EXCELLENT = 2, ANCIENT = 4, HARMONY = 8, OPTION_380 = 16, CLASS = 32, ALL = u64(1) << 31 };
  struct Row {
    u64 flag;
    i32 text;
  };
  static std::span<const Row> Kinds();     // of items
  static std::span<const Row> Elements();  // flags of a byte of their own
};

struct AuctionHouseSearch {
  struct Range {
    u8 min = 0, max = 0;
  };
  std::array<Range, 3> ranges;  // level, option, sockets
  u64 flags = 0;
  u8 elements = 0;
  std::vector<u16> items, currencies;  // none: any

  void Write(OutPacket&) const;
  static AuctionHouseSearch Read(InPacket&);
};

class AuctionHouse : public Thing {  // the<AuctionHouse>()
 public:
  struct CurrencyData {
    u16 Id = 0;      // of an item
    i32 Charge = 0;  // percent that the market keeps
    std::string Name() const;
  };
  void HandleCurrencyList(InPacket&);
  const std::vector<CurrencyData>& Currencies() const { return _currencyList; }
  Signal<> OnCurrencyList;

 private:
  std::vector<CurrencyData> _currencyList;
};
