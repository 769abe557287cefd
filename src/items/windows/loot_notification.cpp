// Whatever the player gets is told for a moment, the newest on top, and in the chat.
#include "items/windows/loot_notification.h"
#include "data/my_util.h"
#include "items/windows/item_slot.h"
#include "net/packet_receiver.h"
#include "social/chat_manager.h"
#include "ui/fixed_lists.h"

namespace {
struct SV_LootNotificationItem_Model : UIFixedContentModel {
  SharedItem item;
};
struct UILootNotificationSlot : UIFixedContentItem {
  Need<UIItemSlot> Slot;
  Need<Text> Name;
  void UpdateItem(UIFixedContentModel& model) override {
    auto& item = static_cast<SV_LootNotificationItem_Model&>(model).item;
    Slot->Assign(std::make_shared<Item>(item->CreateCopy()));
    Name->set(Item::GetNameFull(*item, true));
  }
};
COMPONENT(UILootNotificationSlot, UIFixedContentItem, Slot, Name)
}  // namespace

COMPONENT(UILootNotification, Component, FixedContent)

void UILootNotification::InitInstance() {
  PacketReceiver::RegisterCallback(PacketCode::ITEM_NOTIFICATION, this,
                                   [this](InPacket& p) { AddItem(std::make_shared<Item>(Item::ConvertFromPacket(p))); });
}
void UILootNotification::AddItem(SharedItem item) {
  const std::string name = Item::GetNameFull(*item, true);
  auto row = std::make_shared<SV_LootNotificationItem_Model>();
  row->item = std::move(item);
  FixedContent->AddItem(row);
  the<ChatManager>().AddMessage(ChatType::SystemSimple, "", MyUtil::BuildString(1632, name), colorOf(0x3399FFFF));
}
