// From the reader of mails to the composer.
#pragma once
#include "assets/channel.h"

struct ReplyMailData {
  u32 Id = 0;  // of the mail that is answered
  std::string To, Subject;
};
CHANNEL_KIND(ReplyMailEventChannelSO, ReplyMailData);
inline const ChannelName<ReplyMailEventChannelSO> kMailReply{"Mail/ReplyMailEvent"};
