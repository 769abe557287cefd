// What the windows of chat, mail and guilds ask of each other; see also assets/named_channels.h.
#pragma once
#include "assets/named_channels.h"

inline const ChannelName<StringEventChannelSO> kPlayerSelected{
    "Chat/PlayerSelectedEvent"};  // a line's sender; empty: nobody any more
inline const ChannelName<VoidEventChannelSO> kMessageDeselect{"Chat/DeselectMessageEvent"};  // rows look anew who is chosen
inline const ChannelName<StringEventChannelSO> kWhisperRequest{"Chat/WhisperRequestEvent"};  // to whom
inline const ChannelName<StringEventChannelSO> kMailWrite{"Mail/MailWriteEvent"};            // to whom
inline const ChannelName<BoolEventChannelSO> kGuildList{"Guild/GuildListToggleEvent"};
