// What a unit wears: records by slot, their models, and where weapons are: in the hands, or on the back in safe places.
#include "app/audio_manager.h"
#include "assets/asset_bundle_id.h"
#include "assets/asset_loader.h"
#include "assets/build_settings.h"
#include "assets/scene_loader.h"
#include "combat/class_companions.h"
#include "data/database.h"
#include "engine/animation/bone_anchor.h"
#include "engine/core/clock.h"
#include "items/item.h"
#include "map/world_data.h"
#include "map/world_manager.h"
#include "units/animation_tables.h"
#include "units/companions.h"
#include "units/equipment.h"
#include "units/viewport_manager.h"
#include "units/world_player.h"

namespace {
using enum EquipmentType::Slot;
using K = ItemKind2;
constexpr i32 kShownSlots = PET + 1;

const Database::ItemInfo* infoOf(const EquipmentData* e) { return e ? DatabaseManager::GetItemInfo(e->ID) : nullptr; }
bool isArmor(i32 slot) { return slot >= HELM && slot <= BOOTS; }

// ---- where weapons are. Models stand along +y with the grip at the origin; shields face +z.
struct Placed {
  Vec3 position;
  Quat turn;
};
constexpr f32 kArmsOut = 38;  // degrees that arms hang off the body in the bind pose

Quat inHand(u8 kind, bool right) {
  Quat held = kind == K::SHIELD ? lookRotation({-1, 0, 0}, {0, 0.34f, 0.94f}) : euler(0, 90, 0);
  return aroundAxis({0, 0, 1}, right ? kArmsOut : -kArmsOut) * held;
}
Placed onBack(u8 kind, bool right) {  // of the bone "Back"
  f32 side = right ? 1 : -1;
  auto leaning = [](f32 degrees) { return aroundAxis({0, 0, 1}, degrees); };
  switch (kind) {
    case K::BOW: return {{0, -0.02f, -0.07f}, leaning(25) * euler(90, 0, 0)};
    case K::CROSSBOW: return {{0, 0, -0.08f}, leaning(20) * lookRotation({0, 1, 0}, {1, 0, 0})};
    case K::SPEAR:
    case K::STAFF:
    case K::STICK: return {{0.1f, -0.05f, -0.06f}, leaning(28)};
    case K::SHIELD: return {{0, -0.02f, -0.07f}, euler(180, 0, 0)};
    case K::MAGIC_GUN: return {{side * 0.16f, 0.1f, -0.06f}, leaning(180 - side * 25)};
    default: return {{side * 0.2f, 0.26f, -0.07f}, leaning(180 - side * 32)};
  }
}
}  // namespace

// ---- records
void WorldUnit::CreateEquipment(const EquipmentData& data, bool all) {
  if (data.Slot > PET) return;
  auto* info = infoOf(&data);
  if (!info || info->Kind2 == K::ARROW || info->Kind2 == K::BOLT || (data.ID == Item::kRaven && !SceneLoader::IsGameplay()))
    return RemoveEquipment(data.Slot);
  EquipmentData& record = _equipmentData[data.Slot];
  record = data;
  record.IsIllusion = data.Slot == WEAPON_02 && HasBuff(BuffID::Illusion);
  record.Time = f32(Time::now());
  if (auto* shown = GetEquipment(data.Slot); shown && shown->ID == data.ID) {  // only its level has changed
    shown->Build(data.ID, data.Attributes, data.Additive, record.IsIllusion);
    UpdateEquipmentLevelEffect(data.Slot);
  } else {
    BuildEquipment(record, all);
  }
  if (!all) UpdateEquipmentSetLevelEffect();
}
void WorldUnit::RemoveEquipment() {
  for (u8 slot = 0; slot < kShownSlots; ++slot) RemoveEquipment(slot);
}
void WorldUnit::RemoveEquipment(u8 slot) {
  _equipmentData.erase(slot);
  UnloadAttachment(EquipmentModel, slot);
  UpdateEquipmentSetLevelEffect();
  UpdateEquipmentLevelEffect(slot);
  LoadClassModel(slot);
}

