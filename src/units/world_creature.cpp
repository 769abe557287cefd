#include "units/world_creature.h"

#include "assets/asset_loader.h"
#include "combat/attack_manager.h"
#include "data/item_color.h"
#include "data/language.h"
#include "data/my_util.h"
#include "map/mini_map_manager.h"
#include "map/world_manager.h"
#include "net/packet.h"
#include "units/animation_tables.h"
#include "units/creature_traits.h"
#include "units/model_nodes.h"
#include "units/monster_manager.h"
#include "units/npc_manager.h"
#include "units/object_collider.h"
#include "units/small_parts.h"
#include "units/viewport_manager.h"

COMPONENT(WorldCreature, WorldUnit)

namespace {
constexpr i32 kPeopleInterrupt = 276;
constexpr Color kNpcName{1, 0.8f, 0.102f, 1};

WorldCreature::MonsterCollider readCollider(u8 shape, InPacket& p) {
  WorldCreature::MonsterCollider c{shape, 0, {p.GetFloat(), p.GetFloat(), p.GetFloat()}, {}};
  if (shape == WorldObjectCollider::kCapsule) c.Direction = p.GetInt32();
  if (shape <= WorldObjectCollider::kBox) c.Size.x = p.GetFloat();
  if (shape == WorldObjectCollider::kCapsule || shape == WorldObjectCollider::kBox) c.Size.y = p.GetFloat();
  if (shape == WorldObjectCollider::kBox) c.Size.z = p.GetFloat();
  return c;
}
}  // namespace

u16 WorldCreature::ModelId() const { return MonsterManager::GetModel(_creatureId); }

void WorldCreature::Init() {
  WorldUnit::Init();
  IsSummoned = _isStatic = false;
  _masterIndex = kNobody;
  Type = WorldObjectType::Creature;
  the<LanguageManager>().OnChangeLanguage.on(this, &WorldCreature::HandleChangeLanguage);
}
void WorldCreature::OnDestroyObject() {
  SetStatic(false, 0, 0);
  _dieRoutine.stop();
  PoolManager::Despawn(_eliteEffect.get());
  for (auto& node : _effectNodes) destroy(node.get());
  _effectNodes.clear();
  the<LanguageManager>().OnChangeLanguage.off(this);
  WorldUnit::OnDestroyObject();
}

void WorldCreature::Load(InPacket& p) {
  f32 x = p.GetFloat(), z = p.GetFloat(), direction = p.GetFloat();
  UpdateHP(p.GetUInt8());
  Level = p.GetInt16();
  _scale = p.GetFloat();
  if (!(std::abs(_scale) <= 100)) _scale = 1;  // also what is no number
  if (BodyContainer) BodyContainer->setLocalScale({_scale, _scale, _scale});
  bool isStatic = p.GetUInt8() & 1;
  if (const u16 before = std::exchange(_creatureId, p.GetUInt16()); before != _creatureId) {  // it is another one now
    _equipmentData.clear();
    UnloadAttachment(EquipmentModel);
    InitBuff();
    UpdateElementalAttribute(0);
  }
  u8 kind = p.GetUInt8();
  Type = kind == 4 ? WorldObjectType::NPC : kind == 8 || kind == 128 ? WorldObjectType::Misc : WorldObjectType::Creature;
  IsSummoned = p.GetBool();
  _masterIndex = IsSummoned ? p.GetUInt32() : kNobody;
  _masterName = IsSummoned ? p.GetString() : "";
  _elite = p.GetBool();
  SetMovementSpeed(p.GetFloat());
  u8 shape = p.GetUInt8();
  monster_collider = readCollider(shape, p);
  if (shape == 255) monster_collider.reset();
  GroupType = p.GetUInt8();
  MonsterClassType = p.GetUInt8();

  UpdatePosition(x, z, direction, kPlace);
  SetStatic(isStatic || Type == WorldObjectType::NPC, x, z);
  BuildName();
  _itemScale = _scale * MonsterManager::GetScale(_creatureId);
  CreateShadow();
  MiniMapManager::AddUnit(this);

  const CreatureTraits& traits = CreatureTraitsOf(ModelId());
  _lift = traits.lift;
  _usingPlayerSkeleton = traits.body != CreatureTraits::Own;
  SetClass(u8(traits.clothes << 4));
  SetBodyModel(traits.body == CreatureTraits::Dressed ? kNone : ModelId());
  SetVisibleStatus(IsVisible || ViewportManager::GetPercentOfActiveMonsters() < the<ViewportManager>().MonsterSoulDisplay);
  CreateEliteEffect();
  SetMoving(false);
  GoOn();
}

