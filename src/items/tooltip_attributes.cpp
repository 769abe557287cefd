// Attributes that the server names by number, with a colour of the game's palette.
#include "items/tooltip_builder.h"

void ItemToolTip::BuildAttribute(u32 id, i32 least, i32 most, u8 type, u8 colorId, bool available) {
  struct Form {
    sv exact;
    i32 range;  // general text
  };
  static constexpr Form forms[] = {{"{0} +{1}", 2764}, {"{0} +{1}%", 2765}, {"{0} * {1}", 2766}, {"{0} x{1}", 2769}};
  const std::string& name = LanguageManager::GetText(LanguageFile::StatAttributes, i32(id));
  if (name.empty()) return;
  const Form& form = forms[type < std::size(forms) ? type : 0];
  const Color c = available ? DatabaseManager::GetColor(colorId) : ItemColorType::GetColor(ItemColorType::DISABLED);
  if (least == most) Add(formatted(form.exact, name, least), c);
  else AddText(form.range, c, name, least, most);
}

void ItemToolTip::BuildStatAttributes(const std::vector<ItemStatAttributeData>& all) {
  for (auto& a : all) BuildAttribute(a.Id, a.Value, a.Value, a.Type, a.ColorId, true);
  if (!all.empty()) Blank();
}
void ItemToolTip::BuildGemAttributes(const Item& gem, bool available) {
  for (auto& a : gem.GemAttributes) BuildAttribute(a.Id, a.Value, a.Value, a.Type, a.ColorId, available);
}

void ItemToolTip::BuildUpgradeAttributes() {
  const u8 colorId = item.UpgradeAttributeColorId, least = item.UpgradeAttributesMin, most = item.UpgradeAttributesMax;
  const Color c = DatabaseManager::GetColor(colorId);
  Add(LanguageManager::GetText(LanguageFile::ItemAttributesGroup, i32(item.UpgradeAttributeId)), c);
  Blank();
  AddHeading(least != most ? 2759 : least == 1 ? 2760 : 2761, c, least, most);
  for (auto& a : item.UpgradeAttributes) BuildAttribute(a.Id, a.MinValue, a.MaxValue, a.Type, colorId, true);
  Blank();
}
void ItemToolTip::BuildAttributes(const ItemAttributeGroup& group) {
  if (group.Attributes.empty()) return;
  Add(LanguageManager::GetText(LanguageFile::ItemAttributesGroup, i32(group.Id)), DatabaseManager::GetColor(group.ColorId));
  Blank();
  for (auto& a : group.Attributes) BuildAttribute(a.Id, a.Value, a.Value, a.Type, group.ColorId, group.IsActive);
  Blank();
}
