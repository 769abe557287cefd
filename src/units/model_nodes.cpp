#include "units/model_nodes.h"

#include "engine/animation/bone_anchor.h"

Vec3 NodePosition(const SceneObject& model, sv name) {
  if (name.empty()) return model.position();
  Animator* animator = model.above<Animator>();
  if (!animator) animator = model.inside<Animator>();
  i32 bone = animator && animator->controller ? animator->controller->skeleton.find(name) : -1;
  if (bone >= 0) return animator->object->world().point(animator->bone(size_t(bone)).offset());
  SceneObject* node = model.find(name);
  return node ? node->position() : model.position();
}

std::vector<SceneObject*> AnchorsAt(Animator& animator, sv bone, bool childrenToo) {
  std::vector<SceneObject*> anchors;
  if (!animator.controller) return anchors;
  const SkeletonData& skeleton = animator.controller->skeleton;
  std::vector<bool> wanted(skeleton.bones.size());
  for (size_t i = 0; i < wanted.size(); ++i) {
    const Bone& b = skeleton.bones[i];
    wanted[i] = b.name == bone || (childrenToo && b.parent >= 0 && wanted[size_t(b.parent)]);
    if (!wanted[i]) continue;
    auto* o = new SceneObject(b.name);
    o->setParent(animator.object);
    o->add<BoneAnchor>()->bone = b.name;
    anchors.push_back(o);
  }
  return anchors;
}