WorldCreature* WorldCreature::FindOtherOn(const BlockedTile& tile) const {
  for (auto& [index, unit] : ViewportManager::Units()) {
    auto* other = unit && unit.get() != this ? unit->ToCreature() : nullptr;
    if (other && other->_isStatic && !other->_blockedTile && other->IsSameCoordinate({tile.x, 0, tile.z})) return other;
  }
  return nullptr;
}
void WorldCreature::SetStatic(bool on, f32 x, f32 z) {
  if (_blockedTile && _blockedTile->map == WorldManager::World()) {
    if (auto* other = FindOtherOn(*_blockedTile)) other->_blockedTile = _blockedTile;
    else WorldManager::UpdateAttribute(_blockedTile->x, _blockedTile->z, TileType::NotWalk, false);
  }
  _blockedTile.reset();
  _isStatic = on;
  if (!on || WorldManager::GetAttribute(x, z) & TileType::NotWalk) return;  // the map's own walls stay when somebody leaves
  _blockedTile = {WorldManager::World(), x, z};
  WorldManager::UpdateAttribute(x, z, TileType::NotWalk, true);
}

void WorldCreature::HandleChangeLanguage() { BuildName(); }
void WorldCreature::BuildName() {
  std::string name = LanguageManager::GetText(LanguageFile::Monster, _creatureId);
  if (IsSummoned && !_masterName.empty()) name = MyUtil::BuildString(997, name, _masterName);
  if (_elite) name = str("(", TextManager::GetText(1748), ") ", name);
  SetName(std::move(name));
}
std::pair<Color, Color> WorldCreature::GetNameColor() const {
  Color c = Type == WorldObjectType::NPC ? kNpcName : GroupType == 255 ? Color() : ItemColorType::GetColor(GroupType);
  return {c, c};
}

// ---- what belongs to the model ------------------------------------------------------------------------------------
void WorldCreature::OnModelLoaded() {
  _objectDestroy = _bodyModel && _bodyModel->Model ? _bodyModel->Model->inside<OnObjectDestroy>(true) : nullptr;
  CreateEffect();
  CreateCollider();
  MonsterManager::BuildEquipment(this);
  SetColliderActive(Type != WorldObjectType::Misc);
  PlayLastAnimation();
  if (Type == WorldObjectType::NPC && _skeleton) _skeleton->object->getOrAdd<NpcIdle>()->IdleCount = 3;
}

void WorldCreature::CreateCollider() {
  if (!Collider) return;
  if (Type == WorldObjectType::Misc || !monster_collider) return Collider->UpdateCollider(false);
  Collider->SetShape(monster_collider->Type, monster_collider->Center, monster_collider->Size, monster_collider->Direction);
}

void WorldCreature::CreateEffect() {
  if (!RootBone || !_animator || (_effectsOn == _animator && _effectsLife.holds())) return;
  for (auto& node : _effectNodes) destroy(node.get());  // what followed them goes home
  _effectNodes.clear();
  _effectsOn = _animator;
  _effectsLife = SpawnMark(_animator->object);
  for (auto* row : MonsterManager::GetEffects(_creatureId, ModelId()))
    for (auto* node : AnchorsAt(*_animator, row->Node, row->ApplyOnChild)) {
      _effectNodes.push_back(node);
      auto place = std::make_shared<AsyncData>();
      place->Unit = this;
      place->Parent = node;
      place->Follow = true;
      RCManagerAsync::LoadObjectAsset("effect_monster", "EffectMonster/", row->Effect, {this, [](SceneObject*, AsyncData*) {}},
                                      place);
    }
}

