#include "units/loot_object.h"

#include "data/language.h"
#include "ui/manager.h"
#include "units/decal_controller.h"
#include "units/loot_manager.h"

COMPONENT(LootObject, Component, Renderer, Background, NameObject, _name, Padding, _backgrounds, _glow, _particleSystem,
          _collider)

void LootObject::onCreate() {
  the<LanguageManager>().OnChangeLanguage.on(this, &LootObject::SetItemName);
  _collider->onClick.on(this, [this] {
    if (_item && UIManager::IsAllowedToClickObject()) the<LootManager>().Loot(_index, true);
  });
}
void LootObject::onDisable() { _item.reset(); }

void LootObject::SetData(const LootData& loot) {
  _index = loot.Index;
  _item = loot.Item;
  _glow->object->setActive(loot.VFXFlags & 1);
  _glow->SetColor(Item::GetNameColor(*_item));
  _particleSystem->setActive(loot.VFXFlags & 2);
  Renderer->sprite = _item->GetIcon();
  SetItemName();
  SetDisplayName();
}
void LootObject::SetItemName() {
  if (!_item) return;
  _name->text = Item::GetNameFull(*_item, true);
  size_t kind = _item->ancient ? 1 : 0;
  if (kind < _backgrounds.size()) Background->sprite = _backgrounds[kind];
}
void LootObject::SetDisplayName() {
  auto& shown = the<LootManager>();
  bool isGold = _item && _item->Id == Item::kZen;
  NameObject->setActive(shown.IsDisplayItemName && (!isGold || shown.IsDisplayZen));
}
void LootObject::onLateFrame() {
  if (NameObject->active()) Background->size = _name->measured() + Padding;
}
