// What the windows of quests and achievements tell the buttons of the HUD, and their rows the window.
#pragma once
#include "assets/channel.h"

inline const ChannelName<IntEventChannelSO> kAchievementNumber{"Activities/AchievementNumberEvent"};  // that can be claimed
inline const ChannelName<IntEventChannelSO> kQuestRewards{"Activities/QuestRewardsEvent"};            // likewise
inline const ChannelName<IntEventChannelSO> kPlayTimeRewards{"Activities/PlayTimeRewardsEvent"};
inline const ChannelName<IntEventChannelSO> kClaimAllQuests{"Activities/ClaimAllQuestsEvent"};  // 1 daily, 2 play-time
