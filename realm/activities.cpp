// Daily rewards, the calendar and the wheel of fortune, with their pictures. content/realm/activities.txt has quests and
// achievements.
#include <chrono>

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
  bonus.isTakenToday = takeItem(p, reward);
  bonus.taken += bonus.isTakenToday;
  OutPacket taken(DAILY_BONUS_CLAIM);
  taken.AddInt32(bonus.isTakenToday);
  p.send(bonus.isTakenToday ? addRecord(taken, reward) : taken);
}
}  // namespace

void greetActivities(Peer& p) {
  p.send(OutPacket(DAILY_STATUS).AddBool(true));
  p.send(OutPacket(DAILY_QUEST_STATE).AddInt32(1));
  p.send(OutPacket(ACHIEVEMENTS_STATE).AddInt32(1).AddInt32(1240).AddBool(true));
  p.send(OutPacket(DAILY_BONUS_OPEN).AddBool(true));
}
void addActivities(Realm& realm) {
  realm.onHttp("/pictures/", [&realm](const WebRequest& r) { return picture(realm, r); });
  auto bonus = std::make_shared<Bonus>();
  realm.on(DAILY_BONUS_DATA, [bonus](Peer& p, InPacket&) { sendBonus(p, *bonus); });
  realm.on(DAILY_BONUS_CLAIM, [bonus](Peer& p, InPacket&) { takeBonus(p, *bonus); });
  realm.on(DAILY_BONUS_CLOSE, [](Peer&, InPacket&) {});
  realm.on(DAILY_SET_SHOW, [bonus](Peer&, InPacket& in) { bonus->showsOnLogin = in.GetBool(); });
}
