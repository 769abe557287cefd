// Holds an object at a bone of the animator above it: what a hand grips, what hangs on a belt.
#pragma once
#include "engine/animation/animator.h"

struct BoneAnchor : Component {
  std::string bone;
  Vec3 offset;  // from the bone, in its directions
  Quat turn;
  void onLateFrame() override;
  void onEnable() override { onLateFrame(); }

 private:
  Ref<AnimationController> foundIn_;
  std::string found_;
  i32 index_ = -1;  // of the bone that was looked up last
};
