// What players wrote, put into a rich text.
#pragma once
#include "engine/core/types.h"

std::string asPlain(sv);  // stands there as it was written, on one line: tags in it have no effect
