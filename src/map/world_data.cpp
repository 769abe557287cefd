#include "map/world_data.h"

#include "engine/core/lookup.h"
#include "map/world_manager.h"
#include "units/viewport_manager.h"
#include "units/world_player.h"

i32 WorldData::DistanceToInt(Vec3 a, Vec3 b) { return saturate<i32>(std::floor(Distance2(a, b))); }
bool WorldData::IsSnowFloor() { return isAnyOf(WorldManager::World(), {2, 57, 58, 113}); }
bool WorldData::IsSwimZone() { return isAnyOf(WorldManager::World(), {7, 24, 67, 128, 129, 130}); }
bool WorldData::IsFlyZone(u16 map) { return isAnyOf(map, {10, 132}); }
bool WorldData::IsFlyZone() { return IsFlyZone(WorldManager::World()); }

bool WorldData::IsCastleSiegeSeal(f32 x, f32 z) {
  x = std::floor(x), z = std::floor(z);
  return WorldManager::World() == kCrownweir && x >= 159 && x <= 190 && z >= 189 && z <= 217;
}
bool WorldData::IsCastleSiegeSeal() {
  auto* me = ViewportManager::GetPlayerMine();
  if (!me) return false;
  Vec3 at = me->object->position();
  return IsCastleSiegeSeal(at.x, at.z);
}

std::pair<u16, u8> WorldData::GetRealMapID(u16 map) {
  constexpr u16 kElemental = 123;
  if (map < kElemental || map > kElemental + 4) return {map, 0};
  return {kElemental, u8(map - kElemental + 1)};
}
