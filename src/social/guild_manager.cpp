#include "social/guild_manager.h"

#include "data/composite_format.h"
#include "data/my_util.h"
#include "engine/core/lookup.h"
#include "engine/ui/plain_text.h"
#include "net/network_manager.h"
#include "net/packet_receiver.h"
#include "social/channels.h"
#include "social/chat_manager.h"
#include "social/guild_emblem.h"
#include "ui/result_texts.h"
#include "ui/timers.h"
#include "ui/world_events.h"
#include "units/viewport_manager.h"
#include "units/world_player.h"

static constexpr i32 kTitle = 236;

const std::string& GuildRankingType::GetName(u8 rank) {
  constexpr i32 texts[] = {695, 694, 693, 877, 692};
  return LanguageManager::GetText(LanguageFile::Text, rank < std::size(texts) ? texts[rank] : 691);
}

void GuildInfo::Read(InPacket& p) {
  Name = p.GetString();
  auto emblem = p.GetArray(GuildEmblemColor::kCells);
  if (!EmblemTexture) {
    EmblemTexture = GuildEmblemColor::CreateEmblemTexture(emblem);
    EmblemSprite = GuildEmblemColor::CreateEmblemSprite(emblem);
  }
  IsLoaded = true;
}

void GuildManager::Init() {
  the<WorldEvents>().OnChangeMap.on(this, [this](u16) {
    ForgetEnemy();
    Score = EnemyScore = 0;
  });
  auto& link = NetworkManager::Get();
  link.OnConnect.on(this, &GuildManager::HandleConnect);
  link.OnDisconnect.on(this, [this] {  // the answer won't come any more: they are asked for again
    std::erase_if(_guilds, [](auto& g) { return !g.second.IsLoaded; });
  });
}
void GuildManager::HandleConnect() {
  auto* server = ServerData::GetServer(ServerData::Get().CurrentChannel);
  if (server && std::exchange(_group, server->Group) != server->Group) _guilds.clear();
}

// ---- what is known ------------------------------------------------------------------------------------------------
const GuildInfo* GuildManager::GetGuildInfo(u32 id) const { return id ? valueIn(_guilds, id) : nullptr; }
const GuildInfo* GuildManager::GetGuildInfo() const { return GetGuildInfo(ID()); }
bool GuildManager::IsGuild(u32 id) const { return _guilds.contains(id); }
u32 GuildManager::ID() const {
  auto* me = ViewportManager::GetPlayerMine();
  return me ? me->GuildID : 0;
}
u32 GuildManager::AllianceID() const {
  auto* me = ViewportManager::GetPlayerMine();
  return me ? me->GuildAllianceID : 0;
}
bool GuildManager::IsGuildMaster(const WorldPlayer* p) { return p && p->GuildID && p->GuildRanking == GuildRankingType::MASTER; }
bool GuildManager::IsGuildMaster() const { return IsGuildMaster(ViewportManager::GetPlayerMine()); }
bool GuildManager::IsGuildMember() const {
  auto* me = ViewportManager::GetPlayerMine();
  return me && me->GuildID && me->GuildRanking != GuildRankingType::MASTER && me->GuildRanking != GuildRankingType::NONE;
}
void GuildManager::NotifyPlayerGuildIDChanged() {
  kPlayerGuildChange->RaiseEvent();
  for (auto& [index, unit] : ViewportManager::Units())  // who is one of ours now, and who no longer
    if (auto* player = unit ? unit->ToPlayer() : nullptr) player->UpdateGuildColor();
}
void GuildManager::ClearGuild(WorldPlayer& player) {
  player.GuildID = player.GuildAllianceID = 0;
  player.GuildRanking = GuildRankingType::NONE;
  player.GuildAlliance.clear();
  player.SetGuildInfo(nullptr);
  if (player.IsMe()) NotifyPlayerGuildIDChanged();
}

void GuildManager::HandleInfo(InPacket& p) {
  bool removed = p.GetBool();
  u32 id = p.GetUInt32();
  if (removed) {
    ViewportManager::ClearGuildInfo(id);
    _guilds.erase(id);
    return;
  }
  GuildInfo& guild = _guilds[id];
  guild.ID = id;
  guild.Read(p);
  ViewportManager::SetGuildInfo(guild);
}

void GuildManager::HandleViewport(InPacket& p) {
  auto* player = ViewportManager::FindPlayer(p.GetUInt32());
  if (p.GetBool()) {  // has left
    if (player) ClearGuild(*player);
    return;
  }
  u32 id = p.GetUInt32();
  u8 ranking = p.GetUInt8(), relationship = p.GetUInt8();
  std::string alliance = p.GetString();
  u32 allianceId = p.GetUInt32();
  if (player) {
    player->GuildID = id;
    player->GuildRanking = ranking;
    player->Relationship = relationship;
    player->GuildAlliance = std::move(alliance);
    player->GuildAllianceID = allianceId;
    if (player->IsMe()) NotifyPlayerGuildIDChanged();
  }
  if (id && !GetGuildInfo(id)) {
    _guilds[id].ID = id;
    SendGuildInfo(id);  // whoever is in it gets its name with the answer
  }
  if (player) player->SetGuildInfo();
}

