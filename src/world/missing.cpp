// Functions of units that have not been written yet; each goes when its file comes.
#include "world/viewport_manager.h"
#include "world/world_creature.h"
#include "world/world_player.h"

WorldUnit* ObjectBase::ToUnit() { return {}; }
WorldPlayer* ObjectBase::ToPlayer() { return {}; }
WorldCreature* ObjectBase::ToCreature() { return {}; }
bool ObjectBase::IsMe() const { return {}; }
f32 ObjectBase::Direction() const { return {}; }
void ObjectBase::Create(u32) {}
void ObjectBase::OnDestroyObject() {}
void ObjectBase::onDestroy() {}
void ObjectBase::UpdatePosition(f32, f32, f32, u8) {}
void ObjectBase::SetDirection(f32, bool) {}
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
void WorldUnit::PlayAnimation(i32, bool) {}
void WorldUnit::PlayLastAnimation() {}
void WorldUnit::PlayIdle() {}
void WorldUnit::PlayWalk() {}
void WorldUnit::PlayDie() {}
void WorldUnit::StopAnimation() {}
i32 WorldUnit::GetIdleAnimtion() { return {}; }
i32 WorldUnit::GetWalkAnimation() { return {}; }
f32 WorldUnit::GetAnimationSpeed() { return {}; }
void WorldUnit::UpdateAnimationState() {}
bool WorldUnit::IsStateHash(i32) const { return {}; }
bool WorldUnit::IsAnimationFinished(i32) const { return {}; }
bool WorldUnit::IsPlayingDeathAnimation() const { return {}; }
bool WorldUnit::IsPreviousAnimation() const { return {}; }
f32 WorldUnit::GetAnimationTime() const { return {}; }
void WorldUnit::StartAttack(u16) {}
void WorldUnit::EndAttack() {}
bool WorldUnit::IsMaleOrFemale() const { return {}; }
void WorldUnit::SetClass(u8) {}
void WorldUnit::SetBodyModel(u16) {}
void WorldUnit::LoadModel() {}
void WorldUnit::LoadClassModel() {}
void WorldUnit::LoadClassModel(i32) {}
bool WorldUnit::CanLoadClassModel(i32) { return {}; }
void WorldUnit::UnloadSkeleton() {}
void WorldUnit::UnloadBodyModel() {}
void WorldUnit::UnloadAttachments() {}
void WorldUnit::UnloadAttachment(AttachmentType) {}
void WorldUnit::UnloadAttachment(AttachmentType, i32) {}
void WorldUnit::AddAttachment(AttachmentType, i32, AttachmentData) {}
WorldUnit::AttachmentData* WorldUnit::GetAttachment(AttachmentType, i32) { return {}; }
void WorldUnit::DisplayBodyModel(bool) {}
void WorldUnit::DisplayAttachment(bool) {}
void WorldUnit::DisplayAttachment(AttachmentType, i32, bool) {}
void WorldUnit::CreateShadow() {}
void WorldUnit::CreateEquipment(const EquipmentData&, bool) {}
void WorldUnit::RemoveEquipment() {}
void WorldUnit::RemoveEquipment(u8) {}
void WorldUnit::BuildEquipment() {}
void WorldUnit::BuildEquipment(i32) {}
void WorldUnit::DestroyEquipment() {}
Equipment* WorldUnit::GetEquipment(i32) { return {}; }
const EquipmentData* WorldUnit::GetEquipmentData(i32) const { return {}; }
u16 WorldUnit::GetEquipmentID(i32) const { return {}; }
u8 WorldUnit::GetEquipmentLevel(i32) const { return {}; }
u8 WorldUnit::GetEquipmentType(i32) const { return {}; }
bool WorldUnit::IsTwoHandWeapon(i32) const { return {}; }
bool WorldUnit::AreWeaponsOut() const { return {}; }
void WorldUnit::UpdateWeaponsOut(bool) {}
void WorldUnit::PlayEquipmentAnimation(i32, f32) {}
std::string WorldUnit::GetArrowType() const { return {}; }
u8 WorldUnit::GetBookLevel() const { return {}; }
i32 WorldUnit::GetMovementSound() { return {}; }
void WorldUnit::UpdateEquipmentLevelEffect() {}
void WorldUnit::UpdateEquipmentLevelEffect(i32) {}
void WorldUnit::UpdateEquipmentSetLevelEffect() {}
void WorldUnit::SetFullAncientSet(bool) {}
void WorldUnit::UpdateElementalAttribute(u8) {}
void WorldUnit::UpdateBodyElementalMaterial() {}
void WorldUnit::SetMountId(u16) {}
u16 WorldUnit::GetMountId() const { return {}; }
i32 WorldUnit::GetMountType() const { return {}; }
bool WorldUnit::IsMount() const { return {}; }
void WorldUnit::LoadMount() {}
void WorldUnit::UnloadMount() {}
void WorldUnit::DisplayMount(bool) {}
void WorldUnit::PlayMount(i32) {}
void WorldUnit::UpdatePositionByMount() {}
void WorldUnit::AddBuff(u16, bool) {}
void WorldUnit::RemoveBuff(u16) {}
void WorldUnit::InitBuff() {}
void WorldUnit::PlayEffect(u16) {}
void WorldUnit::SkillEffect(u32, u16, bool) {}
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
i32 WorldPlayer::ApplyAnimation(i32) { return {}; }
void WorldPlayer::PlayDieSound() {}
void WorldPlayer::PlayInterruptSound() {}
void WorldPlayer::Attack(u32, u8, u16, f32, f32, f32, i32) {}
void WorldPlayer::StartAttack(u16) {}
void WorldPlayer::UpdateVisualEffect() {}
void WorldPlayer::RemoveVisualEffect() {}
void WorldPlayer::SetFyrl(u16, u8) {}
void WorldPlayer::DestroyFyrl() {}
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
void ViewportManager::HandleViewportBuffList(InPacket&) {}
void ViewportManager::HandleViewportBuffUpdate(InPacket&) {}
void ViewportManager::HandleEffect(InPacket&) {}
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
WorldPlayer* ViewportManager::GetPlayerMine() { return {}; }
void ViewportManager::SetMe(WorldPlayer*) {}
SceneObject* ViewportManager::PetRoot() { return {}; }
#include "assets/asset_manager.h"
COMPONENT(WorldPlayer, WorldUnit)
COMPONENT(PlayerFigure, Component, classNumber, items)
WorldPlayer* WorldPlayer::CreatePreview(u8 classByte, const std::vector<EquipmentData>& equipment, SceneObject* parent) {
  SceneObject* made = AssetManager::LoadTemplate("Player");
  auto* player = made ? made->get<WorldPlayer>() : nullptr;
  if (!player) return made ? destroy(made), nullptr : nullptr;
  if (parent) made->setParent(parent);
  player->IsPreview = player->IsVisible = player->IsLive = true;
  player->SetClass(classByte);
  for (auto& item : equipment)
    if (item.Slot != EquipmentType::PET) player->CreateEquipment(item);
  player->LoadModel();
  player->SetDirection(180, false);
  player->PlayIdle();
  made->setActive(false);
  return player;
}
void PlayerFigure::onCreate() {
  std::vector<EquipmentData> worn;
  for (size_t i = 0; i + 1 < items.size(); i += 2) worn.push_back({u8(items[i]), u16(items[i + 1])});
  auto* player = WorldPlayer::CreatePreview(u8(classNumber << 4), worn, object);
  if (!player) return;
  player->SetDirection(0, false);  // as this object looks
  player->object->setActive(true);
}
