// Icons on the pictures of a map: they come from a pool and move with what they mark.
#pragma once
#include "assets/object_pool.h"
#include "engine/template/template.h"

inline SceneObject* TakeMapIcon(sv pool, const Template& t, SceneObject* parent) {
  PoolManager::CreatePool("MiniMap", pool, t.root.get());  // a change of maps has emptied all pools
  SceneObject* icon = PoolManager::Create(pool, t.root.get());
  if (!icon) return nullptr;
  icon->setParent(parent);
  icon->setLocalRotation(t.root->localRotation());  // pools keep only its scale
  return icon;
}

// Moving an element draws its canvas anew: these leave alone what stays in its place.
inline void PlaceAt(SceneObject& o, Vec3 at) {
  if (o.localPosition() != at) o.setLocalPosition(at);
}
inline void ScaleTo(SceneObject& o, Vec3 scale) {
  if (o.localScale() != scale) o.setLocalScale(scale);
}
