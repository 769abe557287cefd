#include "realm/realm.h"
#include "tests/items/fixture.h"

using enum PacketCode;

struct Goals : StorageTest {
  RealmCharacter& player = account.characters[3];  // of level 7
  Goals() {
    pass(f64(realm.leftOfDay()));  // what an evening pays ends at midnight
    OutPacket(CHARACTER_SELECT).AddUInt32(player.id).Send();
    OutPacket(LOADED_WORLD_SCENE).Send();
    sent(CHARACTER_SELECT);
    settle();
  }
};

TEST_F(Goals, AnEveningIsPaidByItsMinutes) {
  const i32 salves = bag.GetItemAmount(7169);
  for (i32 minute = 0; minute < 6; ++minute) {
    OutPacket(DAILY_PLAYTIME_CLAIM).Send();
    settle();
    EXPECT_EQ(bag.GetItemAmount(7169), salves + (minute < 5 ? 0 : 10)) << minute;
    pass(60);
  }
  OutPacket(DAILY_PLAYTIME_CLAIM).Send();
  settle();
  EXPECT_EQ(bag.GetItemAmount(7169), salves + 10);
}

TEST_F(Goals, FinishedOnesSayWhenTheyWereReached) {
  constexpr u32 kBeasts = 1;
  std::string reached;
  PacketReceiver::RegisterCallback(ACHIEVEMENTS_DATA, &owner, [&](InPacket& p) {
    p.Skip(4 + 1 + 1 + 4 + 4);
    const u8 rows = p.GetUInt8();
    p.Skip(4 + 4 + 2 + 3 * (4 + 1) + 4 + 4);
    reached = rows ? p.GetString() : "";
  });
  const std::tm day = realm.clockAt(realm.now());
  for (i32 more : {10, 40})
    countDeed(**std::ranges::find_if(realm.peers, [](auto& p) { return p->character; }), Deed::Defeat, 0, more);
  pass(f64(3 * Realm::kDay));
  for (u32 step : {1, 2}) OutPacket(ACHIEVEMENTS_CLAIM).AddUInt32(kBeasts).AddUInt32(step).Send();
  OutPacket(ACHIEVEMENTS_DATA).AddUInt8(0).AddInt32(1).Send();
  until([&] { return !reached.empty(); });
  EXPECT_EQ(reached, str(day.tm_mday, ".", day.tm_mon + 1, ".", day.tm_year + 1900));
  EXPECT_EQ(player.claimed[kBeasts], 2u);
  EXPECT_EQ((player.reached[{kBeasts, 1}]), (player.reached[{kBeasts, 0}])) << "while the first reward waited";
}

TEST_F(Goals, AStepIsClaimedOnceItIsReached) {
  constexpr u32 kLevels = 4;
  auto claim = [&](u32 step) { OutPacket(ACHIEVEMENTS_CLAIM).AddUInt32(kLevels).AddUInt32(step).Send(), settle(); };
  claim(1);
  EXPECT_EQ(player.claimed[kLevels], 0u);
  player.level = 25;
  claim(2);  // not before the first
  EXPECT_EQ(player.claimed[kLevels], 0u);
  for (u32 step : {1u, 1u, 2u, 3u}) claim(step);
  EXPECT_EQ(player.claimed[kLevels], 2u);
}
