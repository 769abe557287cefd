// What the servers tell of their timed events: announcements, and which arena is in which state. Each arena follows its own.
#pragma once
#include "engine/core/client.h"

class InPacket;

class EventManager : public Thing {  // the<EventManager>()
 public:
  static constexpr u8 kNone = 255;
  u8 ID = kNone;  // EventID of the last state that came; it stays

  void HandleTimeMessage(InPacket&);
  void HandleState(InPacket&);
  void EventNotification(InPacket&);
  static std::string GetEventName(u8 id);
};
