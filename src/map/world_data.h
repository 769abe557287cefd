// What the client itself knows of the maps by their numbers, always of the one that is there now, and distances on the ground.
#pragma once
#include "engine/core/math.h"

struct WorldData {
  static constexpr u16 kNoWorld = 0xFFFF;
  static constexpr u16 kEmberGate = 11, kSinkingRing = 18, kCrownweir = 30;  // two arenas, and the castle

  static Vec2 Vector3toVector2(Vec3 v) { return {v.x, v.z}; }
  static Vec2 Vector3toVector2Floor(Vec3 v) { return {std::floor(v.x), std::floor(v.z)}; }
  static f32 Distance2(Vec3 a, Vec3 b) { return distance(Vector3toVector2(a), Vector3toVector2(b)); }
  static f32 DistanceFloor(Vec3 a, Vec3 b) { return distance(Vector3toVector2Floor(a), Vector3toVector2Floor(b)); }
  static i32 DistanceToInt(Vec3 a, Vec3 b);

  static bool IsSnowFloor();
  static bool IsSwimZone();
  static bool IsFlyZone(u16 map);
  static bool IsFlyZone();
  static bool IsCastleSiegeSeal(f32 x, f32 z);
  static bool IsCastleSiegeSeal();  // where the local player stands

  // Five sub-maps share one scene; the second number, 1 to 5, tells them apart.
  static std::pair<u16, u8> GetRealMapID(u16 map);
};
