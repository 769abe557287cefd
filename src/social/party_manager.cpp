#include "social/party_manager.h"

#include "assets/scene_loader.h"
#include "character/user_manager.h"
#include "combat/auto_attack.h"
#include "combat/battle_rules.h"
#include "data/my_util.h"
#include "engine/core/lookup.h"
#include "engine/ui/plain_text.h"
#include "map/world_data.h"
#include "map/world_manager.h"
#include "net/network_manager.h"
#include "net/packet_receiver.h"
#include "ui/popup.h"
#include "ui/result_texts.h"
#include "ui/world_events.h"
#include "units/viewport_manager.h"
#include "units/world_player.h"

static constexpr i32 kTitle = 213, kNotNow = 320;

static void displayHP(const PartyMember& m, bool on) {
  if (auto* unit = ViewportManager::FindUnit(m.Index)) unit->SetDisplayHP(on);
}

void PartyManager::Init() {
  SceneLoader::OnLoadScene().on(this, [this](i32) { HandleLeave(); });
  NetworkManager::Get().OnDisconnect.on(this, &PartyManager::HandleLeave);
  the<UserManager>().OnUpdateName.on(this, &PartyManager::UpdateName);
}

// ---- who is in it -------------------------------------------------------------------------------------------------
const PartyMember* PartyManager::GetMember(u8 slot) const { return valueIn(_members, slot); }
const PartyMember* PartyManager::FindMember(u32 unit) const {
  for (auto& [slot, m] : _members)
    if (m.Index == unit) return &m;
  return nullptr;
}
bool PartyManager::IsAllowedToInvite() const {
  auto* me = FindMember(the<UserManager>().Index);
  return !_isParty || !me || me->ID == 0;
}
bool PartyManager::IsLeader() const {
  auto* me = FindMember(the<UserManager>().Index);
  return _isParty && me && me->ID == 0;
}
WorldPlayer* PartyManager::FindHelpable(const PartyMember& m) {
  auto* me = ViewportManager::GetPlayerMine();
  auto* player = me && m.Index != me->ID ? ViewportManager::FindPlayer(m.Index) : nullptr;
  if (!player || !player->IsLive || the<AutoAttack>().IsPassedOver(m.Index)) return nullptr;
  const bool isOpen = !WorldManager::IsWall(me, player) && !(player->IsSafe() && BattleRules::HasPeace());
  return isOpen ? player : nullptr;
}
WorldPlayer* PartyManager::FindLowestHPMember(u8 percent, f32 range) const {
  auto* me = ViewportManager::GetPlayerMine();
  WorldPlayer* lowest = nullptr;
  for (auto& [slot, m] : _members) {
    auto* player = m.IsHealthKnown && m.HP <= percent ? FindHelpable(m) : nullptr;
    if (!player || WorldData::DistanceFloor(me->Position(), player->Position()) > range) continue;
    lowest = player;
    percent = m.HP;
  }
  return lowest;
}

void PartyManager::HandleUpdateInfo(InPacket& p) {
  auto listed = p.GetList(p.GetUInt8(), [](InPacket& in) {
    PartyMember m;
    m.ID = in.GetUInt8();
    m.Index = in.GetUInt32();
    m.Name = in.GetString();
    m.Class = in.GetUInt8();
    return m;
  });
  auto before = std::exchange(_members, {});
  for (auto& m : listed) {  // what is known of somebody moves with him from slot to slot
    auto known = std::ranges::find(before, m.Name, [](auto& old) -> auto& { return old.second.Name; });
    auto& mine = _members[m.ID] = known == before.end() ? PartyMember() : known->second;
    mine.ID = m.ID, mine.Index = m.Index, mine.Name = m.Name, mine.Class = m.Class;
  }
  for (auto& [slot, m] : before)
    if (!IsPartyMember(m.Index)) displayHP(m, false);
  _isParty = true;
  OnJoinEvent.raise();
  the<WorldEvents>().OnPartyJoin.raise();
  for (auto& m : listed) {
    displayHP(m, true);
    OnMemberAddEvent.raise(m.ID);
  }
  for (auto& [slot, m] : before)
    if (!_members.contains(slot)) OnMemberRemoveEvent.raise(slot);
}
void PartyManager::RemoveMember(u8 slot) {
  auto removed = _members.extract(slot);
  if (removed && !IsPartyMember(removed.mapped().Index)) displayHP(removed.mapped(), false);  // else it has moved up
  OnMemberRemoveEvent.raise(slot);
}
void PartyManager::HandleMemberRemove(InPacket& p) { RemoveMember(p.GetUInt8()); }
void PartyManager::HandleLeave() {
  _isParty = false;
  for (auto& [slot, m] : _members) displayHP(m, false);
  _members.clear();
  OnLeaveEvent.raise();
  the<WorldEvents>().OnPartyLeave.raise();
}
void PartyManager::UpdateName(u32 unit, const std::string& name) {
  for (auto& [slot, m] : _members) {
    if (m.Index != unit) continue;
    m.Name = name;
    OnMemberAddEvent.raise(slot);
  }
}

