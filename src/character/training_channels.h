// What opens the windows in which a skill or the character itself becomes another one.
#pragma once
#include "assets/channel.h"

inline const ChannelName<UshortEventChannelSO> kSkillUpgradeSelect{"Skill/UpgradeSelectEvent"};  // shows the ranks of that skill
inline const ChannelName<BoolEventChannelSO> kSkillUpgradeWindow{"Skill/UpgradeWindowEvent"};
