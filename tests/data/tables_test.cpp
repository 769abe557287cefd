/*
 * Checks the loading of the database tables and the look-ups of DatabaseManager on them. A test
 * writes rows into the fixture's files, calls load(), which fills the shared tables, and then asks
 * the manager; what went wrong while loading is collected in damaged. One large list covers each
 * table file, and smaller tests cover broken rows, missing classes and item kinds. The last test
 * takes the path through an asset bundle instead.
 */
#include <gmock/gmock.h>

#include "assets/asset_bundle_manager.h"
#include "assets/asset_manager.h"
#include "data/composite_format.h"
#include "engine/core/fault_reports.h"
#include "tests/bundles.h"
#include "tests/data/data_fixture.h"

using D = DatabaseManager;
using testing::ElementsAre;
using testing::HasSubstr;

struct TablesTest : DataTest {
  TablesTest() {
    // These rows are the ground for the other tables: classes 0 and 1, and the items 5, 3585 (7 *
    // 512 + 1) and 6149 (12 * 512 + 5), which several look-ups below refer to.
    files["database/Character"] = "0\t100\t1\t2\t3\t4\t5\t101\n1\t102\t6\t7\t8\t9\t10\t103";
    files["database/Item"] = "0\t5\tSword\n7\t1\tHelm\n12\t5\tGem";
  }
  void load() { Database::load(the<Database::Tables>()); }
};

// Values joined by blanks, lists too.
static void join(std::string& s, const auto& v) {
  // Strings have begin() too, so they are excluded here; otherwise they would be taken apart into
  // characters.
  if constexpr (requires { v.begin(); } && !std::is_convertible_v<decltype(v), sv>) {
    for (auto& one : v) join(s, one);
  } else {
    s += formatted("{0} ", v);
  }
}
// Each value is followed by a blank and an empty list adds nothing, so 1 and the list 2, 3 give "1
// 2 3 ". A list's length is asked for separately where it matters.
template <class... A>
static std::string all(const A&... a) {
  std::string s;
  (join(s, a), ...);
  return s;
}

