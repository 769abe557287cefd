// Whether a value is one of a few.
#pragma once
#include "engine/core/types.h"

template <class T>
constexpr bool isAnyOf(T value, std::initializer_list<std::type_identity_t<T>> all) {
  return std::find(all.begin(), all.end(), value) != all.end();
}
