// What the server tells of units that are in view. Who is not there, is not meant.
#include "app/player_events.h"
#include "assets/scene_loader.h"
#include "events/wildspire.h"
#include "map/mini_map_manager.h"
#include "map/world_data.h"
#include "map/world_manager.h"
#include "net/packet_receiver.h"
#include "social/guild_info.h"
#include "social/guild_manager.h"
#include "units/player_intent.h"
#include "units/viewport_manager.h"
#include "units/world_player.h"

void ViewportManager::HandleObjectWalk(InPacket& p) {
  enum : u8 { kStop, kPoint, kWay };
  auto* unit = FindUnit(p.GetUInt32());
  if (!unit) return;
  u8 kind = p.GetUInt8();
  if (kind == kStop) return unit->SetMoving(false);
  if (unit->IsMe() || !unit->IsLive) return;  // walks by itself, or never again
  unit->IsUsingPath = false;
  if (kind == kPoint) {
    f32 x = p.GetFloat(), z = p.GetFloat();
    unit->ClearPath();  // it would go on with an older way once it is there
    unit->SetMoving(true);
    unit->UpdatePosition(x, z, unit->Direction(), ObjectBase::kWalkTarget);
  } else if (kind == kWay) {
    auto way = p.GetList(p.GetInt32(), [](InPacket& in) {
      f32 x = in.GetFloat(), z = in.GetFloat();
      return WorldManager::GetHeight(x, z);
    });
    std::erase_if(way, [](Vec3 at) { return !std::isfinite(at.x) || !std::isfinite(at.z); });
    if (way.empty()) return unit->SetMoving(false);
    unit->ClearPath();
    unit->MovementTarget = unit->Position();
    unit->PathList = std::move(way);
    unit->SetMoving(true);
    unit->IsUsingPath = true;
  }
}
void ViewportManager::HandleObjectPosition(InPacket& p) {
  auto* unit = FindUnit(p.GetUInt32());
  if (!unit || !unit->IsLive) return;
  f32 x = p.GetFloat(), z = p.GetFloat(), direction = p.GetFloat();
  if (unit->IsMe() && std::isfinite(x + z)) the<PlayerIntent>().FindWayAnew({x, 0, z});
  unit->UpdatePosition(x, z, direction, ObjectBase::kSlide);
}
void ViewportManager::HandleObjectAction(InPacket& p) {
  constexpr i32 kMining = 338;
  auto* unit = FindUnit(p.GetUInt32());
  if (!unit || !unit->IsLive) return;
  u16 action = p.GetUInt16();
  unit->SetDirection(p.GetFloat(), false);
  auto* player = unit->ToPlayer();
  if (!player) return;
  if (action == ActionID::Mining) {
    player->SetMoving(false);
    player->PlayAnimation(kMining, false);
  } else if (action >= ActionID::Rest1 && action <= ActionID::Rest4) {
    player->SetState(u8(action));
    player->PlayIdle();
  }
}
void ViewportManager::SendAction(u16 action, f32 direction, u32 target) {
  auto* me = GetPlayerMine();
  if (!SceneLoader::IsGameplay() || !me) return;
  OutPacket(PacketCode::ACTION).AddUInt32(me->ID).AddUInt16(action).AddFloat(direction).AddUInt32(target).Send();
}
void ViewportManager::HandleObjectDie(InPacket& p) {
  u32 index = p.GetUInt32();
  if (auto* unit = FindUnit(index); unit && unit->IsLive) {
    if (unit->IsMe()) { the<PlayerEvents>().OnLeave.raise(); }
    unit->Die();
    if (WorldManager::World() == WorldData::kSinkingRing)
      if (auto* ring = Wildspire::Instance()) ring->Explode(unit);
  }
  MiniMapManager::RemoveUnit(index);
  RemoveTarget(index);
}

void ViewportManager::HandlePK(InPacket& p) {
  if (auto* player = FindPlayer(p.GetUInt32())) player->SetPKLevel(p.GetUInt8());
}
void ViewportManager::HandleSkin(InPacket& p) {
  auto* player = FindPlayer(p.GetUInt32());
  if (!player) return;
  player->SetBodyModel(p.GetUInt16());
  player->LoadModel();
}
void ViewportManager::HandleElementalAttribute(InPacket& p) {
  if (auto* unit = FindUnit(p.GetUInt32())) unit->UpdateElementalAttribute(p.GetUInt8());
}
void ViewportManager::HandleMovementSpeedViewport(InPacket& p) {
  if (auto* unit = FindUnit(p.GetUInt32())) unit->SetMovementSpeed(p.GetFloat());
}
void ViewportManager::HandleTournamentTeamViewport(InPacket& p) {
  constexpr i32 kEmblem = 64;
  auto* player = FindPlayer(p.GetUInt32());
  if (!player) return;
  std::string name = p.GetString();
  Color color{1, 1, 1, 1};
  if (!parseHtmlColor(p.GetString(), color)) color = {1, 1, 1, 1};
  player->SetTeam(color, name, p.GetArray(kEmblem));
}

void ViewportManager::SetGuildInfo(const GuildInfo& info) {
  for (auto& [index, unit] : Units())
    if (auto* p = unit ? unit->ToPlayer() : nullptr; p && p->GuildID == info.ID) p->SetGuildInfo(&info);
}
void ViewportManager::ClearGuildInfo(u32 guild) {
  for (auto& [index, unit] : Units())
    if (auto* p = unit ? unit->ToPlayer() : nullptr; p && p->GuildID == guild) the<GuildManager>().ClearGuild(*p);
}
void ViewportManager::HandleLoadChunk(i32 x1, i32 z1, i32 x2, i32 z2) {
  for (auto& [index, unit] : Units())
    if (unit && unit->IsIn({f32(x1), 0, f32(z1)}, {f32(x2), 0, f32(z2)}))
      unit->object->setPosition(WorldManager::GetHeight(unit->Position()));
}

PACKETS(Gameplay, {WALK, ViewportManager::HandleObjectWalk}, {POSITION, ViewportManager::HandleObjectPosition},
        {ACTION, ViewportManager::HandleObjectAction}, {DIE, ViewportManager::HandleObjectDie})
PACKETS(Always, {PK_STATUS, ViewportManager::HandlePK}, {SKIN, ViewportManager::HandleSkin},
        {ELEMENTAL_ATTRIBUTE_VIEWPORT, ViewportManager::HandleElementalAttribute},
        {VIEWPORT_MOVEMENT_SPEED, ViewportManager::HandleMovementSpeedViewport},
        {TOURNAMENT_TEAM_VIEWPORT, ViewportManager::HandleTournamentTeamViewport})
