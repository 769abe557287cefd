// What fights call of folders that do not exist yet, see assets/open_ends.h.
#pragma once
#include "assets/open_ends.h"

namespace Above {
inline OpenEnd<void(u16 area)> RequestMining{"PandoraManager.RequestData", "events"};
inline OpenEnd<void()> AutoRepairCompanions{"FyrlManager.AutoRepair", "upgrade"};
inline OpenEnd<u8()> OstraWarState{"OstraWar._state", "events"};
inline OpenEnd<u8()> WildspireState{"Wildspire.State", "events"};
}  // namespace Above
