#include "tests/character/fixture.h"

TEST_F(TreesTest, ARowOpensWithOneSkillOfTheRowAboveAndWhatItNeeds) {
  load();
  const std::string firstRow = entry(1, 301, 9) + entry(37, 311, 0, 301);
  struct Case {
    const char* what;
    std::string entries;
    int position;
    bool enabled;
  };
  const Case cases[] = {
      {"the first row needs nothing", firstRow, 1, true},
      {"nor does that of another page, whatever it names", firstRow, 37, true},
      {"the row above has no complete skill", firstRow + entry(5, 302, 0), 5, false},
      {"one is enough", firstRow + entry(2, 312, 10) + entry(5, 302, 0), 5, true},
      {"a skill needed is not complete", firstRow + entry(2, 312, 10) + entry(5, 302, 0, 301), 5, false},
      {"one that the tree lacks is not asked for", firstRow + entry(2, 312, 10) + entry(5, 302, 0, 313), 5, true},
      {"two rows above do not count", firstRow + entry(2, 312, 10) + entry(5, 302, 0) + entry(9, 313, 0), 9, false},
      {"no such entry", firstRow, 2, false},
      {"no such skill", entry(1, 9999, 0), 1, false},
  };
  for (auto& c : cases) {
    list(c.entries);
    EXPECT_EQ(master.IsSlotEnabled(u8((c.position - 1) / 36), u8(c.position)), c.enabled) << c.what;
  }
  list(firstRow);
  the<CharacterManager>().ChangeUp = 2;
  EXPECT_FALSE(master.IsSlotEnabled(0, 1));
}

TEST_F(TreesTest, AnswersComeFromTheLastListAndNotFromTheSceneBefore) {
  load();
  std::string heard;
  Thing owner;
  master.OnUpdateData.on(&owner, [&] { heard += "data "; });
  master.OnUpdateLevel.on(&owner, [&](u8 section, u8 position, u8 level) { heard += str(section, position, level, " "); });
  master.OnQuestStatus.on(&owner, [&](InPacket& p) { heard += str("quests", p.GetUInt8(), " "); });
  master.OnUpdatePoints.on(&owner, [&](i32 points) { heard += str("points", points, " "); });
  InPacket data = packet("SKILL_TREE_DATA i32 12 u8 1 0");
  master.HandleData(data);
  list(entry(1, 301, 0) + entry(2, 302, 4));
  EXPECT_TRUE(master.HasSkill(302) && !master.HasSkill(302, 5)) << "four points";
  EXPECT_TRUE(master.HasSkill(301) && !master.HasSkill(301, 1)) << "none yet";
  EXPECT_FALSE(master.HasSkill(303));
  EXPECT_TRUE(master.IsSkillComplete(303));
  EXPECT_EQ(master.GetValue(302), 8);  // the first formula doubles the level
  EXPECT_EQ(master.GetValue(303), 0);
  master.UpdateLevel(0, 1, 3);
  master.UpdateLevel(2, 1, 3);
  EXPECT_EQ(master.AddedPoints(), 7);
  list("");
  EXPECT_EQ(master.GetLevel(301), 0);
  EXPECT_EQ(heard, "quests1 points12 data 013 data ");

  list(entry(1, 301, 5));
  SceneLoader::OnLoadScene().raise(SceneLoader::kGameplay);
  EXPECT_TRUE(master.GetData().empty());
  EXPECT_EQ(master.GetPoints(), 0);
}

TEST_F(TreesTest, TheToolTipTellsWhatIsGainedAndWhatIsMissing) {
  instead["SkillTreeToolTip"] = WriteTextFile("301\t1\tDamage +{0:0}\t\n302\t1\tSpeed {1}\t\n");
  load();
  const std::string heading = "\n<color=#AF9887>Now</color>\n\nDamage +8\n";
  const std::string next = "\n<color=#AF9887>With the next points</color>\n\nDamage +12\n";
  const std::string title =
      str("<color=#", ItemColorType::GetColorString(ItemColorType::LEVEL), ">", TreeToolTip::SkillName(301));
  const std::string red = str("\n<color=#", ItemColorType::GetColorString(ItemColorType::LOW_LEVEL), ">");
  list(entry(1, 301, 4, 303, 2) + entry(5, 301, 4, 303, 2) + entry(9, 303, 0) + entry(13, 301, 4) + entry(17, 301, 20) +
       entry(21, 302, 1));
  auto told = [&](int position, bool preview = false) { return master.BuildToolTip(*master.GetData(0, position), 0, preview); };

  const std::string missingSkill = str(red, "Needs ", TreeToolTip::SkillName(303), " at level 10</color>\n");
  EXPECT_EQ(told(1, true), title + " (4/20)</color>\n" + heading + next);
  EXPECT_EQ(told(1), told(1, true) + "\nPoints per step 2\n" + missingSkill);  // even where it isn't asked for
  EXPECT_EQ(told(5), told(1));                                                 // the skill goes before the row
  EXPECT_THAT(told(13), testing::EndsWith(red + "Needs a skill of row 3 at level 10</color>\n"));
  EXPECT_THAT(told(17), testing::Not(testing::HasSubstr("next points")));
  EXPECT_THAT(told(21), testing::EndsWith("\nPoints per step 1\n")) << "a text that is malformed takes nothing else with it";
  EXPECT_EQ(takeFaults().size(), 1u);
}

TEST_F(TreesTest, ForAllMeansTheClassesThatCanBeCreated) {
  auto& character = the<CharacterManager>();
  character.allowedClassId = {0, 2};
  Database::ItemInfo item;
  item.RequiredClass = {1, 0, 1};
  EXPECT_TRUE(character.AllClassAllowed(item));
  item.RequiredClass = {1, 0, 0};
  EXPECT_FALSE(character.AllClassAllowed(item));
}
