// Numbers in an order in which packing finds more alike: each as its difference from the one before, all first bytes together,
// then all second ones and so on.
#pragma once
#include "engine/core/types.h"

Bytes apart(std::span<const u32>);
std::vector<u32> together(std::span<const u8>);  // four bytes a number
