// Where one may fight.
#pragma once

namespace BattleRules {
bool IsRingOpen();  // in the Sinking Ring everybody fights everybody, but only then
bool IsOstraWar();
bool IsArena();
}  // namespace BattleRules