// ---- how they are -------------------------------------------------------------------------------------------------
template <class Read>
static void updateEach(InPacket& p, std::map<u8, PartyMember>& members, const Signal<u8>& event, Read read) {
  while (!p.IsEmpty()) {
    u8 slot = p.GetUInt8();
    PartyMember nobody;
    auto* m = valueIn(members, slot);
    read(m ? *m : nobody);
    if (m) event.raise(slot);
  }
}
void PartyManager::HandleUpdate(InPacket& p) {
  updateEach(p, _members, OnMemberUpdateEvent,
             [&](PartyMember& m) { m.HP = p.GetUInt8(), m.Mana = p.GetUInt8(), m.IsHealthKnown = true; });
}
void PartyManager::HandlePosition(InPacket& p) {
  updateEach(p, _members, OnMemberUpdateLocationEvent,
             [&](PartyMember& m) { m.World = p.GetUInt16(), m.X = p.GetFloat(), m.Y = p.GetFloat(); });
}
void PartyManager::HandleOnQuest(InPacket& p) {
  updateEach(p, _members, OnMemberUpdateOnQuestEvent, [&](PartyMember& m) { m.OnQuest = p.GetBool(); });
}

// ---- invitations, and what is refused -----------------------------------------------------------------------------
void PartyManager::SendRequest(u32 unit) { OutPacket(PacketCode::PARTY_REQUEST).AddUInt32(unit).Send(); }
void PartyManager::SendAnswer(u8 result) { OutPacket(PacketCode::PARTY_ANSWER).AddUInt8(result).Send(); }

void PartyManager::HandleRequest(InPacket& p) {
  constexpr ResultText texts[] = {
      {1, 806},     {2, 807},  {3, 485},      {4, 809},  {5, 810},  {7, 811},  {8, 812},
      {9, kNotNow}, {10, 814}, {11, kNotNow}, {12, 815}, {13, 816}, {14, 817}, {15, 1950, ResultText::Number},
      {16, kNotNow}};
  ShowResult(p, kTitle, texts);
}
void PartyManager::HandleAnswer(InPacket& p) {
  u8 invited = p.GetUInt8();
  if (invited != 0) {
    constexpr ResultText texts[] = {{1, 822}, {2, 823}, {3, 824}};
    return ShowResult(invited, p, kTitle, texts);
  }
  p.GetUInt32();
  std::string inviter = p.GetString();
  UIPopUpManager::Show({.TypePopUp = PopUpData::FULL,
                        .Title = kTitle,
                        .Content = MyUtil::BuildString(819, asPlain(inviter)),
                        .Accept = 820,
                        .Cancel = 821,
                        .OnAccept = [] { SendAnswer(1); },
                        .OnCancel = [] { SendAnswer(0); },
                        .DurationTime = p.GetInt32()});
}
void PartyManager::HandleLeaderChange(InPacket& p) {
  constexpr ResultText texts[] = {{1, 825}, {2, 826}, {3, 826}, {4, 827}, {5, 826}, {6, kNotNow}};
  ShowResult(p, kTitle, texts);
}
void PartyManager::HandleMove(InPacket& p) {
  constexpr ResultText texts[] = {{1, kNotNow}, {2, 829}, {3, 826}, {4, 830},   {5, 826},   {6, 831},
                                  {7, 832},     {8, 833}, {9, 834}, {10, 2448}, {11, 2449}, {12, 2450, ResultText::Duration}};
  ShowResult(p, kTitle, texts);
}
void PartyManager::HandleAssist(InPacket& p) {
  constexpr ResultText texts[] = {{1, 830}, {2, 835}, {3, 836}, {4, 837}};
  ShowResult(p, kTitle, texts);
}
void PartyManager::HandleSummon(InPacket& p) {
  constexpr ResultText texts[] = {{1, 825}, {2, 838}, {3, 839}, {4, 840}, {5, 841}, {6, 842}, {7, 2450, ResultText::Duration}};
  ShowResult(p, kTitle, texts);
}

PACKETS(Always, {PARTY_UPDATE_INFO, to<&PartyManager::HandleUpdateInfo>},
        {PARTY_MEMBER_REMOVE, to<&PartyManager::HandleMemberRemove>},
        {PARTY_LEAVE, [](InPacket&) { the<PartyManager>().HandleLeave(); }}, {PARTY_UPDATE, to<&PartyManager::HandleUpdate>},
        {PARTY_POSITION, to<&PartyManager::HandlePosition>}, {PARTY_ONQUEST, to<&PartyManager::HandleOnQuest>},
        {PARTY_REQUEST, to<&PartyManager::HandleRequest>}, {PARTY_ANSWER, to<&PartyManager::HandleAnswer>},
        {PARTY_LEADER_CHANGE, to<&PartyManager::HandleLeaderChange>}, {PARTY_MOVE, to<&PartyManager::HandleMove>},
        {PARTY_ASSIST, to<&PartyManager::HandleAssist>}, {PARTY_SUMMON, to<&PartyManager::HandleSummon>})
