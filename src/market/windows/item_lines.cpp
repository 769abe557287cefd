#include "market/windows/item_lines.h"

#include "data/database.h"
#include "data/item_color.h"
#include "data/my_util.h"

using Builder = StringBuilderManager;

std::string MarketName(const Item& item) {
  const i32 changes = item.GuardianMountOptionChangeCount, most = item.GuardianMountOptionChangeCountMax;
  std::string name = Item::GetItemNameWithColor(item);
  if (item.GetKind() != ItemKind2::GUARDIAN_MOUNT || most <= 0) return name;
  Builder::Clear();
  Builder::Append(name);
  Builder::AppendColor(" - ", Color());
  Builder::AppendFormatColor(1948, changes >= most ? ItemColorType::LOW_LEVEL : ItemColorType::LEVEL, changes, most);
  return Builder::ToString(true);
}

std::string MarketAttributes(const Item& item) {
  auto* info = item.GetItemInfo();
  constexpr i16 kOnTheBack = 7;
  const struct {
    bool has;
    i32 text;
    u8 color;
  } attributes[] = {{item.IsExcellent() && (!info || info->Slot != kOnTheBack), 306, ItemColorType::EXCELLENT},
                    {item.ancient != 0, 307, ItemColorType::ANCIENT},
                    {item.luck != 0, 472, ItemColorType::OPTION},
                    {item.Option != 0, 473, ItemColorType::OPTION}};
  Builder::Clear();
  bool isFirst = true;
  for (auto& a : attributes) {
    if (!a.has) continue;
    if (!std::exchange(isFirst, false)) Builder::Append(" - ");
    Builder::AppendColor(a.text, a.color);
  }
  return Builder::ToString(true);
}
