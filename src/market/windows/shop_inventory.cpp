// What was bought in the cash shop and waits there until the player takes it.
#include "app/audio_manager.h"
#include "market/windows/channels.h"
#include "market/windows/shop_rows.h"
#include "net/packet_receiver.h"
#include "ui/extensions.h"
#include "ui/list.h"
#include "ui/popup.h"
#include "ui/window.h"

namespace {
constexpr i32 kTitle = 2701;

struct InventoryShopItem : UIScrollViewItem {
  u32 Id = 0;
  SharedItem Item;
  bool Interactable = true;  // false while it is being taken
};
struct UiInventoryShopItem : UIScrollComponent {
  Need<CanvasGroup> _panel;
  Need<UIItemSlot> _slot;
  Need<Text> _nameText, _durationText;
  Need<UintEventChannelSO> _useEvent;

  void UpdateView(UIScrollViewItem& i) override {
    auto& entry = static_cast<InventoryShopItem&>(i);
    _id = entry.Id;
    _slot->Assign(entry.Item);
    _nameText->set(_slot->GetItemName());
    const i32 lasts = entry.Item->BuffDuration > 0 ? entry.Item->BuffDuration : entry.Item->GetRemainTimer(ItemTimer::EXPIRE);
    _durationText->set(ShopDuration(lasts));
    _durationText->object->setActive(lasts > 0);
    EngineExtensions::SetState(_panel.get(), entry.Interactable, false);
  }
  void OnClick() { _useEvent->RaiseEvent(_id); }

 private:
  u32 _id = 0;
};
COMPONENT(UiInventoryShopItem, UIScrollComponent, _panel, _slot, _nameText, _durationText, _useEvent, OnClick)

struct UIShopInventory : Component {
  Need<UIWindow> _window;
  Need<SceneObject> _openButton, _spinner;
  Need<UIScrollRect> _scrollRect;
  Need<UIPage> _page;
  Need<UintEventChannelSO> _useEvent;

  void onCreate() override {
    _window->OnStateChangeEvent.on(this, [this](bool) { Close(); });
    _page->_onPageChanged.on(this, &UIShopInventory::SendInventoryShopListPage);
    _useEvent->OnEventRaised.on(this, &UIShopInventory::AskToTake);
    PacketReceiver::RegisterCallback(PacketCode::IN_GAME_SHOP_INVENTORY_COUNT_UPDATE, this,
                                     &UIShopInventory::HandleInventoryAmount);
    PacketReceiver::RegisterCallback(PacketCode::IN_GAME_SHOP_INVENTORY_DATA, this, &UIShopInventory::HandleInventoryShopData);
    PacketReceiver::RegisterCallback(PacketCode::IN_GAME_SHOP_INVENTORY_ITEM_USE, this, &UIShopInventory::HandleInventoryShopUse);
    _openButton->setActive(false);
    Close();
  }
  void Close() { object->setActive(false); }
  void OpenShopInventory() {
    SendInventoryShopListPage(1);
    _scrollRect->Resume();
    _scrollRect->ScrollToTop(false);
    object->setActive(true);
  }
  void HandleInventoryAmount(InPacket& p) {
    const i32 count = p.GetInt32();
    _openButton->setActive(count > 0);
    if (count > std::exchange(_inventoryLastTotalCount, count)) AudioManager::PlayClip({.Asset = "GetItem", .Force = true});
  }
  void SendInventoryShopListPage(i32 page) {
    OutPacket(PacketCode::IN_GAME_SHOP_INVENTORY_DATA).AddInt32(page).Send();
    _page->SetStatesButtons(false);
    _spinner->setActive(true);
  }
  void HandleInventoryShopData(InPacket& p) {
    const i32 page = p.GetInt32(), pages = p.GetInt32();
    auto entries = p.GetList([](InPacket& e) -> ScrollItem {
      auto entry = std::make_shared<InventoryShopItem>();
      entry->Id = e.GetUInt32();
      entry->Item = std::make_shared<Item>(Item::ConvertFromPacket(e));
      return entry;
    });
    _scrollRect->ScrollToTop(false);
    _scrollRect->SetItems(std::move(entries));
    _page->SetPages(page, pages);
    _page->SetStatesButtons(true);
    _spinner->setActive(false);
  }

  // ---- taking
  void AskToTake(u32 id) {
    UIPopUpManager::Show({.TypePopUp = PopUpData::FULL,
                          .Title = kTitle,
                          .Content = 2708,
                          .OnAccept =
                              [this, id] {
                                OutPacket(PacketCode::IN_GAME_SHOP_INVENTORY_ITEM_USE).AddUInt32(id).Send();
                                SetInteractable(id, false);
                                _spinner->setActive(true);
                              },
                          .Source = object});
  }
  void HandleInventoryShopUse(InPacket& p) {
    enum Result : u8 { kTaken, kGone, kBagFull };
    const u32 id = p.GetUInt32();
    const u8 result = p.GetUInt8();
    _spinner->setActive(false);
    if (result == kTaken) AudioManager::PlayClip({.Asset = "GetItem", .Force = true});
    if (result == kTaken || result == kGone) return Remove(id);
    if (result == kBagFull) UIPopUpManager::Show(kTitle, 349);
    SetInteractable(id, true);
  }

 private:
  InventoryShopItem* Find(u32 id) const {
    for (auto& i : _scrollRect->Data())
      if (auto* entry = static_cast<InventoryShopItem*>(i.get()); entry->Id == id) return entry;
    return nullptr;
  }
  void SetInteractable(u32 id, bool on) {
    auto* entry = Find(id);
    if (!entry) return;
    entry->Interactable = on;
    _scrollRect->UpdateHolder(entry);
  }
  void Remove(u32 id) {
    auto* entry = Find(id);
    if (!entry) return;
    _scrollRect->RemoveItem(entry);
    if (_scrollRect->Count() == 0) SendInventoryShopListPage(std::max(_page->CurrentPage() - 1, 1));
  }
  i32 _inventoryLastTotalCount = 0;
};
COMPONENT(UIShopInventory, Component, _window, _openButton, _spinner, _scrollRect, _page, _useEvent, Close, OpenShopInventory)
}  // namespace
