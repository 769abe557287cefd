#include "items/tooltip.h"

#include "character/character_manager.h"
#include "data/element_attribute.h"
#include "data/engine_extensions.h"
#include "data/my_util.h"
#include "engine/core/log.h"
#include "engine/ui/text.h"
#include "items/item_colors.h"
#include "items/tooltip_builder.h"
#include "units/equipment_data.h"
#include "units/npc_manager.h"

using Colors = ItemColorType;

namespace {
using Tip = ItemToolTip;
const Color kPrice = colorOf(0xE68A00FF);
constexpr u16 kWindowOfVendor = 1;

void addName(Tip& t) {
  if (t.data.AddName) t.Add(Item::GetItemNameWithColor(t.item));
  const bool hasElement = t.info.Kind2 == ItemKind2::PENTAGRAM || t.info.Kind2 == ItemKind2::QUELT;
  const bool mayChoose = hasElement && !ElementAttributeType::Is(t.item.ElementalAttribute);
  if (mayChoose) {
    t.AddHeading(614, Colors::OPTION);
    for (u8 e = ElementAttributeType::FIRE; e < ElementAttributeType::MAX; ++e)
      t.AddText(615, ElementAttributeType::GetColor(e), ElementAttributeType::GetName(e));
  }
  if (t.data.AddName || mayChoose) t.Blank();
}

void addSellPrice(Tip& t) {
  if (t.data.StorageType != StorageType::Inventory || t.item.Price <= 0 || NpcManager::WindowID() != kWindowOfVendor) return;
  const bool isReturned = t.item.HasChainedId(ItemChainedFlag::RETURN_NPC);
  const u16 currency = isReturned ? CURRENCY_TYPE::SKARN : CURRENCY_TYPE::ZEN;
  t.AddHeading(1391, kPrice, isReturned ? t.item.Price : t.item.Price / 3,
               LanguageManager::GetText(LanguageFile::ItemName, currency));
}

void addTimersAndTrade(Tip& t) {
  const bool isOffered = t.data.StorageType == StorageType::Vendor;
  const i32 left = isOffered ? t.item.GetTimer(ItemTimer::EXPIRE) : t.item.GetRemainTimer(ItemTimer::EXPIRE);
  if (left >= 1) {
    struct Kind {
      u32 flag;
      i32 heading, text;
    };
    static constexpr Kind kinds[] = {{ItemChainedFlag::EXCHANGE_TIME, 1419, 1418}, {ItemChainedFlag::RETURN_NPC, 1544, 1543}};
    auto kind = std::find_if(std::begin(kinds), std::end(kinds), [&](auto& k) { return t.item.HasChainedId(k.flag); });
    if (kind != std::end(kinds)) t.AddText(kind->heading, Color());
    t.AddHeading(kind != std::end(kinds) ? kind->text : 1207, Color(), MyUtil::SecToString(left, false));
  }
  constexpr std::pair<u32, i32> limits[] = {
      {ItemChainedFlag::EXCHANGE, 1536}, {ItemChainedFlag::WAREHOUSE, 1537}, {ItemChainedFlag::BIND, 1538}};
  for (auto [flag, text] : limits)
    if (t.item.HasChainedId(flag)) t.AddHeading(text, Color());
}

// ---- what it does, and what it asks for ---------------------------------------------------------------------------
i32 damageRow(const Tip& t) {
  switch (t.info.Kind2) {
    case ItemKind2::WINGS_LVL5: return 1055;
    case ItemKind2::EARRING: return 50;
    case ItemKind2::PENTAGRAM: return 357;
    default: return t.info.TwoHand ? 1 : 0;
  }
}
void addDurability(Tip& t) {
  const bool neverWears =
      (t.item.Id >= Item::Get(13, 54) && t.item.Id <= Item::Get(13, 58)) || t.info.Kind2 == ItemKind2::PENTAGRAM;
  if (neverWears) return;
  const bool isLiving = t.info.Slot == EquipmentType::PET || t.info.Slot == EquipmentType::MOUNT;
  if (t.info.Durability && !t.info.IsStackable()) t.AddToolTip(isLiving ? 56 : 8);
  else if (t.item.durability >= 1) t.AddToolTip(2);
}
void addRequirements(Tip& t) {
  if (t.info.Slot == -1) return;
  t.AddToolTips({9, 10});
  if (t.info.IsMasteryBrenn()) return t.AddToolTips({47, 48, 12, 17, 13, 18, 15, 20});  // strength or energy
  t.AddToolTips({11, 16, 12, 17, 13, 18, 14, 19, 15, 20});
}
void addEquipment(Tip& t) {
  const u8 kind = t.info.Kind2;
  const bool isElemental = kind == ItemKind2::EARRING || kind == ItemKind2::PENTAGRAM;
  if (t.info.Slot == EquipmentType::MOUNT) t.AddToolTip(495);
  if (kind == ItemKind2::WINGS_LVL4) t.AddToolTips({1042, 1043, 1044});
  else if (kind != ItemKind2::WINGS_LVL5 && (t.item.Id == Item::Get(12, 268) || t.item.Id == Item::Get(12, 480)))
    t.AddToolTip(1046);
  else t.AddToolTip(damageRow(t));
  t.AddToolTips({6, isElemental ? 358 : 3});
  if (kind == ItemKind2::WINGS_POWER) t.AddToolTip(1047);
  t.AddToolTips({isElemental ? 359 : 5, 26, 27, 7});
  addDurability(t);
  if (t.item.HasChainedId(ItemChainedFlag::REPAIR)) {
    t.AddToolTip(198, Colors::GetColor(Colors::LOW_LEVEL));
    t.Blank();
  }
  t.AddToolTips({337, 338, 339, 340, 341, 342, 343});
  addRequirements(t);
  t.AddToolTips({21, 22, 23});
  if (kind == ItemKind2::GLOVES && t.item.level >= 5) t.AddToolTip(24);
  if (kind == ItemKind2::BOOTS && t.item.level >= 5) t.AddToolTip(25);
  t.Blank();
}
void addOptionChanges(Tip& t) {
  const i32 count = t.item.GuardianMountOptionChangeCount, most = t.item.GuardianMountOptionChangeCountMax;
  if (t.info.Kind2 != ItemKind2::GUARDIAN_MOUNT || most <= 0) return;
  t.AddText(1948, Colors::LEVEL, count, most);
  if (count >= most) t.AddText(1949, Colors::LOW_LEVEL);
  t.Blank();
}
void addClasses(Tip& t) {
  auto& me = the<CharacterManager>();
  if (t.info.Slot == -1 || me.AllClassAllowed(t.info)) return;
  bool isMine = false;
  for (i32 c = 0; c < i32(t.info.RequiredClass.size()); ++c) {
    if (!t.info.RequiredClass[size_t(c)] || !me.IsClassAllowed(c)) continue;
    isMine |= c == me.BaseClass;
    const std::string name = DatabaseManager::GetCharacterName(c);
    t.AddText(623, c == me.BaseClass ? TextColor(Color()) : TextColor(Colors::LOW_LEVEL), name);
    t.lines.back().Short = name;
  }
  if (isMine && !t.info.IsClassAllowed(me.BaseClass, me.ChangeUp))
    if (const i32 quest = DatabaseManager::GetJobQuestLevel(me.BaseClass, t.info.GetRequiredClass(me.BaseClass)); quest > 0) {
      t.Blank();
      t.AddText(2365, Colors::LOW_LEVEL, quest);
    }
  t.Blank();
}
void addPet(Tip& t) {
  const Color c = Colors::GetColor(Colors::OPTION);
  if (t.item.Id == Item::Get(13, 4)) t.AddToolTips({232, 214}, c);
  else if (t.item.Id == Item::kRaven) t.AddToolTips({30, 31, 32, 33, 34, 35, 36}, c);
  else return;
  t.Blank();
}

void addAttributes(Tip& t) {
  t.BuildStatAttributes(t.item.StatAttributes);
  t.BuildStatAttributes(t.item.RandomAttributes);
  t.BuildStatAttributes(t.item.GemAttributes);
}
void addOwnLines(Tip& t) {
  auto* own = DatabaseManager::GetItemToolTip(t.info.ID);
  if (!own || own->TextList.empty()) return;
  for (auto& line : own->TextList) t.AddToolTip(line.TextId, Colors::GetColor(line.ColorId));
  t.Blank();
}
void addAttributeGroups(Tip& t) {
  if (t.item.HasChainedId(ItemChainedFlag::BUFF_DURATION)) {
    t.AddToolTip(158, Colors::GetColor(Colors::ARCHANGEL));
    t.Blank();
  }
  if (t.item.UpgradeAttributeId != 0xFFFFFFFF) t.BuildUpgradeAttributes();
  for (auto& [id, group] : t.item.Attributes) t.BuildAttributes(group);
}
void addSeed(Tip& t) {
  auto* seed = DatabaseManager::GetItemSocketSeed(t.item.Id);
  if (!seed) return;
  auto add = [&](const Database::ItemSocket& s) {
    t.AddOption(LanguageFile::ItemSocketToolTip, s.Id, Colors::OPTION, s.GetValue(seed->Level));
  };
  constexpr u8 kAny = 255;
  if (t.item.level == kAny) {
    t.AddHeading(624, Colors::OPTION);
    for (auto& socket : DatabaseManager::GetItemSockets(seed->Type)) add(socket);
  } else if (auto* socket = DatabaseManager::GetItemSocket(seed->Type, t.item.level)) {
    add(*socket);
  }
}
void addAncientStat(Tip& t) {
  const i32 stat = t.info.Attribute;
  if (t.item.ancient && stat >= 0) {
    auto add = [&](i32 value) {
      if (stat >= 5) t.AddText(625, Colors::OPTION, value);
      else t.AddText(626, Colors::OPTION, TextManager::GetText(100 + stat), value);
    };
    if (t.item.UpgradeType == Item::kUpgradeByChance) {
      t.AddHeading(1415, Colors::OPTION);
      add(stat >= 5 ? 7 : 5);
      add(stat >= 5 ? 15 : 10);
    } else {
      add(t.item.ancient_stat_value);
    }
  }
  t.Blank();
}

void build(Tip& t) {
  if (t.data.Append) {
    t.Add(std::string(18, '-'));
    t.Blank();
  }
  addName(t);
  if (t.data.StorageType == StorageType::SpecialEvent) t.AddHeading(1649, Color());
  addSellPrice(t);
  if (t.data.AddFlags) addTimersAndTrade(t);
  t.AddToolTip(38);  // when it breaks for good
  if (t.AddCompanion()) return;
  for (auto* add : {addEquipment, addOptionChanges, addClasses, addPet, addAttributes, addOwnLines, addAttributeGroups, addSeed,
                    addAncientStat})
    add(t);
  t.AddOptions();
}
}  // namespace

