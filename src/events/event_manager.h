// What the servers tell of their timed events: announcements, and which arena is in which state. Each arena follows its own.
// Arenas tell the player what to do under the upper clock (UIUpperTimer::UpdateText) and in the event feed. What counts stands
// in an <arena-panel>, the result in an <arena-score>.
#pragma once
#include "engine/core/client.h"
#include "engine/core/signal.h"

class InPacket;

class EventManager : public Thing {  // the<EventManager>()
 public:
  static constexpr u8 kNone = 255;
  u8 ID = kNone;  // EventID of the last state that came; it stays
  EventManager();

  struct Entry {  // as the server has told it last
    bool open = false;
    u8 tier = 0;
    i32 leastLevel = 0, mostLevel = 0;
  };
  std::map<u8, Entry> Entries;  // by EventID
  Signal<u8> OnEntry;           // this one is another
  void SetEntry(u8 id, Entry);

  void HandleTimeMessage(InPacket&);
  void HandleState(InPacket&);
  void EventNotification(InPacket&);
  static std::string GetEventName(u8 id);
};
