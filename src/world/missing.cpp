// Functions of units that have not been written yet; each goes when its file comes.
#include "world/viewport_manager.h"
#include "world/world_creature.h"
#include "world/world_player.h"

WorldUnit* ObjectBase::ToUnit() { return {}; }
WorldPlayer* ObjectBase::ToPlayer() { return dynamic_cast<WorldPlayer*>(this); }
WorldCreature* ObjectBase::ToCreature() { return {}; }
bool ObjectBase::IsMe() const { return this == ViewportManager::GetPlayerMine(); }
f32 ObjectBase::Direction() const { return {}; }
void ObjectBase::Create(u32) {}
void ObjectBase::OnDestroyObject() {}
void ObjectBase::onDestroy() {}
void ObjectBase::UpdatePosition(f32, f32, f32, u8) {}
void ObjectBase::SetDirection(f32 angle, bool) { object->setLocalRotation(euler(angle, 0, 0)); }
void ObjectBase::LookAt(f32, f32, bool) {}
void ObjectBase::TriggerOnChangeCoordinate() {}
bool ObjectBase::IsSafe() const { return {}; }
bool ObjectBase::IsIn(Vec3, Vec3) const { return {}; }
bool ObjectBase::IsSameCoordinate(Vec3) const { return {}; }
f32 ObjectBase::GetHeight() const { return {}; }
f32 ObjectBase::GetColliderRadius() const { return {}; }
Vec3 ObjectBase::GetColliderBounds() const { return {}; }
void ObjectBase::SetColliderActive(bool) {}
void ObjectBase::SetName(std::string) {}
void ObjectBase::RemoveName() {}
void ObjectBase::SetNameColor(u8, std::string, std::string) {}
void ObjectBase::UpdateNameColor() {}
void ObjectBase::SetDisplayName(bool) {}
void ObjectBase::SetDisplayHP(bool) {}
void ObjectBase::SetCurrentDialog(const std::string&) {}
void ObjectBase::SetDialogDisplay() {}
EntityProjector* ObjectBase::GetEntityProjector(EntityProjectorId) { return {}; }
void ObjectBase::LoadProjector(EntityProjectorId, Color) {}
void ObjectBase::SetProjectorColor(EntityProjectorId, Color) {}
void ObjectBase::UnloadProjector(EntityProjectorId) {}
Routine ObjectBase::SmoothTraslationC() { co_return; }
Routine ObjectBase::SmoothRotationC() { co_return; }
void ObjectBase::AttachProjector(EntityProjectorId, SceneObject*) {}
void WorldUnit::Init() {}
void WorldUnit::OnDestroyObject() {}
void WorldUnit::onEnable() {}
void WorldUnit::onDisable() {}
void WorldUnit::onFrame() {}
void WorldUnit::OnTriggerMotionMovement() {}
void WorldUnit::Die() {}
void WorldUnit::UpdateHP(u8) {}
void WorldUnit::SetVisibleStatus(bool) {}
void WorldUnit::SetSoulStatus(bool) {}
void WorldUnit::BeginTeleport() {}
void WorldUnit::EndTeleport() {}
bool WorldUnit::IsSlowDownMotion() const { return {}; }
bool WorldUnit::IsFlying() const { return {}; }
bool WorldUnit::IsSwiming() const { return {}; }
void WorldPlayer::Init() {}
void WorldPlayer::OnDestroyObject() {}
void WorldPlayer::Load(InPacket&) {}
void WorldPlayer::SetPKLevel(u8) {}
std::pair<Color, Color> WorldPlayer::GetNameColor() const { return {}; }
void WorldPlayer::SetGuildInfo() {}
void WorldPlayer::SetGuildInfo(const GuildInfo*) {}
void WorldPlayer::SetTeam(Color, const std::string&, std::span<const u8>) {}
void WorldPlayer::SetPVPMark(bool) {}
void WorldPlayer::SetPVPMarkColor(Color) {}
bool WorldPlayer::IsShadow() const { return {}; }
void WorldPlayer::PlayWalk() {}
void WorldPlayer::PlayInterrupt() {}
i32 WorldPlayer::ApplyAnimation(i32 animation) { return animation; }
void WorldPlayer::PlayDieSound() {}
void WorldPlayer::PlayInterruptSound() {}
void WorldPlayer::Attack(u32, u8, u16, f32, f32, f32, i32) {}
void WorldPlayer::StartAttack(u16) {}
WorldUnit* ViewportManager::FindUnit(u32) { return {}; }
WorldPlayer* ViewportManager::FindPlayer(u32) { return {}; }
WorldCreature* ViewportManager::FindCreature(u32) { return {}; }
SceneObject* ViewportManager::FindUnitObject(u32) { return {}; }
WorldUnit* ViewportManager::CreateUnit(sv, u32) { return {}; }
WorldPlayer* ViewportManager::CreatePlayer(u32) { return {}; }
WorldCreature* ViewportManager::CreateCreature(u32) { return {}; }
void ViewportManager::CreateMe() {}
void ViewportManager::RemoveUnit(u32) {}
void ViewportManager::RemoveAllUnits(bool) {}
void ViewportManager::UpdateIndex(u32) {}
void ViewportManager::UpdateUnitOnWorldChange() {}
void ViewportManager::HandleAddPlayer(InPacket&) {}
void ViewportManager::HandleAddCreature(InPacket&) {}
void ViewportManager::HandleRemoveObject(InPacket&) {}
void ViewportManager::HandleObjectWalk(InPacket&) {}
void ViewportManager::HandleObjectPosition(InPacket&) {}
void ViewportManager::HandleObjectAction(InPacket&) {}
void ViewportManager::HandleObjectDie(InPacket&) {}
void ViewportManager::HandlePK(InPacket&) {}
void ViewportManager::HandleSkin(InPacket&) {}
void ViewportManager::HandleElementalAttribute(InPacket&) {}
void ViewportManager::HandleMovementSpeedViewport(InPacket&) {}
void ViewportManager::HandleTournamentTeamViewport(InPacket&) {}
void ViewportManager::HandleLoadChunk(i32, i32, i32, i32) {}
void ViewportManager::SendAction(u16, f32, u32) {}
void ViewportManager::SetGuildInfo(const GuildInfo&) {}
void ViewportManager::ClearGuildInfo(u32) {}
void ViewportManager::SetTarget(u32) {}
void ViewportManager::RemoveTarget(u32) {}
void ViewportManager::ClickOnTarget(ObjectBase*) {}
void ViewportManager::NpcTalk(u32) {}
void ViewportManager::OnClickRest(AI_Rest*) {}
WorldUnit* ViewportManager::GetNearestTarget(u16) { return {}; }
WorldUnit* ViewportManager::GetLowestHPTarget(u16) { return {}; }
void ViewportManager::GetMonstersNearMe(i32&, i32&) {}
void ViewportManager::ShakeCamera() {}
void ViewportManager::BeatCamera(bool, bool) {}
void ViewportManager::UpdateShadowStatus(i32) {}
void ViewportManager::UpdateDialogStatus(bool) {}
void ViewportManager::UpdateDieAnimationStatus(i32) {}
void ViewportManager::UpdateNameDisplayStatus(i32) {}
void ViewportManager::UpdateHPDisplayStatus(i32) {}
void ViewportManager::UpdatePlayerSoulDisplay(i32) {}
void ViewportManager::UpdateMonsterSoulDisplay(i32) {}
void ViewportManager::HandleFyrlDisplay(i32) {}
void ViewportManager::HandleEquipmentDisplay(i32) {}
void ViewportManager::HandleMountDisplay(i32) {}
i32 ViewportManager::GetPercentOfActivePlayers() { return {}; }
i32 ViewportManager::GetPercentOfActiveMonsters() { return {}; }
void ViewportManager::UpdateVisiblePlayers() {}
void ViewportManager::UpdateVisibleMonsters() {}
ViewportManager::ViewportManager() {}
WorldPlayer* ViewportManager::GetPlayerMine() { return self()._me.get(); }
void ViewportManager::SetMe(WorldPlayer* me) { self()._me = me; }
SceneObject* ViewportManager::PetRoot() { return {}; }
COMPONENT(WorldPlayer, WorldUnit)
