// What the tooltip of an item says: its values, what it asks of the character, and every option it has.
#pragma once
#include "items/storage.h"

struct Text;

struct ItemToolTipData {
  const ::Item* Item = nullptr;
  u8 StorageType = ::StorageType::None;  // where it is shown
  bool AddName = false;
  bool Append = false;   // begins with a line that parts it from what stands above
  bool AddFlags = true;  // how long it lasts, and whether it can be traded
};

struct ItemToolTipLine {
  std::string Text;
  ::Color Color;
  std::string Short{};  // of one in a list: what is added to the first one in the same colour where there is little room
};

struct ItemToolTipManager {
  static std::vector<ItemToolTipLine> GetLines(const ItemToolTipData&);
  static std::string Build(const ItemToolTipData&);  // as rich text: however many empty lines, one small gap
  static void Build(Text* label, const ItemToolTipData&);
};
