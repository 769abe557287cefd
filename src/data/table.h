// The rows of one data table, ordered by key; rows with one key keep the order of the file. Look-ups give a row or none.
#pragma once
#include "engine/core/types.h"

class TableKeys {
 public:
  static i64 pair(i32 a, i32 b) { return i64(a) * (i64(1) << 32) + (i64(b) - INT32_MIN); }  // ordered by a, then b

 protected:
  size_t find(i64 key) const {  // the first row of the key; the number of rows when there is none
    if (direct_.empty()) return search(key);
    return u64(key) < direct_.size() ? direct_[size_t(key)] : keys_.size();
  }
  size_t groupEnd(size_t first) const;
  std::vector<u32> sort();  // the new order of the rows; empty when it stays
  std::vector<i64> keys_;

 private:
  size_t search(i64 key) const;
  std::vector<u32> direct_;  // by key, where keys are small and many
};

template <class R>
class Table : public TableKeys {
 public:
  const R* find(i64 key) const { return at(TableKeys::find(key)); }
  const R* find(i32 a, i32 b) const { return find(pair(a, b)); }
  std::span<const R> all(i64 key) const {
    size_t first = TableKeys::find(key);
    return first < rows_.size() ? std::span(&rows_[first], groupEnd(first) - first) : std::span<const R>();
  }
  template <class Fits>
  const R* first(Fits fits) const {
    auto it = std::find_if(rows_.begin(), rows_.end(), fits);
    return it == rows_.end() ? nullptr : &*it;
  }
  i64 keyOf(const R& row) const { return keys_[size_t(&row - rows_.data())]; }

  const std::vector<R>& rows() const { return rows_; }
  auto begin() const { return rows_.begin(); }
  auto end() const { return rows_.end(); }
  size_t size() const { return rows_.size(); }
  bool empty() const { return rows_.empty(); }

  // ---- while loading
  void add(i64 key, R row) {
    keys_.push_back(key);
    rows_.push_back(std::move(row));
  }
  void finish() {
    std::vector<R> sorted;
    for (u32 i : sort()) sorted.push_back(std::move(rows_[i]));
    if (!sorted.empty()) rows_ = std::move(sorted);
  }
  R* change(i64 key) { return const_cast<R*>(find(key)); }
  std::vector<R>& rows() { return rows_; }

 private:
  const R* at(size_t i) const { return i < rows_.size() ? &rows_[i] : nullptr; }
  std::vector<R> rows_;
};
