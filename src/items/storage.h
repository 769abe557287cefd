// What the player owns, as the server keeps it: items by slot, in pages of which the player has bought some. A storage changes
// by the server's packets alone (item_packets.h); windows follow its signals and ask with UserManager's item requests.
// Windows show items in <item-slot>; a storage with pages is a UIStoragePanel, and <bag-panel/> puts the bag beside whatever
// works with it. What the player has chosen is a ChosenItem: slots change hands while a window is open.
#pragma once
#include "assets/channel.h"
#include "items/item.h"

inline const ChannelName<IntEventChannelSO> kInventoryBagSelect{"Inventory/InventoryExpansionBagSelectEvent"};
inline const ChannelName<IntEventChannelSO> kWarehouseBagSelect{"Warehouse/WarehouseExpansionBagSelectEvent"};
inline const ChannelName<IntEventChannelSO> kFyrlBagSelect{"Fyrl/FyrlExpansionBagSelectEvent"};

struct StorageType {  // storages, and the windows whose cells stand for something else
  enum : u8 {
    Wardrobe,
    Inventory,
    Warehouse,
    Fyrl,
    Sell,
    Trade01,
    Mix,
    Vendor = 10,
    Trade02,
    Potion,
    Buyback,
    ShopProduct,
    AuctionHouseBuy,
    AuctionHouseSell,
    ExpansionF,  // tabs of pages, to drop things on
    ExpansionI,
    ExpansionW,
    SpecialEvent,
    VendorExtension,
    VendorExtensionRefund,
    None
  };
};

class StorageManager : public Thing {
 public:
  const i32 MaxItems;              // on a page
  const i32 InitialExpansionSlot;  // where the first page begins; below are slots of their own

  Signal<i32, const SharedItem&> OnItemUpdate;
  Signal<i32> OnItemRemove;  // also when there was nothing
  Signal<> OnItemChange;     // after each of these
  Signal<> OnUpdateItems;    // after all changes of a packet
  Signal<i32, bool> OnItemBusy;
  Signal<i32> OnItemBecomes;  // another thing, which may come a moment after the answer
  Signal<i32, i64> OnItemPrice;
  Signal<i32, i32> OnItemUpdateNotification;  // the amount that came or went
  Signal<> OnExpansionUpdate;                 // pages were bought, or the server has answered whoever wanted one
  Signal<> OnChangeExpansion;                 // the player looks at another page

  SharedItem GetItem(i32 slot) const;
  u16 GetItemID(i32 slot) const;
  SharedItem GetItemCopy(i32 slot) const;
  const std::map<i32, SharedItem>& GetItems() const { return _items; }
  i32 GetExpansions() const { return _expansions; }  // pages besides the first
  i32 GetFreeSlot() const;  // the lowest that nothing is on its way to; −1: there is none, as in the next
  i32 GetFreeSlot(i32 page) const;
  i32 GetItemCountInExpansion(i32 page) const;
  i32 GetFreeSlotsInExpansion(i32 page) const { return MaxItems - GetItemCountInExpansion(page); }
  std::pair<i32, i32> GetSlots() const { return {i32(_items.size()), EndOfPages()}; }  // taken, all
  i32 SearchItem(u16 id) const;                                                        // its lowest slot, or −1
  i32 GetItemAmount(u16 id) const;
  bool IsBusy(i32 slot) const;
  bool IsMoving(i32 slot) const;                                                    // something from there, or to there
  bool IsTaken(i32 slot) const { return _items.contains(slot) || IsMoving(slot); }  // or soon

  void AddItem(i32 slot, SharedItem);
  void RemoveItem(i32 slot);
  void RemoveItems();
  void SetBusy(i32 slot, bool);
  void SetItemPrice(i32 slot, i64 price);
  void SetExpansions(i32 count);

  // ---- by StorageType; nothing happens for those that hold no items
  static StorageManager* Find(u8 storage);
  static SharedItem GetItem(u8 storage, i32 slot, bool copy);
  static bool IsBusy(u8 storage, i32 slot);
  static void SetBusy(u8 storage, i32 slot, bool);
  static void EndRequest(u8 storage, i32 slot);  // the answer is there: no longer busy
  static void EndUpgrade(u8 storage, i32 slot);  // it has worked: no longer busy, and about to become another thing
  static void SetItemPrice(u8 storage, i32 slot, i64 price);
  static void UpdateItems(u8 storage);
  static void BeginMove(u8 fromStorage, i32 from, u8 toStorage, i32 to);  // both places are busy until the server has answered
  static void EndMove(u8 fromStorage, i32 from, u8 toStorage, i32 to);
  static void MoveItem(u8 fromStorage, i32 from, u8 toStorage, i32 to, bool swap);  // as the server has confirmed
  static void RequestItemPrice(u8 storage, i32 slot);

 protected:
  StorageManager(i32 maxItems, i32 initialSlot, const ChannelName<IntEventChannelSO>* bagSelect);
  virtual void Reset();  // with each scene

 private:
  i32 EndOfPages() const { return FirstSlot(_expansions + 1); }
  i32 FirstSlot(i32 page) const { return InitialExpansionSlot + page * MaxItems; }
  i32 FreeSlot(i32 from, i32 end) const;
  void HandleExpansionBagSelect(i32 page);
  void FreeAll();                    // no request is under way any more
  void HearOf(i32 slot, u16 thing);  // which is there now: that may be the answer to a move
  std::map<i32, SharedItem> _items;
  i32 _expansions = 0;
};

template <class T>
struct SingletonStorage : StorageManager {
  static T* Instance() { return &the<T>(); }
  using StorageManager::StorageManager;
};
