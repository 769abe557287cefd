// What the server keeps for the player until it is taken or its time runs out, and the HUD's button to it.
#include "app/audio_manager.h"
#include "data/language.h"
#include "engine/core/clock.h"
#include "market/windows/channels.h"
#include "market/windows/kept_items.h"
#include "net/packet_receiver.h"
#include "ui/extensions.h"
#include "ui/time_left.h"
#include "ui/window.h"

namespace {
struct VelmoraCaseItem : KeptItem {
  i64 RemainingTime = 0;  // seconds, at Tick
  f64 Tick = Time::wall();
  i32 TypeKey = 0;  // of a general text
  u8 colorBackgroundID = 0;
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

struct UiVelmoraCaseItem : UIKeptItemRow {
  Need<Text> _typeText;
  Need<UITimeLeft> _time;
  Need<Image> _background;

  void UpdateView(UIScrollViewItem& i) override {
    constexpr i32 kUsualBackground = 21, kLabel = 20;  // in the palette
    UIKeptItemRow::UpdateView(i);
    auto& entry = static_cast<VelmoraCaseItem&>(i);
    EngineExtensions::SetColorId(*_background, entry.colorBackgroundID ? entry.colorBackgroundID : kUsualBackground);
    _background->setAlpha(0.6f);
    _typeText->set(TextManager::IsText(entry.TypeKey) ? TextManager::GetText(entry.TypeKey) : "");
    EngineExtensions::SetColorId(*_typeText, kLabel);
    _time->Start(entry.RemainingTime, entry.Tick);
  }
};
COMPONENT(UiVelmoraCaseItem, UIKeptItemRow, _typeText, _time, _background)

struct UiVelmoraCase : UIKeptItems {
  Need<SceneObject> _emptyNote;
  Need<BoolEventChannelSO> _buttonStateEvent{kRewardStorage};

  void onCreate() override {
    Begin({PacketCode::VELMORA_OPEN, PacketCode::VELMORA_ITEM_USE, 2401, 2404});
    PacketReceiver::RegisterCallback(PacketCode::VELMORA_ITEM_ADD, this, [this](InPacket& p) {
      auto entry = readEntry(p);
      if (!Find(entry->Id)) _scrollRect->AddItem(std::move(entry));  // back in town, those that wait are told again
      HandleChange();
    });
    PacketReceiver::RegisterCallback(PacketCode::VELMORA_ITEM_REMOVE, this, [this](InPacket& p) { Remove(p.GetUInt32()); });
  }
  void HandleWindowState(bool open) {
    if (!open) return _scrollRect->Stop();
    _emptyNote->setActive(false);
    Open();
  }

 private:
  ScrollItem Read(InPacket& p) override {
    auto entry = readEntry(p);
    entry->colorBackgroundID = p.GetUInt8();
    return entry;
  }
  void HandleChange() override {
    const bool any = _scrollRect->Count() > 0;
    _emptyNote->setActive(!any);
    _buttonStateEvent->RaiseEvent(any);
  }
};
COMPONENT(UiVelmoraCase, UIKeptItems, _emptyNote, _buttonStateEvent, HandleWindowState)

struct UiButtonVelmoraCase : Component {
  Need<BoolEventChannelSO> _stateEvent{kRewardStorage};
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
