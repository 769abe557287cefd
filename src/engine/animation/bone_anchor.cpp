#include "engine/animation/bone_anchor.h"

CONTENT_COMPONENT(BoneAnchor, Component, bone, offset, turn)

void BoneAnchor::onLateFrame() {
  auto* animator = object->parent() ? object->parent()->above<Animator>() : nullptr;
  if (!animator || !animator->controller) return;
  if (foundIn_ != animator->controller || found_ != bone) {
    foundIn_ = animator->controller, found_ = bone;
    index_ = foundIn_->skeleton.find(bone);
  }
  if (index_ < 0) return;
  Mat4 at = animator->bone(size_t(index_));
  object->setLocalPosition(at.point(offset));
  object->setLocalRotation(lookRotation(at.direction({0, 0, 1}), at.direction({0, 1, 0})) * turn);
}
