#include "tests/character/fixture.h"

namespace {
struct Slot {
  i32 id, skill, rank = 1;
  std::vector<i32> next = {};
  i32 page = 0, group = 0, parent = -1;  // parent: of the same page, at level 5
  std::string row() const {
    std::string s = str("1\t", id, "\t", page, "\t", group, "\t", id, "\t", skill, "\t0\t", rank, "\t1");
    for (size_t k = 0; k < 5; ++k) s += k < next.size() ? str("\t", next[k], "\t1") : "\t-1\t0";
    return s + str("\t2\t20\t0\t-1\t0\t", parent, "\t5\t-1\t0\n");
  }
};
}  // namespace

struct MajesticTest : TreesTest {
  void load(std::initializer_list<Slot> slots) {
    std::string& rows = instead["SkillTreeMajestic"];
    for (auto& s : slots) rows += s.row();
    TreesTest::load();
  }
  std::string enabled(std::initializer_list<i32> ids) {
    std::string s;
    for (i32 id : ids) s += majestic.IsEnabled(0, id) ? str(id, " ") : "- ";
    return s;
  }
};

// 20 leads to 21, from there to a fork with the options 14 and 34; 25 needs the skill of 21 as its parent.
TEST_F(MajesticTest, SlotsOpenAlongTheirLinks) {
  load({{20, 1130, 1, {21}},
        {21, 1131, 2, {23}},
        {23, -1, 3, {14, 34}},
        {14, 1111, 3},
        {34, 1112, 3},
        {25, 1132, 2, {}, 0, 0, 1131}});
  struct Case {
    const char* what;
    std::string levels, enabled;
  };
  const Case cases[] = {
      {"only what nothing leads to", "", "20 - - - - - "},
      {"nine is not enough, ten is", "0 0 20 9", "20 - - - - - "},
      {"", "0 0 20 10", "20 21 - - - - "},
      {"a parent asks for its own level", "0 0 20 10  0 0 21 5", "20 21 - - - 25 "},
      {"the fork opens before its options", "0 0 20 10  0 0 21 10", "20 21 23 - - 25 "},
      {"an option that was taken stays open", "0 0 20 10  0 0 21 10  0 0 14 1", "20 21 23 14 - 25 "},
      {"the last level of a slot counts", "0 0 20 10  0 0 20 3", "20 - - - - - "},
      {"stats are other slots", "1 0 20 10", "20 - - - - - "},
  };
  for (auto& c : cases) {
    majesticList(c.levels);
    EXPECT_EQ(enabled({20, 21, 23, 14, 34, 25}), c.enabled) << c.what << ": " << c.levels;
  }
  the<CharacterManager>().ChangeUp = 3;
  EXPECT_EQ(enabled({20}), "- ");
}

TEST_F(MajesticTest, ASkillGainsFromWhatHasPointsOnItsPage) {
  load({{20, 1100}, {21, 1001}, {22, 1008}, {32, 1154}, {25, 1019}, {20, 1102, 1, {}, 1}, {21, 1001, 1, {}, 1}});
  constexpr i32 kGroundbreak = 42, kTurnabout = 41, kCandleThrow = 4;  // their own slots are 20 of both pages
  majesticList("0 0 20 10  0 0 21 3  0 0 22 4  0 0 32 5  0 1 21 7");
  EXPECT_EQ(majestic.GetAdditionalDamage(kGroundbreak), 6);
  EXPECT_EQ(majestic.GetAdditionalDamage(kTurnabout), 14);
  EXPECT_EQ(majestic.GetAttackSpeed(kGroundbreak), 8);
  EXPECT_EQ(majestic.GetDistance(kGroundbreak), 10);
  EXPECT_EQ(majestic.GetDistance(kTurnabout), 0);
  EXPECT_EQ(majestic.GetDamage(kGroundbreak), 20);
  EXPECT_EQ(majestic.GetAdditionalDamage(kCandleThrow), 0);
  EXPECT_FALSE(majestic.HasCooldownRemoved(kGroundbreak));
  majestic.AddData(0, 0, 25, 0, false);
  EXPECT_TRUE(majestic.HasCooldownRemoved(kGroundbreak));
  EXPECT_FALSE(majestic.HasCooldownRemoved(kTurnabout));
}

// Steps of the stat: to level 10 at once, to 20 from 20 points on, to 40 from 40 on.
TEST_F(MajesticTest, StatsOpenInStepsWithThePointsOfTheirKind) {
  instead["SkillTreeMajesticStat"] = "1\t0\t0\t1130\t0\t1\t10\t20\t2\t20\t40\t5\t40\t0\t20\t1\t21\t40\t2\n";
  load({{20, 1132, 1}, {21, 1133, 2}, {22, 1134, 3}, {23, 1135, 1, {}, 0, 1}});
  struct Case {
    i32 level, points;
    bool enabled;
    const char *says, *hides;
  };
  const Case cases[] = {{0, 0, true, "Points per step 1", "Not open yet"},
                        {10, 19, false, "Points missing in skills with a yellow frame: 1", "Points per step"},
                        {10, 20, true, "Step 2 ends at level 20", "Not open yet"},
                        {20, 20, false, "yellow frame: 20", "Points per step"},
                        {40, 40, true, "(40/40)", "With the next points"}};
  for (auto& c : cases) {
    // Those of higher rank or another group do not count.
    majesticList(str("0 0 20 ", c.points / 2, "  0 0 21 ", c.points - c.points / 2, "  0 0 22 50  0 0 23 50  1 0 0 ", c.level));
    EXPECT_EQ(majestic.IsStatSlotEnabled(0, 0), c.enabled) << c.level << " " << c.points;
    const std::string tip = majestic.BuildToolTip(kClass, 1, 0, 0, c.level, 0, false);
    EXPECT_THAT(tip, testing::HasSubstr(c.says));
    EXPECT_THAT(tip, testing::Not(testing::HasSubstr(c.hides))) << c.level << " " << c.points;
  }
  EXPECT_EQ(majestic.GetTypePoints(1), 50);
  majesticList("");
  EXPECT_THAT(majestic.BuildToolTip(kClass, 1, 0, 0, 12, 0, true), testing::HasSubstr("(12/20)")) << "of somebody else";
}

TEST_F(MajesticTest, TheToolTipNamesWhatASlotNeeds) {
  load({{20, 1130, 1, {21}}, {21, 1131}, {23, -1}, {25, 1132, 2, {}, 0, 0, 1131}, {26, 1133, 1, {}, 0, 0, 1134}});
  auto told = [&](u8 id, bool preview = false) { return majestic.BuildToolTip(kClass, 0, 0, id, 3, 0, preview); };
  EXPECT_EQ(told(23), TextManager::GetText(769) + "\n");
  EXPECT_THAT(told(20), testing::EndsWith("Points per step 2\n"));
  EXPECT_THAT(told(21), testing::HasSubstr(TextManager::GetText(2684)));
  EXPECT_THAT(told(21, true), testing::Not(testing::HasSubstr("Points per step")));
  EXPECT_THAT(told(25), testing::HasSubstr(str("Needs ", TreeToolTip::SkillName(1131), " at level 5")));
  EXPECT_THAT(told(26), testing::HasSubstr(str("Needs ", TreeToolTip::SkillName(1134), " at level 5")));  // though not asked for
  EXPECT_TRUE(majestic.IsEnabled(0, 26));
  EXPECT_EQ(told(99), "");
}