// Every table: a row as the file has it, and what its look-ups say.
TEST_F(TablesTest, RowsComeBackThroughTheirLookUps) {
  // ask is a plain function pointer, so the lambdas below capture nothing and reach the tables
  // through the manager.
  struct Case {
    std::string file, rows;
    std::string (*ask)();
    std::string answer;
  };
  const std::string item =
      "1\t2\tBlade\t-1\t30\t15\t24\t3\t1\t-7\t900\t60\t1\t2\t3\t4\t5\t10\t20\t30\t40\t50\t60\t1\t2\t3\t4\t5\t6\t7\t0\t2";
  // The x cells mark columns the loader skips: in a column it reads, an x would stop the row
  // there, and the numbers behind it would be lost.
  const std::string skill =
      "9\t1\t2\t3\t4\t5\t1500\t6\t1\t2\t3\t4\t5\t300\tx\t7\t8\tx\tx\tx\tx\t0\t3\tx\tx\tx\tx\tx\tx\tx\t11\tx\tx\t12\t13\t14\tx\tx"
      "\tx\tx\tx\tx\tx\tx\t15";
  // Which of two rows with the same key answers depends on the table. Of the Buff rows 4 and 3,
  // both for item 1 * 512 + 2 = 514, the later one is found, while MapZone keeps the first. A
  // change to a loader must keep its table's rule.
  const Case cases[] = {
      {"ColorPallete", "3\t255\t128\t0", [] { return D::GetColor(3).hex(true) + D::GetColor(4).hex(true); }, "FF8000FFFFFFFFFF"},
      {"Buff", "9\t127\t511\n4\t1\t2\n3\t1\t2",
       [] { return all(D::GetBuff(9, false)->Item, D::GetBuff(514, true)->Id, !D::GetBuff(5, false)); }, "65535 3 True "},
      {"Character", "1\t7\t1\t2\t3\t4\t5\t8\n1\t9",
       [] {
         // The second row repeats class 1 and is ignored without a report, so the name stays 7. An
         // unknown class gives -1.
         return all(D::GetMaxCharacterClass(), D::GetCharacterNameTextId(1), D::GetCharacter(1)->Stat,
                    D::GetCharacter(1)->Description, D::GetCharacterNameTextId(2));
       },
       "1 7 1 2 3 4 5 8 -1 "},
      {"FormulaData", "-3\t-1\ta+b\n-3\t1\tc\n2\t5\td",
       [] { return all(D::GetFormulaData(-3, -1), D::GetFormulaData(2, 5), D::GetFormulaData(5, 2).size()); }, "a+b d 0 "},
      {"Item", item,
       [] {
         // The row is 1, 2, so the ID is 514. It has no model cells: without an ItemSharedModel
         // row the model is the item's own type and index.
         auto& i = *D::GetItemInfo(514);
         return all(i.ID, i.ItemType, i.ItemIndex, i.ModelType, i.ModelIndex, i.Filename, i.Slot, i.Level, i.Kind1, i.Kind2,
                    i.Kind3, i.TwoHand, i.Attribute) +
                all(i.Durability, i.RequiredLevel, i.RequiredStat, i.DamageMin, i.DamageMax, i.Power, i.AttackSpeed, i.Defense,
                    i.DefenseSuccessRate, i.Resistance, i.RequiredClass);
       },
       "514 1 2 1 2 Blade -1 30 15 24 3 True -7 900 60 1 2 3 4 5 10 20 30 40 50 60 1 2 3 4 5 6 7 0 2 "},
      {"ItemArrow", "4\t1\tArrowIce", [] { return all(D::GetItemArrow(2049), D::GetItemArrow(1)); }, "ArrowIce ArrowFire "},
      {"ItemBind", "14\t2\n14\t0\n14\t2", [] { return all(D::GetItemBind()); }, "7170 7168 7170 "},
      {"ItemClassEquipment", "0\t1\t1\tA\n0\t1\t0\tB\n0\t1\t0\tC",
       [] { return all(D::GetItemClassEquipment(1, 0)->Filename, !D::GetItemClassEquipment(1, 2)); }, "B True "},
      {"ItemColor", "0\t1\t7", [] { return all(D::GetItemColor(1), D::GetItemColor(2)); }, "7 -1 "},
      {"ItemEarring", "13\t1\t2\t3\t3\t10\t5\t-1\t7\t20\n13\t2\t0\t0\t4",
       [] {
         // Options come in pairs, and the list ends at the first pair without a usable value: 3
         // with 10 counts, 5 with -1 ends it, and 7 with 20 is no longer read. Item 6658 names
         // option 4 without a value and gets none.
         auto& e = *D::GetItemEarring(6657);
         return all(e.Group, e.Link, e.Options.size(), e.Options[0].Option, e.Options[0].Value,
                    D::GetItemEarring(6658)->Options.size());
       },
       "2 3 1 3 10 0 "},
      {"ItemEarringBonus", "9\t7\t1\t1\t2\n4\t5\t7\t3\t4",
       [] {
         // Both rows contain a 7; the answer is row 4, which has it in its third cell, not row 9,
         // which has it in its second.
         auto& b = *D::GetItemEarringBonus(7);
         return all(b.Id, b.GetBonusData(0)->Value, !b.GetBonusData(1), !b.GetBonusData(-1), !D::GetItemEarringBonus(8));
       },
       "4 4 True True True "},
      {"ItemEarringOptionValue", "1\t2\t30",
       [] { return all(D::GetItemEarringOptionValue(1, 2), D::GetItemEarringOptionValue(2, 1)); }, "30 -1 "},
      {"ItemEffect", "0\t1\tA\tHand\t1\n0\t2\tX\tY\t0\n0\t1\tB\tFoot\t0",
       [] {
         // The row of item 2 stands between the two of item 1 and must not break up their list,
         // which keeps the order of the file.
         auto n = D::GetItemEffect(1);
         return all(n.size(), n[0].Effect, n[0].Id, n[0].ToChild, n[1].Effect, D::GetItemEffect(3).size());
       },
       "2 A Hand 1 B 0 "},
      {"ItemEnchantEffect", "0\t1\t1\t2\t3\t-1",
       [] {
         auto& n = D::GetItemEnchantEffect(1)[0];
         return all(n.R, n.G, n.B, n.MeshIndex);
       },
       "1 2 3 -1 "},
      {"ItemEquipment", "0\t1\tRight\tLeft",
       [] {
         // A position past the row's two names and an unknown item both give an empty text, so
         // their sizes are asked for.
         return all(D::GetEquipmentFile(1, 0), D::GetEquipmentFile(1, 1), D::GetEquipmentFile(1, 2).size(),
                    D::GetEquipmentFile(2, 0).size());
       },
       "Right Left 0 0 "},
      {"ItemEquipmentPosition", "0\t1\t1\t2.5\t3\t4\t5\t-6",
       [] {
         // This table is read directly, through find, and not by way of the manager.
         auto& p = *the<Database::Tables>().itemEquipmentPosition.find(1);
         return all(p.Position.y, p.Rotation.z);
       },
       "2.5 -6 "},
      {"ItemQuelt", "8\t12\t5\t1\t2\t3\t90\t0\t1\t2\t3\t4\t5\t6\t7\t8\t9\t10\t100\t99\n3\t12\t5\t4\t2\t3\n5\t12\t5\t4\t2\t9",
       [] {
         // The eleven values run from 0 to 10, and positions outside them give 0. Rows for the
         // same item come back ordered by Id, 3, 5, 8, whatever their order in the file, so the
         // look-up for 2 and 3 finds row 3 although row 8 comes first and matches too.
         auto& q = *D::GetItemQuelt(8);
         return all(q.SuccessRate, q.GetValue(10), q.GetValue(11), q.GetValue(-1), q.LevelData[1].SuccessRate,
                    D::GetItemQuelt(6149, 2, 3)->Id, D::GetItemQuelt(6149, 2).size(), D::GetItemQuelt(6149, 2)[1]->Id);
       },
       "90 10 0 0 99 3 3 5 "},
      {"ItemExcellent", "1\t7\t4\t5\t60\t70",
       [] {
         auto& e = *D::GetItemExcellent(7, 4);
         return all(e.UniqueId, e.Type, e.Value1, e.Value2, !D::GetItemExcellent(1, 7));
       },
       "1 5 60 70 True "},
      {"ItemGuardianEliteOptionValue", "1\t2\t3\t4\t5\t6\t7\t8\n1\t1\n2\t1",
       [] {
         // The cells after the key are two triples, 3 4 5 and 6 7 8, stored as three lists: Id is
         // 3 and 6, FormulaId 4 and 7, ValueType 5 and 8.
         auto& g = *D::GetItemGuardianEliteOptionValue(1, 2);
         return all(g.Id, g.FormulaId, g.ValueType, D::GetItemGuardianEliteOptionValue(1).size(),
                    D::GetItemGuardianEliteOptionValue(1)[0]->Group);
       },
       "3 6 4 7 5 8 2 1 "},
      {"ItemGuardianOptionValue", "2\t1\t3\t4\t-5\n1\t1\n2\t1\t9",
       [] {
         // The single look-up answers with the first of two equal keys, but the list for 2 holds
         // both rows.
         return all(D::GetItemGuardianOptionValue(2, 1)->FormulaId, D::GetItemGuardianOptionValue(2, 1)->Condition,
                    D::GetItemGuardianOptionValue(2).size(), D::GetItemGuardianOptionValue(3).size());
       },
       "3 -5 2 0 "},
      {"ItemHarmony", "5\t2\t2\t0\t1\n6\t2\t3\t0\t1\n7\t1\t3\t9\t0\t1\t2\t3\t4\t5\t6\t7\t8\t9\t10\t11\t12\t13",
       [] {
         // The fourth cell is a lower limit: row 7 has 9 there, so 8 finds nothing and 9 finds it.
         // For 2 and 99, the arguments 0 and 35 leave out row 5, while 1 and 1 keep both rows.
         return all(D::GetItemHarmony(1, 3)->Value[13], D::GetItemHarmony(2, 99, 0, 35)[0]->UniqueId,
                    D::GetItemHarmony(2, 99, 1, 1).size(), D::GetItemHarmony(1, 8, 1, 1).size(),
                    D::GetItemHarmony(1, 9, 1, 1).size());
       },
       "13 6 2 0 1 "},
      {"ItemHarmonyEnhanced", "1\t2\t3\t1\t10\t20\t0\t5\n2\t2\t4",
       [] {
         // A 0 ends the values, so the 5 behind it is not reached and position 3 gives 0, like the
         // positions outside.
         auto& h = *D::GetItemHarmonyEnhanced(2, 3);
         return all(h.GetValue(1), h.GetValue(2), h.GetValue(3), h.GetValue(-1), D::GetItemHarmonyEnhanced(2).size());
       },
       "20 0 0 0 2 "},
      {"ItemShowSkin", "7\t1\n7\t1", [] { return all(D::IsItemShowSkin(3585), D::IsItemShowSkin(1)); }, "True False "},
      {"ItemMasteryBonus", "9\t1\t5\n2\t1\t6\n3\t2\t7",
       [] {
         // The list is ordered by Id, so row 2 comes before row 9.
         return all(D::GetItemMasteryBonus(9)->Value, D::GetItemMasteryBonusList(1)[0]->Id, D::GetItemMasteryBonusList(4).size());
       },
       "5 2 0 "},
      {"ItemModel", "0\t1\t2\t3", [] { return all(D::GetItemModel(1), D::GetItemModel(9)); }, "1027 9 "},
      {"ItemOption", "4\t5\t6", [] { return all(D::GetItemOption(4)->Type, D::GetItemOption(4)->Value, !D::GetItemOption(5)); },
       "5 6 True "},
      {"ItemPentagram", "12\t1\t2\t3\t4",
       [] { return all(D::GetItemPentagram(6145)->Rank, D::GetItemPentagram(6145)->OptionList); }, "2 3 4 "},
      {"ItemPentagramOption", "1\t2\t3\t4\t5",
       [] {
         // The row ends inside the second condition. That one still counts, with the Quelt it has
         // and a Rank of 0.
         auto& c = D::GetItemPentagramOption(1)->Conditions;
         return all(c.size(), c[0].Level, c[1].Quelt, c[1].Rank);
       },
       "2 4 5 0 "},
      {"ItemPVP", "0\t1\t2\t300\t4\t500",
       [] {
         auto& p = *D::GetItemPVP(1);
         return all(p.OptionId1, p.OptionValue1, p.OptionId2, p.OptionValue2);
       },
       "2 300 4 500 "},
      {"ItemSharedModel", "0\t5\t3\t7\n0\t99\t1\t1\n0\t5\t4\t8",
       [] { return all(D::GetItemInfo(5)->ModelType, D::GetItemInfo(5)->ModelIndex, !D::GetItemInfo(99)); }, "4 8 True "},
      {"ItemSealedMastery", "14\t1\t0\t2\t3\t4\t5\t6",
       [] {
         auto& m = *D::GetItemSealedMastery(7169);
         return all(m.TargetId, m.Luck, m.Excellent, m.Ancient, m.UpgradeType);
       },
       "2 3 4 5 6 "},
      {"ItemSetOption",
       "1\t1\t2\t3\t4\t5\t6\t7\t8\t9\t10\t11\t12\t21\t22\t23\t24\t25\t26\t27\t28\t29\t30\t31\t32\t41\t42\t43\t44\t51\t52\t53\t54"
       "\t55\t56\t57\t58\t59\t61",
       [] {
         // Options and values are stored as six pairs each, so Option[1][0] is the third option
         // cell, 3, and Value[5][1] the twelfth value cell, 32. The row may end early: here only
         // the first full value is given.
         auto& o = *D::GetItemSetOption(1);
         return all(o.Option[1][0], o.Value[5][1], o.ExtraOption[1], o.ExtraValue[1], o.FullOption[8], o.FullValue[0]);
       },
       "3 32 42 44 59 61 "},
      {"ItemSetType", "8\t1\t4\t0\t9\n7\t1\t4\t4\t0\n9\t1\t0\t0\t0",
       [] {
         // An item is entered once for each cell naming a set, so item 3585, with 4 twice, appears
         // twice and the list has three entries. 0 means no set and is not collected.
         auto s = D::GetItemSetTypes(4);
         return all(D::GetItemSetType(4097)->AncientId, s.size(), s[0].Id, s[2].Id, D::GetItemSetTypes(0).size());
       },
       "4 0 9 3 4097 3585 0 "},
      {"ItemSocket", "9\t1\t2\t0\t1.5\t3\t0\t7\n4\t1\t2\t0\t8",
       [] {
         // Two orders meet here: the look-up by pair finds row 4, the lower Id, while the list
         // starts with row 9, the first in the file. The values stop at the 0, so the 7 is not
         // reached.
         return all(D::GetItemSocket(9)->GetValue(0), D::GetItemSocket(9)->GetValue(2), D::GetItemSocket(9)->GetValue(3),
                    D::GetItemSocket(1, 2)->Id, D::GetItemSockets(1)[0].Id, D::GetItemSockets(2).size());
       },
       "1.5 0 0 4 9 0 "},
      {"ItemSocketBonus", "1\t2\t3.5", [] { return all(D::GetItemSocketBonus(1)->ValueType, D::GetItemSocketBonus(1)->Value); },
       "2 3.5 "},
      {"ItemSocketSeed", "12\t7\t1\t0\n12\t6\t1\t1",
       [] {
         // The seed after 6151 (12 * 512 + 7) is the one with the same first number and the next
         // second number, 6150. The last seed and an unknown item have none.
         return all(D::GetItemSocketSeed(1, 0)->Id, D::GetItemSocketSeedNext(6151)->Id, !D::GetItemSocketSeedNext(6150),
                    !D::GetItemSocketSeedNext(1));
       },
       "6151 6150 True True "},
      {"ItemStack", "0\t5\n0\t5", [] { return all(D::GetItemStack(5), D::GetItemInfo(5)->IsStackable(), D::GetItemStack(6)); },
       "True True False "},
      {"ItemToolTip", "0\t1\t70\t1\t71\n0\t2",
       [] {
         // Text 71 has no colour cell, so its colour is the reader's value for a missing cell, the
         // smallest i32.
         auto& t = D::GetItemToolTip(1)->TextList;
         return all(t[0].TextId, t[0].ColorId, t[1].ColorId, D::GetItemToolTip(2)->TextList.size());
       },
       "70 1 -2147483648 0 "},
      {"ItemWingsElementalOptions", "5\t1\t2\t4\n3\t1\t9",
       [] {
         return all(D::GetItemWingsElementalOption(5)->GetValue(1), D::GetItemWingsElementalOptions(1)[0]->Id,
                    D::GetItemWingsElementalOptions(0).size());
       },
       "4 3 0 "},
      {"ItemWingsGradedOption", "5\t2\t4\t6\n3",
       [] {
         // Rows are ordered by Id, so row 3 comes first. It has no options, and its highest value
         // is 0.
         auto& o = D::GetItemWingsGradedOptions();
         return all(o.size(), o.begin()->Id, o.begin()->GetMaxValue(), D::GetItemWingsGradedOption(5)->OptionCount(),
                    D::GetItemWingsGradedOption(5)->GetMaxValue());
       },
       "2 3 0 3 6 "},
      {"ItemWingValues", "12\t1\t1\t2\t3\t4",
       [] {
         auto& w = *D::GetItemWingValues(6145);
         return all(w.Damage, w.DamageAdd, w.Absorb, w.AbsorbAdd);
       },
       "1 2 3 4 "},
      {"EventInfo", "1\t2\t3\t4\t5\n1\t2\t9",
       [] {
         // The repeated key is ignored, so the title stays 3 and does not become 9.
         auto& e = *D::GetEventInfo(1, 2);
         return all(e.TitleId, e.DescriptionId, e.InfoId, !D::GetEventInfo(2, 1));
       },
       "3 4 5 True "},
      {"MapZone", "3\t1\t7\n3\t1\t8", [] { return D::GetMapName(3, 1) + D::GetMapName(3, 2); }, "Error Text: 7 2"},
      {"FyrlInfo", "8192\t5\t1\t2\t10\t-1\t3",
       [] {
         auto& f = *D::GetFyrlInfo(8192);
         return all(f.Rank, f.OptionId, f.SpecialOptionType, f.SpecialOptionValue, f.EvolutionId, f.Type);
       },
       "5 1 2 10 -1 3 "},
      {"FyrlOption", "12\t10\t20\t30\t40\t50\t5", [] { return all(D::GetFyrlOption(12)->Value); }, "5 10 20 30 40 50 "},
      {"FyrlScale", "16\t0\t1.25", [] { return all(D::GetFyrlScale(8192), D::GetFyrlScale(1)); }, "1.25 -1 "},
      {"JobQuest", "7\t1\t2\t60\t2\t0\t1\n3\t1\t2\t70\t2\t0\t1",
       [] {
         // Rows 7 and 3 share the same key numbers; the lower Id answers, giving 70 and not 60.
         // Where no quest fits, the level is 0.
         return all(D::GetJobQuest(7)->RequiredLevel, D::GetJobQuestLevel(1, 2), D::GetJobQuestLevel(0, 2),
                    D::GetJobQuestLevel(9, 2));
       },
       "60 70 0 0 "},
      {"QuestIcon", "1\t5", [] { return all(D::GetQuestIcon(1), D::GetQuestIcon(2)); }, "5 0 "},
      {"TutorialState", "1\t1\n2\t0", [] { return all(D::GetTutorialState(1), D::GetTutorialState(2), D::GetTutorialState(3)); },
       "True False False "},
      {"Skill", skill,
       [] {
         // The cooldown is given in thousandths: 1500 becomes 1.5. The elemental attribute cell
         // holds 300 but comes back as 0, and the cells after it are still read.
         auto& s = *D::GetSkillInfo(9);
         return all(s.Level, s.Damage, s.Mana, s.Stamina, s.Distance, s.Cooldown, s.RequiredLevel, s.RequiredStat,
                    s.ElementalAttribute, s.Type, s.BaseID) +
                all(s.RequiredClass, s.SkillType, s.BuffID, s.TargetType, s.TargetArea, s.ImprintValue);
       },
       "1 2 3 4 5 1.5 6 1 2 3 4 5 0 7 8 0 3 11 12 13 14 15 "},
      {"SkillFormula", "9\t0\t5\t1\n9\t1\t6\t0", [] { return all(D::GetSkillFormula(9, 1)->TextID, !D::GetSkillFormula(9, 2)); },
       "6 True "},
      {"SkillTreeMajestic",
       "1\t20\t2\t3\t4\t-1\t5\t6\t7\t1\t2\t3\t4\t5\t6\t7\t8\t9\t10\t11\t12\t13\t21\t22\t23\t24\t25\t26\n1\t30\t0",
       [] {
         auto& m = *D::GetSkillTreeMajesticInfo(1, 2, 20);
         return all(m.FormulaID, m.LinkSlot, m.LinkLine, m.RequiredPoints, m.ActiveNextPoints, m.ParentSkill, m.ParentPoints) +
                all(D::GetSkillTreeMajesticSections(1), D::GetSkillTreeMajesticSections(0),
                    D::GetSkillTreeMajesticInfoBySkill(1, 2, -1)->ID, D::GetSkillTreeMajesticList(0).size());
       },
       "7 1 3 5 7 9 2 4 6 8 10 11 13 21 23 25 22 24 26 3 0 20 0 "},
      {"SkillTreeMajesticStat", "1\t2\t3\t9\t10\t1\t5\t30\t2\t10\t20\t3\t20\t0\t9\t7\t10\t19\t8",
       [] {
         // The last six cells are two ranges with their formulas: 0 to 9 gives 7 and 10 to 19
         // gives 8. 20 lies in neither and gives 0.
         auto& s = *D::GetSkillTreeMajesticStat(1, 2, 3);
         return all(s.GetRealStep(25), s.GetRealStep(5), s.GetCurrentStep(10), s.GetFormula(9), s.GetFormula(10),
                    s.GetFormula(20), s.RequiredPoints, D::GetSkillTreeMajesticStatList(1).size());
       },
       "2 0 1 7 8 0 1 2 3 1 "},
      {"Tips", "1\t100", [] { return all(D::GetRandomTip()); }, "100 "},
      {"ItemNewModel", "7\t0\t1\t0\n7\t0\t0\t1",
       [] { return all(D::IsNewModel(3584, true), D::IsNewModel(3584, false), D::IsNewModel(1, true)); }, "True False False "},
  };
  // Ties the list to the loader: a table file added there fails here until it has a case.
  EXPECT_EQ(i32(std::size(cases)), Database::FileCount());
  for (auto& c : cases) {
    SCOPED_TRACE(c.file);
    // Only one file is swapped at a time, and its old rows are put back at the end, since later
    // cases need the fixture's Item and Character rows.
    std::string before = std::exchange(files["database/" + c.file], c.rows);
    load();
    EXPECT_EQ(c.ask(), c.answer);
    EXPECT_THAT(damaged, ElementsAre());
    // Cleared so that a report from one case does not fail the next ones as well.
    damaged.clear();
    files["database/" + c.file] = before;
  }
}