bool ItemToolTip::AddCompanion() {
  auto* companion = DatabaseManager::GetFyrlInfo(item.Id);
  if (!companion) return false;
  if (data.StorageType != StorageType::None && (companion->Type == 1 || companion->Type == 2))
    AddHeading(companion->Type == 2 ? 1635 : 1636, Color());
  AddText(616, Colors::OPTION, companion->Rank);
  if (companion->EvolutionId == -1) AddText(617, Colors::EXCELLENT);
  else AddText(618, Colors::EXCELLENT, item.level, companion->Rank);
  AddHeading(620, Color(), item.durability);

  auto* option = DatabaseManager::GetFyrlOption(companion->OptionId);
  if (option && !LanguageManager::GetText(LanguageFile::FyrlOptionToolTip, companion->OptionId).empty()) {
    AddText(622, Colors::LEVEL);
    const i32 value = item.level < option->Value.size() ? option->Value[item.level] : 0;
    AddOption(LanguageFile::FyrlOptionToolTip, companion->OptionId, Colors::OPTION, value);
  }
  const i32 left = item.GetRemainTimer(ItemTimer::FYRL_BONUS);
  if (left < 1) return true;
  if (const u8 special = companion->SpecialOptionType; special >= 1 && special <= 3)
    AddText(1638 + special, Color(), companion->SpecialOptionValue);
  AddText(1638, Color(), MyUtil::SecToString(left, false));
  return true;
}

