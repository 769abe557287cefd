// What the chat, the friends window and the mail windows ask of each other.
#pragma once
#include "assets/channel.h"

inline const ChannelName<StringEventChannelSO> kPlayerSelected{
    "Chat/PlayerSelectedEvent"};  // a line's sender; empty: nobody any more
inline const ChannelName<VoidEventChannelSO> kMessageDeselect{"Chat/DeselectMessageEvent"};  // rows look anew who is chosen
inline const ChannelName<StringEventChannelSO> kMailWrite{"Mail/MailWriteEvent"};            // to whom
