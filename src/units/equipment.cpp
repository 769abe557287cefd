#include "units/equipment.h"

#include "app/audio_manager.h"
#include "app/channels.h"
#include "app/settings_rows.h"
#include "assets/asset_loader.h"
#include "assets/scene_loader.h"
#include "data/database.h"
#include "data/settings.h"
#include "data/utilities.h"
#include "engine/core/clock.h"
#include "items/item_kind.h"
#include "units/animation_tables.h"
#include "units/model_nodes.h"
#include "units/viewport_manager.h"
#include "units/world_unit.h"

CONTENT_COMPONENT(Equipment, Component, _renderer, _animator)
CONTENT_COMPONENT(EquipmentController, Component, _animator, _safeClip, _battleClip)

namespace {
constexpr i32 kMaxLevel = 15;
constexpr f32 kSpreadOfArmor = 0.45f;
const u32 kSpread = Material::id("_Spread");
constexpr u8 kMurderer = 5, kNotKnown = 255;  // PK levels
using K = ItemKind2;
Color colorOf(u8 r, u8 g, u8 b) { return {f32(r) / 255, f32(g) / 255, f32(b) / 255, 1}; }

void play(Animator* animator, sv state, f32 speed) {
  i32 hash = stateHash(state);
  if (!animator || !animator->controller || !animator->controller->state(hash) || animator->current() == hash) return;
  animator->speed = speed;
  animator->switchTo(hash);
}
}  // namespace

// ---- materials
void Equipment::Init() {
  if (std::exchange(_initialized, true)) return;
  for (size_t i = 0; _renderer && i < _renderer->materialCount(); ++i) {
    Material* m = _renderer->own(i);
    if (!m || !m->shader()) continue;
    bool isLevel = ShaderName::IsLevelShader(m->shaderName());
    _materials.push_back({i32(i), m->shaderName(), m, isLevel, !isLevel && ShaderName::IsPKShader(m->shaderName())});
  }
  if (_animator) _animator->speed = kUsualAnimationSpeed;
}

void Equipment::Build(u16 id, u8 attributes, bool isAdditive, bool isIllusion) {
  Init();
  for (auto& m : _materials) m.material->setShader(isAdditive ? "Shader Graphs/ShaderLevel_Additive" : m.shader);
  if (id != ID) RemoveEffects();  // of what it was
  ID = id;
  Level = attributes & 31;
  _isExcellent = attributes & 32, _isAncient = attributes & 64;
  _isAdditive = isAdditive, _isIllusion = isIllusion;
  SetLevelEffect();
  SetIllusionEffect();
  CreateEffects();
}
void Equipment::OnUpdate() {
  SetLevelEffect();
  SetIllusionEffect();
}

void Equipment::SetLevelEffect() {
  for (auto& m : _materials)
    if (m.isLevel || _isAdditive) SetMaterialProperties(*m.material, m.isLevel);
  auto colors = DatabaseManager::GetItemEnchantEffect(ID);
  for (bool general : {true, false})  // those for one material win
    for (auto& c : colors)
      for (auto& m : _materials)
        if (m.isLevel && (c.MeshIndex == -1) == general && (general || m.index == c.MeshIndex))
          m.material->set(ShaderProperty::Color, general || c.R || c.G || c.B ? colorOf(c.R, c.G, c.B) : Color());
}
void Equipment::SetMaterialProperties(Material& m, bool applyColor) {
  if (applyColor) m.set(ShaderProperty::Color, colorOf(255, 255, 50));
  m.set(ShaderProperty::Level, i32(Level));
  m.set(ShaderProperty::MaxLevelSetUpgrade, kMaxLevel);
  m.set(kSpread, Slot >= EquipmentType::HELM && Slot <= EquipmentType::WINGS ? kSpreadOfArmor : 1.f);
  m.set(ShaderProperty::IsAncient, i32(_isAncient));
  m.set(ShaderProperty::IsExcellent, i32(_isExcellent && !_isAncient));
  m.set(ShaderProperty::IsNormal, i32(!_isExcellent && !_isAncient));
}
void Equipment::SetPKColor(u8 level) {
  Init();
  const bool isRed = level >= kMurderer && level != kNotKnown;
  for (auto& m : _materials)
    if (m.isPK) m.material->set(ShaderProperty::BaseColor, isRed ? Color{1, 0, 0, 1} : Color());
}

// ---- effects
void Equipment::SetIllusionEffect() {
  if (!_isIllusion) {
    PoolManager::Despawn(_illusionEffect.get());
    _illusionEffect = {};
  } else if (!_illusionEffect && !std::exchange(_isIllusionLoading, true)) {
    auto place = std::make_shared<AsyncData>();
    place->Parent = object;
    place->Follow = true;
    AssetCallback arrive(this, [this](SceneObject* o, AsyncData*) {
      _isIllusionLoading = false;
      auto* shell = o ? o->inside<MeshShell>(true) : nullptr;
      if (!shell || !_isIllusion || _illusionEffect || !object->activeInHierarchy()) return PoolManager::Despawn(o);
      shell->around = _renderer ? _renderer->object : object;
      _illusionEffect = o;
    });
    RCManagerAsync::LoadObjectAsset("effect", "Effect/", "IllusionWeapon", arrive, place);
  }
}

