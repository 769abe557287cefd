#include "upgrade/item_upgrade.h"

#include "data/defines.h"
#include "net/packet.h"

namespace {
constexpr ResultText kAny[] = {{2, 586}, {3, 587}, {4, 588}, {5, 589}, {6, 590}, {7, 591}, {8, 1307}};
constexpr ResultText kFew[] = {{2, 586}, {3, 587}, {5, 589}, {8, 1307}};
constexpr ResultText kSocket[] = {{2, 596}, {3, 586}, {4, 587},  {5, 597},  {6, 589},   {7, 598},
                                  {8, 599}, {9, 600}, {10, 601}, {11, 602}, {12, 1144}, {14, 1307}};

using enum PacketCode;
using K = UpgradeKind;
const UpgradeKind kinds[] = {
    {ITEM_LEVEL_UPGRADE_REQUIREMENTS, ITEM_LEVEL_UPGRADE, {K::Price, K::Rate, K::Points, K::Warning}, K::CodeFirst, 604, kAny},
    {ITEM_OPTION_UPGRADE_REQUIREMENTS, ITEM_OPTION_UPGRADE, {K::Rate, K::Points}, K::CodeFirst, 603, kAny},
    {HARMONY_ENHANCED_REQUIREMENTS, HARMONY_ENHANCED_ADD, {K::Rate, K::Points, K::Price}, K::PlaceFirst, 606, kAny},
    {ITEM_PVP_UPGRADE_REQUIREMENTS, ITEM_PVP_UPGRADE, {K::Price, K::Rate, K::Points}, K::CodeFirst, 585, kAny},
    {ITEM_MYS_UPGRADE_REQUIREMENTS, ITEM_MYS_UPGRADE, {K::Rate, K::Points}, K::CodeFirst, 605, kFew},
    {ITEM_UPGRADE_SEED_SPHERE_LIST, ITEM_SEED_SPHERE_UPGRADE, {K::Rate, K::Points}, K::CodeFirst, 595, kSocket},
    {ITEM_UPGRADE_REQUIREMENTS, ITEM_UPGRADE, {K::Price, K::Rate, K::Points, K::Warning}, K::CodeFirst, 605, kAny},
    {QUELT_UPGRADE_DATA, QUELT_UPGRADE_LEVEL, {}, K::PlaceFirst, 0, {}},
    {ITEM_MASTERY_UPGRADE_REQUIREMENTS, ITEM_MASTERY_UPGRADE, {K::Rate, K::Points}, K::PlaceFirst, 605, kFew},
    {ITEM_WINGS_ELEMENTAL_UPGRADE_REQUIREMENTS, ITEM_WINGS_ELEMENTAL_UPGRADE, {K::Rate, K::Points}, K::PlaceFirst, 605, kFew},
    {UPGRADE_GUARDIAN_LEVEL_REQUIREMENTS, UPGRADE_GUARDIAN_LEVEL, {K::Rate, K::Points, K::Price}, K::PlaceFirst, 604, kAny},
    {UPGRADE_GUARDIAN_ELITE_REQUIREMENTS, UPGRADE_GUARDIAN_ELITE, {K::Rate, K::Points, K::Price}, K::PlaceFirst, 604, kAny},
    {UPGRADE_EARRING_LEVEL_REQUIREMENTS, UPGRADE_EARRING_LEVEL, {K::Rate, K::Points, K::Price}, K::PlaceFirst, 604, kAny},
    {HARMONY_ENHANCED_REQUIREMENTS, HARMONY_ENHANCED_BONUS, {K::Rate, K::Points, K::Price}, K::PlaceFirst, 606, kAny},
    {ITEM_UPGRADE_SOCKET_EXPANSION_REQUIREMENTS,
     ITEM_UPGRADE_SOCKET_EXPANSION,
     {K::MaxLevel, K::Price, K::Rate, K::Points, K::Counted},
     K::PlaceFirst,
     2557,
     kAny},
};
static_assert(std::size(kinds) == UIItemUpgradeTab::Count);

const ItemDefine& limits() { return the<ItemDefine>(); }
constexpr i32 kMaxElemental = ItemDefine::MAX_WINGS_ELEMENTAL_OPTION_LEVEL - 1;
constexpr u8 kUndrawn = 254, kUnknown = 255;  // the tooltip tells what is possible
}  // namespace

bool UIItemUpgradeTab::IsEnabled(const Item& item, i32 tab) {
  return tab > None && tab < Count && item.HasChainedId(u32(ItemChainedFlag::UPGRADE_LEVEL + tab));
}

