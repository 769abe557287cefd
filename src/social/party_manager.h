// The local player's party as the server describes it.
#pragma once
#include "engine/core/client.h"
#include "engine/core/signal.h"

class InPacket;
struct WorldPlayer;

struct PartyMember {
  static constexpr u8 kNoClass = 255;
  u8 ID = 0;  // slot; 0 leads
  u32 Index = 0xFFFFFFFF;
  std::string Name;
  u8 HP = 0, Mana = 0;         // percent
  bool IsHealthKnown = false;  // the server has told it
  u8 Class = kNoClass;
  u16 World = 0;
  f32 X = 0, Y = 0;
  bool OnQuest = false;
};

class PartyManager : public Thing {  // the<PartyManager>()
 public:
  // The members are up to date before anybody hears of a change.
  Signal<> OnJoinEvent, OnLeaveEvent;
  Signal<u8> OnMemberAddEvent, OnMemberRemoveEvent, OnMemberUpdateEvent;  // slot
  Signal<u8> OnMemberUpdateLocationEvent, OnMemberUpdateOnQuestEvent;

  void Init();
  bool IsParty() const { return _isParty; }
  const std::map<u8, PartyMember>& Members() const { return _members; }
  const PartyMember* GetMember(u8 slot) const;
  const PartyMember* FindMember(u32 unit) const;
  bool IsPartyMember(u32 unit) const { return FindMember(unit); }
  bool IsAllowedToInvite() const;
  bool IsLeader() const;
  static WorldPlayer* FindHelpable(const PartyMember&);  // in sight and alive, with a way there; never the player himself
  WorldPlayer* FindLowestHPMember(u8 percent, f32 range) const;

  static void SendRequest(u32 unit);
  static void SendAnswer(u8 result);  // 1 yes, 0 no

  void HandleRequest(InPacket&);
  void HandleAnswer(InPacket&);
  void HandleMemberRemove(InPacket&);
  void HandleUpdateInfo(InPacket&);
  void HandleUpdate(InPacket&);
  void HandlePosition(InPacket&);
  void HandleLeave();
  void HandleLeaderChange(InPacket&);
  void HandleMove(InPacket&);
  void HandleAssist(InPacket&);
  void HandleSummon(InPacket&);
  void HandleOnQuest(InPacket&);

 private:
  void RemoveMember(u8 slot);
  void UpdateName(u32 unit, const std::string&);
  bool _isParty = false;
  std::map<u8, PartyMember> _members;
};
