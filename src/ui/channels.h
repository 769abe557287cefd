// What windows of this layer ask of those above it.
#pragma once
#include "assets/channel.h"

inline const ChannelName<UintEventChannelSO> kMailOpen{"Mail/OpenEvent"};  // the reader opens this mail
