// For the tools that make and pack content.
#pragma once
#include "engine/core/types.h"

// Calls make(0) to make(count − 1) on all cores, in any order. Inside such a call it takes the cores that are free by then.
void parallel(size_t count, const std::function<void(size_t)>& make);
