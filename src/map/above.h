// What the maps call of folders that do not exist yet, see assets/open_ends.h.
#pragma once
#include "assets/open_ends.h"

struct AI_Rest;

struct MapPartyMember {  // where a member of the party was last seen
  u16 World = 0;
  f32 X = 0, Y = 0;
};

namespace Above {
inline OpenEnd<void()> InitWildspireObjects{"Wildspire.InitObjects", "events"};
inline OpenEnd<void()> ResetCastleSiegeProps{"AI_CastleSiegeManager.Reset", "events"};
inline OpenEnd<void(AI_Rest*)> FollowRest{"AutoAttackProc.BeingFollowRest", "combat"};  // walks there and rests
inline OpenEnd<std::optional<MapPartyMember>(u32 index)> FindPartyMember{"PartyManager.FindMember", "social"};
inline OpenEnd<i32()> GetLevel{"CharacterManager.GetLevel", "character"};
inline OpenEnd<i64(i32 item)> GetCurrencyValueById{"InventoryManager.GetCurrencyValueById", "items"};
}  // namespace Above
