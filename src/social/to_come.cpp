// Bodies that have not been written yet. Whoever writes one takes it out here; the last one takes the file away.
#include "social/chat_manager.h"
#include "social/guild_manager.h"
#include "social/party_manager.h"

const PartyMember* PartyManager::GetMember(u8) const { return nullptr; }
const PartyMember* PartyManager::FindMember(u32) const { return nullptr; }
bool PartyManager::IsAllowedToInvite() const { return false; }
bool PartyManager::IsLeader() const { return false; }
WorldPlayer* PartyManager::FindLowestHPMember(u8, f32) const { return nullptr; }
void PartyManager::SendRequest(u32) {}
void PartyManager::SendAnswer(u8) {}

void ChatManager::AddMessage(u8, std::string, std::string, Color) {}
void ChatManager::AddEventMessage(const std::string&, Color) {}
void ChatManager::SendMessage(u8, const std::string&, std::string) {}

const GuildInfo* GuildManager::GetGuildInfo(u32) const { return nullptr; }
const GuildInfo* GuildManager::GetGuildInfo() const { return nullptr; }
u32 GuildManager::ID() const { return 0; }
u32 GuildManager::AllianceID() const { return 0; }
bool GuildManager::IsGuildMaster() const { return false; }
bool GuildManager::IsGuildMaster(const WorldPlayer*) { return false; }
bool GuildManager::IsGuildMember() const { return false; }
void GuildManager::SendJoinRequest(u32) {}
void GuildManager::SendJoinAnswer(u8) {}
void GuildManager::SendHostileRequest(u32) {}
void GuildManager::SendHostileAnswer(u8) {}
void GuildManager::SendWarAnswer(u8) {}
void GuildManager::SendAllianceJoin(u32) {}
void GuildManager::SendAllianceAnswer(u8) {}
