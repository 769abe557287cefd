// The storages that have pages, and the money that the server counts beside them.
#pragma once
#include "items/storage.h"

struct InventoryManager : SingletonStorage<InventoryManager> {
  struct CurrencyData {
    u16 ID = 0;  // of an item
    i64 amount = 0, max_amount = 0;
  };
  Signal<> OnCurrencyList;
  Signal<const CurrencyData&> OnUpdateCurrency;

  InventoryManager();
  const std::vector<CurrencyData>& GetCurrencies() const { return _currenciesData; }
  const CurrencyData* GetCurrencyDataById(u16 id) const;
  bool IsCurrency(u16 id) const { return GetCurrencyDataById(id); }
  i64 GetCurrencyValueById(u16 id) const;  // 0 when the server does not count it
  i64 GetCurrencyAmount(u16 id) const;     // what it does not count lies in the bag
  bool HasEnoughCurrency(u16 id, i64 value) const { return GetCurrencyAmount(id) >= value; }
  void HandleCurrencyList(InPacket&);
  void HandleCurrencyUpdate(InPacket&);

 private:
  void Reset() override;
  std::vector<CurrencyData> _currenciesData;  // in the server's order
};

struct WarehouseManager : SingletonStorage<WarehouseManager> {
  i64 Money = 0;
  Signal<> OnUpdateMoney;

  WarehouseManager() : SingletonStorage(30, 0, &kWarehouseBagSelect) {}
  void HandleMoney(InPacket&);

 private:
  void Reset() override;
};

struct BuybackManager : SingletonStorage<BuybackManager> {  // what the merchant would give back, by the slots of his list
  BuybackManager() : SingletonStorage(256, 0, nullptr) {}
};

struct TradeManager : SingletonStorage<TradeManager> {  // the player's own offer
  TradeManager() : SingletonStorage(12, 0, nullptr) {}
  static void SendRequest(u32 unit);  // to the player with this index
};