TEST_F(TablesTest, ABrokenTableKeepsItsRowsAndTheOthersLoad) {
  // The bad cell is in the second row: row 1 is kept, row 2 is not entered, and row 3 is never
  // read, since loading this table stops there.
  files["database/Item"] = "0\t1\tA\n0\t2\tB\t-1\tmany\n0\t3\tC";
  // Unlike the repeated rows accepted above, a repeated colour counts as damage. The first colour
  // stays, and colour 2 behind the repeat is missing.
  files["database/ColorPallete"] = "1\t2\t3\t4\n1\t5\t6\t7\n2\t8\t9\t10";
  files["database/ItemColor"] = "0\t1\t7";
  load();
  EXPECT_THAT(damaged, ElementsAre("database/ColorPallete: ColorPallete:2: names a row that is already there",
                                   "database/Item: Item:2: cell 5, \"many\", is no whole number"));
  EXPECT_TRUE(D::GetItemInfo(1));
  EXPECT_FALSE(D::GetItemInfo(2) || D::GetItemInfo(3));
  EXPECT_EQ(D::GetColor(1).hex(false), "020304");
  EXPECT_EQ(D::GetColor(2), Color());
  EXPECT_EQ(D::GetItemColor(1), 7);
}

TEST_F(TablesTest, ABadCellInARepeatedRowDoesNotCount) {
  // The second row is dropped as soon as its Id proves to be taken, so its x is never read as a
  // number and row 2 still loads.
  files["database/Buff"] = "1\t0\t1\n1\tx\n2\t0\t2";
  load();
  EXPECT_THAT(damaged, ElementsAre());
  EXPECT_EQ(D::GetBuff(2, false)->Item, 2);
}

