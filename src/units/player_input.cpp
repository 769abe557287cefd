#include "character/character_manager.h"
#include "character/user_manager.h"
#include "combat/attack_manager.h"
#include "engine/core/clock.h"
#include "events/pandora.h"
#include "map/path_finder.h"
#include "map/walk_effect.h"
#include "map/world_manager.h"
#include "net/network_manager.h"
#include "net/packet.h"
#include "ui/manager.h"
#include "units/channels.h"
#include "units/player_intent.h"
#include "units/world_player.h"

void WorldPlayer::ListenToInput() { kTerrainClick->OnEventRaised.on(this, &WorldPlayer::HandleTerrainClick); }

bool WorldPlayer::IsMoveAllowed() const {
  return !WorldManager::IsLoading() && !NetworkManager::Get().IsLost() && WorldUnit::IsMoveAllowed();
}

void WorldPlayer::HandleTerrainClick(Vec3 point) {
  auto& player = the<PlayerIntent>();
  if (IsMe() && !player.IsLedToFoe()) player.Begin({.what = Intent::Walk, .place = point});
}

bool WorldPlayer::FindPath(Vec3 to, std::optional<Vec3> marker) {
  if (IsSameCoordinate(to)) return false;
  ClearPath();
  auto path = PathFinder::Get(Position(), to);
  if (!path || path->empty()) return false;
  if (marker) WalkEffect::CreateMoveTarget(*marker);
  for (Vec2 p : *path) AddPath({p.x, Position().y, p.y});
  SetMoving(true);
  IsUsingPath = true;
  return true;
}

// Neither over a fence to what is free behind it, nor through the corner of a wall: inside one every way would be free.
static bool isOpenWay(Vec3 from, Vec3 to) {
  constexpr i32 kParts = 16;
  for (i32 i = 1; i < kParts; ++i)
    if (const Vec3 at = from + (to - from) * (f32(i) / kParts); !WorldManager::IsWalkZone(at.x, at.z, 0)) return false;
  return WorldManager::IsWalkZone(to.x, to.z, 2);
}
// Where steering against a wall leads: along it, if it leads anywhere.
static std::optional<Vec3> wayAlong(Vec3 from, Vec2 way) {
  constexpr f32 kLeast = 0.2f;  // less than that is a head-on stop
  Vec3 parts[] = {{way.x, 0, 0}, {0, 0, way.y}};
  if (std::abs(way.y) > std::abs(way.x)) std::swap(parts[0], parts[1]);
  for (Vec3 part : parts)
    if (Vec3 to = from + part; length(part) >= kLeast && isOpenWay(from, to)) return to;
  return {};
}
void WorldPlayer::HandleJoystickStart(Vec2 way, bool forceAngle) {
  auto& player = the<PlayerIntent>();
  if (!IsMe() || way == Vec2{} || player.IsLedToFoe()) return;
  player.End();
  if (!IsMoveAllowed() || the<CharacterManager>().IsTeleporting) return;
  if (!UIManager::IsTerrainClickAllowed(true)) return SetMoving(false);
  way = {std::clamp(way.x, -1.f, 1.f), std::clamp(way.y, -1.f, 1.f)};
  if (forceAngle) way = Vec2{way.x - way.y, way.x + way.y} * std::sqrt(0.5f);
  Vec3 target = Position() + Vec3{way.x, 0, way.y};
  if (the<AttackManager>().IsAttackButton()) {
    SetMoving(false);
    return LookAt(target.x, target.z, true);
  }
  ClearPath();
  SetMoving(true);
  // Who stands where nobody can, may leave in any direction.
  const bool isFree = isOpenWay(Position(), target) || !WorldManager::IsWalkZone(Position().x, Position().z, 0);
  if (auto along = isFree ? std::nullopt : wayAlong(Position(), way)) target = *along;
  else if (!isFree) return LookAt(target.x, target.z, true);
  LookAt(target.x, target.z, true);
  UpdatePosition(target.x, target.z, Direction(), kWalkTarget);
  SendWalk(MovementTarget);
}
void WorldPlayer::HandleJoystickEnd() {
  if (!the<PlayerIntent>().IsLedToFoe()) SetMoving(false);
}

// ---- what the server is told: it judges each step
static OutPacket walkPacket(f32 speed, u8 kind) {
  auto& user = the<UserManager>();
  return OutPacket(PacketCode::WALK)
      .AddInt64(user.MapChangeTimestamp)
      .AddInt32(++user.MovementSerial)
      .AddUInt32(user.Index)
      .AddFloat(speed)
      .AddUInt8(kind);
}
void WorldPlayer::SendWalk(Vec3 target) {
  if (!IsMe() || !IsLive || IsImmobilized() || !_isLoopAnimation) return;
  walkPacket(_movementSpeed, 1).AddInt32(1).AddFloat(target.x).AddFloat(target.z).SendTick();
}
void WorldPlayer::SendStopMotion() {
  if (IsMe()) walkPacket(_movementSpeed, 0).SendTick();
}

void WorldPlayer::OnChangeCoordinate() {
  Vec3 at = Position();
  if (IsMe()) {
    auto& user = the<UserManager>();
    user.OnChangeCoordinate.raise();
    WorldManager::ChangeCoordinate(at.x, at.z);
    the<PandoraManager>().EndMining();
  }
  UpdateWeaponsOut(false);
  UpdateMountDisplay();
}
