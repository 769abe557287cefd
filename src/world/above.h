// What units call of folders that do not exist yet, see assets/open_ends.h.
#pragma once
#include "assets/open_ends.h"

struct WorldUnit;

namespace Above {
inline OpenEnd<bool()> IsAttackButton{"AttackManager.IsAttackButton", "combat"};  // it is held
inline OpenEnd<void(u32 target, i32 kind, Vec3)> ProcessAttack{"AttackManager.ProcessAttack", "combat"};
inline OpenEnd<void()> StopFollowing{"AutoAttackProc.FollowingTarget = none", "combat"};
inline OpenEnd<void()> StopAutoAttack{"AutoAttack.StartStopAutoAttack(false)", "combat"};
inline OpenEnd<void(std::string text, u8 itemColor)> AddEventMessage{"ChatManager.AddEventMessage", "social"};
inline OpenEnd<void()> EndMining{"PandoraManager.EndMining", "events"};
}  // namespace Above
