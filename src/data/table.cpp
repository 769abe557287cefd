#include "data/table.h"

size_t TableKeys::search(i64 key) const {
  auto it = std::lower_bound(_keys.begin(), _keys.end(), key);
  return it != _keys.end() && *it == key ? size_t(it - _keys.begin()) : _keys.size();
}

size_t TableKeys::groupEnd(size_t first) const {
  return size_t(std::upper_bound(_keys.begin() + i64(first), _keys.end(), _keys[first]) - _keys.begin());
}

std::vector<u32> TableKeys::sort() {
  std::vector<u32> order;
  if (!std::is_sorted(_keys.begin(), _keys.end())) {
    order.resize(_keys.size());
    std::iota(order.begin(), order.end(), 0);
    std::stable_sort(order.begin(), order.end(), [&](u32 a, u32 b) { return _keys[a] < _keys[b]; });
    std::vector<i64> sorted;
    for (u32 i : order) sorted.push_back(_keys[i]);
    _keys = std::move(sorted);
  }
  _direct.clear();
  if (!_keys.empty() && _keys.front() >= 0 && _keys.back() < i64(_keys.size()) * 64) {
    _direct.assign(size_t(_keys.back()) + 1, u32(_keys.size()));
    for (size_t i = _keys.size(); i-- > 0;) _direct[size_t(_keys[i])] = u32(i);
  }
  return order;
}