// ---- models
bool WorldUnit::IsEquipmentHidden() const {
  auto* player = dynamic_cast<const WorldPlayer*>(this);
  return player && !player->IsPreview && !ViewportManager::IsShownOf(the<ViewportManager>().EquipmentDisplay, IsMe());
}
bool WorldUnit::CanLoadEquipment(i32 slot) {
  if (!IsVisible || !(_animator || _bodyModel) || !GetEquipmentData(slot) || IsEquipmentHidden()) return false;
  return !isArmor(slot) || (_usingPlayerSkeleton && _bodyModelId == kNone);
}
void WorldUnit::BuildEquipment() {
  for (i32 slot = 0; slot < kShownSlots; ++slot) BuildEquipment(slot);
}
void WorldUnit::BuildEquipment(i32 slot) {
  auto* data = GetEquipmentData(slot);
  auto* shown = GetAttachment(EquipmentModel, slot);
  if (data && (!shown || shown->Id != data->ID)) BuildEquipment(*data, false);
}
void WorldUnit::BuildEquipment(const EquipmentData& data, bool all) {
  i32 slot = data.Slot;
  auto* info = infoOf(&data);
  if (!info || !CanLoadEquipment(slot)) return;
  std::string asset = info->Filename, path = "Items/";
  std::string bundle = AssetBundleID::GetItemModelBundle(info->ModelType, info->ModelIndex);
  if (sv held = DatabaseManager::GetEquipmentFile(data.ID, data.Slot); !held.empty()) asset = held;
  if (auto* own = DatabaseManager::GetItemClassEquipment(data.ID, _baseClass)) asset = own->Filename;
  if (!IsBrightvale() && isArmor(slot) && DatabaseManager::IsNewModel(data.ID, IsMaleOrFemale())) {
    asset = str(PartName(slot), IsMaleOrFemale() ? "_Male_" : "_Female_", info->ItemIndex);
    bundle = AssetBundleID::GetItemNewModelBundle(info->ModelType, info->ModelIndex);
    path = "ItemsNew/";
  }
  AssetCallback arrive(this, [this, slot, id = data.ID, all, base = _baseClass](SceneObject* o, AsyncData*) {
    if (base == _baseClass) OnLoadEquipment(o, slot, id, all);
    else PoolManager::Despawn(o);
  });
  RCManagerAsync::LoadObjectAsset(bundle, path, asset, arrive, ForMe());
}

void WorldUnit::OnLoadEquipment(SceneObject* o, i32 slot, u16 id, bool all) {
  if (!o) return;
  auto* data = GetEquipmentData(slot);
  auto* shown = GetAttachment(EquipmentModel, slot);
  auto* item = o->get<Equipment>();
  if (!item || !CanLoadEquipment(slot) || data->ID != id || (shown && shown->Id == id)) return PoolManager::Despawn(o);
  item->Slot = u8(slot);
  o->setParent(Body());
  o->setLocalPosition({});
  o->setLocalRotation({});
  if (ToCreature() && !item->IsWorn()) o->setLocalScale(o->localScale() * _itemScale);
  AddAttachment(EquipmentModel, slot, {{id, -1, o}, item});
  o->setActive(true);
  item->SetFollowUnit(this);
  item->Build(id, data->Attributes, data->Additive, data->IsIllusion);

  if (auto* guardian = slot == PET || id == Item::kRaven ? o->get<GuardianItem>() : nullptr) guardian->SetUnit(this);
  if (auto* raven = o->get<DarkRaven>()) raven->SetUnit(this);
  if (slot <= WEAPON_02) {
    std::vector<EquipmentController*> controllers;
    o->all(controllers);
    for (auto* c : controllers) c->SetUnit(this);
    SetWeaponsOut(AreWeaponsOut(), slot, true);
  }
  auto* player = ToPlayer();
  if (slot == WINGS) item->SetPKColor(player ? player->PKLevel : 0);  // a murderer may have worn them before
  if (player && (slot <= WEAPON_02 || slot == WINGS)) player->UpdateVisualEffect();
  UpdateEquipmentLevelEffect(slot);
  if (isArmor(slot) && !DatabaseManager::IsItemShowSkin(id)) UnloadAttachment(Base, slot);
  else LoadClassModel(slot);  // what was worn before may have hidden it
  if (!all) item->PlayAnimation(EquipmentAnimationState::Equip, IsSafe(), kUsualAnimationSpeed);
}
void WorldUnit::DestroyEquipment() {
  for (i32 slot = HELM; slot <= BOOTS; ++slot) {
    UnloadAttachment(EquipmentModel, slot);
    UpdateEquipmentLevelEffect(slot);
  }
}

