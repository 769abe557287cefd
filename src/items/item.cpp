#include "items/item.h"

#include "data/database.h"
#include "data/element_attribute.h"
#include "data/engine_extensions.h"
#include "data/item_color.h"
#include "data/my_util.h"
#include "engine/core/clock.h"
#include "engine/core/lookup.h"
#include "engine/render/sprite.h"

i32 ItemTimer::Remain() const { return saturate<i32>(std::max(0., CTime - std::floor(Time::wall() - Timer))); }
const ItemTimer* Item::FindTimer(ItemTimer::ID id) const { return valueIn(Timers, id); }
i32 Item::GetRemainTimer(ItemTimer::ID id) const {
  auto* t = FindTimer(id);
  return t ? t->Remain() : 0;
}
i32 Item::GetTimer(ItemTimer::ID id) const {
  auto* t = FindTimer(id);
  return t ? t->CTime : 0;
}

Item Item::CreateCopy() const {
  Item copy;
  copy.Update(*this);
  static_cast<ItemOffer&>(copy) = *this;
  return copy;
}

const Database::ItemInfo* Item::GetItemInfo() const { return DatabaseManager::GetItemInfo(Id); }
u8 Item::GetKind() const {
  auto* info = GetItemInfo();
  return info ? info->Kind2 : 0;
}

Sprite* Item::GetIcon() const {
  auto* info = GetItemInfo();
  if (!info) return nullptr;
  Sprite* own = ItemKind2::HasElement(info->Kind2) && ElementAttributeType::Is(ElementalAttribute)
                    ? info->GetElementalIcon(ElementalAttribute)
                    : nullptr;
  return own ? own : info->Icon.get();
}
bool Item::IsExcellent() const {
  auto* info = GetItemInfo();
  return excellent && info && info->IsExcellent();
}

bool Item::IsMagicalWeapon() const {
  u8 kind = GetKind();
  return Id / 512 == 5 || kind == ItemKind2::RUNIC_MACE || kind == ItemKind2::MAGIC_GUN || kind == ItemKind2::MAGIC_BOOK ||
         kind == ItemKind2::ORB;
}
u8 Item::GetHarmonyType() const {
  if (IsMagicalWeapon()) return 2;
  return Id < Get(5, 0) ? 1 : Id < Get(12, 0) ? 3 : 0;
}
u8 Item::GetHarmonyEnhancedType() const { return GetKind() == ItemKind2::BOOK ? 4 : GetHarmonyType(); }
bool Item::IsWingType(u8 type) const {
  struct Wings {
    std::initializer_list<u8> types;
    std::initializer_list<u16> ids;
  };
  static const Wings all[] = {
      {{2}, {6296, 6304, 6558, 6582, 6613, 6614, 6634}},
      {{1}, {6322, 6559, 6560, 6562, 6564, 6565, 6583, 6584, 6586, 6588, 6589, 6618, 6621}},
      {{1, 2}, {6561, 6585}},
      {{2, 3}, {6563, 6587}},
      {{1, 2, 3}, {6624}},
  };
  for (auto& w : all)
    if (isAnyOf(Id, w.ids)) return isAnyOf(type, w.types);
  return false;
}

f32 Item::GetDurabilityPercent(bool inTenths) const {
  if (max_durability < 1) return 0;
  i32 percent = std::clamp(durability * 100 / max_durability, 0, 100);
  if (!inTenths) return f32(percent);
  return percent > 0 && percent < 10 ? 0.1f : f32(percent / 10) / 10;
}

// ---- options and sockets ------------------------------------------------------------------------------------------
bool Item::HasOption(const Options& list, i32 id) {
  return std::any_of(list.begin(), list.end(), [id](auto& o) { return o.Id == id; });
}
std::optional<GradedOptionData> Item::OptionAt(const Options& list, i32 i) {
  if (i < 0 || size_t(i) >= list.size()) return {};
  return list[size_t(i)];
}
bool Item::HasGuardianMountOption(i32 id) const {
  return std::find(GuardianMountOptions.begin(), GuardianMountOptions.end(), id) != GuardianMountOptions.end();
}
void Item::SetSocketOption(i32 socket, u8 option, u8 level) {
  if (GetSocketOption(socket)) SocketOptions[size_t(socket)] = {option, level};
}
u8 Item::GetQueltRank(u8 socket) const {
  auto* ranks = valueIn(QueltList, socket);
  return ranks ? u8(ranks->size()) : 255;
}
u8 Item::GetQueltDataLevel(u8 socket, u8 rank) const {
  auto* ranks = valueIn(QueltList, socket);
  auto* gem = ranks ? valueIn(*ranks, rank) : nullptr;
  return gem ? gem->Level : 0;
}
bool Item::IsPentagramBonusOptionCondition(const Database::ItemPentagramOption& option) const {
  return std::all_of(option.Conditions.begin(), option.Conditions.end(), [this](auto& c) {
    if (c.Quelt > 4) return true;
    u8 ranks = GetQueltRank(c.Quelt);
    return ranks != 255 && ranks >= c.Rank && GetQueltDataLevel(c.Quelt, u8(c.Rank - 1)) >= c.Level;
  });
}

