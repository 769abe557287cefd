// Settings that are felt at once: {setting, what happens}. Components of a scene keep them in effect: they apply what is stored
// when they come alive, and follow the setting's channel, "Settings/" and its name, from then on.
#pragma once
#include "assets/channel.h"
#include "data/settings.h"

struct SettingRow {
  SettingId setting;
  std::function<void(i32)> apply;
  bool atOnce = true;  // else only when it changes
};
void FollowSettings(Thing* owner, const std::vector<SettingRow>&);

namespace SettingChannel {  // raised after the new value has been stored
std::string NameOf(SettingId);
inline const ChannelName<BoolEventChannelSO> ZoomEnabled{"Settings/ZoomEnabled"};
inline const ChannelName<BoolEventChannelSO> ItemVisualEffect{"Settings/ItemVisualEffect"};
}  // namespace SettingChannel
