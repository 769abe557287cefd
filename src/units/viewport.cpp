#include "assets/asset_manager.h"
#include "assets/scene_loader.h"
#include "character/character_manager.h"
#include "character/user_manager.h"
#include "engine/core/scene.h"
#include "map/mini_map_manager.h"
#include "map/world_data.h"
#include "map/world_manager.h"
#include "net/packet_receiver.h"
#include "units/loot_manager.h"
#include "units/viewport_manager.h"
#include "units/world_creature.h"
#include "units/world_player.h"

ViewportManager::ViewportManager() {
  auto root = [](const char* name, u8 layer) {
    auto* o = new SceneObject(name);
    o->layer = layer;
    the<Scenes>().keep(o);
    return o;
  };
  _unitRoot = root("Units", 10);
  _pets = root("Pets", 12);
  SceneLoader::OnLoadScene().on(this, [](i32 scene) {
    if (scene >= SceneLoader::kLogin && scene <= SceneLoader::kCharacterCreate) RemoveAllUnits(true);
  });
}

// ---- who is there
WorldUnit* ViewportManager::FindUnit(u32 index) {
  auto* unit = valueIn(Units(), index);
  return unit ? unit->get() : nullptr;
}
WorldPlayer* ViewportManager::FindPlayer(u32 index) {
  auto* u = FindUnit(index);
  return u ? u->ToPlayer() : nullptr;
}
WorldCreature* ViewportManager::FindCreature(u32 index) {
  auto* u = FindUnit(index);
  return u ? u->ToCreature() : nullptr;
}
SceneObject* ViewportManager::FindUnitObject(u32 index) {
  auto* u = FindUnit(index);
  return u ? u->object : nullptr;
}
WorldPlayer* ViewportManager::GetPlayerMine() { return self()._me.get(); }
f32 ViewportManager::Loudness(Vec3 at) {
  constexpr f32 kEarshot = 16, kFarthest = 0.15f;  // tiles: about what the camera shows
  auto* me = GetPlayerMine();
  const f32 way = me ? WorldData::Distance2(at, me->Position()) : 0;
  return way > kEarshot ? 0 : mix(1.f, kFarthest, way / kEarshot);
}
void ViewportManager::SetMe(WorldPlayer* p) { self()._me = p; }
SceneObject* ViewportManager::PetRoot() { return self()._pets.get(); }

// ---- coming
WorldUnit* ViewportManager::CreateUnit(sv unitTemplate, u32 index) {
  if (FindUnit(index)) RemoveUnit(index);  // it named somebody else before
  SceneObject* o = AssetManager::LoadTemplate(unitTemplate);
  auto* unit = o ? o->get<WorldUnit>() : nullptr;
  if (!unit) {
    if (o) destroy(o);
    return nullptr;
  }
  o->setParent(self()._unitRoot.get());
  unit->Create(index);
  unit->Init();
  self()._units[index] = unit;
  return unit;
}
WorldPlayer* ViewportManager::CreatePlayer(u32 index) {
  auto* u = CreateUnit("Player", index);
  return u ? u->ToPlayer() : nullptr;
}
WorldCreature* ViewportManager::CreateCreature(u32 index) {
  auto* u = CreateUnit("Monster", index);
  return u ? u->ToCreature() : nullptr;
}
void ViewportManager::HandleAddPlayer(InPacket& p) {
  u32 index = p.GetUInt32();
  auto* player = FindPlayer(index);
  if (!player) player = CreatePlayer(index);
  if (!player) return RemoveUnit(index);
  player->Load(p);
}
void ViewportManager::HandleAddCreature(InPacket& p) {
  u32 index = p.GetUInt32();
  auto* creature = FindCreature(index);
  if (!creature || !creature->IsLive) creature = CreateCreature(index);  // the number of one that has fallen is free
  if (!creature) return RemoveUnit(index);
  creature->Load(p);
}
void ViewportManager::CreateMe() {
  auto& user = the<UserManager>();
  auto* me = FindPlayer(user.Index);
  bool fresh = !me;
  if (fresh) me = CreatePlayer(user.Index);
  if (!me) return;
  self()._me = me;
  me->IsLive = true;
  me->UpdatePosition(user.X, user.Y, user.Direction, ObjectBase::kPlace);
  if (fresh) {
    me->SetClass(the<CharacterManager>().Class);
    me->PKLevel = user.PKLevel;
    me->SetName(user.Name);
    me->IsVisible = true;
  }
  me->SetState(0);  // the bench stays behind
  me->GoOn();
  me->CreateShadow();  // also of one who fell
  if (fresh) me->LoadModel();
  else OutPacket::SendSimple(PacketCode::WORLD_LOADED);
  MiniMapManager::AddUnit(me);
}

// ---- leaving
void ViewportManager::RemoveUnit(u32 index) {
  if (auto* unit = FindUnit(index)) {
    MiniMapManager::RemoveUnit(index);
    destroy(unit->object);
  }
  self()._units.erase(index);
  RemoveTarget(index);
  UpdateVisibleMonsters();
  UpdateVisiblePlayers();
}
void ViewportManager::RemoveAllUnits(bool me) {
  auto all = Units();
  for (auto& [index, unit] : all) {
    if (!me && unit && unit.get() == GetPlayerMine()) continue;
    MiniMapManager::RemoveUnit(index);
    if (unit) destroy(unit->object);
    RemoveTarget(index);
    self()._units.erase(index);
  }
}
void ViewportManager::HandleRemoveObject(InPacket& p) {
  bool isItem = p.GetBool();
  u32 index = p.GetUInt32();
  if (isItem) the<LootManager>().RemoveLoot(index);
  else RemoveUnit(index);
}

// ---- changes of place
void ViewportManager::UpdateIndex(u32 index) {
  auto* me = GetPlayerMine();
  if (!me) return;
  if (FindUnit(me->ID) == me) self()._units.erase(me->ID);
  if (FindUnit(index)) RemoveUnit(index);
  me->ID = index;
  me->InitBuff();  // with the number that is his now: else the picture would stay dark
  self()._units[index] = me;
}
void ViewportManager::UpdateUnitOnWorldChange() {
  for (auto& [index, unit] : Units()) {
    if (!unit) continue;
    if (!unit->IsMove) unit->object->setPosition(WorldManager::GetHeight(unit->Position()));
    unit->UpdateWeaponsOut(true);
    unit->UpdateMountDisplay();
    if (unit->IsLive) unit->SetName(unit->Name);  // who was told of before this map was there: on one nobody has a name
  }
}

PACKETS(Gameplay, {VIEWPORT_REMOVE, ViewportManager::HandleRemoveObject})
PACKETS(Always, {VIEWPORT_PLAYER, ViewportManager::HandleAddPlayer}, {VIEWPORT_CREATURE, ViewportManager::HandleAddCreature})
