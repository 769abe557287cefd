// Every guild that the client has heard of, the guild of the local player, and its war.
#pragma once
#include "engine/core/client.h"
#include "net/server_data.h"
#include "social/guild_info.h"

class InPacket;
struct WorldPlayer;

struct GuildRankingType {
  enum : u8 { MASTER, ASSISTANT, BATTLE_MASTER, RANGED, NORMAL, NONE = 255 };
  static const std::string& GetName(u8 rank);
};

class GuildManager : public Thing {  // the<GuildManager>()
 public:
  std::string EnemyName;  // in a guild war; empty: there is none
  i32 Score = 0, EnemyScore = 0;
  i32 NameLenghtMin = 0, NameLenghtMax = 0;

  void Init();
  const GuildInfo* GetGuildInfo(u32 id) const;
  const GuildInfo* GetGuildInfo() const;  // of the local player
  bool IsGuild(u32 id) const;
  u32 ID() const;
  u32 AllianceID() const;
  bool IsInGuild() const { return ID() != 0; }
  bool IsGuildMaster() const;  // the local player is
  static bool IsGuildMaster(const WorldPlayer*);
  bool IsGuildMember() const;  // but not its master
  void NotifyPlayerGuildIDChanged();
  void ClearGuild(WorldPlayer&);  // has left it, and its alliance
  void UpdateWarScore();

  static void SendGuildInfo(u32 guild);
  static void SendJoinRequest(u32 unit);  // answers: 1 yes, 0 no
  static void SendJoinAnswer(u8);
  static void SendHostileRequest(u32 unit);
  static void SendHostileAnswer(u8);
  static void SendWarAnswer(u8);
  static void SendAllianceJoin(u32 unit);
  static void SendAllianceAnswer(u8);

  void HandleInfo(InPacket&);
  void HandleViewport(InPacket&);
  void HandleRemove(InPacket&);
  void HandleJoin(InPacket&);
  void HandleHostileRequest(InPacket&);
  void HandleWarRequest(InPacket&);
  void HandleWarState(InPacket&);
  void HandleWarScore(InPacket&);
  void HandleAllianceJoin(InPacket&);
  void HandleAllianceJoinNotify(InPacket&);
  void HandleAllianceRemoveNotify(InPacket&);

 private:
  void HandleConnect();
  void ForgetEnemy();
  std::map<u32, GuildInfo> _guilds;  // of one server: another group of channels has others with the same numbers
  u32 _group = ServerData::kNone;
  bool _isScoreShown = false;  // of a war: it may go on after a change of map, which forgets the enemy
};
