// What opens the windows in which a skill or the character itself becomes another one.
#pragma once
#include "assets/channel.h"

inline const ChannelName<IntEventChannelSO> kChangeClassOpen{"ChangeClass/ChangeClassWindowOpenEvent"};
// True opens the character's window on the page of its stats.
inline const ChannelName<BoolEventChannelSO> kStatisticsWindow{"Character/MainStatisticsWindowStateEvent"};

inline const ChannelName<UshortEventChannelSO> kSkillUpgradeSelect{"Skill/UpgradeSelectEvent"};  // shows the ranks of that skill
inline const ChannelName<BoolEventChannelSO> kSkillUpgradeWindow{"Skill/UpgradeWindowEvent"};
