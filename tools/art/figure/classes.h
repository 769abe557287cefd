#pragma once
#include "figure/look.h"

const std::vector<Look>& classLooks();  // by class number
