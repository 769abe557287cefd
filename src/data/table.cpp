#include "data/table.h"

size_t TableKeys::search(i64 key) const {
  auto it = std::lower_bound(keys_.begin(), keys_.end(), key);
  return it != keys_.end() && *it == key ? size_t(it - keys_.begin()) : keys_.size();
}

size_t TableKeys::groupEnd(size_t first) const {
  return size_t(std::upper_bound(keys_.begin() + i64(first), keys_.end(), keys_[first]) - keys_.begin());
}

std::vector<u32> TableKeys::sort() {
  std::vector<u32> order;
  if (!std::is_sorted(keys_.begin(), keys_.end())) {
    order.resize(keys_.size());
    std::iota(order.begin(), order.end(), 0);
    std::stable_sort(order.begin(), order.end(), [&](u32 a, u32 b) { return keys_[a] < keys_[b]; });
    std::vector<i64> sorted;
    for (u32 i : order) sorted.push_back(keys_[i]);
    keys_ = std::move(sorted);
  }
  direct_.clear();
  if (!keys_.empty() && keys_.front() >= 0 && keys_.back() < i64(keys_.size()) * 64) {
    direct_.assign(size_t(keys_.back()) + 1, u32(keys_.size()));
    for (size_t i = keys_.size(); i-- > 0;) direct_[size_t(keys_[i])] = u32(i);
  }
  return order;
}
