#include "combat/battle_rules.h"

#include "engine/core/lookup.h"
#include "events/ostra_war.h"
#include "events/wildspire.h"
#include "map/world_data.h"
#include "map/world_manager.h"

bool BattleRules::IsRingOpen() {
  auto* ring = Wildspire::Instance();
  return ring && ring->State == ArenaState::PLAYING;
}
bool BattleRules::IsOstraWar() { return the<OstraWar>().IsBattle(); }
bool BattleRules::HasPeace() { return !IsArena() && !IsOstraWar(); }
bool BattleRules::IsArena() { return isAnyOf(WorldManager::World(), {WorldData::kEmberGate, WorldData::kSinkingRing}); }
