// Daily rewards, the calendar and the wheel of fortune, with their pictures.
#include <random>

#include "engine/bundle/contents.h"
#include "engine/render/sprite.h"
#include "realm/items.h"
#include "realm/world.h"

using enum PacketCode;

namespace {
constexpr RealmItem kRewards[] = {{.id = 7169, .durability = 20},
                                  {.id = 7170, .durability = 20},
                                  {.id = 7281},
                                  {.id = 7398},
                                  {.id = 7171, .durability = 10},
                                  {.id = 7185},
                                  {.id = 6144, .durability = 180}};
enum Text : i32 { kBagIsFull = 420, kDailyBonus = 203012 };

// Items and icons of the client as files, "/pictures/item-ring" and "/pictures/Item_14_1".
WebAnswer picture(const Realm& realm, const WebRequest& request) {
  const std::string name = std::filesystem::path(request.path).filename().string();
  const auto file = name.starts_with("Item_") ? realm.bundles / str("icon_item_", name.substr(5, name.rfind('_') - 5))
                                              : realm.bundles.parent_path() / "interface.bundle";
  std::error_code ignored;  // names may be too long
  if (!std::filesystem::exists(file, ignored)) return {404, "no pictures"};
  const auto bundle = Bundle::open(file);
  const auto* entry = bundle->find(name, EntryType::Sprite);
  if (!entry) return {404, "no such picture"};
  const SpriteEntry sprite = readSprite(entry->bytes);
  const Picture all = readPicture(bundle->find(sprite.texture, EntryType::Texture)->bytes);
  const int left = int(sprite.left * f32(all.width)), top = int(sprite.top * f32(all.height));
  Picture one{int(sprite.right * f32(all.width)) - left, int(sprite.bottom * f32(all.height)) - top, {}};
  for (int y = 0; y < one.height; ++y) {
    const auto row = all.pixels.begin() + ((top + y) * all.width + left) * 4;
    one.pixels.insert(one.pixels.end(), row, row + one.width * 4);
  }
  const auto png = writePng(one);
  return {200, std::string(png.begin(), png.end()), "image/png"};
}

constexpr i32 kBonusDays = 29;  // of a round, with the extra one

// Of an account.
struct Visits {
  i32 bonusDays = 0;
  bool showsOnLogin = false;
  i64 day = 0;  // that the next two are of
  i32 spins = 5;
  bool isBonusTaken = false;
};

// ---- daily bonus --------------------------------------------------------------------------------------------------
void sendBonus(Peer& p, const Visits& v) {
  const i64 daysAfterThis = kBonusDays - v.bonusDays - !v.isBonusTaken;
  OutPacket data(DAILY_BONUS_DATA);
  data.AddInt64(p.realm.leftOfDay()).AddInt64(p.realm.leftOfDay(daysAfterThis)).AddBool(!v.isBonusTaken).AddInt32(kBonusDays);
  for (i32 day = 0; day < kBonusDays; ++day) {
    const bool isNext = day == v.bonusDays && !v.isBonusTaken;
    addRecord(data.AddUInt8(day < v.bonusDays ? 2 : isNext ? 1 : 0), kRewards[size_t(day) % std::size(kRewards)]);
  }
  p.send(data.AddBool(true).AddBool(v.showsOnLogin));
}
void takeBonus(Peer& p, Visits& v) {
  if (v.isBonusTaken || !p.character) return;
  const RealmItem& reward = kRewards[size_t(v.bonusDays) % std::size(kRewards)];
  if (exchange(p, {.comes = {reward}}) != Missing::Nothing) {
    p.send(OutPacket(MESSAGE_BOX_ID).AddInt32(kDailyBonus).AddInt32(kBagIsFull));
    return sendBonus(p, v);
  }
  v.isBonusTaken = true, ++v.bonusDays;
  OutPacket taken(DAILY_BONUS_CLAIM);
  p.send(addRecord(taken.AddInt32(1).AddUInt8(2), reward));
}

// ---- calendar -----------------------------------------------------------------------------------------------------
using Pins = std::set<std::array<i32, 3>>;  // year, month, day
struct CalendarEvent {
  i32 inDays;
  i32 title;  // its text follows it
  const char* picture;
};
constexpr CalendarEvent kEvents[] = {
    {0, 205360, "item-scroll"}, {0, 205362, "item-fox"},      {2, 205364, "item-lantern"}, {5, 205366, "item-sword"},
    {11, 205368, "icon-coin"},  {19, 205364, "item-lantern"}, {30, 205370, "item-gem"},
};
void sendCalendar(Peer& p, const Pins& pins) {
  std::map<u16, std::map<u8, std::map<u8, std::vector<CalendarEvent>>>> years;
  for (auto& e : kEvents) {
    const auto [year, month, day] = p.realm.dateIn(e.inDays);
    years[year][month][day].push_back(e);
  }
  const auto [year, month, day] = p.realm.dateIn(0);
  OutPacket data(CALENDAR_DATA);
  data.AddUInt16(year).AddUInt8(month).AddUInt8(day).AddUInt8(u8(years.size()));
  for (auto& [y, months] : years) {
    data.AddUInt16(y).AddUInt8(u8(months.size()));
    for (auto& [m, monthDays] : months) {
      data.AddUInt8(m).AddUInt8(u8(monthDays.size()));
      for (auto& [d, events] : monthDays) {
        data.AddUInt8(d).AddUInt8(u8(events.size()));
        for (auto& e : events)
          data.AddString(inWords(p, e.title))
              .AddString(inWords(p, e.title + 1))
              .AddString(p.realm.httpAddress(str("/pictures/", e.picture)));
        data.AddString("");
      }
    }
  }
  data.AddUInt8(u8(pins.size()));
  for (auto& pin : pins) data.AddUInt16(u16(pin[0])).AddUInt8(u8(pin[1])).AddUInt8(u8(pin[2]));
  p.send(data);
}
void togglePin(Peer& p, InPacket& in, Pins& pins) {
  const std::array<i32, 3> date{in.GetUInt16(), in.GetUInt8(), in.GetUInt8()};
  const bool isNew = pins.size() < 100 && pins.insert(date).second;
  if (!isNew) pins.erase(date);
  p.send(OutPacket(CALENDAR_PIN).AddBool(isNew).AddUInt16(u16(date[0])).AddUInt8(u8(date[1])).AddUInt8(u8(date[2])));
}

// ---- wheel of fortune ---------------------------------------------------------------------------------------------
constexpr RealmItem kPrizes[] = {
    {.id = 7169, .durability = 20}, {.id = 7682},
    {.id = 0, .durability = 30},    {.id = 7398},
    {.id = 7172, .durability = 20}, {.id = 6144, .durability = 180},
    {.id = 3584, .durability = 24}, {.id = 7281},
};
void openWheel(Peer& p, i32 spins) {
  constexpr i32 kEverySpinWins = 205100;
  const std::string& language = p.account->language;
  OutPacket info(WHEEL_FORTUNE_INFO);
  info.AddInt32(i32(std::size(kPrizes)));
  for (auto& prize : kPrizes)
    info.AddString(p.realm.tables.text(language, "ItemName", prize.id))
        .AddString(p.realm.httpAddress(str("/pictures/Item_", prize.id / 512, "_", prize.id % 512)))
        .AddInt32(prize.durability);
  p.send(info.AddInt32(spins).AddString(p.realm.tables.text(language, "Text", kEverySpinWins)).AddString("").AddString(""));
}
void spin(Peer& p, i32& spins) {
  constexpr f64 kTurning = 20;  // seconds
  if (spins <= 0 || !p.character) return p.send(OutPacket(WHEEL_FORTUNE_SPIN).AddUInt8(1));
  const size_t slice = std::random_device()() % std::size(kPrizes);
  p.send(OutPacket(WHEEL_FORTUNE_SPIN).AddUInt8(0).AddUInt8(u8(slice)).AddInt32(--spins));
  p.character->prizes.push_back({kPrizes[slice], p.realm.now() + kTurning});
}
void givePrizes(Peer& p) {
  if (!p.isThere) return;
  std::erase_if(p.character->prizes, [&](auto& prize) {
    const bool isTime = prize.at <= p.realm.now();
    if (isTime) giveOwed(p, prize.item);
    return isTime;
  });
}
}  // namespace

