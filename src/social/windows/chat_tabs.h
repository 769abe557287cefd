// Which channels have a tab in the chat, as the player wants it on this device.
#pragma once
#include "assets/app_helper.h"
#include "engine/core/client.h"

struct ChatTabEvents {  // the<ChatTabEvents>()
  Signal<u8> OnChange;  // of this ChatType: its tab, or whether it is muted
};

class ChatTabs {
 public:
  static bool IsShown(u8 type) { return Shown() >> type & 1; }
  static void Show(u8 type, bool on);

 private:
  static constexpr sv kKey = "ChatTabs";
  static constexpr i32 kAll = 63;
  static i32 Shown();
};
