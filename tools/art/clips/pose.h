#pragma once
#include "clips/curves.h"
#include "figure/bones.h"

namespace art {
using Pose = std::vector<mat4>;  // by bone, in the figure's space
Pose pose(const Curves&, float time, const Carry&);
}  // namespace art
