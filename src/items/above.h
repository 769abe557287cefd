// What items call of folders that do not exist yet, see assets/open_ends.h.
#pragma once
#include "assets/open_ends.h"

namespace Above {
inline OpenEnd<u8()> AutoRepairPercent{"AutoAttack.AutoRepairPercent", "combat"};
inline OpenEnd<void()> StopArrowReload{"AttackManager, arrows are being reloaded = false", "combat"};
inline OpenEnd<void()> UpdatePotionBind{"CharacterManager.UpdatePotionBind", "character"};
inline OpenEnd<u8()> VendorType{"UIVendor.Type", "market"};  // of the shop that is open
}  // namespace Above
