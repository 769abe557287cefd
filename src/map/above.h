// What the maps call of folders that do not exist yet, see assets/open_ends.h.
#pragma once
#include "assets/open_ends.h"

namespace Above {
inline OpenEnd<void()> InitWildspireObjects{"Wildspire.InitObjects", "events"};
inline OpenEnd<void()> ResetCastleSiegeProps{"AI_CastleSiegeManager.Reset", "events"};
}  // namespace Above
