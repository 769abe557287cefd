#include "events/event_manager.h"

#include "data/defines.h"
#include "data/item_color.h"
#include "data/my_util.h"
#include "engine/ui/plain_text.h"
#include "events/fiendcourt.h"
#include "events/redspire.h"
#include "events/wildspire.h"
#include "map/world_data.h"
#include "net/packet_receiver.h"
#include "social/chat_manager.h"
#include "ui/popup.h"
#include "ui/world_events.h"

EventManager::EventManager() {
  the<WorldEvents>().OnChangeMap.on(this, [this](u16 map) {
    if (map == WorldData::kNoWorld) Entries.clear();  // another character comes
  });
}
std::string EventManager::GetEventName(u8 id) {
  constexpr i32 kNames[] = {1115, 1288, 1289, 2235};  // by EventID
  return id < std::size(kNames) ? TextManager::GetText(kNames[id]) : "";
}

void EventManager::SetEntry(u8 id, Entry entry) {
  Entries[id] = entry;
  OnEntry.raise(id);
}

void EventManager::HandleTimeMessage(InPacket& p) {
  constexpr i32 kTexts[] = {1001, 1002, 1003, 1004, 1005, 1006, 2410, 2411};  // opens soon, is open: of each event
  u16 kind = p.GetUInt16();
  u32 value = p.GetUInt32();
  if (kind < std::size(kTexts)) the<ChatManager>().AddEventMessage(MyUtil::BuildString(kTexts[kind], value));
}

void EventManager::HandleState(InPacket& p) {
  ID = p.GetUInt8();
  const u8 state = p.GetUInt8(), subState = p.GetUInt8();
  if (auto* arena = Redspire::Instance(); arena && ID == EventID::REDSPIRE) arena->StateChange(state, subState);
  if (auto* arena = Wildspire::Instance(); arena && ID == EventID::WILDSPIRE) arena->StateChange(state, subState);
  if (ID == EventID::FIENDCOURT) the<Fiendcourt>().StateChange(state);
}

static std::string readNotification(InPacket& p, i32 textId, u8 argument) {
  enum { Number = 1, Duration, ExactDuration, Words };
  const std::string& text = TextManager::GetText(textId);
  switch (argument) {
    case Number: return formatted(text, p.GetInt32());
    case Duration: return formatted(text, MyUtil::SecToString(p.GetInt32(), false));
    case ExactDuration: return formatted(text, MyUtil::SecToString(p.GetInt32(), true));
    case Words: return formatted(text, asPlain(p.GetString()));
    default: return text;
  }
}
void EventManager::EventNotification(InPacket& p) {
  enum { Feed, Notice, Chat, Dialog };
  i32 textId = p.GetInt32();
  u8 argument = p.GetUInt8(), display = p.GetUInt8();
  std::string text = readNotification(p, textId, argument);
  if (display == Feed) the<ChatManager>().AddEventMessage(text);
  if (display == Notice) UIPopUpManager::ShowNotification(text);
  if (display == Dialog) UIPopUpManager::Show("", text);
  if (display != Chat) return;
  u8 type = p.GetUInt8();
  the<ChatManager>().AddMessage(type, "", text, ItemColorType::GetColor(p.GetInt32()));
}

PACKETS(Gameplay, {EVENT_TIME_MESSAGE, to<&EventManager::HandleTimeMessage>})
PACKETS(Always, {EVENT_STATE, to<&EventManager::HandleState>}, {EVENT_NOTIFICATION, to<&EventManager::EventNotification>})
