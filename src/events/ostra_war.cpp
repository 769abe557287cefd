#include "events/ostra_war.h"

#include "data/database.h"
#include "data/element_attribute.h"
#include "data/my_util.h"
#include "engine/core/lookup.h"
#include "map/world_manager.h"
#include "net/packet_receiver.h"
#include "ui/result_texts.h"
#include "ui/world_events.h"

CONTENT_COMPONENT(OstraWarPedestal, Component, StateEffect)

namespace {
struct OstraWarPedestalAsync : AsyncData {
  u8 ZoneID = 0, PedestalID = 0;
  u32 Placing = 0;
};
constexpr u8 kGone = 3;  // a pedestal's state; others: how many of its effects are lit
constexpr i32 kTitle = 1665;
}  // namespace

void OstraWarPedestal::UpdateState(i32 lit) {
  for (i32 i = 0; auto& effect : StateEffect) effect->setActive(i++ < lit);
}

void OstraWar::Init() {
  auto& world = the<WorldEvents>();
  world.OnChangeMap.on(this, [this](u16) {
    _state = OstraWarState::UNKNOWN;
    if (!std::exchange(_marks, {}).empty()) the<MiniMapManager>().RemoveDataEvent.raise();  // all lie on the map left behind
  });
  world.OnWorldTeleport.on(this, &OstraWar::RemovePedestals);
  the<MiniMapManager>().DataReadEvent.on(this, [this] {
    for (auto& mark : _marks) MiniMapManager::AddData(mark);
  });
}
std::string OstraWar::GetStateName(i32 state) {
  constexpr i32 kNames[] = {0, 1682, 1682, 1683, 1684, 1685, 1686, 1687, 1688, 1688};
  return state > 0 && size_t(state) < std::size(kNames) ? TextManager::GetText(kNames[state]) : "";
}
void OstraWar::HandleState(InPacket& p) {
  _state = p.GetUInt8();
  the<WorldEvents>().OnOstraWarState.raise(_state, p.GetInt32());
}

// ---- taking part
void OstraWar::HandleInformation(InPacket& p) {
  Information all;
  all.State = _state = p.GetUInt8();
  all.RemainingTime = p.GetInt32();
  for (bool* may : {&all.CanRegisterGuild, &all.CanRegisterGuildMember, &all.CanRegisterSign, &all.CanViewGuild, &all.CanEnter})
    *may = p.GetBool();
  all.SignAmount = p.GetInt32();
  OnInformation.raise(all);
}
void OstraWar::HandleGuildRegister(InPacket& p) {
  const u8 result = p.GetUInt8();
  constexpr ResultText kRefusals[] = {{1, 1713}, {2, 1714}, {3, 1714}, {4, 1715}, {5, 1716}};
  ShowResult(result, p, kTitle, kRefusals);
  OnGuildRegister.raise(result);
}
void OstraWar::HandleGuildMemberRegister(InPacket& p) {
  const u8 result = p.GetUInt8();
  constexpr ResultText kRefusals[] = {{1, 1717}, {2, 1718}, {3, 1718}, {4, 1719}, {5, 1720}, {6, 1721}};
  ShowResult(result, p, kTitle, kRefusals);
  OnGuildMemberRegister.raise(result);
}
void OstraWar::HandleSignOfLordRegister(InPacket& p) {
  const u8 result = p.GetUInt8();
  if (result <= 1) OnUpdateSignAmount.raise(p.GetInt32());
  constexpr ResultText kRefusals[] = {{2, 1722}, {3, 1723}, {4, 1723}, {5, 1720}, {6, 1724}, {7, 1724}};
  ShowResult(result, p, kTitle, kRefusals);
  OnSignRegister.raise(result);
}
void OstraWar::RequestViewGuildList() {
  OnClearGuilds.raise();
  OutPacket::SendSimple(PacketCode::OSTRA_WAR_VIEW_GUILD_LIST);
}
void OstraWar::HandleViewGuildList(InPacket& p) {
  OnClearGuilds.raise();
  while (!p.IsEmpty()) {
    Guild guild;
    guild.ID = p.GetUInt32();
    guild.Name = p.GetString(), guild.Master = p.GetString();
    guild.SignAmount = p.GetInt32();
    OnAddGuild.raise(guild);
  }
}
void OstraWar::RequestViewSelfGuild() {
  OnClearGuildMembers.raise();
  OutPacket::SendSimple(PacketCode::OSTRA_WAR_VIEW_SELF_GUILD);
}
void OstraWar::HandleViewSelfGuild(InPacket& p) {
  OnClearGuildMembers.raise();
  OnUpdateSignAmount.raise(p.GetInt32());
  while (!p.IsEmpty()) {
    GuildMember member;
    member.ID = p.GetUInt32();
    member.Ranking = p.GetUInt8();
    member.Name = p.GetString();
    OnAddGuildMember.raise(member);
  }
}
void OstraWar::RequestEnter() { OutPacket::SendSimple(PacketCode::OSTRA_WAR_ENTER); }

