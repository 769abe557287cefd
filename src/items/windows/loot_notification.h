#pragma once
#include "assets/singleton.h"
#include "items/item.h"

struct UIFixedContent;

struct UILootNotification : SingletonSimple<UILootNotification> {
  Need<UIFixedContent> FixedContent;
  static void HandleItem(InPacket&);
  void AddItem(SharedItem);
};
