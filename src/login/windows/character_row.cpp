#include "login/windows/character_row.h"

#include "assets/asset_manager.h"
#include "character/character_manager.h"
#include "data/database.h"
#include "data/my_util.h"

COMPONENT(UICharacterListItem, Component, _toggle, _background, Avatar, NameText, DataText, _stateText, _buttonDelete,
          _buttonRecover, _buttonCancelAH, _colors)

namespace {
enum Action : u8 { kNone, kDelete, kRecover, kCancelAH };
struct Look {
  i32 textId;
  Action action;
  u8 color;
};
constexpr Look kLooks[] = {
    {0, kDelete, 0}, {1774, kRecover, 1}, {1768, kNone, 2}, {1768, kNone, 2}, {2278, kCancelAH, 3}};  // by state
constexpr Look kLocked{0, kNone, 2};
}  // namespace

void UICharacterListItem::onCreate() {
  _toggle->onValueChanged.on(this, [this](bool on) {
    if (on) OnSelect.raise(ID);
  });
  _buttonDelete->onClick.on(this, [this] { OnDelete.raise(ID); });
  _buttonRecover->onClick.on(this, [this] { OnRecover.raise(ID); });
  _buttonCancelAH->onClick.on(this, [this] { OnCancelAH.raise(ID); });
}
void UICharacterListItem::onEnable() {
  if (object->parent()) _toggle->group = object->parent()->above<ToggleGroup>();
}

void UICharacterListItem::SetData(const CharacterListData& data) {
  ID = data.ID;
  i32 number = CharacterClass::Number(data.Class);
  NameText->set(data.Name);
  DataText->set(MyUtil::BuildString(1577, data.Level, DatabaseManager::GetCharacterName(number)));
  Avatar->setSprite(AssetManager::LoadCharacterIcon(number));
  SetState(data.State);
}
void UICharacterListItem::SetState(u8 state) {
  bool locked = state == CharacterListData::Locked;
  const Look& look = locked ? kLocked : kLooks[state < std::size(kLooks) ? state : 0];
  _stateText->object->setActive(state != 0);
  _stateText->set(look.textId ? TextManager::GetText(look.textId) : "");
  _buttonDelete->object->setActive(look.action == kDelete);
  _buttonRecover->object->setActive(look.action == kRecover);
  _buttonCancelAH->object->setActive(look.action == kCancelAH);
  if (look.color < _colors.size()) _background->setColor(_colors[look.color]);
  _toggle->setInteractable(!locked);
}
