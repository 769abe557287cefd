// All data tables in memory. DatabaseManager reads them; tables.cpp lists their files and columns.
#pragma once
#include "data/character_rows.h"
#include "data/item_rows.h"
#include "data/option_rows.h"
#include "data/table.h"
#include "data/world_rows.h"

namespace Database {

struct Tables {
  // by item id
  Table<ItemInfo> itemInfo;
  Table<std::string> itemArrow;
  Table<ItemClassEquipment> itemClassEquipment;
  Table<i32> itemColor;
  Table<ItemEarring> itemEarring;
  Table<ItemEffect::Node> itemEffect;
  Table<ItemEnchantEffect::Node> itemEnchantEffect;
  Table<ItemEquipment> itemEquipment;
  Table<ItemEquipmentPosition> itemEquipmentPosition;
  Table<u16> itemModel, itemShowSkin, itemStack;
  Table<ItemNewModel> itemNewModel;
  Table<ItemPentagram> itemPentagram;
  Table<ItemPVP> itemPVP;
  Table<ItemSealedMastery> itemSealedMastery;
  Table<ItemSetType> itemSetType;
  Table<ItemSocketSeed> itemSocketSeed;
  Table<ItemToolTip> itemToolTip;
  Table<ItemWingValues> itemWingValues;
  Table<f32> fyrlScale;
  Table<FyrlInfo> fyrlInfo;

  // by an id of their own
  Table<Color> colorPallete;
  Table<Buff> buff;
  Table<Character> character;
  Table<ItemEarringBonus> itemEarringBonus;
  Table<ItemQuelt> itemQuelt;
  Table<ItemMasteryBonus> itemMasteryBonus;
  Table<ItemOption> itemOption;
  Table<ItemPentagramOption> itemPentagramOption;
  Table<ItemSetOption> itemSetOption;
  Table<ItemSocket> itemSocket;
  Table<ItemSocketBonus> itemSocketBonus;
  Table<ItemWingsElementalOptions> itemWingsElementalOptions;
  Table<ItemWingsGradedOption> itemWingsGradedOption;
  Table<FyrlOption> fyrlOption;
  Table<JobQuest> jobQuest;
  Table<i32> questIcon;
  Table<u8> tutorialState;
  Table<SkillInfo> skillInfo;

  // by two numbers
  Table<std::string> formulaData;                         // type, id
  Table<i32> itemEarringOptionValue;                      // id, group
  Table<ItemExcellent> itemExcellent;                     // family, option
  Table<ItemGuardianEliteOptionValue> itemGuardianElite;  // type, group
  Table<EventInfo> eventInfo;                             // type, id
  Table<MapZone> mapZones;                                // map, zone

  // several rows with one key
  Table<ItemGuardianOptionValue> itemGuardian;                 // by type
  Table<ItemHarmony> itemHarmony;                              // by type
  Table<ItemHarmonyEnhanced> itemHarmonyEnhanced;              // by type
  Table<ItemSetType> itemSetTypes;                             // by set
  Table<ItemSocket> itemSockets;                               // by type
  Table<SkillFormula> skillFormula;                            // by skill
  Table<SkillTreeMajesticInfo> skillTreeMajesticInfo;          // by class
  Table<SkillTreeMajesticStatInfo> skillTreeMajesticStatInfo;  // by class
  Table<u16> itemBind;
  Table<i32> tips;
};

// Reads every file of the bundle "database" in its order. What fails is reported and keeps the rows read so far.
void load(Tables&);
i32 FileCount();

void LoadIcons(Tables&);  // pictures of buffs, skills and items, from their own bundles

}  // namespace Database
