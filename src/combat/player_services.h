// What the fight asks of the local player's character. Each takes effect as soon as the character managers offer it.
#pragma once
#include "character/character_manager.h"
#include "character/user_manager.h"
#include "items/storage.h"
#include "world/equipment_data.h"
#include "world/viewport_manager.h"
#include "world/world_player.h"

namespace Player {
template <class U = UserManager>
i32 GetPower(u8 id) {
  if constexpr (requires(U& u) { u.GetPower(id); }) return the<U>().GetPower(id);
  else return INT32_MAX;
}
template <class U = UserManager>
void ManaPotionUse() {
  if constexpr (requires(U& u) { u.ManaPotionUse(); }) the<U>().ManaPotionUse();
}
template <class C = CharacterManager>
i32 AttackSpeed() {
  if constexpr (requires(C& c) { i32(c.AttackSpeed); }) return the<C>().AttackSpeed;
  else return 0;
}
inline u16 GetMountID() {
  auto* me = ViewportManager::GetPlayerMine();
  return me ? me->GetMountId() : WorldUnit::kNone;
}
inline bool HasMount(u16 item) {
  auto worn = StorageManager::GetItem(StorageType::Wardrobe, EquipmentType::MOUNT, false);
  return worn && worn->Id == item;
}
}  // namespace Player
