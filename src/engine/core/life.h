// Objects that are used again are somebody else: rows of lists, units, effects.
#pragma once
#include "engine/core/object.h"

struct PoolLife : Component {  // on every object that a pool lends, those of UIPool and rows of long lists too
  u32 generation = 0;          // another one in each life
};

// Remembers an object in its present life: a pooled one that was parked meanwhile is another one.
class SpawnMark {
 public:
  SpawnMark() = default;
  explicit SpawnMark(const SceneObject*);
  bool holds() const { return !_set || (_object && (!_reference || _reference->generation == _generation)); }

 private:
  Ref<const SceneObject> _object;
  Ref<PoolLife> _reference;  // the nearest at or above it
  u32 _generation = 0;
  bool _set = false;
};
