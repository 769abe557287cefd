// The data tables, read-only after Load. A row that is not there is none; several rows come as a span of the table itself,
// or as a new list where they do not lie together.
#pragma once
#include "data/tables.h"

class DatabaseManager {
  static const Database::Tables& all();
  template <class T>
  static T valueOr(const T* found, T otherwise) {
    return found ? *found : otherwise;
  }

 public:
  template <class R>
  using Rows = std::vector<const R*>;

  static void Load();  // tables, then their pictures; once, after the texts

  // ---- items: what they are
  static const Database::ItemInfo* GetItemInfo(i32 item) { return all().itemInfo.find(item); }
  template <class I>  // an Item or none
  static const Database::ItemInfo* GetItemInfo(const I* item) {
    return item ? GetItemInfo(item->Id) : nullptr;
  }
  static const Table<Database::ItemInfo>& GetItemInfos() { return all().itemInfo; }
  static i32 GetItemModel(i32 item) { return valueOr(all().itemModel.find(item), u16(item)); }  // whose icon it shows
  static i32 GetItemColor(i32 item) { return valueOr(all().itemColor.find(item), -1); }         // in the palette
  static bool GetItemStack(i32 item) { return all().itemStack.find(item); }
  static bool IsItemShowSkin(i32 item) { return all().itemShowSkin.find(item); }
  static const std::vector<u16>& GetItemBind() { return all().itemBind.rows(); }
  static bool IsNewModel(i32 item, bool male);
  static Sprite* GetItemSpriteByFilename(sv filename);

  // ---- items: how they look
  static sv GetItemArrow(i32 item);
  static const Database::ItemClassEquipment* GetItemClassEquipment(i32 item, i32 classId);
  static const Database::ItemEquipment* GetItemEquipment(i32 item) { return all().itemEquipment.find(item); }
  static sv GetEquipmentFile(i32 item, u8 slot);  // 0 right hand, 1 left hand
  static std::span<const Database::ItemEffect::Node> GetItemEffect(i32 item) { return all().itemEffect.all(item); }
  static std::span<const Database::ItemEnchantEffect::Node> GetItemEnchantEffect(i32 item) {
    return all().itemEnchantEffect.all(item);
  }
  static const Database::ItemToolTip* GetItemToolTip(i32 item) { return all().itemToolTip.find(item); }

  // ---- options
  static const Database::ItemOption* GetItemOption(i32 id) { return all().itemOption.find(id); }
  static const Database::ItemExcellent* GetItemExcellent(i32 type, i32 id) { return all().itemExcellent.find(type, id); }
  static const Database::ItemSetOption* GetItemSetOption(i32 set) { return all().itemSetOption.find(set); }
  static const Database::ItemSetType* GetItemSetType(i32 item) { return all().itemSetType.find(item); }
  static std::span<const Database::ItemSetType> GetItemSetTypes(i32 set) { return all().itemSetTypes.all(set); }
  static const Database::ItemHarmony* GetItemHarmony(i32 type, i32 id);
  static Rows<Database::ItemHarmony> GetItemHarmony(i32 type, i32 itemLevel, i32 strengthNeed, i32 agilityNeed);  // usable ones
  static const Database::ItemHarmonyEnhanced* GetItemHarmonyEnhanced(i32 type, i32 id);
  static std::span<const Database::ItemHarmonyEnhanced> GetItemHarmonyEnhanced(i32 type) {
    return all().itemHarmonyEnhanced.all(type);
  }
  static const Database::ItemSocket* GetItemSocket(i32 id) { return all().itemSocket.find(id); }
  static const Database::ItemSocket* GetItemSocket(i32 type, i32 subType);
  static std::span<const Database::ItemSocket> GetItemSockets(i32 type) { return all().itemSockets.all(type); }
  static const Database::ItemSocketBonus* GetItemSocketBonus(i32 id) { return all().itemSocketBonus.find(id); }
  static const Database::ItemSocketSeed* GetItemSocketSeed(i32 item) { return all().itemSocketSeed.find(item); }
  static const Database::ItemSocketSeed* GetItemSocketSeed(i32 type, i32 level);
  static const Database::ItemSocketSeed* GetItemSocketSeedNext(i32 item);
  static const Database::ItemPVP* GetItemPVP(i32 item) { return all().itemPVP.find(item); }
  static const Database::ItemMasteryBonus* GetItemMasteryBonus(i32 id) { return all().itemMasteryBonus.find(id); }
  static Rows<Database::ItemMasteryBonus> GetItemMasteryBonusList(i32 type);
  static const Database::ItemSealedMastery* GetItemSealedMastery(i32 item) { return all().itemSealedMastery.find(item); }