// ---- the result
void OstraWar::HandleResult(InPacket& p) {
  OnResult.raise();
  while (!p.IsEmpty()) {
    const u8 element = p.GetUInt8();
    OnAddResultObelisk.raise({element, p.GetString()});
  }
}
void OstraWar::HandleResultSingle(InPacket& p) {
  OnResultWinner.raise(p.GetBool());
  const i32 monsters = p.GetInt32();
  OnResultSingle.raise({monsters, p.GetInt32()});
}

// ---- the obelisks
void OstraWar::HandleObeliskData(InPacket& p) {
  _obelisks.clear();
  OnRemoveObelisks.raise();
  RemovePedestals();
  RemoveMarks();
  while (!p.IsEmpty()) ReadObelisk(p);
}
void OstraWar::ReadObelisk(InPacket& p) {
  ObeliskData obelisk;
  obelisk.Zone = p.GetUInt8();
  const u16 map = p.GetUInt16();
  obelisk.ZoneName = [map, zone = p.GetUInt8()] { return DatabaseManager::GetMapName(map, zone); };
  obelisk.Attribute = p.GetUInt8();
  obelisk.Map = p.GetUInt16();
  obelisk.X = p.GetFloat(), obelisk.Y = p.GetFloat();
  const u8 state = p.GetUInt8();
  const std::string guild = p.GetString();
  const bool isHere = obelisk.Map == WorldManager::World();
  enum MarkType : u8 { kObelisk = 12, kPedestal };
  if (isHere)
    AddMark(obelisk.X, obelisk.Y, kObelisk, MyUtil::BuildString(1700, ElementAttributeType::GetName(obelisk.Attribute)));
  for (u8 count = p.GetUInt8(); count && !p.IsEmpty(); --count) {
    const u8 id = p.GetUInt8();
    const f32 x = p.GetFloat(), z = p.GetFloat();
    if (!isHere) continue;
    AddMark(x, z, kPedestal, TextManager::GetText(1701));
    LoadPedestal(obelisk.Zone, id, x, z);
  }
  _obelisks[obelisk.Zone] = obelisk;
  OnAddObelisk.raise(obelisk, state, guild);
}
void OstraWar::AddMark(f32 x, f32 z, u8 picture, std::string name) {
  MiniMapManager::AddData(_marks.emplace_back(x, z, picture, std::move(name)));
}
void OstraWar::RemoveMarks() {
  for (auto& mark : std::exchange(_marks, {})) MiniMapManager::RemoveData(mark);
}
const OstraWar::ObeliskData* OstraWar::GetObeliskData(u8 zone) const { return valueIn(_obelisks, zone); }
void OstraWar::HandleObeliskState(InPacket& p) {
  const u8 zone = p.GetUInt8();
  OnObeliskState.raise(zone, p.GetUInt8());
}
void OstraWar::HandleObeliskGuildName(InPacket& p) {
  const u8 zone = p.GetUInt8();
  OnObeliskGuild.raise(zone, p.GetString());
}
void OstraWar::HandleGuildMasterPosition(InPacket& p) {
  GuildMaster master;
  master.Name = p.GetString();
  const u16 map = p.GetUInt16();
  master.ZoneName = [map, zone = p.GetUInt8()] { return DatabaseManager::GetMapName(map, zone); };
  master.X = p.GetInt32(), master.Y = p.GetInt32();
  OnUpdateGuildMaster.raise(master);
}

