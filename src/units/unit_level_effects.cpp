// What shines around a unit: limbs with items of the highest levels, whole sets, ancient sets, its element.
#include "assets/asset_loader.h"
#include "combat/effects/elements.h"
#include "units/equipment.h"
#include "units/name_plate.h"
#include "units/world_unit.h"

namespace {
using enum EquipmentType::Slot;
constexpr u8 kGlowingLevel = 15;
struct Limb {
  i32 slot;
  sv bone, effect;
};
constexpr Limb kLimbs[] = {
    {WEAPON_01, "GripRight", "ItemLevel_Weapon"},
    {WEAPON_02, "GripLeft", "ItemLevel_Weapon"},
    {HELM, "Head", "ItemLevel_Helm"},
    {ARMOR, "ArmLeft", "ItemLevel_ArmorLeft"},
    {ARMOR, "ArmRight", "ItemLevel_ArmorRight"},
    {PANTS, "ThighLeft", "ItemLevel_PantLeft"},
    {PANTS, "ThighRight", "ItemLevel_PantRight"},
    {GLOVES, "ForearmLeft", "ItemLevel_GloveLeft"},
    {GLOVES, "ForearmRight", "ItemLevel_GloveRight"},
    {BOOTS, "ShinLeft", "ItemLevel_BootLeft"},
    {BOOTS, "ShinRight", "ItemLevel_BootRight"},
};
}  // namespace

// ---- single items
bool WorldUnit::HasLevelEffect(i32 slot) {
  return EquipmentManager::IsVisualEffect() && GetEquipment(slot) && GetEquipmentLevel(slot) >= kGlowingLevel;
}
void WorldUnit::UpdateEquipmentLevelEffect() {
  for (i32 slot = 0; slot <= PET; ++slot)
    if (GetEquipmentData(slot)) UpdateEquipmentLevelEffect(slot);
}
void WorldUnit::UpdateEquipmentLevelEffect(i32 slot) {
  if (!HasLevelEffect(slot)) {
    auto old = _equipmentLevelEffect.extract(slot);
    if (old)
      for (auto& [limb, effect] : old.mapped()) PoolManager::Despawn(effect.get());
    return;
  }
  for (i32 i = 0; i < i32(std::size(kLimbs)); ++i) {
    if (kLimbs[i].slot != slot || _equipmentLevelEffect[slot][i]) continue;
    AssetCallback arrive(this, [this, slot, i](SceneObject* o, AsyncData*) {
      SceneObject* bone = o && HasLevelEffect(slot) && !_equipmentLevelEffect[slot][i] ? GetBone(kLimbs[i].bone) : nullptr;
      if (!bone) return PoolManager::Despawn(o);
      o->setParent(bone);
      _equipmentLevelEffect[slot][i] = o;
    });
    RCManagerAsync::LoadObjectAsset("effect_item", "EffectItem/", kLimbs[i].effect, arrive, ForMe());
  }
}

// ---- whole sets
i32 WorldUnit::GetEquipmentSetMinLevel() const {
  constexpr i32 whole = 5;
  i32 count = _baseClass == 3 || _baseClass == 6, lowest = 31;  // those two never wear one of the parts
  for (i32 slot = HELM; slot <= BOOTS; ++slot)
    if (GetEquipmentData(slot)) ++count, lowest = std::min<i32>(lowest, GetEquipmentLevel(slot));
  return count >= whole ? lowest : 0;
}
void WorldUnit::UpdateEquipmentSetLevelEffect() {
  for (i32 level : {10, 11, 12})
    ShowAura("SetLevel" + std::to_string(level),
             [this, level] { return EquipmentManager::IsVisualEffect() && GetEquipmentSetMinLevel() >= level; });
}
void WorldUnit::SetFullAncientSet(bool value) {
  IsFullAncientSet = value;
  ShowAura("FullAncient", [this] { return IsFullAncientSet; });
}

// ---- elements
void WorldUnit::UpdateElementalAttribute(u8 element) {
  if (std::exchange(_elementalAttribute, element) == element) return;
  ShowElement();
  UpdateBodyElementalMaterial();
  if (_name3D) _name3D->SetElementalAttribute(element);
}
void WorldUnit::ShowElement() {
  for (u8 e = 1; e <= 5 && Type == WorldObjectType::Creature; ++e)
    ShowAura("ElementalAttribute_" + std::to_string(e), [this, e] { return _elementalAttribute == e; });
}
void WorldUnit::UpdateBodyElementalMaterial() {
  if (_bodyModel) ElementalMaterial::SetModelElement(_bodyModel->Model.get(), _elementalAttribute);
}

// ---- effects around the whole body, by the names of their assets
void WorldUnit::ShowAura(const std::string& asset, std::function<bool()> wanted) {
  auto old = _auras.find(asset);
  if (!IsVisible || !wanted()) {
    if (old == _auras.end()) return;
    PoolManager::Despawn(old->second.get());
    _auras.erase(old);
  } else if (old == _auras.end()) {
    AssetCallback arrive(this, [this, asset, wanted](SceneObject* o, AsyncData*) {
      if (!o || !IsVisible || !wanted() || _auras.contains(asset)) return PoolManager::Despawn(o);
      o->setParent(Body());
      _auras[asset] = o;
    });
    RCManagerAsync::LoadObjectAsset("effect", "Effect/", asset, arrive, ForMe());
  }
}
void WorldUnit::UpdateEffects() {  // after everything around it has come or gone
  UpdateEquipmentLevelEffect();
  UpdateEquipmentSetLevelEffect();
  SetFullAncientSet(IsFullAncientSet);
  ShowElement();
}
void WorldUnit::UnloadEffects() {
  for (auto& [slot, limbs] : std::exchange(_equipmentLevelEffect, {}))
    for (auto& [limb, effect] : limbs) PoolManager::Despawn(effect.get());
  for (auto& [asset, aura] : std::exchange(_auras, {})) PoolManager::Despawn(aura.get());
}
