#pragma once
#include "kit/model.h"

struct Joint {
  std::string name;
  i32 parent;
  vec3 at;  // in the bind pose, where all bones are parallel to the axes
};
using Skeleton = std::vector<Joint>;
