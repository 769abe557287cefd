#pragma once
#include "assets/singleton.h"
#include "items/item.h"

struct UIFixedContent;

struct UILootNotification : SingletonSimple<UILootNotification> {
  Need<UIFixedContent> FixedContent;
  void AddItem(SharedItem);
  void InitInstance() override;
};
