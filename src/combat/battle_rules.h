// Where one may fight.
#pragma once
#include "combat/above.h"
#include "engine/core/lookup.h"
#include "map/world_data.h"
#include "map/world_manager.h"

namespace BattleRules {
inline bool IsRingOpen() {  // in the Sinking Ring everybody fights everybody, but only then
  constexpr u8 kBattle = 3;
  return Above::WildspireState() == kBattle;
}
inline bool IsOstraWar() { return isAnyOf(Above::OstraWarState(), {6, 7}); }
inline bool IsArena() { return isAnyOf(WorldManager::World(), {WorldData::kEmberGate, WorldData::kSinkingRing}); }
}  // namespace BattleRules
