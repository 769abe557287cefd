// A tooltip while it is written. Lines whose text the languages do not have are left out.
#pragma once
#include "data/database.h"
#include "data/item_color.h"
#include "data/my_util.h"
#include "data/string_builder.h"
#include "items/option_text.h"
#include "items/tooltip.h"

struct ItemToolTip {
  const ItemToolTipData& data;
  const Database::ItemInfo& info;
  const Item item;  // a copy with its values reckoned anew
  std::vector<ItemToolTipLine>& lines;

  void Add(std::string text, Color c = {}) { lines.push_back({std::move(text), c}); }
  void Blank() { Add(""); }

  // A general text.
  template <class... A>
  void AddText(i32 id, TextColor c, const A&... values) {
    Add(MyUtil::BuildString(id, values...), c);
  }
  template <class... A>
  void AddHeading(i32 id, TextColor c, const A&... values) {
    AddText(id, c, values...);
    Blank();
  }
  // A text of what items can have.
  void AddOption(std::string text, TextColor c) {
    if (!text.empty()) Add(std::move(text), c);
  }
  template <class... A>
  void AddOption(LanguageFile file, i32 id, TextColor c, const A&... values) {
    AddOption(OptionText::Get(file, id, values...), c);
  }

  // ---- tooltip_rows.cpp: texts of ItemToolTipText with the values that belong to them
  void AddToolTip(i32 row, Color = {});
  void AddToolTips(std::initializer_list<i32> rows, Color c = {}) {
    for (i32 row : rows) AddToolTip(row, c);
  }

  // ---- tooltip_attributes.cpp
  void BuildAttribute(u32 id, i32 least, i32 most, u8 type, u8 colorId, bool available);
  void BuildStatAttributes(const std::vector<ItemStatAttributeData>&);
  void BuildGemAttributes(const Item& gem, bool available);
  void BuildUpgradeAttributes();
  void BuildAttributes(const ItemAttributeGroup&);

  bool AddCompanion();  // tooltip.cpp: all there is to say of one; false when it is none
  void AddOptions();    // tooltip_options.cpp
};