// ---- weapons
void WorldUnit::UpdateIllusion() {
  if (auto* worn = GetEquipmentData(WEAPON_02)) CreateEquipment(EquipmentData(*worn), true);
}
SceneObject* WorldUnit::GetBone(i32 slot) {
  static constexpr std::pair<i32, sv> bones[] = {
      {WEAPON_01, "GripRight"}, {WEAPON_02, "GripLeft"}, {WINGS, "Back"}, {PET, "ArmLeft"}};
  for (auto& [of, name] : bones)
    if (of == slot) return GetBone(name);
  return nullptr;
}
bool WorldUnit::AreWeaponsOut() const {
  u16 map = WorldManager::World();
  return !IsSafe() || map == WorldData::kEmberGate || map == WorldData::kSinkingRing || SceneLoader::IsCharacterSelect() ||
         SceneLoader::IsCharacterCreate();
}
void WorldUnit::UpdateWeaponsOut(bool instant) {
  for (i32 slot : {WEAPON_01, WEAPON_02}) SetWeaponsOut(AreWeaponsOut(), slot, instant);
}
void WorldUnit::SetWeaponsOut(bool out, i32 slot, bool instant) {
  auto* data = GetEquipmentData(slot);
  auto* item = GetEquipment(slot);
  if (!data || !item || data->ID == Item::kRaven) return;
  u8 kind = GetEquipmentType(slot);
  if (kind == K::FIST || kind == K::BOOK || data->ID == Item::kPickaxe) out = true;
  if (item->IsWorn()) return;  // quivers

  if (kind == K::MAGIC_BOOK || kind == K::ORB) {
    bool inHand =
        kind == K::ORB || (out && (_isIdle || UnitAnimation::IsMagicBookAnimation(CurrentAction, _usingPlayerSkeleton)));
    bool slow = kind == K::MAGIC_BOOK && IsSafe();
    Vec3 offset = kind == K::ORB ? Vec3{0, 0.25f, 0} : !out ? Vec3{0, 0, 0.5f} : inHand ? Vec3{0, 0.15f, 0} : Vec3{0, 0.3f, 0};
    SceneObject* bone = !inHand ? GetBone("ArmLeft") : GetBone(kind == K::ORB ? WEAPON_01 : WEAPON_02);
    return item->SetFollowTarget(bone, offset, slow ? 2 : 10, slow, instant);
  }
  SceneObject* bone = out ? GetBone(slot) : GetBone("Back");
  if (!bone || item->object->parent() == bone) return;
  bool right = slot == WEAPON_01;
  Placed rest = onBack(kind, right);
  item->object->setParent(bone);
  item->object->setLocalPosition(out ? Vec3() : rest.position);
  bool isHand = bone->get<BoneAnchor>();  // places of things know how weapons stand there
  item->object->setLocalRotation(!out ? rest.turn : isHand ? inHand(kind, right) : Quat());
  if (auto* player = ToPlayer(); player && out) player->UpdateVisualEffect();
}
void WorldUnit::PlayEquipmentAnimation(i32 state, f32 speed) {
  for (i32 slot = 0; slot < kShownSlots; ++slot)
    if (auto* item = GetEquipment(slot)) item->PlayAnimation(EquipmentAnimationState(state), IsSafe(), speed);
}

// ---- questions
Equipment* WorldUnit::GetEquipment(i32 slot) {
  auto* a = GetAttachment(EquipmentModel, slot);
  return a ? a->Item.get() : nullptr;
}
const EquipmentData* WorldUnit::GetEquipmentData(i32 slot) const { return valueIn(_equipmentData, slot); }
u16 WorldUnit::GetEquipmentID(i32 slot) const {
  auto* e = GetEquipmentData(slot);
  return e ? e->ID : kNone;
}
u8 WorldUnit::GetEquipmentLevel(i32 slot) const {
  auto* e = GetEquipmentData(slot);
  return e ? e->Level() : u8(0);
}
u8 WorldUnit::GetEquipmentType(i32 slot) const {
  auto* info = infoOf(GetEquipmentData(slot));
  return info ? info->Kind2 : u8(0);
}
bool WorldUnit::IsTwoHandWeapon(i32 slot) const {
  auto* info = infoOf(GetEquipmentData(slot));
  return info && info->TwoHand;
}
std::string WorldUnit::GetArrowType() const {
  u8 kind = GetEquipmentType(WEAPON_01);
  return kind == K::BOW || kind == K::CROSSBOW ? std::string(DatabaseManager::GetItemArrow(GetEquipmentID(WEAPON_01))) : "";
}
u8 WorldUnit::GetBookLevel() const { return GetEquipmentType(WEAPON_02) == K::BOOK ? GetEquipmentLevel(WEAPON_02) : u8(0); }

i32 WorldUnit::GetMovementSound() {
  using enum MovementSound;
  static constexpr MovementSound ridden[] = {None, pWRun01, pHorseStep1, pWRun01, pWRun01};  // by MountType
  auto sound = [&] {
    if (IsSwiming()) return pSwim;
    if (IsFlying()) return None;
    if (i32 mount = GetMountType(); IsMount() && mount > 0 && mount < i32(std::size(ridden))) return ridden[mount];
    Vec3 at = Position();
    if (!WorldManager::IsGrassFloor(at.x, at.z)) return pWalkSoil;
    return WorldData::IsSnowFloor() ? pWalkSnow : pWalkGrass;
  };
  return i32(sound());
}