  // ---- gems, earrings, guardians, wings
  static const Database::ItemPentagram* GetItemPentagram(i32 item) { return all().itemPentagram.find(item); }
  static const Database::ItemPentagramOption* GetItemPentagramOption(i32 id) { return all().itemPentagramOption.find(id); }
  static const Database::ItemQuelt* GetItemQuelt(i32 id) { return all().itemQuelt.find(id); }
  static const Database::ItemQuelt* GetItemQuelt(i32 item, i32 rank, i32 option);
  static Rows<Database::ItemQuelt> GetItemQuelt(i32 item, i32 rank);
  static const Database::ItemEarring* GetItemEarring(i32 item) { return all().itemEarring.find(item); }
  static const Database::ItemEarringBonus* GetItemEarringBonus(i32 link);
  static i32 GetItemEarringOptionValue(i32 id, i32 group) { return valueOr(all().itemEarringOptionValue.find(id, group), -1); }
  static const Database::ItemGuardianOptionValue* GetItemGuardianOptionValue(i32 type, i32 id);
  static std::span<const Database::ItemGuardianOptionValue> GetItemGuardianOptionValue(i32 type) {
    return all().itemGuardian.all(type);
  }
  static const Database::ItemGuardianEliteOptionValue* GetItemGuardianEliteOptionValue(i32 type, i32 group) {
    return all().itemGuardianElite.find(type, group);
  }
  static Rows<Database::ItemGuardianEliteOptionValue> GetItemGuardianEliteOptionValue(i32 type);
  static const Database::ItemWingValues* GetItemWingValues(i32 item) { return all().itemWingValues.find(item); }
  static const Database::ItemWingsGradedOption* GetItemWingsGradedOption(i32 id) { return all().itemWingsGradedOption.find(id); }
  static const Table<Database::ItemWingsGradedOption>& GetItemWingsGradedOptions() { return all().itemWingsGradedOption; }
  static const Database::ItemWingsElementalOptions* GetItemWingsElementalOption(i32 id) {
    return all().itemWingsElementalOptions.find(id);
  }
  static Rows<Database::ItemWingsElementalOptions> GetItemWingsElementalOptions(i32 type);

  // ---- classes, skills, buffs
  static i32 GetMaxCharacterClass() { return i32(std::min<size_t>(all().character.size(), 256)); }  // how many there are
  static const Database::Character* GetCharacter(i32 classId) { return all().character.find(classId); }
  static std::string GetCharacterName(i32 classId);
  static i32 GetCharacterNameTextId(i32 classId);
  static const Database::Buff* GetBuff(i32 id, bool isItem);
  static const Database::SkillInfo* GetSkillInfo(i32 skill) { return all().skillInfo.find(skill); }
  template <class S>  // a Skill or none
  static const Database::SkillInfo* GetSkillInfo(const S* skill) {
    return skill ? GetSkillInfo(skill->Id) : nullptr;
  }
  static const Database::SkillFormula* GetSkillFormula(i32 skill, i32 classId);
  static std::span<const Database::SkillTreeMajesticInfo> GetSkillTreeMajesticList(i32 classId) {
    return all().skillTreeMajesticInfo.all(classId);
  }
  static const Database::SkillTreeMajesticInfo* GetSkillTreeMajesticInfo(i32 classId, i32 section, i32 id);
  static const Database::SkillTreeMajesticInfo* GetSkillTreeMajesticInfo(i32 classId,
                                                                         i32 baseSkill);  // the skill derives from it
  static const Database::SkillTreeMajesticInfo* GetSkillTreeMajesticInfoBySkill(i32 classId, i32 section, i32 skill);
  static i32 GetSkillTreeMajesticSections(i32 classId);  // how many
  static std::span<const Database::SkillTreeMajesticStatInfo> GetSkillTreeMajesticStatList(i32 classId) {
    return all().skillTreeMajesticStatInfo.all(classId);
  }
  static const Database::SkillTreeMajesticStatInfo* GetSkillTreeMajesticStat(i32 classId, i32 section, i32 position);
  static const Database::JobQuest* GetJobQuest(i32 id) { return all().jobQuest.find(id); }
  static i32 GetJobQuestLevel(u8 classId, u8 changeUp);

  // ---- everything else
  static Color GetColor(i32 id) { return valueOr(all().colorPallete.find(id), Color()); }
  static sv GetFormulaData(i32 type, i32 id);
  static const Database::EventInfo* GetEventInfo(i32 type, i32 id) { return all().eventInfo.find(type, id); }
  static std::string GetMapName(i32 map, u8 zone);  // zone 255: the name with the general text 2435
  static const Database::FyrlInfo* GetFyrlInfo(i32 item) { return all().fyrlInfo.find(item); }
  static const Database::FyrlOption* GetFyrlOption(i32 id) { return all().fyrlOption.find(id); }
  static f32 GetFyrlScale(i32 item) { return valueOr(all().fyrlScale.find(item), -1.0f); }
  static i32 GetQuestIcon(i32 quest) { return valueOr(all().questIcon.find(quest), 0); }
  static bool GetTutorialState(i32 help) { return valueOr<u8>(all().tutorialState.find(help), 0); }
  static i32 GetRandomTip();  // a text id; -1: there is none
};

struct TipManager {
  static std::string GetRandomTip();
};