// ---- how it is called ---------------------------------------------------------------------------------------------
std::string Item::GetName(const Item& item, bool additional, bool loot) {
  auto* info = item.GetItemInfo();
  if (!info) return {};
  std::string name;
  if (item.IsExcellent()) name += TextManager::GetText(800) + " ";
  u8 set = item.GetAncientID();
  if (auto* sets = set >= 1 && set <= 3 ? DatabaseManager::GetItemSetType(item.Id) : nullptr)
    if (u16 id = sets->AncientId[set - 1]; DatabaseManager::GetItemSetOption(id))
      name += LanguageManager::GetText(LanguageFile::ItemSetOptionName, id) + " ";
  name += LanguageManager::GetText(LanguageFile::ItemName, info->ID);

  if (item.level && item.Id < 8192 && !DatabaseManager::GetItemSocketSeed(item.Id)) name += str(" +", item.level);
  if (additional && item.luck) name += " +" + TextManager::GetText(472);
  if (additional && item.Option) name += " +" + TextManager::GetText(473);
  if (loot)
    for (size_t sockets : {item.SocketOptions.size(), item.QueltList.size()})
      if (sockets) name += " +" + MyUtil::BuildString(1534, sockets);
  if (ItemKind2::HasElement(info->Kind2) && ElementAttributeType::Is(item.ElementalAttribute))
    name += str(" (", ElementAttributeType::GetName(item.ElementalAttribute), ")");
  if (loot && item.Amount > 0) name += " +" + CurrencyConverter::ConvertToString(item.Amount);
  else if (loot && info->IsStackable()) name += str(" x", item.durability);
  return name;
}

Color Item::GetNameColor(const Item& i) {
  return GetNameColor(i.Id, i.level, i.IsExcellent(), i.ancient, i.Option || i.luck, i.ElementalAttribute);
}
Color Item::GetNameColor(u16 id, i32 level, bool isExcellent, bool isAncient, bool isAdditional, u8 element) {
  auto palette = DatabaseManager::GetColor;
  if (auto* info = DatabaseManager::GetItemInfo(id)) {
    u8 kind = info->Kind2;
    if (info->Kind3 == ItemKind3::SOCKET || (kind >= ItemKind2::SEED && kind <= ItemKind2::SEED_SPHERE))
      return palette(ItemColorType::SOCKET);
    if (info->Kind3 == ItemKind3::ARCHANGEL || info->Kind3 == ItemKind3::ARCHANGEL_LIT) return palette(ItemColorType::ARCHANGEL);
    if (ItemKind2::IsJewel(kind)) return palette(ItemColorType::LEVEL);
    if (ItemKind2::HasElement(kind)) return ElementAttributeType::GetColor(element);
    if (kind == ItemKind2::GUARDIAN_MOUNT) return palette(ItemColorType::ARCHANGEL);
  }
  if (i32 own = DatabaseManager::GetItemColor(id); own != -1) return palette(own);
  if (isAncient) return palette(ItemColorType::ANCIENT);
  if (isExcellent) return palette(ItemColorType::EXCELLENT);
  if (level >= 7) return palette(ItemColorType::LEVEL);
  return isAdditional ? palette(ItemColorType::OPTION) : Color();
}

std::string Item::GetItemNameWithColor(const Item& i) {
  return EngineExtensions::SetColor(GetName(i, false, false), GetNameColor(i));
}
std::string Item::GetNameFull(const Item& i, bool loot) {
  return EngineExtensions::SetColor(GetName(i, true, loot), GetNameColor(i));
}
