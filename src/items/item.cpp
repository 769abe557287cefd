#include "items/item.h"

#include "data/database.h"
#include "data/element_attribute.h"
#include "data/engine_extensions.h"
#include "data/item_color.h"
#include "data/my_util.h"
#include "engine/core/clock.h"
#include "engine/render/sprite.h"

i32 ItemTimer::Remain() const { return std::max(0, CTime - i32(std::floor(Time::now() - Timer))); }
i32 Item::GetRemainTimer(ItemTimer::ID id) const {
  auto t = Timers.find(id);
  return t == Timers.end() ? 0 : t->second.Remain();
}

const Database::ItemInfo* Item::GetItemInfo() const { return DatabaseManager::GetItemInfo(Id); }
u8 Item::GetKind() const {
  auto* info = GetItemInfo();
  return info ? info->Kind2 : 0;
}
static bool hasElement(u8 kind) { return kind == ItemKind2::PENTAGRAM || kind == ItemKind2::QUELT; }

Sprite* Item::GetIcon() const {
  auto* info = GetItemInfo();
  if (!info) return nullptr;
  Sprite* own = hasElement(info->Kind2) && ElementAttributeType::Is(ElementalAttribute)
                    ? info->GetElementalIcon(ElementalAttribute)
                    : nullptr;
  return own ? own : info->Icon.get();
}
bool Item::IsExcellent() const {
  auto* info = GetItemInfo();
  return excellent && info && info->IsExcellent();
}

// ---- how it is called ---------------------------------------------------------------------------------------------
std::string Item::GetName(const Item& item, bool additional, bool loot) {
  auto* info = item.GetItemInfo();
  if (!info) return {};
  std::string name;
  if (item.IsExcellent()) name += TextManager::GetText(800) + " ";
  u8 set = item.ancient & 15;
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
  if (hasElement(info->Kind2) && ElementAttributeType::Is(item.ElementalAttribute))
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
    if (info->Kind3 == 2 || (kind >= ItemKind2::SEED && kind <= ItemKind2::SEED_SPHERE)) return palette(ItemColorType::SOCKET);
    if (info->Kind3 == 6 || info->Kind3 == 8) return palette(ItemColorType::ARCHANGEL);
    if (kind == ItemKind2::JEWEL || kind == ItemKind2::GEMSTONE || kind == ItemKind2::REFINE_STONE)
      return palette(ItemColorType::LEVEL);
    if (hasElement(kind)) return ElementAttributeType::GetColor(element);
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
