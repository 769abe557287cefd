#include "items/wardrobe.h"

#include "character/character_manager.h"
#include "character/user_manager.h"
#include "combat/auto_attack.h"
#include "data/database.h"
#include "data/element_attribute.h"
#include "data/formula.h"
#include "data/language.h"
#include "data/my_util.h"
#include "items/equipment_slots.h"
#include "items/item_packets.h"
#include "net/sender.h"
#include "ui/popup.h"
#include "units/equipment_data.h"

using enum EquipmentType::Slot;

WardrobeManager::WardrobeManager() : SingletonStorage(MAX, 0, nullptr) {}

// A second weapon goes to the other hand where that is possible.
static i32 handFor(const Database::ItemInfo& row, bool firstTaken, bool secondTaken) {
  constexpr u8 kStaffInEachHand = 3, kOneHanded = 13;  // classes
  const u8 kind = row.Kind2, me = the<CharacterManager>().BaseClass;
  const bool needsFirst = row.TwoHand || kind == ItemKind2::SCEPTER || kind == ItemKind2::SPEAR || kind == ItemKind2::BOW ||
                          kind == ItemKind2::CROSSBOW || kind == ItemKind2::STICK || me == kOneHanded ||
                          (kind == ItemKind2::STAFF && me != kStaffInEachHand);
  return firstTaken && !secondTaken && !needsFirst ? WEAPON_02 : WEAPON_01;
}
i32 WardrobeManager::GetEquipSlot(const SharedItem& item) const {
  auto* row = item ? item->GetItemInfo() : nullptr;
  if (!row || row->Slot < 0 || row->Slot >= MAX) return -1;
  item->Convert();
  if (!item->Available || IsWithoutSlot(the<CharacterManager>().BaseClass, row->Slot)) return -1;
  i32 slot = row->Slot;
  if (slot == WEAPON_01) slot = handFor(*row, IsTaken(WEAPON_01), IsTaken(WEAPON_02));
  if (slot == RING_01 && IsTaken(RING_01) && !IsTaken(RING_02)) slot = RING_02;
  return IsBusy(slot) ? -1 : slot;
}

std::string WardrobeManager::WhyNotWorn(Item item) const {
  auto* row = item.GetItemInfo();
  item.Convert();
  auto& me = the<CharacterManager>();
  const u8 mine = me.BaseClass;
  if (!row || row->Slot < 0 || row->Slot >= MAX || IsWithoutSlot(mine, row->Slot)) return TextManager::GetText(204390);
  const bool isOver = item.HasChainedId(ItemChainedFlag::EXPIRE) && item.GetRemainTimer(ItemTimer::EXPIRE) <= 0;
  if (isOver) return TextManager::GetText(204391);
  if (item.GetRemainTimer(ItemTimer::BROKEN) >= 1) return TextManager::GetText(204392);
  if (!row->GetRequiredClass(mine)) {
    std::string classes;
    for (size_t c = 0; c < row->RequiredClass.size(); ++c)
      if (row->RequiredClass[c] && me.IsClassAllowed(i32(c)))
        classes += str(classes.empty() ? "" : ", ", DatabaseManager::GetCharacterName(i32(c)));
    return MyUtil::BuildString(classes.empty() ? 204390 : 204416, classes);
  }
  if (item.required_level > me.GetLevel()) return MyUtil::BuildString(425, item.required_level);
  for (i32 stat = 0; stat < i32(item.required_stat.size()) && !item.Available; ++stat)
    if (const i32 needed = item.required_stat[size_t(stat)]; needed > me.GetStat(stat))
      return MyUtil::BuildString(260, CharacterStats::GetStatName(stat), needed);
  if (!row->IsClassAllowed(mine, me.ChangeUp))
    return MyUtil::BuildString(2365, DatabaseManager::GetJobQuestLevel(mine, row->GetRequiredClass(mine)));
  auto first = GetItem(WEAPON_01), second = GetItem(WEAPON_02);
  auto needsBoth = [](const SharedItem& i) { return i && i->GetItemInfo() && i->GetItemInfo()->TwoHand; };
  const bool isForHands = row->Slot == WEAPON_01 || row->Slot == WEAPON_02;
  if (auto inTheWay = needsBoth(first) && isForHands ? first : row->TwoHand ? second : nullptr)
    return MyUtil::BuildString(204393, Item::GetNameFull(*inTheWay));
  return TextManager::GetText(IsBusy(row->Slot) ? 204394 : 204395);
}
bool WardrobeManager::PutOn(u8 storage, i32 slot) const {
  auto item = StorageManager::GetItem(storage, slot, false);
  const i32 to = GetEquipSlot(item);
  if (to >= 0) UserManager::StorageItemMove(storage, slot, StorageType::Wardrobe, to);
  else if (item) UIPopUpManager::Show(kItemTitle, WhyNotWorn(*item));
  return to >= 0;
}

