#include "app/settings_rows.h"

void FollowSettings(Thing* owner, const std::vector<SettingRow>& rows) {
  for (auto& r : rows) {
    if (r.flag) r.flag()->OnEventRaised.on(owner, [apply = r.apply](bool v) { apply(v); });
    if (r.number) r.number()->OnEventRaised.on(owner, [apply = r.apply](i32 v) { apply(v); });
  }
  for (auto& r : rows)
    if (r.setting != SettingId::None)
      r.apply(r.flag ? i32(SettingsManager::GetBool(r.setting, r.otherwise != 0))
                     : SettingsManager::GetInt(r.setting, r.otherwise));
}
