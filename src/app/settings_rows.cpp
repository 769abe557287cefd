/*
 * Links each setting to a channel named after it, bool for flags and i32 for the rest, and lets
 * components follow several settings through one list of rows.
 */
#include "app/settings_rows.h"

#include "engine/core/log.h"

std::string SettingChannel::NameOf(SettingId id) { return str("Settings/", nameOf(id)); }

static const bool isDeclared = [] {
  for (auto& s : SettingsManager::All())
    if (const std::string name = SettingChannel::NameOf(s.id); s.isFlag()) ChannelName<BoolEventChannelSO>(name.c_str());
    else ChannelName<IntEventChannelSO>(name.c_str());
  return true;
}();

// All rows are subscribed before the first is applied. The handlers copy apply, so the list may be
// a temporary; flags arrive as 0 or 1.
void FollowSettings(Thing* owner, const std::vector<SettingRow>& rows) {
  for (auto& r : rows) {
    const std::string name = SettingChannel::NameOf(r.setting);
    if (auto* flag = BoolEventChannelSO::find(name)) flag->OnEventRaised.on(owner, [apply = r.apply](bool v) { apply(v); });
    else IntEventChannelSO::find(name)->OnEventRaised.on(owner, r.apply);
  }
  for (auto& r : rows)
    if (r.atOnce)
      r.apply(SettingsManager::Of(r.setting).isFlag() ? i32(SettingsManager::GetBool(r.setting))
                                                      : SettingsManager::GetInt(r.setting));
}
