#include "upgrade/windows/socket_rows.h"

#include "data/database.h"
#include "data/engine_extensions.h"
#include "data/my_util.h"
#include "items/item_colors.h"
#include "ui/extensions.h"

COMPONENT(UIItemUpgradeSocket, Component, _id, _slot, _informationText, _button, _selectSocketEvent, HandleClick)
COMPONENT(UISeedSphereItem, Component, _slot, _informationText, _selectSeedSphereEvent, HandleClick)
COMPONENT(UIPentagramQueltUpgrade, Component, _id, _text, _emptyText, _emptyIcon, _readyToUnlock, _button,
          _selectQueltSocketEvent, HandleClick)

namespace {
constexpr i32 kUnused = 10;  // in the palette
}

void UIItemUpgradeSocket::SetData(std::optional<GradedOptionData> socket) {
  _slot->Unassign();
  const bool isEmpty = socket && socket->Id == SocketSeed::kEmpty;
  const SocketSeed seed = socket && !isEmpty ? SocketSeed::In(*socket) : SocketSeed();
  _button->setInteractable(isEmpty || seed);
  _slot->SetEmptyIcon(isEmpty);
  if (!socket || isEmpty) {
    _informationText->set(MyUtil::BuildString(isEmpty ? 593 : 592, _id + 1));
    return EngineExtensions::SetColorId(*_informationText, kUnused);
  }
  _informationText->setColor({});
  _informationText->set(seed ? MyUtil::BuildString(594, _id + 1, socket->Grade + 1, ItemSocketType::GetName(seed.Option->Type)) +
                                   "\n" + seed.GetText()
                             : "");
  if (!seed) return;
  auto item = std::make_shared<Item>(seed.Seed->Id);
  item->level = seed.Option->SubType;
  _slot->Assign(std::move(item));
  _slot->SetFrameColor(ItemSocketType::GetColor(seed.Option->Type));
}

void UISeedSphereItem::SetData(i32 slot) {
  _seed = ChosenItem(StorageType::Inventory, slot);
  _seed.OnChange(this, [this] {
    if (!_seed) object->setActive(false);
  });
  auto item = _seed.GetItemCopy();
  if (!item) return;
  const SocketSeed seed = SocketSeed::Of(*item);
  _informationText->set(Item::GetName(*item, false, false) + "\n" + seed.GetText());
  _slot->Assign(std::move(item));
  _slot->RealSlot = slot;
  if (seed) _slot->SetFrameColor(ItemSocketType::GetColor(seed.Seed->Type));
}

void UIPentagramQueltUpgrade::SetData(const QueltSocket& s) {
  _button->setInteractable(s.Available);
  _readyToUnlock->setActive(s.ReadyToUnlock && !s.Assigned);
  _emptyIcon->setActive(!s.Assigned);
  _emptyText->set(s.Assigned ? "" : MyUtil::BuildString(1481, _id + 1, _id));
  _text->set("");
  auto* row = s.Assigned ? DatabaseManager::GetItemQuelt(s.OptionId) : nullptr;
  if (!row || s.Level >= ItemDefine::MAX_QUELT_LEVEL) return;
  const std::string& name = LanguageManager::GetText(LanguageFile::ItemQueltOptionName, row->Id);
  if (name.empty()) return;
  _text->set(MyUtil::BuildString(1471, row->Rank, s.Level) + "\n" +
             EngineExtensions::SetColorID(formatted(name, row->GetValue(s.Level)), ItemColorType::OPTION));
}