static void append(std::vector<ItemToolTipLine>& lines, const ItemToolTipData& data) {
  auto* info = DatabaseManager::GetItemInfo(data.Item);
  if (!info) return;
  try {
    Item item = *data.Item;
    item.Convert();
    ItemToolTip tip{data, *info, std::move(item), lines};
    build(tip);
  } catch (...) { reportFault(str("the tooltip of item ", data.Item->Id)); }
}

// What comes out of a sealed box stands below the box. Boxes in boxes are not opened.
static void appendSealed(std::vector<ItemToolTipLine>& lines, const ItemToolTipData& box) {
  auto* sealed = box.Item ? DatabaseManager::GetItemSealedMastery(box.Item->Id) : nullptr;
  if (!sealed) return;
  Item inside(sealed->TargetId);
  inside.luck = sealed->Luck, inside.excellent = sealed->Excellent, inside.ancient = sealed->Ancient;
  inside.UpgradeType = sealed->UpgradeType;
  inside.Convert();
  inside.durability = inside.max_durability;
  append(lines, {.Item = &inside, .StorageType = box.StorageType, .Append = true});
}

std::vector<ItemToolTipLine> ItemToolTipManager::GetLines(const ItemToolTipData& data) {
  std::vector<ItemToolTipLine> lines;
  append(lines, data);
  appendSealed(lines, data);
  return lines;
}
static void joinLists(std::vector<ItemToolTipLine>& lines) {  // one line a class would be as high as the screen
  for (size_t i = 0; i < lines.size();) {
    auto last = lines.begin() + i64(i);
    auto first = last;
    for (auto l = last; l != lines.begin() && !(--l)->Short.empty();)
      if (l->Color == last->Color) first = l;
    if (last->Short.empty() || first == last) {
      ++i;
      continue;
    }
    first->Text += str(", ", last->Short);
    lines.erase(last);
  }
}
std::string ItemToolTipManager::Build(const ItemToolTipData& data) {
  constexpr sv gap = "<size=50%> </size>\n";
  std::string text;
  bool isApart = false;
  auto lines = GetLines(data);
  joinLists(lines);
  for (auto& line : lines) {
    if (line.Text.empty()) {
      isApart = !text.empty();
      continue;
    }
    if (std::exchange(isApart, false)) text += gap;
    if (line.Color == Color()) text += line.Text + '\n';
    else EngineExtensions::AppendLineColor(text, line.Text, line.Color);
  }
  return text;
}
void ItemToolTipManager::Build(Text* label, const ItemToolTipData& data) {
  if (label) label->set(Build(data));
}