void greetActivities(Peer& p) {
  p.send(OutPacket(DAILY_STATUS).AddBool(true));
  tellErrands(p);
  greetAchiever(p);
  p.send(OutPacket(DAILY_BONUS_OPEN).AddBool(true));
  p.send(OutPacket(WHEEL_FORTUNE_OPEN).AddBool(true));
}
void addActivities(Realm& realm) {
  realm.onHttp("/pictures/", [&realm](const WebRequest& r) { return picture(realm, r); });
  auto on = [&realm, all = std::make_shared<std::map<u32, Visits>>()](PacketCode code, auto f) {
    realm.on(code, [all, f](Peer& p, InPacket& in) {
      if (!p.account) return;
      Visits& v = (*all)[p.account->id];
      if (const i64 today = p.realm.today(); v.day != today)
        v = {.bonusDays = v.bonusDays % kBonusDays, .showsOnLogin = v.showsOnLogin, .day = today};
      f(p, v, in);
    });
  };
  on(DAILY_BONUS_DATA, [](Peer& p, Visits& v, InPacket&) { sendBonus(p, v); });
  on(DAILY_BONUS_CLAIM, [](Peer& p, Visits& v, InPacket&) { takeBonus(p, v); });
  on(DAILY_SET_SHOW, [](Peer&, Visits& v, InPacket& in) { v.showsOnLogin = in.GetBool(); });
  on(WHEEL_FORTUNE_OPEN, [](Peer& p, Visits& v, InPacket&) { openWheel(p, v.spins); });
  on(WHEEL_FORTUNE_SPIN, [](Peer& p, Visits& v, InPacket&) { spin(p, v.spins); });
  realm.dues.push_back(givePrizes);
  realm.on(DAILY_BONUS_CLOSE, [](Peer&, InPacket&) {});
  realm.on(WHEEL_FORTUNE_CLOSE, [](Peer&, InPacket&) {});
  auto pins = std::make_shared<Pins>();
  realm.on(CALENDAR_DATA, [pins](Peer& p, InPacket&) { sendCalendar(p, *pins); });
  realm.on(CALENDAR_PIN, [pins](Peer& p, InPacket& in) { togglePin(p, in, *pins); });
}
