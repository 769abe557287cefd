#include "engine/animation/bone_anchor.h"

CONTENT_COMPONENT(BoneAnchor, Component, bone, offset, turn)

void BoneAnchor::onLateFrame() {
  auto* animator = object->parent() ? object->parent()->above<Animator>() : nullptr;
  i32 index = animator && animator->controller ? animator->controller->skeleton.find(bone) : -1;
  if (index < 0) return;
  Mat4 at = animator->bone(size_t(index));
  object->setLocalPosition(at.point(offset));
  object->setLocalRotation(lookRotation(at.direction({0, 0, 1}), at.direction({0, 1, 0})) * turn);
}
