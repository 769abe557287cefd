// What the server tells of the months: today, the days on which something happens, and those the player has pinned.
#pragma once
#include "engine/core/types.h"

class InPacket;

struct CalendarDate {
  u16 year = 0;
  u8 month = 0, day = 0;  // from 1
  auto operator<=>(const CalendarDate&) const = default;
  static CalendarDate Read(InPacket&);
  CalendarDate NextMonth() const;  // without a day
  i32 FirstWeekday() const;        // of the 1st of its month, 0 Sunday
  i32 DaysInMonth() const;         // 0 when there is no such month
};

struct CalendarInfo {
  struct Event {
    std::string title, desc, url_image;
  };
  struct Day {
    std::vector<Event> events;
    std::string url_decoration;
  };
  CalendarDate today;
  std::map<CalendarDate, Day> days;
  std::set<CalendarDate> pinned;
  static std::optional<CalendarInfo> Read(InPacket&);  // none when there are no years
};
