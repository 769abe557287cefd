/*
 * SetFollowing starts a routine that copies the target's place frame by frame; once its condition
 * fails, the object is despawned.
 */
#include "assets/follow.h"

#include "assets/object_pool.h"

CONTENT_COMPONENT(Follow, Component, ToFollow, AutoSet, Rotate)

void Follow::SetFollowing(SceneObject* to) {
  Following = true;
  ToFollow = to;
  // Otherwise two loops would run, and the older could despawn the object as well.
  _routine.stop();
  _routine = start(UpdateC());
}

Routine Follow::UpdateC() {
  while (Following && ToFollow && ToFollow->activeInHierarchy()) {
    object->setPosition(ToFollow->position());
    if (Rotate) object->setRotation(ToFollow->rotation());
    co_await endOfFrame();  // the target has its final place by then
  }
  PoolManager::Despawn(object);
}

void Follow::onEnable() {
  if (AutoSet) SetFollowing(ToFollow.get());
}
void Follow::onDisable() {
  stopRoutines();
  if (AutoSet) return;
  // Forgotten, so that a pooled object does not start its next use with the old target.
  ToFollow = {};
  Following = false;
}
