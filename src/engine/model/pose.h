// Who moves the bones of a skeleton. Skinned meshes read it each frame; the animation component is one.
#pragma once
#include "engine/core/object.h"

struct PoseSource : Component {
  // One a bone: from the bind pose to the present one, in the space of the own object. None: the bind pose.
  virtual std::span<const Mat4> bones() const { return {}; }
};
