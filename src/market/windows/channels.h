// What the windows of shops, trade and markets tell each other. Each list shows its things in an information window of its own.
#pragma once
#include "items/windows/item_slot.h"

inline const ChannelName<ItemEventChannelSO> kVendorItemInfo{"Vendor/ItemInfoEvent"};
inline const ChannelName<ItemEventChannelSO> kVendorItemBuy{"Vendor/ItemBuyEvent"};
inline const ChannelName<ItemEventChannelSO> kVendorItemBuyback{"Vendor/ItemBuybackEvent"};
inline const ChannelName<BoolEventChannelSO> kVendorState{"Vendor/WindowStateEvent"};

inline const ChannelName<ByteEventChannelSO> kVendorSection{"VendorExtension/SelectSectionEvent"};
inline const ChannelName<IntEventChannelSO> kVendorRefundSelect{"VendorExtension/RefundItemSelectEvent"};  // slot of the bag
inline const ChannelName<ItemEventChannelSO> kVendorExtensionItemInfo{"VendorExtension/ItemInfoEvent"};
inline const ChannelName<ItemEventChannelSO> kVendorExtensionBuy{"VendorExtension/ItemBuyEvent"};
inline const ChannelName<ItemEventChannelSO> kVendorExtensionRefund{"VendorExtension/ItemRefundEvent"};
inline const ChannelName<BoolEventChannelSO> kVendorExtensionState{"VendorExtension/WindowStateEvent"};

inline const ChannelName<ItemEventChannelSO> kTradeItemInfo{"Trade/ItemInfoEvent"};
inline const ChannelName<BoolEventChannelSO> kTradeState{"Trade/WindowStateEvent"};

inline const ChannelName<ItemEventChannelSO> kAuctionItemInfo{"AuctionHouse/ItemInfoEvent"};
inline const ChannelName<UintEventChannelSO> kAuctionItemRemoved{"AuctionHouse/ItemRemovedEvent"};  // its listing
inline const ChannelName<BoolEventChannelSO> kAuctionState{"AuctionHouse/WindowStateEvent"};
inline const ChannelName<IntEventChannelSO> kAuctionSell{"AuctionHouse/SellEvent"};  // slot of the bag
inline const ChannelName<ListIntChannelSO> kAuctionFilter{"AuctionHouse/FilterFinishEvent"};

inline const ChannelName<BoolEventChannelSO> kRewardStorage{"VelmoraCase/ButtonStateEvent"};  // something lies in it
inline const ChannelName<UintEventChannelSO> kRewardTake{"VelmoraCase/TakeEvent"};            // the entry with this id

inline const ChannelName<ByteEventChannelSO> kShopSection{"InGameShop/SectionSelectEvent"};
inline const ChannelName<UintEventChannelSO> kShopPackage{"InGameShop/PackageSelectEvent"};
inline const ChannelName<ItemEventChannelSO> kShopProduct{"InGameShop/ProductSelectEvent"};
inline const ChannelName<IntEventChannelSO> kShopFilterSelect{"InGameShop/SelectItemFilterEvent"};  // item
inline const ChannelName<ListIntChannelSO> kShopFilterFound{"InGameShop/FindItemIndexEvent"};       // items with such a name
inline const ChannelName<UintEventChannelSO> kShopInventoryUse{
    "InGameShop/InventoryItemUseEvent"};  // take the entry with this id