// ---- sets ---------------------------------------------------------------------------------------------------------
i32 WardrobeManager::GetAncientSetCount(u16 set) const {
  std::set<u16> pieces;
  for (auto& [slot, item] : GetItems())
    if (item->AncientOptionID == set) pieces.insert(item->Id);
  return i32(pieces.size());
}
bool WardrobeManager::IsAncientItem(i32 id, u16 set) const {
  return std::any_of(GetItems().begin(), GetItems().end(),
                     [&](auto& worn) { return worn.second->Id == id && worn.second->AncientOptionID == set; });
}
template <class F>
i32 WardrobeManager::SumOfSet(u16 set, F addOptions) const {
  auto* options = DatabaseManager::GetItemSetOption(set);
  i32 total = 0;
  for (auto& [slot, item] : GetItems())
    if (options && item->AncientOptionID == set)
      addOptions(*options, [&, level = item->level](i32 formula) { total += FormulaManager::GetValueInt(4, formula, level); });
  return total;
}
i32 WardrobeManager::GetAncientMasteryOptionValue(u16 set, i32 option) const {
  return SumOfSet(set, [option](const Database::ItemSetOption& o, auto add) {
    for (size_t tier = 0; tier < o.Option.size(); ++tier)
      for (size_t k = 0; k < o.Option[tier].size(); ++k)
        if (option != -1 && o.Option[tier][k] == option) add(o.Value[tier][k]);
  });
}
i32 WardrobeManager::GetAncientMasteryFullOptionValue(u16 set, i32 option) const {
  return SumOfSet(set, [option](const Database::ItemSetOption& o, auto add) {
    for (size_t k = 0; k < o.FullOption.size(); ++k)
      if (option != -1 && o.FullOption[k] == option) add(o.FullValue[k]);
  });
}

// ---- single pieces ------------------------------------------------------------------------------------------------
u8 WardrobeManager::GetElementalAttribute() const {
  auto pentagram = GetItem(PENTAGRAM);
  return pentagram && ElementAttributeType::Is(pentagram->ElementalAttribute) ? pentagram->ElementalAttribute : 0;
}
bool WardrobeManager::IsEarringBonus() const {
  auto earring = [this](i32 slot) {
    auto item = GetItem(slot);
    return item && item->IsItem() && item->durability > 0 ? DatabaseManager::GetItemEarring(item->Id) : nullptr;
  };
  auto *right = earring(EARRING_R), *left = earring(EARRING_L);
  return right && left && right->Group == left->Group;
}
void WardrobeManager::AutoRepair() const {
  for (auto& [slot, item] : GetItems())
    if (item->durability < item->max_durability && item->HasChainedId(ItemChainedFlag::REPAIR) &&
        item->RepairCurrency == CURRENCY_TYPE::ZEN &&
        item->GetDurabilityPercent(false) <= f32(the<AutoAttack>().AutoRepairPercent))
      Sender::SendItemRepair(StorageType::Wardrobe, u8(slot), 0);
}
