#include "items/inventory.h"

#include "app/player_events.h"
#include "items/storage.h"
#include "net/packet_receiver.h"

InventoryManager::InventoryManager() : SingletonStorage(30, 0, &kInventoryBagSelect) {
  auto tellSlots = [this] {
    auto [taken, all] = GetSlots();
    the<PlayerEvents>().OnUpdateInventory.raise(taken, all);
  };
  OnUpdateItems.on(this, tellSlots);
  OnExpansionUpdate.on(this, tellSlots);
}
void InventoryManager::Reset() {
  StorageManager::Reset();
  _currenciesData.clear();
}

const InventoryManager::CurrencyData* InventoryManager::GetCurrencyDataById(u16 id) const {
  auto at = std::find_if(_currenciesData.begin(), _currenciesData.end(), [id](auto& c) { return c.ID == id; });
  return at == _currenciesData.end() ? nullptr : &*at;
}
i64 InventoryManager::GetCurrencyValueById(u16 id) const {
  auto* currency = GetCurrencyDataById(id);
  return currency ? currency->amount : 0;
}
i64 InventoryManager::GetCurrencyAmount(u16 id) const {
  auto* currency = GetCurrencyDataById(id);
  return currency ? currency->amount : GetItemAmount(id);
}

static InventoryManager::CurrencyData readCurrency(InPacket& p) { return {p.GetUInt16(), p.GetInt64(), p.GetInt64()}; }
void InventoryManager::HandleCurrencyList(InPacket& p) {
  _currenciesData = p.GetList(p.GetUInt8(), readCurrency);
  OnCurrencyList.raise();
  for (auto& c : std::vector(_currenciesData)) the<PlayerEvents>().OnUpdateCurrency.raise(c.ID, c.amount);
  OnUpdateItems.raise();  // what windows ask for may be money, too
}
void InventoryManager::HandleCurrencyUpdate(InPacket& p) {
  const CurrencyData now = readCurrency(p);
  for (auto& known : _currenciesData) {
    if (known.ID != now.ID) continue;
    known = now;
    the<PlayerEvents>().OnUpdateCurrency.raise(now.ID, now.amount);
    OnUpdateCurrency.raise(now);
    return OnUpdateItems.raise();
  }
}

void WarehouseManager::Reset() {
  StorageManager::Reset();
  Money = 0;
}
void WarehouseManager::HandleMoney(InPacket& p) {
  Money = p.GetInt64();
  OnUpdateMoney.raise();
}

void TradeManager::SendRequest(u32 unit) { OutPacket(PacketCode::TRADE_REQUEST).AddUInt32(unit).Send(); }

PACKETS(Always, {WAREHOUSE_MONEY, to<&WarehouseManager::HandleMoney>}, {CURRENCY_LIST, to<&InventoryManager::HandleCurrencyList>},
        {CURRENCY_UPDATE, to<&InventoryManager::HandleCurrencyUpdate>})
