// The merchant whose goods were listed last: his window writes it, items ask.
#pragma once
#include "engine/core/types.h"

struct OpenShop {  // the<OpenShop>()
  u8 Type = 0;     // 0: an ordinary one
};
