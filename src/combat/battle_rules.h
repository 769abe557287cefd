// Where one may fight.
#pragma once

namespace BattleRules {
bool IsRingOpen();  // in the Sinking Ring everybody fights everybody, but only then
bool IsOstraWar();
bool IsArena();
bool HasPeace();  // safe ground keeps blows and help away: not in arenas, nor in the war
}  // namespace BattleRules