TEST_F(TablesTest, ASkillWithABadCellStaysWithWhatCameBefore) {
  // Skills are more lenient than items: the bad Mana cell ends only its own row, which stays with
  // Level and Damage, while Stamina remains 0 although a 40 follows. Row 2 loads as usual, and
  // nothing is reported.
  files["database/Skill"] = "1\t10\t20\tx\t40\n2\t11";
  load();
  EXPECT_THAT(damaged, ElementsAre());
  EXPECT_EQ(all(D::GetSkillInfo(1)->Damage, D::GetSkillInfo(1)->Mana, D::GetSkillInfo(1)->Stamina, D::GetSkillInfo(2)->Level),
            "20 0 0 11 ");
}

TEST_F(TablesTest, WithoutClassesNobodyMayUseAnything) {
  // Replaces the fixture's two classes, and has to happen before load().
  files["database/Character"] = "";
  files["database/Item"] = "0\t1\tA";
  load();
  EXPECT_EQ(D::GetMaxCharacterClass(), 0);
  EXPECT_FALSE(D::GetItemInfo(1)->IsClassAllowed(0, 255));
  EXPECT_EQ(D::GetItemInfo(1)->GetRequiredClass(0), 0);
}

TEST_F(TablesTest, ItemsAnswerByTheirKinds) {
  struct Case {
    u8 kind1, kind2, kind3;
    i32 excellent, mastery;
    bool isExcellent, isBrenn;
  };
  // The kinds work together: Kind1 2 alone gives 1, but with Kind2 80 it gives 9, and Kind2 80
  // with Kind1 27 gives 10. Being a mastery item does not make an item excellent, as the first row
  // shows.
  for (auto& c : {Case{15, 24, 0, 2, 1, false, false},
                  {0, 25, 1, 3, 0, true, false},
                  {0, 28, 8, 4, 0, false, false},
                  {0, 62, 2, 5, 0, true, false},
                  {15, 15, 3, 6, 1, true, true},
                  {14, 0, 7, 7, 2, true, true},
                  {6, 0, 1, 255, 0, false, false},
                  {5, 0, 8, 7, 0, false, false},
                  {18, 15, 0, 8, 1, false, true},
                  {27, 80, 0, 10, 1, false, false},
                  {2, 80, 0, 9, 0, false, false},
                  {2, 0, 0, 1, 0, false, false},
                  {4, 0, 0, 0, 0, false, false}}) {
    // Built by hand, so these answers need no loaded table.
    Database::ItemInfo i;
    i.Kind1 = c.kind1, i.Kind2 = c.kind2, i.Kind3 = c.kind3, i.RequiredClass = {0, 1};
    EXPECT_EQ(all(i.ExcellentType(), i.MasteryEquipmentType(), i.IsExcellent(), i.IsMasteryBrenn()),
              all(c.excellent, c.mastery, c.isExcellent, c.isBrenn))
        << all(c.kind1, c.kind2, c.kind3);
  }
}

TEST(DatabaseManager, OneBadRowInADownloadedBundleCostsOnlyItsTable) {
  Client client;
  std::vector<std::string> reports;
  // The subscription is registered under this object, so it must exist before the call to on().
  Thing listener;
  the<FaultReports>().OnReport.on(&listener, [&](sv, sv data) { reports.emplace_back(data); });
  AssetBundleManager::LoadData("https://a.example/", {{"database", 1, "v1"}});
  // Both tables come in one bundle: the x is no number and breaks ColorPallete, while Tips is
  // sound and must still load.
  AssetManager::AddAssetBundle("database",
                               makeBundle({{"ColorPallete", EntryType::Text, "1\tx"}, {"Tips", EntryType::Text, "1\t7"}}));
  DatabaseManager::Load();
  EXPECT_THAT(reports, ElementsAre("ColorPallete"));
  EXPECT_EQ(takeFaults().size(), 1u);
  // With a single tip in the table the random choice has only one outcome.
  EXPECT_EQ(D::GetRandomTip(), 7);
  EXPECT_FALSE(AssetBundleManager::GetAssetBundleData("database"));  // so that the next start fetches it
}
