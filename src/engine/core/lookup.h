// Short ways to look something up.
#pragma once
#include "engine/core/types.h"

template <class T>
constexpr bool isAnyOf(T value, std::initializer_list<std::type_identity_t<T>> all) {
  return std::find(all.begin(), all.end(), value) != all.end();
}

template <class Map, class Key>
auto* valueIn(Map& map, const Key& key) {  // none when nothing has that key
  auto at = map.find(key);
  return at == map.end() ? nullptr : &at->second;
}
