#include "activities/calendar_info.h"

#include <chrono>

#include "net/packet.h"

CalendarDate CalendarDate::Read(InPacket& p) { return {p.GetUInt16(), p.GetUInt8(), p.GetUInt8()}; }
CalendarDate CalendarDate::NextMonth() const {
  return month == 12 ? CalendarDate{u16(year + 1), 1} : CalendarDate{year, u8(month + 1)};
}

static std::chrono::year_month monthOf(const CalendarDate& d) { return std::chrono::year(d.year) / std::chrono::month(d.month); }
i32 CalendarDate::FirstWeekday() const {
  if (!monthOf(*this).ok()) return 0;
  return i32(std::chrono::weekday(std::chrono::sys_days(monthOf(*this) / 1)).c_encoding());
}
i32 CalendarDate::DaysInMonth() const {
  if (!monthOf(*this).ok()) return 0;
  return i32(unsigned((monthOf(*this) / std::chrono::last).day()));
}

std::optional<CalendarInfo> CalendarInfo::Read(InPacket& p) {
  CalendarInfo info{.today = CalendarDate::Read(p), .days = {}, .pinned = {}};
  auto each = [&p](auto read) {
    for (u8 count = p.GetUInt8(); count > 0 && !p.IsEmpty(); --count) read();
  };
  bool any = false;
  each([&] {
    any = true;
    const u16 year = p.GetUInt16();
    each([&] {
      const u8 month = p.GetUInt8();
      each([&] {
        const u8 day = p.GetUInt8();
        Day content;
        each([&] {
          Event& e = content.events.emplace_back();
          for (std::string* text : {&e.title, &e.desc, &e.url_image}) *text = p.GetString();
        });
        content.url_decoration = p.GetString();
        info.days.try_emplace({year, month, day}, std::move(content));
      });
    });
  });
  if (!any) return std::nullopt;
  each([&] { info.pinned.insert(CalendarDate::Read(p)); });
  return info;
}
