/*
 * Offers the figure's motions as one read-only list, by reference.
 */
#pragma once
#include "clips/motion.h"

const std::vector<Motion>& figureMotions();
