// What an item has beyond its kind: options of every sort, the set it belongs to, its sockets, what a bag may hold.
#include "character/character_manager.h"
#include "data/formula.h"
#include "data/my_util.h"
#include "items/item_colors.h"
#include "items/open_shop.h"
#include "items/option_text.h"
#include "items/tooltip_builder.h"
#include "items/wardrobe.h"

using Colors = ItemColorType;
using File = LanguageFile;

namespace {
using Tip = ItemToolTip;
constexpr u8 kAny = 255;  // in place of an option: it is yet to be drawn
constexpr u8 kAnyMastery = 254, kAnyElite = 254;
constexpr u8 kNeededBelow = ItemDefine::MIN_QUELT_RANK_LEVEL;

bool isWorn(const Tip& t) { return t.data.StorageType == StorageType::Wardrobe; }
bool isInSpecialShop(const Tip& t) { return t.data.StorageType == StorageType::Vendor && the<OpenShop>().Type == 1; }
TextColor either(bool active, u8 color) { return i32(active ? color : Colors::DISABLED); }

void addPvp(Tip& t) {
  auto* pvp = t.item.OptionPvP ? DatabaseManager::GetItemPVP(t.item.Id) : nullptr;
  if (!pvp) return;
  t.AddOption(File::ItemPVPOption, pvp->OptionId1, Colors::PVP, pvp->OptionValue1);
  t.AddOption(File::ItemPVPOption, pvp->OptionId2, Colors::PVP, pvp->OptionValue2);
  t.Blank();
  t.Blank();
}

// ---- harmony ------------------------------------------------------------------------------------------------------
void addEnhancedHarmony(Tip& t, const Database::ItemHarmonyEnhanced& row, i32 grade, TextColor c) {
  if (row.ValueType == 1 || row.ValueType == 2) t.AddOption(OptionText::Harmony(row, grade), c);
}
void addPossibleHarmony(Tip& t) {
  const Item& i = t.item;
  if (the<ItemDefine>().ClassicHarmony) {
    auto rows = DatabaseManager::GetItemHarmony(i.GetHarmonyType(), i.level, i.required_stat[0], i.required_stat[1]);
    if (!rows.empty()) t.AddHeading(627, Colors::LEVEL);
    for (auto* row : rows)
      if (i.level >= row->MinLevel && row->MinLevel < row->Value.size())
        t.AddOption(File::ItemHarmonyToolTip, row->UniqueId, Colors::LEVEL, row->Value[row->MinLevel]);
  } else {
    auto rows = DatabaseManager::GetItemHarmonyEnhanced(i.GetHarmonyEnhancedType());
    if (!rows.empty()) t.AddHeading(1952, Colors::LEVEL);
    for (auto& row : rows) addEnhancedHarmony(t, row, 0, Color());
  }
  t.Blank();
  t.Blank();
}
void addHarmony(Tip& t) {
  const Item& i = t.item;
  if (i.harmony == kAny) return addPossibleHarmony(t);
  if (i.harmony) {
    auto* row = DatabaseManager::GetItemHarmony(i.GetHarmonyType(), i.GetHarmonyID());
    if (!row || LanguageManager::GetText(File::ItemHarmonyToolTip, row->UniqueId).empty()) return;
    const u8 level = i.GetHarmonyLevel();
    t.AddOption(File::ItemHarmonyToolTip, row->UniqueId, either(i.level >= level, Colors::LEVEL), row->Value[level]);
  } else {
    if (i.HarmonyEnhanced.empty()) return;
    t.AddHeading(1955, Colors::LEVEL);
    for (auto [id, grade] : i.HarmonyEnhanced) {
      const TextColor c = grade == 2 ? TextColor(Colors::OPTION) : grade == 3 ? TextColor(Colors::ARCHANGEL) : TextColor(Color());
      if (auto* row = DatabaseManager::GetItemHarmonyEnhanced(i.GetHarmonyEnhancedType(), id))
        addEnhancedHarmony(t, *row, grade, i.HarmonyValid ? c : TextColor(Colors::DISABLED));
    }
    if (i.HarmonyBonus) {
      t.Blank();
      t.AddHeading(1953, Colors::LEVEL);
      t.AddText(1954, either(i.HarmonyValid, Colors::ARCHANGEL), i.HarmonyBonus * 10);
    }
  }
  t.Blank();
  t.Blank();
}

// ---- skill, luck, additional and excellent options ----------------------------------------------------------------
void addSkill(Tip& t) {
  constexpr i32 kSkillOfArchangels = 740;
  if (t.info.Kind3 != ItemKind3::ARCHANGEL_LIT || !DatabaseManager::GetSkillInfo(kSkillOfArchangels)) return;
  if (auto& name = LanguageManager::GetText(File::SkillName, kSkillOfArchangels); !name.empty())
    t.AddHeading(628, Colors::OPTION, name);
}
void addLuck(Tip& t) {
  const u8 luck = t.item.luck;
  if (luck == kAny || (luck && isInSpecialShop(t))) return t.AddHeading(629, Colors::OPTION);
  if (luck != 1) return;
  t.AddText(630, Colors::OPTION);
  t.AddHeading(631, Colors::OPTION);
}
void addAdditional(Tip& t) {
  const Item& i = t.item;
  if (i.Option == kAny) {
    t.AddText(632, Colors::OPTION);
  } else if (i.Option) {
    if (i.IsRandomOption && i.OptionMap.size() > 1) t.AddHeading(1878, Colors::OPTION);
    for (auto [type, count] : i.OptionMap)
      if (auto* row = count >= 1 ? DatabaseManager::GetItemOption(i32(type)) : nullptr)
        t.AddOption(File::ItemOptionToolTip, i32(type), Colors::OPTION, count * row->Value);
  }
  t.Blank();
}

void addExcellent(Tip& t) {
  constexpr u8 kAll = 63, kNone = 255;
  if (!t.item.excellent || t.info.ExcellentType() == kNone) return;
  if (t.item.UpgradeType == Item::kUpgradeByChance || (isInSpecialShop(t) && t.item.excellent == kAll))
    t.AddHeading(1414, Colors::EXCELLENT);
  for (i32 bit = 0; bit < ItemDefine::MAX_EXCELLENT; ++bit)
    if (t.item.excellent >> bit & 1) t.AddOption(OptionText::Excellent(t.item, t.info, bit), Colors::EXCELLENT);
  t.Blank();
}
void addWingsGraded(Tip& t) {
  if (t.item.WingsGradedOptions.empty()) return;
  for (auto [id, grade] : t.item.WingsGradedOptions) {
    auto* row = DatabaseManager::GetItemWingsGradedOption(id);
    if (const i32 value = row ? row->GetValue(grade) : 0; value >= 1)
      t.AddOption(File::ItemWingsGradedOptionToolTip, id, Colors::EXCELLENT, value);
  }
  t.Blank();
}

// ---- the set ------------------------------------------------------------------------------------------------------
void addSet(Tip& t) {
  constexpr i32 kGrowing = 120, kNone = -1;  // options from kGrowing on grow with the levels of the pieces
  const u16 set = t.item.AncientOptionID;
  auto* options = t.item.ancient ? DatabaseManager::GetItemSetOption(set) : nullptr;
  auto pieces = DatabaseManager::GetItemSetTypes(set);
  if (!options || pieces.empty()) return;
  auto& worn = *WardrobeManager::Instance();
  const i32 wornPieces = worn.GetAncientSetCount(set), allPieces = i32(pieces.size());

  t.AddHeading(633, Colors::LEVEL);
  if (auto& name = LanguageManager::GetText(File::ItemSetOptionName, set); !name.empty()) {
    t.AddText(634, Colors::ANCIENT, name);
    for (auto& piece : pieces)
      if (DatabaseManager::GetItemInfo(piece.Id))
        t.Add(str(name, " ", LanguageManager::GetText(File::ItemName, piece.Id)),
              either(worn.IsAncientItem(piece.Id, set), Colors::OPTION));
    t.Blank();
  }
  t.AddHeading(635, Colors::LEVEL);

  auto grown = [&](i32 option, i32 value, auto ofWorn) {
    if (option < kGrowing) return value;
    return isWorn(t) ? (worn.*ofWorn)(set, option) : FormulaManager::GetValueInt(4, value, t.item.level);
  };
  i32 last = 0;
  for (size_t tier = 0; tier < options->Option.size(); ++tier) {
    auto& ids = options->Option[tier];
    if (std::all_of(ids.begin(), ids.end(), [](i32 id) { return id == kNone; })) continue;
    last = i32(tier) + 2;
    t.AddText(636, Colors::ANCIENT, last);
    for (size_t j = 0; j < ids.size(); ++j)
      if (ids[j] != kNone)
        t.AddOption(File::ItemSetOptionText, ids[j], either(wornPieces >= last, Colors::OPTION),
                    grown(ids[j], options->Value[tier][j], &WardrobeManager::GetAncientMasteryOptionValue));
  }
  if (last != allPieces) t.AddText(636, Colors::ANCIENT, allPieces);
  for (size_t j = 0; j < options->FullOption.size(); ++j) {
    const i32 id = options->FullOption[j];
    if (id == kNone) continue;
    const std::string& text = LanguageManager::GetText(File::ItemSetOptionText, id);
    const i32 value = grown(id, options->FullValue[j], &WardrobeManager::GetAncientMasteryFullOptionValue);
    t.Add(text.empty() ? str("Error_", id) : formatted(text, value), either(wornPieces >= allPieces, Colors::OPTION));
  }
  t.Blank();
}

void addMastery(Tip& t) {
  auto add = [&](const Database::ItemMasteryBonus& row) {
    t.AddOption(File::ItemMasteryBonusToolTip, row.Id, Colors::OPTION, row.Value);
  };
  if (auto* row = t.item.MasteryBonus == kAny ? nullptr : DatabaseManager::GetItemMasteryBonus(t.item.MasteryBonus)) {
    t.AddHeading(1653, Colors::SOCKET);
    if (LanguageManager::GetText(File::ItemMasteryBonusToolTip, row->Id).empty()) return;
    add(*row);
  } else if (t.item.MasteryBonus == kAnyMastery) {
    t.AddHeading(1654, Colors::SOCKET);
    const u8 kind = t.info.Kind1;
    const bool isArmor =
        kind == ItemKind1::MASTERY_ARMOR || kind == ItemKind1::MASTERY_BOOTS || kind == ItemKind1::MASTERY_ARM_GUARD;
    for (auto* r : DatabaseManager::GetItemMasteryBonusList(kind == ItemKind1::MASTERY_WEAPON ? 2 : isArmor ? 1 : 0)) add(*r);
  } else {
    return;
  }
  t.Blank();
}

void addWingsElemental(Tip& t) {
  const Item& i = t.item;
  if (!i.WingsElementalOptions.empty()) {
    t.AddHeading(1655, Colors::SOCKET);
    for (u8 id : i.WingsElementalOptions) {
      auto* row = DatabaseManager::GetItemWingsElementalOption(id);
      if (!row) continue;
      if (auto& text = LanguageManager::GetText(File::ItemWingsElementalOptionsToolTip, row->Id); !text.empty())
        t.AddText(1656, Colors::OPTION, i.WingsElementalLevel, formatted(text, row->GetValue(i.WingsElementalLevel)));
    }
    return t.Blank();
  }
  if (!(i.UndrawnOptions & Item::WINGS_ELEMENTAL)) return;
  t.AddHeading(1657, Colors::SOCKET);
  for (i32 group = 0;; ++group) {
    auto rows = DatabaseManager::GetItemWingsElementalOptions(group);
    if (rows.empty()) return;
    t.AddHeading(1658, Colors::SOCKET, group + 1);
    for (auto* row : rows) t.AddOption(File::ItemWingsElementalOptionsToolTip, row->Id, Colors::OPTION, row->GetValue(0));
    t.Blank();
  }
}

// ---- pentagrams and their gems ------------------------------------------------------------------------------------
void addPentagramBonuses(Tip& t) {
  auto* pentagram = DatabaseManager::GetItemPentagram(t.item.Id);
  if (!pentagram) return;
  for (u8 id : pentagram->OptionList) {
    if (auto* row = DatabaseManager::GetItemPentagramOption(id)) {
      const TextColor c = either(t.item.IsPentagramBonusOptionCondition(*row), Colors::OPTION);
      t.Add(LanguageManager::GetText(File::ItemPentagramOptionToolTip, id), c);
      for (auto& need : row->Conditions) t.AddText(637, c, PentagramSocketType::GetName(need.Quelt), need.Rank, need.Level);
    }
    t.Blank();
  }
}
void addPentagram(Tip& t) {
  if (t.info.Kind2 != ItemKind2::PENTAGRAM) return;
  addPentagramBonuses(t);
  for (u8 socket = 0; socket < PentagramSocketType::MAX; ++socket) {
    t.AddText(638, Color(), PentagramSocketType::GetName(socket), socket + 1);
    auto ranks = t.item.QueltList.find(socket);
    if (ranks == t.item.QueltList.end() || ranks->second.empty()) {
      t.AddText(ranks == t.item.QueltList.end() ? 639 : 640, Colors::OPTION);
      continue;
    }
    for (auto& [rank, gem] : ranks->second) {
      bool works = true;
      for (u8 lower = 0; lower < rank; ++lower) works &= t.item.GetQueltDataLevel(socket, lower) >= kNeededBelow;
      auto* row = DatabaseManager::GetItemQuelt(gem.Option);
      if (!row) continue;
      if (auto& text = LanguageManager::GetText(File::ItemQueltOptionName, row->Id); !text.empty())
        t.AddText(1472, either(works, Colors::OPTION), gem.Level, formatted(text, row->GetValue(gem.Level)));
    }
  }
}
void addQuelt(Tip& t) {
  if (t.item.QueltOptions.empty() && t.item.UndrawnOptions & Item::QUELT) {
    t.AddHeading(624, Colors::OPTION);
    t.AddText(1471, Color(), 1, 0);
    for (auto* row : DatabaseManager::GetItemQuelt(t.item.Id, 1))
      t.AddOption(File::ItemQueltOptionName, row->Id, Colors::OPTION, row->GetValue(0));
  }
  bool works = true;
  i32 rank = 0;
  for (auto [option, level] : t.item.QueltOptions) {
    if (auto* row = DatabaseManager::GetItemQuelt(t.item.Id, ++rank, option)) {
      t.AddText(1471, Color(), row->Rank, level);
      t.AddOption(File::ItemQueltOptionName, row->Id, either(works, Colors::OPTION), row->GetValue(level));
    }
    works &= level >= kNeededBelow;
  }
}

// ---- earrings and guardians ---------------------------------------------------------------------------------------
void addEarring(Tip& t) {
  auto* earring = DatabaseManager::GetItemEarring(t.item.Id);
  if (!earring) return;
  auto add = [&](Database::OptionValue o, TextColor c) { t.AddOption(OptionText::Earring(t.item, *earring, o), c); };
  if (t.item.EarringOptions.empty()) {
    t.AddHeading(1739, Colors::LEVEL);
    for (auto& o : earring->Options) add(o, Colors::OPTION);
  }
  for (auto [id, grade] : t.item.EarringOptions) add({id, grade}, Colors::OPTION);
  t.Blank();
  t.AddHeading(1740, Colors::LEVEL);
  if (auto* pair = DatabaseManager::GetItemEarringBonus(earring->Link)) {
    const bool works = isWorn(t) && WardrobeManager::Instance()->IsEarringBonus();
    for (auto& o : pair->Options) add(o, either(works, Colors::EXCELLENT));
  }
}

void addGuardian(Tip& t) {
  const i32 type = t.info.Level;
  const u8 elite = t.item.GuardianMountEliteOption;
  auto add = [&](const Database::ItemGuardianOptionValue& row) {
    t.AddOption(OptionText::Guardian(t.item, row), Colors::EXCELLENT);
  };
  auto addElite = [&](const Database::ItemGuardianEliteOptionValue& row) {
    for (size_t part = 0; part < row.Id.size(); ++part) t.AddOption(OptionText::GuardianElite(t.item, row, part), Colors::SOCKET);
  };
  if (!t.item.GuardianMountOptions.empty()) {
    for (u8 id : t.item.GuardianMountOptions)
      if (auto* row = DatabaseManager::GetItemGuardianOptionValue(type, id)) add(*row);
  } else if (t.item.UndrawnOptions & Item::GUARDIAN_MOUNT) {
    t.AddHeading(1736, Colors::LEVEL);
    for (auto& row : DatabaseManager::GetItemGuardianOptionValue(type)) add(row);
  } else {
    return;
  }
  t.Blank();
  if (elite == kAnyElite) {
    t.AddHeading(1738, Colors::LEVEL);
    for (auto* row : DatabaseManager::GetItemGuardianEliteOptionValue(type)) {
      addElite(*row);
      t.Blank();
    }
  } else if (elite != 255) {
    t.AddHeading(1735, Colors::LEVEL);
    if (auto* row = DatabaseManager::GetItemGuardianEliteOptionValue(type, elite)) addElite(*row);
  }
}

// ---- sockets ------------------------------------------------------------------------------------------------------
void addSockets(Tip& t) {
  constexpr u8 kEmpty = 255;
  if (t.item.SocketOptions.empty()) return;
  t.AddHeading(641, Colors::SOCKET);
  i32 number = 0;
  for (auto [id, level] : t.item.SocketOptions) {
    ++number;
    if (id == kEmpty) {
      t.AddText(642, Colors::DISABLED, number);
    } else if (auto* row = DatabaseManager::GetItemSocket(id)) {
      t.AddText(643, Color(), number, level + 1, ItemSocketType::GetName(row->Type));
      t.AddOption(File::ItemSocketToolTip, row->Id, Colors::OPTION, row->GetValue(level));
    } else {
      t.AddText(644, Colors::OPTION, number);
    }
  }
  t.Blank();
}
void addSocketBonus(Tip& t) {
  auto* bonus = DatabaseManager::GetItemSocketBonus(t.item.SocketBonus);
  if (!bonus) return;
  t.AddHeading(645, Colors::SOCKET);
  if (LanguageManager::GetText(File::ItemSocketBonusToolTip, t.item.SocketBonus).empty()) return;
  t.AddOption(File::ItemSocketBonusToolTip, t.item.SocketBonus, Colors::OPTION, bonus->Value);
  t.Blank();
}
void addGemSockets(Tip& t) {
  constexpr i32 kEmptyWhite = 1206, kColors = 4, kColorOfEmpty = 10;
  for (auto& socket : t.item.GemSockets)
    if (socket.GemItem) t.BuildGemAttributes(*socket.GemItem, socket.Available);
    else if (socket.ColorId < kColors) t.AddToolTip(kEmptyWhite + socket.ColorId, DatabaseManager::GetColor(kColorOfEmpty));
  if (!t.item.GemSockets.empty()) t.Blank();
}

// ---- what a bag may hold ------------------------------------------------------------------------------------------
std::string range(i32 least, i32 most) { return least == most ? str(most) : formatted("({0} ~ {1})", least, most); }
std::string contentOf(const ItemBagData& d) {
  auto word = [](i32 id) { return TextManager::GetText(id); };
  std::string s;
  if (d.IsFlag(ItemBagData::EXCELLENT)) s += word(306) + " ";
  if (d.IsFlag(ItemBagData::ANCIENT)) s += LanguageManager::GetText(File::ItemSetOptionName, d.Ancient) + " ";
  s += LanguageManager::GetText(File::ItemName, d.ItemId);
  if (d.IsFlag(ItemBagData::STACK)) s += " x" + range(d.StackMin, d.StackMax);
  if (d.IsFlag(ItemBagData::LEVEL)) s += " +" + range(d.LevelMin, d.LevelMax);
  if (d.IsFlag(ItemBagData::LUCK)) s += " " + (d.Luck == 2 ? word(2670) : d.Luck == 1 ? word(305) : "");
  if (d.IsFlag(ItemBagData::OPTION)) s += str(" ", word(473), ": ", range(d.OptionMin, d.OptionMax));
  if (d.IsFlag(ItemBagData::SOCKET)) s += str(" ", word(546), ": ", range(d.SocketMin, d.SocketMax));
  if (d.IsFlag(ItemBagData::EXPIRATION_TIME)) s += " \n" + formatted(word(2244), MyUtil::SecToString(d.ExpirationTime, false));
  return s;
}
void addContents(Tip& t) {
  std::string heading = TextManager::GetText(2671) + "\n\n";  // in the colour of the first
  for (auto& d : t.item.ItemsBagData) {
    const bool isAdditional = d.Luck || d.OptionMin;
    t.Add(std::exchange(heading, "") + contentOf(d),
          Item::GetNameColor(d.ItemId, d.LevelMin, d.IsFlag(ItemBagData::EXCELLENT), d.Ancient, isAdditional, 0));
  }
}
}  // namespace

void ItemToolTip::AddOptions() {
  for (auto* add :
       {addPvp, addHarmony, addSkill, addLuck, addAdditional, addExcellent, addWingsGraded, addSet, addMastery, addWingsElemental,
        addPentagram, addQuelt, addEarring, addGuardian, addSockets, addSocketBonus, addGemSockets, addContents})
    add(*this);
}
