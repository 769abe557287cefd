// Daily rewards, the calendar and the wheel of fortune, with their pictures.
#include <chrono>
#include <random>

#include "engine/bundle/contents.h"
#include "engine/render/sprite.h"
#include "realm/items.h"

using enum PacketCode;

namespace {
constexpr RealmItem kRewards[] = {{.id = 7169, .durability = 20},
                                  {.id = 7170, .durability = 20},
                                  {.id = 7281},
                                  {.id = 7398},
                                  {.id = 7171, .durability = 10},
                                  {.id = 7185},
                                  {.id = 6144}};
constexpr i64 kDay = 86'400;
enum Text : i32 { kBagIsFull = 420, kDailyBonus = 203012, kWheel = 203015 };

// Items and icons of the client as files, "/pictures/item-ring".
WebAnswer picture(const Realm& realm, const WebRequest& request) {
  const auto file = realm.bundles.parent_path() / "interface.bundle";
  if (!std::filesystem::exists(file)) return {404, "no pictures"};
  const auto bundle = Bundle::open(file);
  const auto* entry = bundle->find(std::filesystem::path(request.path).filename().string(), EntryType::Sprite);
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

// ---- daily bonus --------------------------------------------------------------------------------------------------
struct Bonus {
  i32 taken = 3;  // days
  bool isTakenToday = false, showsOnLogin = false;
};
void sendBonus(Peer& p, const Bonus& bonus) {
  constexpr i32 kDays = 28;
  OutPacket data(DAILY_BONUS_DATA);
  data.AddInt64(kDay / 2).AddInt64(kDay * (kDays - bonus.taken)).AddBool(!bonus.isTakenToday).AddInt32(kDays + 1);
  for (i32 day = 0; day <= kDays; ++day) {
    const bool isNext = day == bonus.taken && !bonus.isTakenToday;
    addRecord(data.AddUInt8(day < bonus.taken ? 2 : isNext ? 1 : 0), kRewards[size_t(day) % std::size(kRewards)]);
  }
  p.send(data.AddBool(true).AddBool(bonus.showsOnLogin));
}
void takeBonus(Peer& p, Bonus& bonus) {
  if (bonus.isTakenToday) return;
  const RealmItem& reward = kRewards[size_t(bonus.taken) % std::size(kRewards)];
  if (!takeItem(p, reward)) {
    p.send(OutPacket(MESSAGE_BOX_ID).AddInt32(kDailyBonus).AddInt32(kBagIsFull));
    return sendBonus(p, bonus);
  }
  bonus.isTakenToday = true, ++bonus.taken;
  OutPacket taken(DAILY_BONUS_CLAIM);
  p.send(addRecord(taken.AddInt32(1).AddUInt8(2), reward));
}

// ---- calendar -----------------------------------------------------------------------------------------------------
using Pins = std::set<std::array<i32, 3>>;  // year, month, day
struct CalendarEvent {
  i32 inDays;
  const char *title, *text, *picture;
};
constexpr CalendarEvent kEvents[] = {
    {0, "Fireworks", "At the fountain on Ringwell Square. Look up.", "item-scroll"},
    {0, "Duels", "Neighbours settle it among themselves. Anybody can watch.", "item-fox"},
    {2, "Lantern Hunt", "The lamps in the old court need company again.", "item-lantern"},
    {5, "Castle siege", "Crownweir opens its gates at eight.", "item-sword"},
    {11, "Market day", "Bring what you can't wear, and take home what somebody else couldn't.", "icon-coin"},
    {19, "Lantern Hunt", "The lamps in the old court need company again.", "item-lantern"},
    {30, "Long Evening", "The anniversary of the day that never ended.", "item-gem"},
};
void sendCalendar(Peer& p, const Pins& pins) {
  using namespace std::chrono;
  const auto today = floor<days>(system_clock::now());
  auto dateOf = [&](i32 inDays) {
    const year_month_day d(today + days(inDays));
    return std::tuple(u16(i32(d.year())), u8(unsigned(d.month())), u8(unsigned(d.day())));
  };
  std::map<u16, std::map<u8, std::map<u8, std::vector<CalendarEvent>>>> years;
  for (auto& e : kEvents) {
    const auto [year, month, day] = dateOf(e.inDays);
    years[year][month][day].push_back(e);
  }
  const auto [year, month, day] = dateOf(0);
  OutPacket data(CALENDAR_DATA);
  data.AddUInt16(year).AddUInt8(month).AddUInt8(day).AddUInt8(u8(years.size()));
  for (auto& [y, months] : years) {
    data.AddUInt16(y).AddUInt8(u8(months.size()));
    for (auto& [m, monthDays] : months) {
      data.AddUInt8(m).AddUInt8(u8(monthDays.size()));
      for (auto& [d, events] : monthDays) {
        data.AddUInt8(d).AddUInt8(u8(events.size()));
        for (auto& e : events)
          data.AddString(e.title).AddString(e.text).AddString(p.realm.httpAddress(str("/pictures/", e.picture)));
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
struct Prize {
  const char *name, *picture;
  RealmItem item;
};
constexpr Prize kPrizes[] = {
    {"Small Red Salve", "item-potion", {.id = 7169, .durability = 20}},
    {"Plume of Return", "item-feather", {.id = 7682}},
    {"Reed Knife", "item-sword", {.id = 0, .durability = 20}},
    {"Ember Gate Ticket", "item-scroll", {.id = 7398}},
    {"Small Clear Draught", "item-potion-blue", {.id = 7172, .durability = 20}},
    {"Reed Wings", "item-wings", {.id = 6144, .durability = 60}},
    {"Linen Cap", "item-helm", {.id = 3584, .durability = 20}},
    {"Traveller's Chest", "item-box", {.id = 7281}},
};
void openWheel(Peer& p, i32 spins) {
  OutPacket info(WHEEL_FORTUNE_INFO);
  info.AddInt32(i32(std::size(kPrizes)));
  for (auto& prize : kPrizes)
    info.AddString(prize.name).AddString(p.realm.httpAddress(str("/pictures/", prize.picture))).AddInt32(prize.item.durability);
  p.send(info.AddInt32(spins)
             .AddString("Every spin wins. The prize goes into your bag when the wheel has stopped.")
             .AddString("")
             .AddString(""));
}
void spin(Peer& p, i32& spins) {
  constexpr f64 kTurning = 20;  // seconds
  if (spins <= 0) return p.send(OutPacket(WHEEL_FORTUNE_SPIN).AddUInt8(1));
  const size_t slice = std::random_device()() % std::size(kPrizes);
  p.send(OutPacket(WHEEL_FORTUNE_SPIN).AddUInt8(0).AddUInt8(u8(slice)).AddInt32(--spins));
  p.after(kTurning, [slice](Peer& q) {
    if (!takeItem(q, kPrizes[slice].item)) q.send(OutPacket(MESSAGE_BOX_ID).AddInt32(kWheel).AddInt32(kBagIsFull));
  });
}
}  // namespace

void greetActivities(Peer& p) {
  p.send(OutPacket(DAILY_STATUS).AddBool(true));
  greetAchiever(p);
  p.send(OutPacket(DAILY_BONUS_OPEN).AddBool(true));
  p.send(OutPacket(WHEEL_FORTUNE_OPEN).AddBool(true));
}
void addActivities(Realm& realm) {
  realm.onHttp("/pictures/", [&realm](const WebRequest& r) { return picture(realm, r); });
  auto bonus = std::make_shared<Bonus>();
  realm.on(DAILY_BONUS_DATA, [bonus](Peer& p, InPacket&) { sendBonus(p, *bonus); });
  realm.on(DAILY_BONUS_CLAIM, [bonus](Peer& p, InPacket&) { takeBonus(p, *bonus); });
  realm.on(DAILY_BONUS_CLOSE, [](Peer&, InPacket&) {});
  realm.on(DAILY_SET_SHOW, [bonus](Peer&, InPacket& in) { bonus->showsOnLogin = in.GetBool(); });
  auto pins = std::make_shared<Pins>();
  realm.on(CALENDAR_DATA, [pins](Peer& p, InPacket&) { sendCalendar(p, *pins); });
  realm.on(CALENDAR_PIN, [pins](Peer& p, InPacket& in) { togglePin(p, in, *pins); });
  auto spins = std::make_shared<i32>(5);
  realm.on(WHEEL_FORTUNE_OPEN, [spins](Peer& p, InPacket&) { openWheel(p, *spins); });
  realm.on(WHEEL_FORTUNE_SPIN, [spins](Peer& p, InPacket&) { spin(p, *spins); });
  realm.on(WHEEL_FORTUNE_CLOSE, [](Peer&, InPacket&) {});
}
