// What a unit is made of: the class's body parts on the skeleton of people, or the whole model of a creature.
#include "assets/asset_bundle_id.h"
#include "assets/asset_loader.h"
#include "assets/build_settings.h"
#include "character/character_manager.h"
#include "data/database.h"
#include "engine/animation/bone_anchor.h"
#include "engine/core/log.h"
#include "units/channels.h"
#include "units/monster_manager.h"
#include "units/viewport_manager.h"
#include "units/world_player.h"

namespace {
constexpr i32 kFirstPart = EquipmentType::HELM, kLastPart = EquipmentType::BOOTS;
constexpr sv kPartNames[] = {"Helm", "Armor", "Pant", "Glove", "Boot"};
constexpr i32 kLamp = 0;  // slot of its attachment

SceneObject* place(SceneObject* o, SceneObject* parent) {
  o->setParent(parent);
  o->layer = parent->layer;
  for (auto* c : o->children()) c->layer = parent->layer;
  return o;
}
}  // namespace

sv WorldUnit::PartName(i32 slot) { return slot >= kFirstPart && slot <= kLastPart ? kPartNames[slot - kFirstPart] : sv(); }

// ---- what it is
bool WorldUnit::IsMaleOrFemale() const { return CharacterClass::IsMale(_baseClass); }
void WorldUnit::SetClass(u8 classByte) {
  _class = classByte;
  const u8 before = std::exchange(_baseClass, u8(CharacterClass::Number(classByte)));
  if (_baseClass != before) UnloadAttachment(EquipmentModel);  // cut for another figure: LoadModel asks for it anew
  _changeUp = CharacterClass::ChangeUp::Convert(classByte);
}
void WorldUnit::SetBodyModel(u16 creatureId) {
  u16 model = creatureId == kNone ? kNone : MonsterManager::GetModel(creatureId);
  if (std::exchange(_bodyModelId, model) != model && IsMe()) kSkinId->RaiseEvent(model);
}

// ---- loading
void WorldUnit::LoadModel() {
  if (!IsVisible) {
    UnloadBodyModel();
    UnloadAttachments();
    UnloadSkeleton();
    SetSoulStatus(true);
    return;
  }
  if (!_usingPlayerSkeleton && _skeleton) UnloadSkeleton();
  if (_bodyModel && _bodyModel->Id != _bodyModelId) UnloadBodyModel();
  if (_usingPlayerSkeleton && !_skeleton) LoadSkeleton();
  if (_bodyModelId != kNone && !_bodyModel) return LoadBodyModel();  // comes back here
  if (_bodyModelId == kNone && _usingPlayerSkeleton) LoadClassModel();
  BuildEquipment();
  UpdateEffects();
  OnModelLoaded();
  SetSoulStatus(false);
}

void WorldUnit::LoadSkeleton() {  // ships with the program, so it is there at once
  _skeleton = _animator = Body()->getOrAdd<Animator>();
  _skeleton->setController(AnimationController::find("people"));
  _skeleton->setEnabled(true);
  RootBone = Body();
  PlayLastAnimation();
}

void WorldUnit::LoadBodyModel() {
  u16 id = _bodyModelId;
  AssetCallback arrive(this, [this, id](SceneObject* o, AsyncData*) {
    if (!o) return;
    if (!IsVisible || _bodyModelId != id || (_bodyModel && _bodyModel->Id == id)) {
      PoolManager::Despawn(o);
      return LoadModel();
    }
    UnloadBodyModel();
    UnloadAttachment(Base);
    UnloadAttachment(Misc, kLamp);
    for (i32 slot = kFirstPart; slot <= kLastPart; ++slot) UnloadAttachment(EquipmentModel, slot);
    _bodyModel = ModelData{id, -1, place(o, Body())};
    if (!_usingPlayerSkeleton) {
      _animator = o->inside<Animator>(true);
      RootBone = o;
      PlayLastAnimation();
    }
    UpdateBodyElementalMaterial();
    LoadModel();
  });
  RCManagerAsync::LoadObjectAsset(AssetBundleID::GetMonsterBundle(id), "Monster/", str("Monster", id), arrive, ForMe());
}

