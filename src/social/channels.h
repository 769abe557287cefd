// What the windows of chat, mail and guilds ask of each other.
#pragma once
#include "assets/channel.h"
#include "ui/channels.h"

inline const ChannelName<IntEventChannelSO> kPvPWindowDisplay{"PvP/PvPWindowDisplayEvent"};
inline const ChannelName<UintEventChannelSO> kGuildWarSelector{"Guild/WarSelectorDisplayEvent"};  // unit of a player
inline const ChannelName<VoidEventChannelSO> kPlayerGuildChange{"Chat/PlayerGuildChangeEvent"};

inline const ChannelName<StringEventChannelSO> kWhisperRequest{"Chat/WhisperRequestEvent"};  // to whom
inline const ChannelName<StringEventChannelSO> kMailWrite{"Mail/MailWriteEvent"};  // to whom; empty: the player will say
inline const ChannelName<BoolEventChannelSO> kGuildList{"Guild/GuildListToggleEvent"};
inline const ChannelName<BoolEventChannelSO> kMailDisplay{
    "Mail/MailDisplayEvent"};  // shows the mailbox; true: that of the system
inline const ChannelName<VoidEventChannelSO> kFriendRequestsDisplay{"Friends/IncomingListEvent"};  // shows them

struct MailEvents {               // the<MailEvents>()
  Signal<u32> OnRead, OnEmptied;  // a mail was opened; nothing is left in it
  Signal<i32> OnUnread;           // how many there are
  Signal<bool> OnFull;
};
struct FriendEvents {      // the<FriendEvents>()
  Signal<i32> OnRequests;  // how many wait for an answer
  Signal<u32> OnNewFriend;
};
