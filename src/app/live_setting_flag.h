// Which chat channels the player has muted: kept on this device, known to the server.
#pragma once
#include "engine/core/types.h"

class LiveSettingFlag {
 public:
  static constexpr u32 CHAT_NORMAL_FLAG = 1, CHAT_GLOBAL_FLAG = 2, CHAT_WHISPER_FLAG = 4, CHAT_PARTY_FLAG = 8,
                       CHAT_GUILD_FLAG = 16, CHAT_SYSTEM_FLAG = 32;
  static u32 GetChatFlag(u8 chatType) { return chatType < 6 ? 1u << chatType : 0; }
  static bool IsChatFlag(u8 chatType);
  static void UpdateFlag(u32 flag, bool add);
  static void SendFlags();

  LiveSettingFlag();  // with what is stored; the<LiveSettingFlag>()
  u32 Flag = 0;
};
