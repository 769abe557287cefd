// Places on models that content names: bones of the animator, or objects below the model.
#pragma once
#include "engine/animation/animator.h"

Vec3 NodePosition(const SceneObject& model, sv name);  // in the world; that of the model when it has no such place

// New objects that stay at the bone, and with its children at all bones that hang on it.
std::vector<SceneObject*> AnchorsAt(Animator&, sv bone, bool childrenToo);
