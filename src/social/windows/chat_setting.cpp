// In the settings, a row for each channel of the chat: whether it has a tab, and whether it is quiet.
#include "app/live_setting_flag.h"
#include "engine/ui/control.h"
#include "social/windows/chat_tabs.h"

i32 ChatTabs::Shown() { return AppHelper::GetIntKey(kKey, kAll); }
void ChatTabs::Show(u8 type, bool on) { AppHelper::UpdateIntKey(kKey, on ? Shown() | 1 << type : Shown() & ~(1 << type), true); }

namespace {
struct UIChatSetting : Component {
  u8 _id = 0;  // ChatType
  Need<Toggle> _tabToggle, _muteToggle;

  void onCreate() override {
    _tabToggle->set(ChatTabs::IsShown(_id), false);
    _muteToggle->set(LiveSettingFlag::IsChatFlag(_id), false);
    _tabToggle->onValueChanged.on(this, &UIChatSetting::OnTabValueChange);
    _muteToggle->onValueChanged.on(this, &UIChatSetting::OnMuteValueChange);
  }
  void OnTabValueChange(bool on) {
    ChatTabs::Show(_id, on);
    the<ChatTabEvents>().OnChange.raise(_id);
  }
  void OnMuteValueChange(bool on) {
    LiveSettingFlag::UpdateFlag(LiveSettingFlag::GetChatFlag(_id), on);
    the<ChatTabEvents>().OnChange.raise(_id);
  }
};
COMPONENT(UIChatSetting, Component, _id, _tabToggle, _muteToggle)
}  // namespace
