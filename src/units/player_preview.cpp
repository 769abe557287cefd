// Figures of characters that stand in windows, beside lists and in the scenes before the world.
#include "assets/asset_manager.h"
#include "units/world_player.h"

COMPONENT(PlayerFigure, Component, classNumber, items, level)

WorldPlayer* WorldPlayer::CreatePreview(u8 classByte, const std::vector<EquipmentData>& equipment, SceneObject* parent) {
  SceneObject* made = AssetManager::LoadTemplate("Player");
  auto* player = made ? made->get<WorldPlayer>() : nullptr;
  if (!player) {
    if (made) destroy(made);
    return nullptr;
  }
  if (parent) made->setParent(parent);
  player->IsPreview = player->IsVisible = player->IsLive = player->_usingPlayerSkeleton = true;
  player->SetClass(classByte);
  for (auto& item : equipment)
    if (item.Slot != EquipmentType::PET) player->CreateEquipment(item, true);
  player->LoadModel();
  player->SetDirection(180, false);
  player->PlayIdle();
  player->CreateShadow();
  made->setActive(false);
  return player;
}

void PlayerFigure::onCreate() {
  std::vector<EquipmentData> worn;
  for (size_t i = 0; i + 1 < items.size(); i += 2) worn.push_back({u8(items[i]), u16(items[i + 1]), u8(level)});
  auto* player = WorldPlayer::CreatePreview(u8(classNumber << 4), worn, object);
  if (!player) return;
  player->SetDirection(0, false);  // as this object looks
  player->object->setActive(true);
}
