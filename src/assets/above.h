// What the assets call of the layers above them, see assets/open_ends.h.
#pragma once
#include "assets/open_ends.h"

namespace Above {
// Inside a catch block: logs the exception and sends it to the connect server.
inline OpenEnd<void(sv where, sv data)> ReportException{"Logger.LogException", "net"};
inline OpenEnd<std::string()> GetRandomTip{"TipManager.GetRandomTip", "data"};
inline OpenEnd<std::string()> CurrentSystemLanguage{"LanguageManager.CurrentSystemLanguage", "data"};
inline OpenEnd<i32()> GetDisplayWorld{"WorldManager.GetDisplayWorld", "map"};
}  // namespace Above
