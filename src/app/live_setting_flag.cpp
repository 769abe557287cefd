/*
 * Keeps a bit mask of chat channels in memory; each update also stores it as text and sends the
 * whole mask to the server.
 */
#include "app/live_setting_flag.h"

#include "assets/app_helper.h"
#include "engine/core/log.h"
#include "engine/core/parse.h"
#include "net/packet.h"

static constexpr sv kKey = "LiveSetting";

LiveSettingFlag::LiveSettingFlag() {
  // Text that does not parse counts as no flags set.
  if (!parse(AppHelper::GetStringKey(kKey, "0", true), Flag)) Flag = 0;
}
bool LiveSettingFlag::IsChatFlag(u8 chatType) { return the<LiveSettingFlag>().Flag & GetChatFlag(chatType); }
void LiveSettingFlag::UpdateFlag(u32 flag, bool add) {
  u32& all = the<LiveSettingFlag>().Flag;
  // With 5 stored, removing 4 leaves 1; adding 2 to that gives 3.
  all = add ? all | flag : all & ~flag;
  AppHelper::UpdateStringKey(kKey, str(all), true);
  SendFlags();
}
void LiveSettingFlag::SendFlags() {
  OutPacket p(PacketCode::LIVE_GAME_SETTINGS);
  p.AddUInt32(the<LiveSettingFlag>().Flag).Send();
}
