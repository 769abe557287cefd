// What the windows of chat, mail and guilds ask of each other; see also assets/named_channels.h.
#pragma once
#include "assets/named_channels.h"
#include "ui/channels.h"

inline const ChannelName<StringEventChannelSO> kPlayerSelected{
    "Chat/PlayerSelectedEvent"};  // a line's sender; empty: nobody any more
inline const ChannelName<VoidEventChannelSO> kMessageDeselect{"Chat/DeselectMessageEvent"};  // rows look anew who is chosen
inline const ChannelName<StringEventChannelSO> kWhisperRequest{"Chat/WhisperRequestEvent"};  // to whom
inline const ChannelName<StringEventChannelSO> kMailWrite{"Mail/MailWriteEvent"};  // to whom; empty: the player will say
inline const ChannelName<BoolEventChannelSO> kGuildList{"Guild/GuildListToggleEvent"};
inline const ChannelName<BoolEventChannelSO> kMailDisplay{
    "Mail/MailDisplayEvent"};                                                       // shows the mailbox; true: that of the system
inline const ChannelName<UintEventChannelSO> kMailRead{"Mail/SetMailReadEvent"};    // a mail has been opened
inline const ChannelName<UintEventChannelSO> kMailEmpty{"Mail/SetMailEmptyEvent"};  // nothing is left in a mail
inline const ChannelName<IntEventChannelSO> kMailUnread{"Mail/NotificationCountEvent"};
inline const ChannelName<BoolEventChannelSO> kMailFull{"Mail/NotificationFullEvent"};
inline const ChannelName<IntEventChannelSO> kFriendRequests{"Friends/IncomingNumberEvent"};        // how many wait for an answer
inline const ChannelName<VoidEventChannelSO> kFriendRequestsDisplay{"Friends/IncomingListEvent"};  // shows them
inline const ChannelName<UintEventChannelSO> kFriendStatus{"Friends/FriendStatusEvent"};           // somebody has become a friend