void Equipment::CreateEffects() {
  if (!EquipmentManager::IsVisualEffect() || _effectLoaded || !object->activeInHierarchy()) return;  // hidden: when it is shown
  _effectLoaded = true;
  for (auto& row : DatabaseManager::GetItemEffect(ID)) {
    SceneObject* node = ObjectUtil::FindChildNode(object, row.Id);
    // Wings have the figure's bones, what moves by itself has its own.
    if (!node && IsWorn() && _followUnit) node = _followUnit->GetBone(row.Id);
    if (auto* own = node ? nullptr : object->inside<Animator>())
      for (auto* place : AnchorsAt(*own, row.Id, false)) node = place;
    if (node) CreateEffectOnNode(node, row.Effect, row.ToChild == 1);
  }
}
void Equipment::CreateEffectOnNode(SceneObject* node, const std::string& effect, bool toChild) {
  if (toChild)
    for (auto* child : std::vector(node->children())) CreateEffectOnNode(child, effect, true);
  auto place = std::make_shared<AsyncData>();
  place->Parent = node;
  AssetCallback arrive(this, [this, round = _effectRound](SceneObject* o, AsyncData*) {
    if (!o) return;
    if (_effectLoaded && round == _effectRound) _effects.push_back(o);
    else PoolManager::Despawn(o);
  });
  RCManagerAsync::LoadObjectAsset("effect_item", "EffectItem/", effect, arrive, place);
}
void Equipment::RemoveEffects() {
  _effectLoaded = false;
  ++_effectRound;
  for (auto& e : std::exchange(_effects, {})) PoolManager::Despawn(e.get());
}

// ---- its own states
u8 Equipment::GetKind() const {
  auto* info = DatabaseManager::GetItemInfo(ID);
  return info ? info->Kind2 : 0;
}
void Equipment::PlayAnimation(EquipmentAnimationState state, bool isSafe, f32 speed) {
  static constexpr sv names[] = {"Idle", "Move", "Attack", "Equip"};
  u8 kind = GetKind();
  bool idle = state == EquipmentAnimationState::Idle, attack = state == EquipmentAnimationState::Attack;
  if (attack && (kind == K::BOW || kind == K::CROSSBOW))
    AudioManager::PlayClip({.Path = "Attack/",
                            .Asset = kind == K::BOW ? "Bow" : "Crossbow",
                            .Loudness = ViewportManager::Loudness(object->position())});
  play(_animator.get(), idle && kind == K::MAGIC_BOOK ? isSafe ? "Safe" : "Battle" : names[size_t(state)], speed);
}

// ---- floating
void Equipment::SetFollowUnit(WorldUnit* unit) {
  if (_followUnit != unit) RemoveEffects();  // it comes from a pool: they are on the one before, or nowhere
  _followUnit = unit;
}
void Equipment::SetFollowTarget(SceneObject* bone, Vec3 offset, f32 speed, bool distanceMultiply, bool instant) {
  _followTarget = bone;
  _followOffset = {offset.x, offset.y, 0};
  _followDistance = offset.z, _followSpeed = speed;
  _followDistanceMultiply = distanceMultiply;
  if (instant) _followPlace.reset();
  BeginFollow();
}
bool Equipment::IsFollowed() const {  // parked items belong to nobody
  return _followTarget && _followUnit && object->isUnder(_followUnit->object);
}
void Equipment::BeginFollow() {
  if (IsFollowed() && object->activeInHierarchy() && !_followRoutine.running()) _followRoutine = start(FollowC());
}
Routine Equipment::FollowC() {
  for (;; co_await endOfFrame()) {
    if (!IsFollowed()) co_return;
    Vec3 point = _followTarget->position() + _followOffset;
    if (!_followPlace) _followPlace = point;
    f32 away = distance(*_followPlace, point);
    f32 step = _followSpeed * f32(Time::delta()) * (_followDistanceMultiply ? away : 1);
    if (away > _followDistance) _followPlace = moveTowards(*_followPlace, point, step);
    object->setPosition(*_followPlace);
    object->setRotation(euler(yawOf(_followUnit->object->rotation() * Vec3{0, 0, 1}) - 180, 0, 0));
  }
}

void Equipment::onEnable() {
  _followPlace.reset();
  BeginFollow();
  SetIllusionEffect();
  CreateEffects();
}
void Equipment::onDisable() {
  PoolManager::Despawn(std::exchange(_illusionEffect, {}).get());
  _isIllusionLoading = false;
  RemoveVisualEffect();
  RemoveEffects();
}

// ---- the switch for all items
EquipmentManager::EquipmentManager() {
  auto begin = [this](i32 = 0) { _isVisualEffect = SettingsManager::GetBool(SettingId::ItemVisualEffect); };
  begin();
  SceneLoader::OnLoadScene().on(this, begin);
  SettingChannel::ItemVisualEffect->OnEventRaised.on(this, UpdateVisualEffect);
}
void EquipmentManager::UpdateVisualEffect(bool value) {
  if (std::exchange(the<EquipmentManager>()._isVisualEffect, value) == value) return;
  for (auto& [index, unit] : ViewportManager::Units()) {
    if (!unit) continue;
    unit->UpdateEquipmentLevelEffect();
    unit->UpdateEquipmentSetLevelEffect();
    for (i32 slot = 0; slot <= EquipmentType::PET; ++slot)
      if (auto* item = unit->GetEquipment(slot)) value ? item->CreateEffects() : item->RemoveEffects();
  }
}

// ---- weapons that open when they are drawn
void EquipmentController::SetUnit(WorldUnit* unit) {
  if (_unit) _unit->OnUpdateSafeZone.off(this);
  _unit = unit;
  if (!unit) return;
  unit->OnUpdateSafeZone.on(this, [this](bool isSafe) { HandleUpdateSafeZone(isSafe); });
  HandleUpdateSafeZone(unit->IsSafe());
}
void EquipmentController::HandleUpdateSafeZone(bool isSafe) {
  play(_animator.get(), isSafe ? "Safe" : "Battle", kUsualAnimationSpeed);
  if (auto& clip = isSafe ? _safeClip : _battleClip; !clip.empty()) AudioManager::PlayClip(clip);
}
void EquipmentController::onDisable() { SetUnit(nullptr); }