void WorldCreature::CreateEliteEffect() {
  if (!_elite) PoolManager::Despawn(std::exchange(_eliteEffect, {}).get());
  if (!_elite || _eliteEffect) return;
  auto loaded = [this](SceneObject* effect, AsyncData*) {
    if (!effect) return;
    if (!_elite || _eliteEffect) return PoolManager::Despawn(effect);
    _eliteEffect = effect;
    effect->setParent(object);
    effect->setLocalPosition({});
  };
  RCManagerAsync::LoadObjectAsset("effect", "Effect/", "Elite", {this, loaded});
}

bool WorldCreature::IsShadow() const {
  if (Type == WorldObjectType::Misc || CreatureTraitsOf(ModelId()).Is(CreatureTraits::NoShadow)) return false;
  return ViewportManager::IsKindShown(the<ViewportManager>().CurrentShadowStatus, false);
}
bool WorldCreature::IsAlwaysFlying() const { return CreatureTraitsOf(ModelId()).Is(CreatureTraits::Flies); }

// ---- what it does -------------------------------------------------------------------------------------------------
void WorldCreature::Attack(u32 target, u8 type, u16 skill, f32, f32, f32 direction, i32 data) {
  if (!IsLive) return;
  FaceTarget(target, direction, true);
  if (_usingPlayerSkeleton) {
    CurrentAttack = skill;
    PlayAnimation(AttackManager::GetAttackAnimation(this, skill, data != 0), false);
  } else if (type <= 2) {
    PlayAnimation(type == 2 ? CreatureAction::SpecialAttack + skill
                  : type    ? CreatureAction::Attack02
                            : CreatureAction::Attack01,
                  false);
  }
  CurrentAttackAction = CurrentAction;
  PlayAttackSound(type, skill);
}
void WorldCreature::PlayInterrupt() {
  if (!IsLive || IsStun()) return;
  PlayAnimation(_usingPlayerSkeleton ? kPeopleInterrupt : CreatureAction::Interrupt, false);
  PlayInterruptSound();
}

void WorldCreature::PlayIdleSound() {
  bool varies = !_usingPlayerSkeleton && (CurrentAction == 1 || CurrentAction == 2);
  MonsterManager::PlayIdleSound(ModelId(), varies ? CurrentAction : 0, ViewportManager::Loudness(Position()));
}
void WorldCreature::PlayAttackSound(u8 type, u16 number) {
  if (type == 2) MonsterManager::PlaySpecialAttackSound(ModelId(), number, ViewportManager::Loudness(Position()));
  else MonsterManager::PlayAttackSound(ModelId(), type, ViewportManager::Loudness(Position()));
}
void WorldCreature::PlayDieSound() { MonsterManager::PlayDieSound(ModelId(), ViewportManager::Loudness(Position())); }
void WorldCreature::PlayInterruptSound() { MonsterManager::PlayInterruptSound(ModelId(), ViewportManager::Loudness(Position())); }
void WorldCreature::OnChangeCoordinate() { MonsterManager::PlayMoveSound(ModelId(), ViewportManager::Loudness(Position())); }

void WorldCreature::UpdateDie() {
  if (!_dieRoutine.running()) _dieRoutine = start(UpdateDieC());
}
Routine WorldCreature::UpdateDieC() {
  co_await nextFixedStep();
  while (IsPlayingDeathAnimation()) co_await nextFrame();
  co_await unscaledSeconds(1);
  ViewportManager::RemoveUnit(ID);
}
