#include "units/object_base.h"

#include "assets/asset_bundle_id.h"
#include "assets/asset_loader.h"
#include "character/user_manager.h"
#include "engine/core/clock.h"
#include "map/world_data.h"
#include "map/world_manager.h"
#include "social/party_manager.h"
#include "ui/pool.h"
#include "units/decal_controller.h"
#include "units/name_plate.h"
#include "units/object_collider.h"
#include "units/viewport_manager.h"
#include "units/world_creature.h"
#include "units/world_player.h"

COMPONENT(ObjectBase, Component, _namePool, BodyContainer, Collider)

WorldUnit* ObjectBase::ToUnit() { return dynamic_cast<WorldUnit*>(this); }
WorldPlayer* ObjectBase::ToPlayer() { return dynamic_cast<WorldPlayer*>(this); }
WorldCreature* ObjectBase::ToCreature() { return dynamic_cast<WorldCreature*>(this); }
bool ObjectBase::IsMe() const { return ID != kNobody && ID == the<UserManager>().Index; }

void ObjectBase::Create(u32 id) {
  ID = id;
  IsLive = true;
}
void ObjectBase::OnDestroyObject() {
  stopRoutines();
  RemoveName();
  while (!_proyectors.empty()) UnloadProjector(_proyectors.begin()->first);
}
void ObjectBase::onDestroy() { OnDestroyObject(); }

// ---- place
f32 ObjectBase::Direction() const {
  f32 yaw = yawOf(object->localRotation() * Vec3{0, 0, 1});
  return yaw < 0 ? yaw + 360 : yaw;
}
void ObjectBase::UpdatePosition(f32 x, f32 z, f32 direction, u8 type) {
  if (type < kPlace || type > kWalkTarget || !std::isfinite(x) || !std::isfinite(z)) return;
  Vec3 ground = WorldManager::GetHeight(x, z);
  if (type == kWalkTarget) {
    MovementTarget = ground;
    if (!IsMe()) LookAt(ground.x, ground.z, true);
    return OnTriggerMotionMovement();
  }
  _position = ground;
  if (type == kPlace) {
    _translationRoutine.stop();
    IsTranslated = false;
    object->setPosition(ground);
    MovementTarget = ground;
  } else {
    IsTranslated = true;
    _translationRoutine.stop();
    _translationRoutine = start(SmoothTraslationC());
  }
  SetDirection(direction, type != kPlace);
  TriggerOnChangeCoordinate();
}
Routine ObjectBase::SmoothTraslationC() {
  const Vec3 target = _position;
  constexpr f32 kLeast = 0.01f;  // tiles; parts of less are lost in rounding, and it would never end
  const f32 way = std::max(distance(Position(), target), kLeast);
  while (Position() != target) {
    object->setPosition(moveTowards(Position(), target, f32(Time::delta()) * 5 * way));
    co_await nextFrame();
  }
  IsTranslated = false;
  TriggerOnChangeCoordinate();  // what is shown around it, and whether it is safe, is asked where it has come to
}

void ObjectBase::SetDirection(f32 angle, bool smooth) {
  if (!std::isfinite(angle)) return;
  LootAtDirection = std::fmod(angle, 360.f);
  _rotation = euler(LootAtDirection, 0, 0);
  _rotationRoutine.stop();
  if (smooth) _rotationRoutine = start(SmoothRotationC());
  else object->setLocalRotation(_rotation);
}
void ObjectBase::LookAt(f32 x, f32 z, bool smooth) {
  Vec3 at = Position();
  if (x == at.x && z == at.z) return;  // its own place lies nowhere
  f32 angle = std::atan2(x - at.x, z - at.z) / kDegrees;
  SetDirection(angle < 0 ? angle + 360 : angle, smooth);
}
Routine ObjectBase::SmoothRotationC() {
  constexpr f32 kSpeed = 10, kThere = 0.99999f;
  for (;;) {
    Quat now = object->localRotation();
    f32 same = std::abs(now.x * _rotation.x + now.y * _rotation.y + now.z * _rotation.z + now.w * _rotation.w);
    if (same > kThere) break;
    object->setLocalRotation(slerp(now, _rotation, f32(Time::delta()) * kSpeed));
    co_await nextFrame();
  }
  object->setLocalRotation(_rotation);
}

void ObjectBase::TriggerOnChangeCoordinate() {
  bool safe = IsSafe();
  if (std::exchange(_safeZoneState, i32(safe)) != i32(safe)) OnUpdateSafeZone.raise(safe);
  OnChangeCoordinate();
}
bool ObjectBase::IsSafe() const { return WorldManager::IsSafeZone(Position().x, Position().z); }
bool ObjectBase::IsIn(Vec3 low, Vec3 high) const {
  Vec3 p = Position();
  return p.x >= low.x && p.x <= high.x && p.z >= low.z && p.z <= high.z;
}
bool ObjectBase::IsSameCoordinate(Vec3 p) const {
  return WorldData::Vector3toVector2Floor(Position()) == WorldData::Vector3toVector2Floor(p);
}

