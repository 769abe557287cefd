// The client's exception reports to the connect server. They never hold what a packet carried.
#pragma once
#include "engine/core/types.h"

namespace Logger {
// Inside a catch block: logs the exception and, if asked, sends it with `data` (say, the name of a file).
void LogException(sv where, bool sendPacket, sv data = {});
void SendException(sv where, sv data);  // what has been logged already
}  // namespace Logger
