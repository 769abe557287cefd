// Colours and values along a line or a life, from 0 to 1.
#pragma once
#include "engine/core/fields.h"

struct ColorKey {
  f32 at = 0;
  Color color;
};
RECORD(ColorKey, at, color)
struct ValueKey {
  f32 at = 0, value = 1;
};
RECORD(ValueKey, at, value)

template <class Key, class Value>
Value along(const std::vector<Key>& keys, f32 at, Value Key::* member, Value otherwise) {
  if (keys.empty()) return otherwise;
  size_t i = 0;
  while (i < keys.size() && keys[i].at <= at) ++i;
  if (i == 0) return keys.front().*member;
  if (i == keys.size()) return keys.back().*member;
  return mix(keys[i - 1].*member, keys[i].*member, (at - keys[i - 1].at) / (keys[i].at - keys[i - 1].at));
}
inline Color along(const std::vector<ColorKey>& k, f32 at) { return along(k, at, &ColorKey::color, Color()); }
inline f32 along(const std::vector<ValueKey>& k, f32 at) { return along(k, at, &ValueKey::value, 1.f); }
