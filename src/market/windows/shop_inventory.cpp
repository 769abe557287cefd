// What was bought in the cash shop and waits there until the player takes it.
#include "app/audio_manager.h"
#include "market/windows/kept_items.h"
#include "market/windows/shop_rows.h"
#include "net/packet_receiver.h"
#include "ui/window.h"

namespace {
struct UiInventoryShopItem : UIKeptItemRow {
  Need<Text> _durationText;
  void UpdateView(UIScrollViewItem& i) override {
    UIKeptItemRow::UpdateView(i);
    const Item& item = *static_cast<KeptItem&>(i).Item;
    const i32 lasts = item.BuffDuration > 0 ? item.BuffDuration : item.GetRemainTimer(ItemTimer::EXPIRE);
    _durationText->set(ShopDuration(lasts));
    _durationText->object->setActive(lasts > 0);
  }
};
COMPONENT(UiInventoryShopItem, UIKeptItemRow, _durationText)

struct UIShopInventory : UIKeptItems {
  Need<UIWindow> _window;
  Need<SceneObject> _openButton, _nothing;

  void onCreate() override {
    Begin({PacketCode::IN_GAME_SHOP_INVENTORY_DATA, PacketCode::IN_GAME_SHOP_INVENTORY_ITEM_USE, 2701, 2708, true});
    _window->OnStateChangeEvent.on(this, [this](bool) { Close(); });
    PacketReceiver::RegisterCallback(PacketCode::IN_GAME_SHOP_INVENTORY_COUNT_UPDATE, this,
                                     &UIShopInventory::HandleInventoryAmount);
    _openButton->setActive(false);
    _nothing->setActive(false);
    Close();
  }
  void Close() { object->setActive(false); }
  void OpenShopInventory() {
    Open();
    object->setActive(true);
  }
  void HandleInventoryAmount(InPacket& p) {
    const i32 count = p.GetInt32();
    _openButton->setActive(count > 0);
    if (count > std::exchange(_inventoryLastTotalCount, count)) AudioManager::PlayClip({.Asset = "GetItem", .Force = true});
  }

 private:
  void HandleChange() override { _nothing->setActive(_scrollRect->Count() == 0); }
  i32 _inventoryLastTotalCount = 0;
};
COMPONENT(UIShopInventory, UIKeptItems, _window, _openButton, _nothing, Close, OpenShopInventory)
}  // namespace
