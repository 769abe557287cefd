#include "engine/core/life.h"

COMPONENT(PoolLife, Component)

SpawnMark::SpawnMark(const SceneObject* o) : _object(o), _set(o) {
  if (!o) return;
  _reference = o->above<PoolLife>();
  if (_reference) _generation = _reference->generation;
}
