// Exceptions that whoever runs the servers should know of, say a damaged download: logged here, sent by the connect link.
#pragma once
#include "engine/core/client.h"
#include "engine/core/log.h"
#include "engine/core/signal.h"

struct FaultReports {       // the<FaultReports>()
  Signal<sv, sv> OnReport;  // where, data; raised inside the catch block
};
inline void reportFault(sv where, sv data) {
  reportFault(where);
  the<FaultReports>().OnReport.raise(where, data);
}
