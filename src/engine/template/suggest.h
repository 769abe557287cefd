#pragma once
#include "engine/core/types.h"

std::string didYouMean(sv wanted, const std::vector<std::string>& known);  // " (did you mean "x"?)", or nothing
std::string plainName(sv field);                                           // _hpFill, m_HPFill, HPFill -> hpfill
sv withoutPrefix(sv field);                                                // _hpFill -> hpFill