const UpgradeKind& UpgradeKind::Of(i32 tab) { return kinds[size_t(std::clamp<i32>(tab, 0, UIItemUpgradeTab::Count - 1))]; }
UpgradeCosts UpgradeKind::Read(InPacket& p) const {
  UpgradeCosts c;
  i64 count = INT64_MAX;
  for (Field field : Answer) switch (field) {
      case End: break;
      case Price: c.Price = p.GetInt64(); break;
      case Rate: c.SuccessRate = p.GetUInt8(); break;
      case Points:
        c.RewardPoints = p.GetInt32();
        c.RewardPointsCap = p.GetBool();
        break;
      case Warning: c.Warning = p.GetBool(); break;
      case MaxLevel: c.MaxLevel = p.GetInt32(); break;
      case Counted: count = p.GetUInt8(); break;
    }
  c.Materials = p.GetList(count, [](InPacket& p) {
    const u16 id = p.GetUInt16();
    return UpgradeMaterial{id, p.GetInt32()};
  });
  return c;
}

bool ItemUpgrade::HasHarmony(const Item& i) { return limits().ClassicHarmony ? i.harmony != 0 : !i.HarmonyEnhanced.empty(); }

void ItemUpgrade::Preview(i32 tab, Item& i, bool removesHarmony) {
  using Tab = UIItemUpgradeTab;
  switch (tab) {
    case Tab::LEVEL:
    case Tab::EARRING_LEVEL: {
      const i32 before = i.max_durability;
      ++i.level;
      i.Convert();
      i.durability += i.max_durability - before;
      break;
    }
    case Tab::OPTION:
      i.IsRandomOption = i.Option == 0;
      i.Option = i.Option < limits().MAX_OPTION ? u8(i.Option + 1) : u8(0);
      break;
    case Tab::HARMONY:
      i.harmony = removesHarmony ? 0 : kUnknown;
      i.HarmonyEnhanced.clear();
      i.HarmonyBonus = 0;
      break;
    case Tab::PVP: i.OptionPvP = 1; break;
    case Tab::MYSTERIOUS_STONE:
      i.UpgradeType = Item::kUpgradeByChance;
      if (i.excellent) i.excellent |= 0x3F;
      i.luck = kUnknown;
      break;
    case Tab::MASTERY: i.MasteryBonus = kUndrawn; break;
    case Tab::WINGS_ELEMENTAL:
      if (i.WingsElementalOptions.empty()) i.UndrawnOptions |= Item::WINGS_ELEMENTAL;
      else if (i.WingsElementalLevel >= kMaxElemental) i.WingsElementalOptions.clear();
      else ++i.WingsElementalLevel;
      break;
    case Tab::GUARDIAN_LEVEL: ++i.level; return;
    case Tab::GUARDIAN_ELITE: i.GuardianMountEliteOption = kUndrawn; break;
    case Tab::HARMONY_BONUS:
      if (!limits().ClassicHarmony) i.HarmonyBonus += i.HarmonyBonus < limits().MAX_HARMONY_BONUS;
      else if (i.harmony && i.GetHarmonyLevel() < ItemDefine::MAX_HARMONY_LEVEL - 1)
        i.harmony = u8((i.GetHarmonyLevel() + 1) | (i.GetHarmonyID() << 4));
      break;
    case Tab::SOCKET_EXPANSION: i.SocketOptions.push_back({kUnknown, 0}); break;
    default: return;
  }
  i.Convert();
}

i32 ItemUpgrade::GetMaxStars(i32 tab) {
  using Tab = UIItemUpgradeTab;
  switch (tab) {
    case Tab::LEVEL:
    case Tab::GUARDIAN_LEVEL:
    case Tab::EARRING_LEVEL: return limits().MAX_LEVEL;
    case Tab::OPTION: return limits().MAX_OPTION;
    case Tab::PVP: return 1;
    case Tab::WINGS_ELEMENTAL: return kMaxElemental;
    case Tab::HARMONY_BONUS: return limits().MAX_HARMONY_BONUS;
    default: return 0;
  }
}
i32 ItemUpgrade::GetStars(i32 tab, const Item& i) {
  using Tab = UIItemUpgradeTab;
  switch (tab) {
    case Tab::LEVEL:
    case Tab::GUARDIAN_LEVEL:
    case Tab::EARRING_LEVEL: return i.level;
    case Tab::OPTION: return i.Option;
    case Tab::PVP: return i.OptionPvP != 0;
    case Tab::WINGS_ELEMENTAL: return i.WingsElementalOptions.empty() ? 0 : i.WingsElementalLevel;
    case Tab::HARMONY_BONUS: return i.HarmonyBonus;
    case Tab::SOCKET_EXPANSION: return i32(i.SocketOptions.size());
    default: return 0;
  }
}

i32 ItemUpgrade::GetQuestion(i32 tab, const Item& i, bool removesHarmony) {
  constexpr i32 kLosesOption = 1428, kForGood = 1957, kLosesElements = 1946;
  using Tab = UIItemUpgradeTab;
  switch (tab) {
    case Tab::OPTION: return i.Option >= limits().MAX_OPTION ? kLosesOption : 0;
    case Tab::HARMONY: return removesHarmony ? kLosesOption : kForGood;
    case Tab::MYSTERIOUS_STONE: return kForGood;
    case Tab::WINGS_ELEMENTAL:
      return !i.WingsElementalOptions.empty() && i.WingsElementalLevel >= kMaxElemental ? kLosesElements : 0;
    default: return 0;
  }
}
