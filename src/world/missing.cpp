// Functions of units that have not been written yet; each goes when its file comes.
#include "world/viewport_manager.h"
#include "world/world_creature.h"
#include "world/world_player.h"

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
void WorldPlayer::UpdateVisualEffect() {}
void WorldPlayer::RemoveVisualEffect() {}
void WorldPlayer::SetFyrl(u16, u8) {}
void WorldPlayer::DestroyFyrl() {}
void ViewportManager::HandleViewportBuffList(InPacket&) {}
void ViewportManager::HandleViewportBuffUpdate(InPacket&) {}
void ViewportManager::HandleEffect(InPacket&) {}
void ViewportManager::OnClickRest(AI_Rest*) {}