// ---- and their pedestals
void OstraWar::LoadPedestal(u8 zone, u8 id, f32 x, f32 z) {
  auto place = std::make_shared<OstraWarPedestalAsync>();
  place->Position = WorldManager::GetHeight(x, z);
  place->ZoneID = zone, place->PedestalID = id, place->Placing = _placing;
  RCManagerAsync::LoadObjectAsset("effect", "Effect/", "OstraWarPedestal",
                                  {[this](SceneObject* o, AsyncData* d) { AddPedestal(o, d); }}, place);
}
void OstraWar::AddPedestal(SceneObject* o, AsyncData* data) {
  auto& place = static_cast<OstraWarPedestalAsync&>(*data);
  auto* pedestal = o ? o->get<OstraWarPedestal>() : nullptr;
  const u8 state = _pedestalStates[{place.ZoneID, place.PedestalID}];
  if (!pedestal || place.Placing != _placing || state == kGone || GetPedestal(place.ZoneID, place.PedestalID)) {
    if (o) PoolManager::Despawn(o);
    return;
  }
  pedestal->ZoneID = place.ZoneID, pedestal->PedestalID = place.PedestalID;
  pedestal->UpdateState(state);
  _pedestals.emplace_back(o);
}
void OstraWar::RemovePedestals() {
  ++_placing;
  _pedestalStates.clear();
  for (auto& pedestal : std::exchange(_pedestals, {})) pedestal.Despawn();
}
OstraWarPedestal* OstraWar::GetPedestal(u8 zone, u8 id) const {
  for (auto& spawned : _pedestals)
    if (auto* p = spawned ? spawned.get()->get<OstraWarPedestal>() : nullptr; p && p->ZoneID == zone && p->PedestalID == id)
      return p;
  return nullptr;
}
void OstraWar::HandlePedestalState(InPacket& p) {
  const u8 zone = p.GetUInt8(), id = p.GetUInt8(), state = p.GetUInt8();
  _pedestalStates[{zone, id}] = state;
  auto* pedestal = GetPedestal(zone, id);
  if (!pedestal) return;
  if (state != kGone) return pedestal->UpdateState(state);
  std::erase_if(_pedestals, [&](Spawned& s) { return s.get() == pedestal->object; });
  PoolManager::Despawn(pedestal);
}

PACKETS(Always, {OSTRA_WAR_STATE, to<&OstraWar::HandleState>}, {OSTRA_WAR_INFORMATION, to<&OstraWar::HandleInformation>},
        {OSTRA_WAR_GUILD_REGISTER, to<&OstraWar::HandleGuildRegister>},
        {OSTRA_WAR_GUILD_MEMBER_REGISTER, to<&OstraWar::HandleGuildMemberRegister>},
        {OSTRA_WAR_SIGN_OF_LORD_REGISTER, to<&OstraWar::HandleSignOfLordRegister>},
        {OSTRA_WAR_VIEW_GUILD_LIST, to<&OstraWar::HandleViewGuildList>},
        {OSTRA_WAR_VIEW_SELF_GUILD, to<&OstraWar::HandleViewSelfGuild>}, {OSTRA_WAR_RESULT, to<&OstraWar::HandleResult>},
        {OSTRA_WAR_RESULT_SINGLE, to<&OstraWar::HandleResultSingle>}, {OSTRA_WAR_OBELISK_DATA, to<&OstraWar::HandleObeliskData>},
        {OSTRA_WAR_OBELISK_STATE, to<&OstraWar::HandleObeliskState>},
        {OSTRA_WAR_OBELISK_GUILD_NAME, to<&OstraWar::HandleObeliskGuildName>},
        {OSTRA_WAR_GUILD_MASTER_POSITION, to<&OstraWar::HandleGuildMasterPosition>},
        {OSTRA_WAR_PEDESTAL_STATE, to<&OstraWar::HandlePedestalState>})
