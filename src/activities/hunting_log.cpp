#include "activities/hunting_log.h"

#include "data/composite_format.h"
#include "data/my_util.h"
#include "net/packet.h"

std::string HuntingDay::ToString(i32 column, bool accumulated) const {
  switch (column) {
    case Date: return formatted("{0:00}/{1:00}/{2}", Day, Month, Year);
    case Level: return str(lvl);
    case Time: return formatted("{0:00}:{1:00}:{2:00}", timeInSec / 3600 % 24, timeInSec / 60 % 60, timeInSec % 60);
    default: {
      const u8 value = u8(column - FirstValue);
      if (accumulated) return CurrencyConverter::ConvertToString(totals[value]);
      const f64 rate = PerSecond(value);
      return rate < 1000 ? formatted("{0:0.00}", rate) : CurrencyConverter::ConvertToString(std::llround(rate));
    }
  }
}
i64 HuntingDay::Key(i32 column) const {
  switch (column) {
    case Date: return (i64(Year) * 100 + Month) * 100 + Day;
    case Level: return lvl;
    case Time: return timeInSec;
    default: return totals[size_t(column - FirstValue)];
  }
}

HuntingMonth HuntingMonth::Read(InPacket& p) {
  HuntingMonth m;
  m.days.resize(std::min<size_t>(p.GetUInt8(), 31));
  const i32 year = p.GetUInt16(), month = p.GetUInt8();
  m.lastDay = std::min<i32>(p.GetUInt8(), i32(m.days.size()));
  for (size_t i = 0; i < m.days.size(); ++i) m.days[i].Year = year, m.days[i].Month = month, m.days[i].Day = i32(i) + 1;
  while (!p.IsEmpty()) {
    const u8 day = p.GetUInt8();
    HuntingDay read{.Year = year, .Month = month, .Day = day, .lvl = p.GetUInt32(), .timeInSec = p.GetInt32(), .isNull = false};
    for (u8 value = 0; value < HuntingDay::Values; ++value)
      read.totals[value] = value == HuntingDay::Kills ? p.GetInt32() : p.GetInt64();
    if (day < 1 || day > m.days.size()) continue;
    m.days[day - 1u] = read;
    m.lastDay = std::max<i32>(m.lastDay, day);
  }
  return m;
}
std::vector<const HuntingDay*> HuntingMonth::Sorted(i32 column, bool descending) const {
  std::vector<const HuntingDay*> all;
  for (auto& day : days)
    if (!day.isNull) all.push_back(&day);
  if (column >= 0)
    std::stable_sort(all.begin(), all.end(), [=](auto* a, auto* b) {
      return descending ? a->Key(column) > b->Key(column) : a->Key(column) < b->Key(column);
    });
  return all;
}
f32 HuntingMonth::Top(u8 value, bool accumulated) const {
  f32 most = 0;
  for (auto& day : days) most = std::max(most, day.Shown(value, accumulated));
  return ClosestPowerOfTen(most);
}

f32 ClosestPowerOfTen(f32 value) {
  if (value <= -1) return -1;
  if (value <= 100) return 100;
  for (f64 power = 1000;; power *= 10) {
    for (f64 share : {0.25, 0.5, 0.75})
      if (share * power > f64(value)) return f32(share * power);
    if (power >= f64(value)) return f32(power);
  }
}
