#include "upgrade/windows/pentagram_rows.h"

#include "data/database.h"
#include "data/engine_extensions.h"
#include "data/item_color.h"
#include "data/my_util.h"
#include "items/inventory.h"
#include "items/item_colors.h"
#include "ui/extensions.h"

COMPONENT(UIPentagramQuelt, Component, _slot, _toggle, _emptyImage, _connector, _name, _locked, _rankImage, _queltSelectEvent)
COMPONENT(UIPentagramQueltList, Component, _slot, _nameText, _selectQueltListEvent, HandleClick)

void UIPentagramQuelt::onCreate() {
  EngineExtensions::SetDisabled(*_emptyImage, 0.5f);
  _toggle->onValueChanged.on(this, [this](bool on) {
    if (on) _queltSelectEvent->RaiseEvent(_slot->Slot);
  });
}
void UIPentagramQuelt::SetSocket(u8 socket) {
  _slot->Slot = socket;
  _name->write([socket] { return PentagramSocketType::GetName(socket); });
  EngineExtensions::SetItemIcon(*_emptyImage, GemOf(socket));
}
void UIPentagramQuelt::ShowRanks(bool isFilled) {
  for (auto& image : _rankImage) image->setActive(false);
  _emptyImage->object->setActive(!isFilled);
  _connector->setColor(ItemColorType::GetColor(isFilled ? ItemColorType::LEVEL : ItemColorType::DISABLED));
}
void UIPentagramQuelt::Clear() {
  _slot->Unassign();
  ShowRanks(false);
}
void UIPentagramQuelt::Assign(const std::map<u8, QueltData>& ranks, u8 element) {
  ShowRanks(true);
  auto gem = std::make_shared<Item>(GemOf(_slot->Slot));
  for (auto& [rank, data] : ranks) {
    auto* row = DatabaseManager::GetItemQuelt(data.Option);
    if (!row) continue;
    gem->Id = row->Item;
    gem->QueltOptions.push_back({row->Option, data.Level});
    if (row->Rank >= 1 && row->Rank <= _rankImage.size()) _rankImage[row->Rank - 1u]->setActive(true);
  }
  gem->ElementalAttribute = element;
  _slot->Assign(std::move(gem));
}

void UIPentagramQueltList::SetData(i32 slot) {
  _gem = ChosenItem(StorageType::Inventory, slot);
  auto item = _gem.GetItemCopy();
  if (!item) return;
  std::string text = Item::GetItemNameWithColor(*item);
  for (i32 rank = 1; auto [option, level] : item->QueltOptions) {
    auto* row = DatabaseManager::GetItemQuelt(item->Id, rank++, option);
    if (!row) continue;
    text += "\n" + MyUtil::BuildString(1471, row->Rank, level) + " - ";
    const std::string& name = LanguageManager::GetText(LanguageFile::ItemQueltOptionName, row->Id);
    if (!name.empty()) text += EngineExtensions::SetColorID(formatted(name, row->GetValue(level)), ItemColorType::OPTION);
  }
  _nameText->set(text);
  _slot->Assign(std::move(item));
  _slot->m_SlotGroup = StorageType::Inventory;
  _slot->RealSlot = slot;
}
