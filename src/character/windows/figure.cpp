#include "character/windows/figure.h"

#include "character/character_manager.h"
#include "character/user_manager.h"
#include "items/wardrobe.h"
#include "units/equipment.h"

COMPONENT(UIFigure, Component, place, eye, mine, dressed, _rotationForce, OnClickRotate)

void UIFigure::onCreate() {
  eye->setPosition(place + Vec3{0, 0.92f, -3.4f});
  _player = WorldPlayer::CreatePreview(the<CharacterManager>().Class, {});
  if (!_player) return;
  _player->UpdateWeaponsOut(true);
  _player->object->setPosition(place);
  if (mine) the<UserManager>().OnChangeClass.on(this, [this](u8 classByte, u8) { SetClass(classByte); });
  if (!dressed) return;
  auto& worn = *WardrobeManager::Instance();
  auto wear = [this](i32 slot, const SharedItem& item) { Wear(u8(slot), *item); };
  for (auto& [slot, item] : worn.GetItems()) wear(slot, item);
  worn.OnItemUpdate.on(this, wear);
  worn.OnItemRemove.on(this, [this](i32 slot) {
    if (_player) _player->RemoveEquipment(u8(slot));
  });
}
void UIFigure::onEnable() {
  if (_player) _player->object->setActive(true);
}
void UIFigure::onDisable() {
  if (_player) _player->object->setActive(false);
}
void UIFigure::onDestroy() {
  if (_player) destroy(_player->object);
}

void UIFigure::SetClass(u8 classByte) {
  if (!_player) return;
  _player->SetClass(classByte);
  _player->LoadModel();
}
void UIFigure::Wear(u8 slot, const Item& item) {
  if (_player) _player->CreateEquipment({.Slot = slot, .ID = item.Id, .Attributes = item.GetPreviewAttributes()});
}
void UIFigure::Undress() {
  if (_player) _player->RemoveEquipment();
}
void UIFigure::SetVisualEffects(std::vector<PlayerVisualEffect> effects) {
  if (!_player) return;
  _player->VisualEffectList = std::move(effects);
  _player->UpdateVisualEffect();
}
void UIFigure::OnClickRotate(bool left) {
  if (_player) _player->SetDirection(_player->LootAtDirection + (left ? -_rotationForce : _rotationForce), true);
}
