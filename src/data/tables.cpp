#include "data/tables.h"

#include "data/data_files.h"
#include "data/database.h"
#include "data/table_reader.h"
#include "engine/core/log.h"

namespace Database {

static LineReader& operator>>(LineReader& row, OptionValue& o) { return row >> o.Option >> o.Value; }
static LineReader& operator>>(LineReader& row, ItemToolTip::Text& t) { return row >> t.TextId >> t.ColorId; }
static LineReader& operator>>(LineReader& row, ItemPentagramOption::ItemPentagramOptionCondition& c) {
  return row >> c.Quelt >> c.Rank >> c.Level;
}

namespace {

// The cells that name a row: a number, an item or two numbers, at the start or in the second column.
enum Key : u8 { NoKey, U8, U16, I32, Pair, Item, Second = 8 };
enum Repeated : u8 { Fails, Ignored, Kept };  // a row whose key is already there

struct TableFile {
  sv name;
  int key;
  Repeated repeated;
  void (*read)(Tables&, i64 key, LineReader&);
  void (*finish)(Tables&);
};

template <auto store, class Columns>
TableFile file(sv name, int key, Repeated repeated, Columns) {
  return {name, key, repeated,
          [](Tables& t, i64 k, LineReader& row) {
            typename std::decay_t<decltype((t.*store).rows())>::value_type r{};
            Columns{}(row, r);
            (t.*store).add(k, std::move(r));
          },
          [](Tables& t) { (t.*store).finish(); }};
}

i64 keyOf(int key, LineReader row) {
  row.Skip(key / Second);
  switch (key % Second) {
    case U8: return row.GetUInt8();
    case U16: return row.GetUInt16();
    case I32: return row.GetInt32();
    case Item: return row.ReadItem();
    case Pair: {
      i32 first = row.GetInt32();
      return TableKeys::pair(first, row.GetInt32());
    }
    default: return 0;
  }
}

// ---- kinds of columns ---------------------------------------------------------------------------------------------
struct PerClass {
  std::vector<u8>& cells;
};
LineReader& operator>>(LineReader& row, PerClass c) {
  c.cells.resize(size_t(DatabaseManager::GetMaxCharacterClass()));
  for (u8& one : c.cells) row >> one;
  return row;
}

template <class... A>
struct InTurn {
  std::tuple<A&...> arrays;
};
template <class... A>  // the first of each array, then the second of each…
InTurn<A...> inTurn(A&... arrays) {
  return {{arrays...}};
}
template <class... A>
LineReader& operator>>(LineReader& row, InTurn<A...> t) {
  std::apply(
      [&](auto& first, auto&... more) {
        for (size_t i = 0; i < first.size(); ++i) row >> first[i], ((row >> more[i]), ...);
      },
      t.arrays);
  return row;
}

bool negative(const OptionValue& o) { return o.Option < 0 || o.Value < 0; }
template <class T>
bool notPositive(const T& v) {
  return v <= 0;
}

void readSkill(LineReader& row, SkillInfo& r) try {
  i32 milliseconds = 0, element = 0;
  row >> r.ID >> r.Level >> r.Damage >> r.Mana >> r.Stamina >> r.Distance >> milliseconds;
  r.Cooldown = f32(milliseconds) / 1000;
  row >> r.RequiredLevel >> r.RequiredStat >> element;
  r.ElementalAttribute = element >= 0 && element <= 255 ? u8(element) : 0;
  row >> skip(1) >> r.Type >> r.BaseID >> skip(4) >> PerClass{r.RequiredClass} >> skip(7) >> r.SkillType >> skip(2) >> r.BuffID >>
      r.TargetType >> r.TargetArea >> skip(8) >> r.ImprintValue;
} catch (const std::exception& e) {  // the skill stays, with what was read
  log(Log::Warning, e.what());
}

#define COLUMNS(...) [](auto& row, auto& r) { row >> __VA_ARGS__; }
const TableFile kFiles[] = {
    file<&Tables::colorPallete>("ColorPallete", I32, Fails,
                                [](auto& row, auto& r) {
                                  std::array<u8, 3> rgb;
                                  row >> skip(1) >> rgb;
                                  r = colorOf(u32(rgb[0]) << 24 | u32(rgb[1]) << 16 | u32(rgb[2]) << 8 | 255);
                                }),
    file<&Tables::buff>("Buff", U16, Ignored,
                        [](auto& row, auto& r) {
                          row >> r.Id;
                          r.Item = row.ReadItem(true);
                        }),
    file<&Tables::character>("Character", I32, Ignored, COLUMNS(r.Id >> r.Name >> r.Stat >> r.Description)),
    file<&Tables::formulaData>("FormulaData", Pair, Ignored, COLUMNS(skip(2) >> r)),
    file<&Tables::itemInfo>("Item", Item, Fails,
                            [](auto& row, auto& r) {
                              row >> r.ItemType >> r.ItemIndex >> r.Filename >> r.Slot >> r.Level >> r.Kind1 >> r.Kind2 >>
                                  r.Kind3 >> r.TwoHand >> r.Attribute >> r.Durability >> r.RequiredLevel >> r.RequiredStat >>
                                  r.DamageMin >> r.DamageMax >> r.Power >> r.AttackSpeed >> r.Defense >> r.DefenseSuccessRate >>
                                  r.Resistance >> PerClass{r.RequiredClass};
                              r.ID = u16(r.ItemType * 512 + r.ItemIndex);
                              r.ModelType = r.ItemType;
                              r.ModelIndex = r.ItemIndex;
                            }),
    file<&Tables::itemArrow>("ItemArrow", Item, Ignored, COLUMNS(skip(2) >> r)),
    file<&Tables::itemBind>("ItemBind", NoKey, Kept, COLUMNS(item(r))),
    file<&Tables::itemClassEquipment>("ItemClassEquipment", Item, Kept, COLUMNS(item(r.Id) >> r.Class >> r.Filename)),
    file<&Tables::itemColor>("ItemColor", Item, Fails, COLUMNS(skip(2) >> r)),
    file<&Tables::itemEarring>("ItemEarring", Item, Ignored,
                               COLUMNS(item(r.Id) >> r.Group >> r.Link >> rest(r.Options, negative))),
    file<&Tables::itemEarringBonus>("ItemEarringBonus", I32, Ignored,
                                    COLUMNS(r.Id >> r.Link1 >> r.Link2 >> rest(r.Options, negative))),
    file<&Tables::itemEarringOptionValue>("ItemEarringOptionValue", Pair, Ignored, COLUMNS(skip(2) >> r)),
    file<&Tables::itemEffect>("ItemEffect", Item, Kept, COLUMNS(skip(2) >> r.Effect >> r.Id >> r.ToChild)),
    file<&Tables::itemEnchantEffect>("ItemEnchantEffect", Item, Kept, COLUMNS(skip(2) >> r.R >> r.G >> r.B >> r.MeshIndex)),
    file<&Tables::itemEquipment>("ItemEquipment", Item, Ignored, COLUMNS(item(r.Id) >> r.Right >> r.Left)),
    file<&Tables::itemEquipmentPosition>("ItemEquipmentPosition", Item, Ignored, COLUMNS(item(r.Id) >> r.Position >> r.Rotation)),
    file<&Tables::itemQuelt>("ItemQuelt", I32, Ignored,
                             [](auto& row, auto& r) {
                               row >> r.Id >> item(r.Item) >> r.Kind >> r.Rank >> r.Option >> r.SuccessRate;
                               for (auto& level : r.LevelData) row >> level.Value;
                               for (auto& level : r.LevelData) row >> level.SuccessRate;
                             }),
    file<&Tables::itemExcellent>("ItemExcellent", Second + Pair, Ignored,
                                 COLUMNS(r.UniqueId >> skip(2) >> r.Type >> r.Value1 >> r.Value2)),
    file<&Tables::itemGuardianElite>("ItemGuardianEliteOptionValue", Pair, Ignored,
                                     COLUMNS(r.Type >> r.Group >> inTurn(r.Id, r.FormulaId, r.ValueType))),
    file<&Tables::itemGuardian>("ItemGuardianOptionValue", U8, Kept,
                                COLUMNS(r.Type >> r.Id >> r.FormulaId >> r.ValueType >> r.Condition)),
    file<&Tables::itemHarmony>("ItemHarmony", Second + U8, Kept, COLUMNS(r.UniqueId >> r.Type >> r.Id >> r.MinLevel >> r.Value)),
    file<&Tables::itemHarmonyEnhanced>("ItemHarmonyEnhanced", Second + I32, Kept,
                                       COLUMNS(r.UniqueId >> r.Type >> r.Id >> r.ValueType >> rest(r.Values, notPositive))),
    file<&Tables::itemShowSkin>("ItemShowSkin", Item, Kept, COLUMNS(item(r))),
    file<&Tables::itemMasteryBonus>("ItemMasteryBonus", I32, Ignored, COLUMNS(r.Id >> r.Type >> r.Value)),
    file<&Tables::itemModel>("ItemModel", Item, Ignored, COLUMNS(skip(2) >> item(r))),
    file<&Tables::itemOption>("ItemOption", I32, Ignored, COLUMNS(skip(1) >> r.Type >> r.Value)),
    file<&Tables::itemPentagram>("ItemPentagram", Item, Ignored, COLUMNS(skip(2) >> r.Rank >> rest(r.OptionList))),
    file<&Tables::itemPentagramOption>("ItemPentagramOption", I32, Ignored, COLUMNS(skip(1) >> rest(r.Conditions))),
    file<&Tables::itemPVP>("ItemPVP", Item, Ignored,
                           COLUMNS(skip(2) >> r.OptionId1 >> r.OptionValue1 >> r.OptionId2 >> r.OptionValue2)),
    {"ItemSharedModel", Item, Kept,
     [](Tables& t, i64 key, LineReader& row) {
       u8 group = 0;
       u16 index = 0;
       row >> skip(2) >> group >> index;
       if (auto* i = t.itemInfo.change(key)) i->ModelType = group, i->ModelIndex = index;
     },
     [](Tables&) {}},
    file<&Tables::itemSealedMastery>(
        "ItemSealedMastery", Item, Ignored,
        COLUMNS(item(r.Id) >> item(r.TargetId) >> r.Luck >> r.Excellent >> r.Ancient >> r.UpgradeType)),
    file<&Tables::itemSetOption>(
        "ItemSetOption", I32, Ignored,
        COLUMNS(skip(1) >> r.Option >> r.Value >> r.ExtraOption >> r.ExtraValue >> r.FullOption >> r.FullValue)),
    {"ItemSetType", Item, Ignored,
     [](Tables& t, i64 key, LineReader& row) {
       ItemSetType r;
       row >> item(r.Id) >> r.AncientId;
       t.itemSetType.add(key, r);
       for (u16 set : r.AncientId)
         if (set) t.itemSetTypes.add(set, r);
     },
     [](Tables& t) { t.itemSetType.finish(), t.itemSetTypes.finish(); }},
    {"ItemSocket", U8, Ignored,
     [](Tables& t, i64 key, LineReader& row) {
       ItemSocket r;
       row >> r.Id >> r.Type >> r.SubType >> r.ValueType >> rest(r.Values, notPositive);
       t.itemSockets.add(r.Type, r);
       t.itemSocket.add(key, std::move(r));
     },
     [](Tables& t) { t.itemSocket.finish(), t.itemSockets.finish(); }},
    file<&Tables::itemSocketBonus>("ItemSocketBonus", I32, Ignored, COLUMNS(skip(1) >> r.ValueType >> r.Value)),
    file<&Tables::itemSocketSeed>("ItemSocketSeed", Item, Ignored, COLUMNS(item(r.Id) >> r.Type >> r.Level)),
    file<&Tables::itemStack>("ItemStack", Item, Ignored, COLUMNS(item(r))),
    file<&Tables::itemToolTip>("ItemToolTip", Item, Ignored, COLUMNS(skip(2) >> rest(r.TextList))),
    file<&Tables::itemWingsElementalOptions>("ItemWingsElementalOptions", I32, Ignored,
                                             COLUMNS(r.Id >> r.Type >> rest(r.Values, notPositive))),
    file<&Tables::itemWingsGradedOption>("ItemWingsGradedOption", I32, Ignored, COLUMNS(r.Id >> rest(r.Values, notPositive))),
    file<&Tables::itemWingValues>("ItemWingValues", Item, Ignored,
                                  COLUMNS(skip(2) >> r.Damage >> r.DamageAdd >> r.Absorb >> r.AbsorbAdd)),
    file<&Tables::eventInfo>("EventInfo", Pair, Kept, COLUMNS(r.Type >> r.Id >> r.TitleId >> r.DescriptionId >> r.InfoId)),
    file<&Tables::mapZones>("MapZone", Pair, Kept, COLUMNS(r.MapId >> r.ZoneId >> r.TextId)),
    file<&Tables::fyrlInfo>(
        "FyrlInfo", I32, Ignored,
        COLUMNS(skip(1) >> r.Rank >> r.OptionId >> r.SpecialOptionType >> r.SpecialOptionValue >> r.EvolutionId >> r.Type)),
    file<&Tables::fyrlOption>("FyrlOption", I32, Ignored,
                              [](auto& row, auto& r) {
                                auto& v = r.Value;
                                row >> skip(1) >> v[1] >> v[2] >> v[3] >> v[4] >> v[5] >> v[0];
                              }),
    file<&Tables::fyrlScale>("FyrlScale", Item, Ignored, COLUMNS(skip(2) >> r)),
    file<&Tables::jobQuest>(
        "JobQuest", I32, Ignored,
        COLUMNS(r.Id >> r.NameTextId >> r.DescriptionTextId >> r.RequiredLevel >> r.ChangeUp >> PerClass{r.RequiredClass})),
    file<&Tables::questIcon>("QuestIcon", I32, Fails, COLUMNS(skip(1) >> r)),
    file<&Tables::tutorialState>("TutorialState", I32, Fails, COLUMNS(skip(1) >> r)),
    file<&Tables::skillInfo>("Skill", U16, Ignored, [](auto& row, auto& r) { readSkill(row, r); }),
    file<&Tables::skillFormula>("SkillFormula", U16, Kept, COLUMNS(r.Skill >> r.Class >> r.TextID >> r.Type)),
    file<&Tables::skillTreeMajesticInfo>(
        "SkillTreeMajestic", U8, Kept,
        COLUMNS(r.Class >> r.ID >> r.Section >> r.UIGroup >> r.Position >> r.SkillID >> r.BuffID >> r.Rank >> r.FormulaID >>
                inTurn(r.LinkSlot, r.LinkLine) >> r.RequiredPoints >> r.MaxPoints >> r.ActiveNextPoints >>
                inTurn(r.ParentSkill, r.ParentPoints))),
    file<&Tables::skillTreeMajesticStatInfo>(
        "SkillTreeMajesticStat", U8, Kept,
        COLUMNS(r.Class >> r.Section >> r.ID >> r.SkillID >> inTurn(r.ConditionPoints, r.RequiredPoints, r.MaxPoints) >>
                inTurn(r.StartPoints, r.EndPoints, r.FormulaID))),
    file<&Tables::tips>("Tips", NoKey, Kept, COLUMNS(skip(1) >> r)),
    file<&Tables::itemNewModel>("ItemNewModel", Item, Kept, COLUMNS(item(r.Id) >> r.Male >> r.IsTest)),
};

void load(Tables& tables, const TableFile& f) {
  try {
    std::unordered_set<i64> seen;
    FileReader reader(f.name);
    for (LineReader& row : reader.Lines) {
      i64 key = keyOf(f.key, row);
      if (f.repeated != Kept && !seen.insert(key).second) {
        if (f.repeated == Ignored) continue;
        row.Fail("names a row that is already there");
      }
      f.read(tables, key, row);
    }
  } catch (...) { the<DataFiles>().damaged("database", f.name); }
  f.finish(tables);
}

}  // namespace

void load(Tables& tables) {
  tables = {};
  for (auto& f : kFiles) load(tables, f);
}
i32 FileCount() { return i32(std::size(kFiles)); }

}  // namespace Database
