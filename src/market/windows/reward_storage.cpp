// What the server keeps for the player until it is taken or its time runs out, and the HUD's button to it.
#include "app/audio_manager.h"
#include "data/language.h"
#include "engine/core/clock.h"
#include "market/windows/channels.h"
#include "market/windows/time_left.h"
#include "net/packet_receiver.h"
#include "ui/extensions.h"
#include "ui/list.h"
#include "ui/popup.h"
#include "ui/window.h"

namespace {
constexpr i32 kTitle = 2401;

struct VelmoraCaseItem : UIScrollViewItem {
  u32 Id = 0;
  SharedItem Item;
  i64 RemainingTime = 0;  // seconds, at Tick
  f64 Tick = Time::now();
  i32 TypeKey = 0;  // of a general text
  u8 colorBackgroundID = 0;
  bool Interactable = true;
};
std::shared_ptr<VelmoraCaseItem> readEntry(InPacket& p) {  // but its colour
  auto entry = std::make_shared<VelmoraCaseItem>();
  entry->Id = p.GetUInt32();
  entry->Item = std::make_shared<Item>(Item::ConvertFromPacket(p));
  p.GetUInt8();  // its kind
  entry->RemainingTime = p.GetInt64();
  entry->TypeKey = p.GetInt32();
  return entry;
}

struct UiVelmoraCaseItem : UIScrollComponent {
  Need<CanvasGroup> _panel;
  Need<UIItemSlot> _slot;
  Need<Text> _nameText, _typeText;
  Need<UITimeLeft> _time;
  Need<Image> _background;
  Need<UintEventChannelSO> _takeEvent;

  void UpdateView(UIScrollViewItem& i) override {
    constexpr i32 kUsualBackground = 21, kLabel = 20;  // in the palette
    auto& entry = static_cast<VelmoraCaseItem&>(i);
    _id = entry.Id;
    EngineExtensions::SetColorId(*_background, entry.colorBackgroundID ? entry.colorBackgroundID : kUsualBackground);
    _background->setAlpha(0.6f);
    _slot->Assign(entry.Item);
    _nameText->set(_slot->GetItemName());
    _typeText->set(TextManager::IsText(entry.TypeKey) ? TextManager::GetText(entry.TypeKey) : "");
    EngineExtensions::SetColorId(*_typeText, kLabel);
    _time->Start(entry.RemainingTime, entry.Tick);
    EngineExtensions::SetState(_panel.get(), entry.Interactable);
  }
  void OnClick() { _takeEvent->RaiseEvent(_id); }

 private:
  u32 _id = 0;
};
COMPONENT(UiVelmoraCaseItem, UIScrollComponent, _panel, _slot, _nameText, _typeText, _time, _background, _takeEvent, OnClick)

struct UiVelmoraCase : Component {
  Need<UIWindow> _window;
  Need<UIScrollRect> _scrollRect;
  Need<UIPage> _page;
  Need<SceneObject> _spinner, _emptyNote;
  Need<BoolEventChannelSO> _buttonStateEvent;
  Need<UintEventChannelSO> _takeEvent;

  void onCreate() override {
    PacketReceiver::RegisterCallback(PacketCode::VELMORA_OPEN, this, &UiVelmoraCase::HandleOpen);
    PacketReceiver::RegisterCallback(PacketCode::VELMORA_ITEM_USE, this, &UiVelmoraCase::HandleUse);
    PacketReceiver::RegisterCallback(PacketCode::VELMORA_ITEM_ADD, this, [this](InPacket& p) {
      _scrollRect->AddItem(readEntry(p));
      TellState();
    });
    PacketReceiver::RegisterCallback(PacketCode::VELMORA_ITEM_REMOVE, this, [this](InPacket& p) { Remove(p.GetUInt32()); });
    _page->_onPageChanged.on(this, &UiVelmoraCase::SendSearchListPage);
    _takeEvent->OnEventRaised.on(this, &UiVelmoraCase::AskToTake);
  }
  void HandleWindowState(bool open) {
    if (!open) return _scrollRect->Stop();
    _emptyNote->setActive(false);
    SendSearchListPage(1);
    _scrollRect->Resume();
    _scrollRect->ScrollToTop(false);
  }
  void SendSearchListPage(i32 page) {
    OutPacket(PacketCode::VELMORA_OPEN).AddInt32(page).Send();
    _page->SetStatesButtons(false);
    _spinner->setActive(true);
  }
  void HandleOpen(InPacket& p) {
    const i32 page = p.GetInt32(), pages = p.GetInt32();
    auto entries = p.GetList([](InPacket& e) -> ScrollItem {
      auto entry = readEntry(e);
      entry->colorBackgroundID = e.GetUInt8();
      return entry;
    });
    _scrollRect->ScrollToTop(false);
    _scrollRect->SetItems(std::move(entries));
    _page->SetPages(page, pages);
    _page->SetStatesButtons(true);
    _spinner->setActive(false);
    TellState();
  }

  // ---- taking
  void AskToTake(u32 id) {
    UIPopUpManager::Show({.TypePopUp = PopUpData::FULL,
                          .Title = kTitle,
                          .Content = 2404,
                          .OnAccept =
                              [this, id] {
                                OutPacket(PacketCode::VELMORA_ITEM_USE).AddUInt32(id).Send();
                                SetInteractable(id, false);
                              },
                          .Source = object});
  }
  void HandleUse(InPacket& p) {
    enum Result : u8 { kTaken, kGone, kBagFull };
    const u32 id = p.GetUInt32();
    const u8 result = p.GetUInt8();
    if (result == kTaken)
      if (auto* audio = AudioManager::Instance()) audio->PlayForce("GetItem");
    if (result == kTaken || result == kGone) return Remove(id);
    if (result == kBagFull) UIPopUpManager::Show(kTitle, 349);
    SetInteractable(id, true);
  }

 private:
  VelmoraCaseItem* GetMember(u32 id) const {
    for (auto& i : _scrollRect->Data())
      if (auto* entry = static_cast<VelmoraCaseItem*>(i.get()); entry->Id == id) return entry;
    return nullptr;
  }
  void SetInteractable(u32 id, bool on) {
    auto* entry = GetMember(id);
    if (!entry) return;
    entry->Interactable = on;
    _scrollRect->UpdateHolder(entry);
  }
  void Remove(u32 id) {
    if (auto* entry = GetMember(id)) _scrollRect->RemoveItem(entry);
    if (_scrollRect->Count() == 0) SendSearchListPage(std::max(_page->CurrentPage() - 1, 1));
    TellState();
  }
  void TellState() {
    const bool any = _scrollRect->Count() > 0;
    _emptyNote->setActive(!any);
    _buttonStateEvent->RaiseEvent(any);
  }
};
COMPONENT(UiVelmoraCase, Component, _window, _scrollRect, _page, _spinner, _emptyNote, _buttonStateEvent, _takeEvent,
          HandleWindowState)

struct UiButtonVelmoraCase : Component {
  Need<BoolEventChannelSO> _stateEvent;
  void onCreate() override {
    _stateEvent->OnEventRaised.on(this, [this](bool visible) {
      if (visible && !object->active()) AudioManager::PlayClip({.Asset = "iFMSGAlert", .Force = true});
      object->setActive(visible);
    });
    object->setActive(false);
  }
};
COMPONENT(UiButtonVelmoraCase, Component, _stateEvent)
}  // namespace
