// The time to an address and back: an echo where the system allows it, else that of a TCP connect to the port.
#pragma once
#include "engine/core/types.h"

struct EchoTime {
  static constexpr i32 kWaiting = -1, kFailed = -2;
  std::atomic<i32> milliseconds = kWaiting;
  std::atomic<bool> byConnection = false;  // known with the time: the system allows no echo, so a server is not to be asked often
};
std::shared_ptr<const EchoTime> MeasureEcho(std::string host, u16 port);  // filled in by a thread of its own