// ---- requests, and what comes of them -----------------------------------------------------------------------------
void GuildManager::SendGuildInfo(u32 guild) { OutPacket(PacketCode::GUILD_INFO).AddUInt32(guild).Send(); }
void GuildManager::SendJoinRequest(u32 unit) { OutPacket(PacketCode::GUILD_JOIN).AddUInt32(unit).Send(); }
void GuildManager::SendJoinAnswer(u8 answer) { OutPacket(PacketCode::GUILD_JOIN_ANSWER).AddUInt8(answer).Send(); }
void GuildManager::SendHostileRequest(u32 unit) { OutPacket(PacketCode::GUILD_HOSTILE_REQUEST).AddUInt32(unit).Send(); }
void GuildManager::SendHostileAnswer(u8 answer) { OutPacket(PacketCode::GUILD_HOSTILE_ANSWER).AddUInt8(answer).Send(); }
void GuildManager::SendWarAnswer(u8 answer) { OutPacket(PacketCode::GUILD_WAR_ANSWER).AddUInt8(answer).Send(); }
void GuildManager::SendAllianceJoin(u32 unit) { OutPacket(PacketCode::GUILD_ALLIANCE_JOIN).AddUInt32(unit).Send(); }
void GuildManager::SendAllianceAnswer(u8 answer) { OutPacket(PacketCode::GUILD_ALLIANCE_JOIN_ANSWER).AddUInt8(answer).Send(); }

void GuildManager::HandleRemove(InPacket& p) {
  constexpr ResultText texts[] = {{1, 718}, {2, 731}, {3, 732}, {4, 733}, {5, 734}, {6, 735}};
  ShowResult(p, kTitle, texts);
}
void GuildManager::HandleJoin(InPacket& p) {
  constexpr ResultText texts[] = {{1, 320}, {2, 485},  {6, 741},  {7, 742},  {8, 743},
                                  {9, 744}, {10, 745}, {11, 746}, {12, 747}, {14, 748}};
  ShowResult(p, kTitle, texts);
}
void GuildManager::HandleHostileRequest(InPacket& p) {
  constexpr ResultText texts[] = {{1, 320},  {2, 485},   {6, 1146},  {7, 1147},  {9, 744},  {10, 745},
                                  {11, 746}, {12, 1148}, {13, 1150}, {14, 1607}, {15, 2572}};
  ShowResult(p, kTitle, texts);
}
void GuildManager::HandleWarRequest(InPacket& p) {
  constexpr ResultText texts[] = {{1, 1151}, {2, 320}, {3, 485}, {4, 1146}, {5, 1147},
                                  {6, 744},  {7, 745}, {8, 746}, {9, 1148}, {10, 2444, ResultText::Number},
                                  {11, 2445}};
  ShowResult(p, kTitle, texts);
}
void GuildManager::HandleAllianceJoin(InPacket& p) {
  constexpr ResultText texts[] = {{1, 320},
                                  {2, 485},
                                  {3, 743},
                                  {4, 1594},
                                  {5, 1147},
                                  {6, 1595},
                                  {7, 1596},
                                  {8, 1597},
                                  {9, 1598},
                                  {10, 1599, ResultText::Number},
                                  {11, 1600, ResultText::Number},
                                  {12, 1601},
                                  {13, 1602},
                                  {14, 1603},
                                  {15, 1606}};
  ShowResult(p, kTitle, texts);
}
void GuildManager::HandleAllianceJoinNotify(InPacket& p) {
  the<ChatManager>().AddEventMessage(MyUtil::BuildString(1587, asPlain(p.GetString())));
}
void GuildManager::HandleAllianceRemoveNotify(InPacket&) { the<ChatManager>().AddEventMessage(TextManager::GetText(1586)); }

// ---- guild war ----------------------------------------------------------------------------------------------------
void GuildManager::HandleWarState(InPacket& p) {
  enum : u8 { kBegins };
  constexpr i32 banners[] = {0, 1, 2, 1, 2, 3};  // victory, defeat, and the call to war
  ForgetEnemy();
  u8 state = p.GetUInt8();
  if (state == kBegins) {
    p.GetUInt32();
    EnemyName = p.GetString();
    UpdateWarScore();
  } else if (state < std::size(banners)) {
    kPvPWindowDisplay->RaiseEvent(banners[state]);
  }
}
void GuildManager::ForgetEnemy() {
  EnemyName.clear();
  if (std::exchange(_isScoreShown, false)) UIUpperTimer::UpdateText("");
}
void GuildManager::HandleWarScore(InPacket& p) {
  Score = p.GetInt32();
  EnemyScore = p.GetInt32();
  UpdateWarScore();
}
void GuildManager::UpdateWarScore() {
  auto* guild = GetGuildInfo();
  if (!guild) return;
  _isScoreShown = true;
  UIUpperTimer::UpdateText(formatted("<color=#39e600>{0}</color>: {1}<br><color=#ff3333>{2}</color>: {3}", asPlain(guild->Name),
                                     Score, asPlain(EnemyName), EnemyScore));
}

PACKETS(Gameplay, {GUILD_HOSTILE_REQUEST, to<&GuildManager::HandleHostileRequest>},
        {GUILD_ALLIANCE_JOIN, to<&GuildManager::HandleAllianceJoin>}, {GUILD_WAR_STATE, to<&GuildManager::HandleWarState>},
        {GUILD_WAR_SCORE, to<&GuildManager::HandleWarScore>})
PACKETS(Always, {GUILD_INFO, to<&GuildManager::HandleInfo>}, {GUILD_VIEWPORT, to<&GuildManager::HandleViewport>},
        {GUILD_REMOVE, to<&GuildManager::HandleRemove>}, {GUILD_JOIN, to<&GuildManager::HandleJoin>},
        {GUILD_WAR_REQUEST, to<&GuildManager::HandleWarRequest>},
        {GUILD_ALLIANCE_JOIN_NOTIFY, to<&GuildManager::HandleAllianceJoinNotify>},
        {GUILD_ALLIANCE_REMOVE_NOTIFY, to<&GuildManager::HandleAllianceRemoveNotify>})
