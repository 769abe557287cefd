#include "items/equipment_slots.h"

#include "app/feature_manager.h"
#include "units/equipment_data.h"

using enum EquipmentType::Slot;

bool IsWithoutSlot(u8 baseClass, i32 slot) {
  constexpr std::pair<u8, i32> lacks[] = {{3, HELM}, {6, GLOVES}, {13, WEAPON_02}};
  return std::ranges::find(lacks, std::pair(baseClass, slot)) != std::end(lacks);
}
bool HasEquipmentSlot(u8 baseClass, i32 slot) {
  if (IsWithoutSlot(baseClass, slot)) return false;
  if (slot == EARRING_R || slot == EARRING_L) return !FeatureManager::IsFeatureDisabled(i32(FeatureId::Earrings));
  return slot != PENTAGRAM || !FeatureManager::IsFeatureDisabled(i32(FeatureId::Elemental));
}
