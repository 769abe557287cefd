// The list of what lies around, to take it without aiming, and the button that opens it while there is something.
#include "engine/ui/text.h"
#include "items/windows/item_tooltip.h"
#include "net/network_manager.h"
#include "ui/list.h"
#include "ui/slot_base.h"
#include "ui/window.h"
#include "units/channels.h"
#include "units/loot_manager.h"

namespace {
struct SV_LootItem_Model : UIScrollViewItem {
  u32 Index = 0;
  ::Item Item;
  explicit SV_LootItem_Model(const LootData& d) : Index(d.Index), Item(d.Item) {}
};

struct UILootItem : UIScrollComponent {
  Need<UintEventChannelSO> _lootClickEvent{kLootClick};
  Need<UISlotBase> Slot;
  Need<Text> NameText;
  Need<UIItemToolTip> ToolTip;

  void UpdateView(UIScrollViewItem& i) override {
    auto& model = static_cast<SV_LootItem_Model&>(i);
    _id = model.Index;
    if (Sprite* icon = model.Item.GetIcon()) Slot->Assign(icon);
    else Slot->Unassign();
    NameText->set(Item::GetNameFull(model.Item, true));
    ToolTip->Shown = model.Item;
  }
  void OnClick() { _lootClickEvent->RaiseEvent(_id); }

 private:
  u32 _id = 0;
};
COMPONENT(UILootItem, UIScrollComponent, _lootClickEvent, Slot, NameText, ToolTip, OnClick)

struct UILoot : Component {
  Need<UIWindow> _window;
  Need<UintEventChannelSO> _lootClickEvent{kLootClick};
  Need<BoolEventChannelSO> _lootButtonDisplayEvent{kLootButton};
  Need<UIScrollRect> ScrollList;

  void onCreate() override {
    auto& loot = the<LootManager>();
    loot.LootAddEvent.on(this, &UILoot::AddLoot);
    loot.LootRemoveEvent.on(this, &UILoot::RemoveLoot);
    the<NetworkManager>().OnDisconnect.on(this, &UILoot::Hide);
    _lootClickEvent->OnEventRaised.on(this, &UILoot::HandleClickLoot);
    UpdateCount();
  }
  void HandleWindowState(bool open) {
    if (!open) return;
    std::vector<ScrollItem> rows;
    for (auto& [index, data] : the<LootManager>().ItemList) rows.push_back(std::make_shared<SV_LootItem_Model>(data));
    ScrollList->SetItems(std::move(rows));
  }
  void AddLoot(const LootData& data) {
    if (_window->IsOpen()) ScrollList->AddItem(std::make_shared<SV_LootItem_Model>(data));
    UpdateCount();
  }
  void RemoveLoot(u32 index) {
    for (auto& row : ScrollList->Data())
      if (static_cast<SV_LootItem_Model&>(*row).Index == index) {
        ScrollList->RemoveItem(row.get());
        break;
      }
    UpdateCount();
  }
  void UpdateCount() {
    bool any = the<LootManager>().GetLootAmount() > 0;
    _lootButtonDisplayEvent->RaiseEvent(any);
    if (!any) Hide();
  }
  void HandleClickLoot(u32 index) {
    if (!the<LootManager>().IsLootAvailable()) return;
    the<LootManager>().Loot(index, true);
    Hide();
  }
  void Hide() {
    if (_window->IsOpen()) _window->Hide();
  }
};
COMPONENT(UILoot, Component, _window, _lootClickEvent, _lootButtonDisplayEvent, ScrollList, HandleWindowState)

struct UILootButton : Component {  // of the HUD
  Need<BoolEventChannelSO> _lootButtonDisplayEvent{kLootButton};
  void onCreate() override {
    _lootButtonDisplayEvent->OnEventRaised.on(this, [this](bool shown) { object->setActive(shown); });
    object->setActive(the<LootManager>().GetLootAmount() > 0);
  }
};
COMPONENT(UILootButton, Component, _lootButtonDisplayEvent)
}  // namespace