void WorldUnit::LoadClassModel() {
  for (i32 slot = kFirstPart; slot <= kLastPart; ++slot) LoadClassModel(slot);
  if (ToPlayer() && !GetAttachment(Misc, kLamp)) LoadLamp();
}
void WorldUnit::LoadClassModel(i32 slot) {
  if (!CanLoadClassModel(slot)) return;
  UnloadAttachment(Base, slot);
  std::string asset, part(PartName(slot)), path;
  i32 bundle = _baseClass;
  if (IsBrightvale()) {
    std::string number = str(_baseClass <= 8 ? "0" : "", _baseClass + 1);
    asset = str(part, "Class", _changeUp == 1 ? "" : str(_changeUp), number);
    path = "Player/Skins/";
    ++bundle;
  } else {
    asset = str("Base_", part, IsMaleOrFemale() ? "_Male_" : "_Female_", _baseClass);
    path = "Player/SkinsNew/";
  }
  AssetCallback arrive(this, [this, slot, base = _baseClass, step = _changeUp](SceneObject* o, AsyncData*) {
    if (!o) return;
    if (!CanLoadClassModel(slot) || base != _baseClass || step != _changeUp) return PoolManager::Despawn(o);
    AddAttachment(Base, slot, {{base, step, place(o, Body())}, {}});
  });
  RCManagerAsync::LoadObjectAsset(AssetBundleID::GetCharacterBundle(bundle), path, asset, arrive, ForMe());
}
bool WorldUnit::CanLoadClassModel(i32 slot) {
  if (!IsVisible || _bodyModelId != kNone || PartName(slot).empty()) return false;
  if (auto* part = GetAttachment(Base, slot); part && part->Id == _baseClass && part->SubId == _changeUp) return false;
  auto* worn = GetEquipmentData(slot);
  return !worn || DatabaseManager::IsItemShowSkin(worn->ID) || IsEquipmentHidden();
}
void WorldUnit::LoadLamp() {  // whoever lets it go out forgets: every player carries one
  AssetCallback arrive(this, [this](SceneObject* o, AsyncData*) {
    if (!o) return;
    if (!IsVisible || !_skeleton || _bodyModelId != kNone || GetAttachment(Misc, kLamp)) return PoolManager::Despawn(o);
    AddAttachment(Misc, kLamp, {{0, 0, place(o, Body())}, {}});
  });
  RCManagerAsync::LoadObjectAsset("player", "Player/", "BeltLamp", arrive, ForMe());
}

std::shared_ptr<AsyncData> WorldUnit::ForMe() {
  auto place = std::make_shared<AsyncData>();
  place->Unit = this;
  return place;
}

// ---- unloading
void WorldUnit::ModelData::Display(bool shown) {
  if (Model) Model->setActive(shown);
}
void WorldUnit::ModelData::Despawn() {
  PoolManager::Despawn(Model.get());
  Model = {};
}

void WorldUnit::UnloadSkeleton() {
  if (!_skeleton) return;
  _skeleton->setEnabled(false);
  _skeleton = _animator = {};
  RootBone = InitialSoul;
}
void WorldUnit::UnloadBodyModel() {
  if (!_bodyModel) return;
  if (!_usingPlayerSkeleton) {  // what it holds goes with it
    UnloadAttachment(EquipmentModel);
    _animator = {};
    RootBone = InitialSoul;
  }
  _bodyModel->Despawn();
  _bodyModel.reset();
}
void WorldUnit::UnloadAttachments() {
  UnloadEffects();
  for (auto type : {Base, EquipmentModel, Hair, Misc}) UnloadAttachment(type);
}
void WorldUnit::UnloadAttachment(AttachmentType type) {
  auto all = _attachments.extract(type);
  if (all)
    for (auto& [slot, a] : all.mapped()) a.Despawn();
}
void WorldUnit::UnloadAttachment(AttachmentType type, i32 slot) {
  auto* a = GetAttachment(type, slot);
  if (!a) return;
  a->Despawn();
  _attachments[type].erase(slot);
}
void WorldUnit::AddAttachment(AttachmentType type, i32 slot, AttachmentData a) {
  UnloadAttachment(type, slot);
  _attachments[type][slot] = std::move(a);
}
WorldUnit::AttachmentData* WorldUnit::GetAttachment(AttachmentType type, i32 slot) {
  auto* all = valueIn(_attachments, type);
  return all ? valueIn(*all, slot) : nullptr;
}

// ---- showing
void WorldUnit::DisplayBodyModel(bool shown) {
  if (!_bodyModel) return;
  _bodyModel->Display(shown);
  if (shown) UpdateBodyElementalMaterial();
}
void WorldUnit::DisplayAttachment(bool shown) {
  for (auto& [type, all] : _attachments)
    for (auto& [slot, a] : all) a.Display(shown);
  if (auto* player = ToPlayer(); player && shown) player->UpdateVisualEffect();  // hidden items have lost theirs
}
void WorldUnit::DisplayAttachment(AttachmentType type, i32 slot, bool shown) {
  if (auto* a = GetAttachment(type, slot)) a->Display(shown);
  if (auto* player = ToPlayer(); player && shown) player->UpdateVisualEffect();
}
void WorldUnit::CreateShadow() {
  if (IsLive && IsShadow()) LoadProjector(EntityProjectorId::Shadow);
  else UnloadProjector(EntityProjectorId::Shadow);
}

// ---- bones
SceneObject* WorldUnit::GetBone(sv name) {
  if (!_animator || !_animator->controller || _animator->controller->skeleton.find(name) < 0)
    return _bodyModel && _bodyModel->Model ? _bodyModel->Model->find(name) : nullptr;  // things have places instead
  SceneObject* figure = _animator->object;
  constexpr sv kHeld = "held at ";
  for (auto* o : figure->children())  // effects ask in each frame: no text is put together for it
    if (sv own = o->name; own.starts_with(kHeld) && own.substr(kHeld.size()) == name) return o;
  auto* o = new SceneObject(str(kHeld, name));
  place(o, figure);
  auto* anchor = o->add<BoneAnchor>();
  anchor->bone = name;
  anchor->onLateFrame();  // it is there from now on
  return o;
}
