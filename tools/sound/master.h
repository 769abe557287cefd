// From a recipe to a finished clip: its level, its ends, its peaks.
#pragma once
#include "clips/clip.h"
#include "measure.h"

Stereo make(const Clip&);  // always the same