// ---- shape
f32 ObjectBase::GetHeight() const { return IsMe() ? 2.5f : Collider ? Collider->GetHeight() : 0; }
f32 ObjectBase::GetColliderRadius() const { return Collider ? Collider->GetRadius() : 1; }
Vec3 ObjectBase::GetColliderBounds() const {
  if (!Collider || !Collider->Collider) return {1, 1, 1};
  Box3 box = Collider->Collider->bounds();
  return (box.max - box.min) * 0.5f;
}
void ObjectBase::SetColliderActive(bool on) {
  if (Collider && !IsMe()) Collider->UpdateCollider(on);
}

// ---- name plate
void ObjectBase::SetName(std::string name) {
  Name = std::move(name);
  if (Type == WorldObjectType::Object || Type == WorldObjectType::Misc || Name.empty() ||
      WorldManager::World() == WorldData::kSinkingRing)
    return RemoveName();
  IsName = true;
  bool fresh = !_name3D;
  if (fresh) {
    _name3D = _namePool ? _namePool->Get<Name3D>(object) : nullptr;
    if (!_name3D) return;
    _name3D->ToFollow = this;
    _name3D->setEnabled(true);
    auto* unit = ToUnit();
    if (unit) _name3D->SetHP(unit->HP);
    SetDisplayHP(unit && (Type == WorldObjectType::Creature || the<PartyManager>().IsPartyMember(ID)));
    _name3D->SetElementalAttribute(unit ? unit->ElementalAttribute() : 0);
  }
  _name3D->SetName(Name);
  UpdateNameColor();
  SetDisplayName(true);
  if (!fresh) return;
  if (auto* player = ToPlayer()) player->SetGuildInfo();
  else _name3D->SetGuild(nullptr);
  _name3D->SetDialog("");
}
void ObjectBase::RemoveName() {
  IsName = false;
  if (!_name3D) return;
  _name3D->Release();
  if (_namePool) _namePool->Add(_name3D->object);
  _name3D = {};
}
void ObjectBase::SetNameColor(u8 count, std::string a, std::string b) {
  _nameColorA = count == 1 || count == 2 ? std::move(a) : "";
  _nameColorB = count == 2 ? std::move(b) : _nameColorA;
}
void ObjectBase::UpdateNameColor() {
  if (_name3D) _name3D->SetNameColor(GetNameColor());
}
void ObjectBase::SetDisplayName(bool on) {
  if (_name3D) _name3D->SetDisplayName(on && ViewportManager::IsKindShown(the<ViewportManager>().NameDisplayStatus, ToPlayer()));
}
void ObjectBase::SetDisplayHP(bool on) {
  if (_name3D) _name3D->SetDisplayHP(on && ViewportManager::IsKindShown(the<ViewportManager>().HPDisplayStatus, ToPlayer()));
}
void ObjectBase::SetCurrentDialog(const std::string& text) {
  if (_name3D && !text.empty()) _name3D->SetDialog(text);
}
void ObjectBase::SetDialogDisplay() {
  if (_name3D) _name3D->SetDialog("");
}

// ---- marks on the ground
EntityProjector* ObjectBase::GetEntityProjector(EntityProjectorId id) { return valueIn(_proyectors, id); }
void ObjectBase::LoadProjector(EntityProjectorId id, Color color) {
  if (!_proyectors.try_emplace(id, EntityProjector{{}, {}, color}).second) return;
  RCManagerAsync::LoadObjectAsset(AssetBundleID::PROJECTORS, "Projectors/", nameOf(id),
                                  {this, [this, id](SceneObject* o, AsyncData*) {
                                     if (o) AttachProjector(id, o);
                                   }});
}
void ObjectBase::AttachProjector(EntityProjectorId id, SceneObject* o) {
  auto* mark = GetEntityProjector(id);
  if (!mark || mark->ProjectorObject) return PoolManager::Despawn(o);  // no longer wanted
  mark->ProjectorObject = o;
  o->setParent(object);
  o->setLocalPosition({});
  o->setLocalRotation({});
  o->setLocalScale(Vec3{1, 1, 1} * (GetColliderRadius() * 3));
  if (id != EntityProjectorId::PvP) return;
  mark->Decal = o->inside<DecalController>(true);
  if (mark->Decal) mark->Decal->SetColor(mark->Color);
}
void ObjectBase::SetProjectorColor(EntityProjectorId id, Color color) {
  auto* mark = id == EntityProjectorId::PvP ? GetEntityProjector(id) : nullptr;
  if (!mark) return;
  mark->Color = color;
  if (mark->Decal) mark->Decal->SetColor(color);
}
void ObjectBase::UnloadProjector(EntityProjectorId id) {
  if (auto mark = _proyectors.extract(id)) PoolManager::Despawn(mark.mapped().ProjectorObject.get());
}
