// What the server tells of storages, and its answers to requests about items.
#pragma once
#include "engine/core/types.h"

class InPacket;

inline constexpr i32 kItemTitle = 871;  // above the reason why something isn't done with an item

struct ItemPackets {
  static void HandleStorage(InPacket&);
  static void HandleUpdate(InPacket&);
  static void HandleRemove(InPacket&);
  static void HandleMove(InPacket&);
  static void HandleExpansions(InPacket&);
  static void HandlePurchaseExpansion(InPacket&);
  static void HandleUse(InPacket&);  // of several at once, too
  static void HandleDrop(InPacket&);
  static void HandleSplit(InPacket&);
  static void HandleRestore(InPacket&);  // of a broken one
  static void HandleRepair(InPacket&);
  static void HandleShopPrices(InPacket&);
  static void HandlePrice(InPacket&);
  static void HandleNotification(InPacket&);
};
