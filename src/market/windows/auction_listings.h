// A tab of the market with pages of listings: what a search has found, or what the player has for sale.
#pragma once
#include "assets/channel.h"
#include "engine/ui/text.h"
#include "market/windows/channels.h"
#include "ui/list.h"
#include "ui/pool.h"
#include "ui/request.h"
#include "ui/window.h"

struct UIAuctionListings : Component {
  Need<UIWindow> _window;
  Need<Toggle> _tab;
  Need<ScrollView> _scrollRect;
  Need<UIPool> _pool;
  Need<UIPage> _page;
  Need<SceneObject> _spinner;
  Need<Text> _emptyText;
  Need<UintEventChannelSO> _itemRemovedEvent{kAuctionItemRemoved};
  bool _own = false;

  void HandleTab(bool on);
  void SendPage(i32 page);
  void Clear();
  void onCreate() override;

 private:
  void HandleList(InPacket&);
  void HandleItemUpdate(InPacket&);
  Request _pageAsked{this};
};
