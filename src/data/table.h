// The rows of one data table, ordered by key; rows with one key keep the order of the file. Look-ups give a row or none.
#pragma once
#include "engine/core/types.h"

class TableKeys {
 public:
  static i64 pair(i32 a, i32 b) { return i64(a) * (i64(1) << 32) + (i64(b) - INT32_MIN); }  // ordered by a, then b

 protected:
  size_t find(i64 key) const {  // the first row of the key; the number of rows when there is none
    if (_direct.empty()) return search(key);
    return u64(key) < _direct.size() ? _direct[size_t(key)] : _keys.size();
  }
  size_t groupEnd(size_t first) const;
  std::vector<u32> sort();  // the new order of the rows; empty when it stays
  std::vector<i64> _keys;

 private:
  size_t search(i64 key) const;
  std::vector<u32> _direct;  // by key, where keys are small and many
};

template <class R>
class Table : public TableKeys {
 public:
  const R* find(i64 key) const { return at(TableKeys::find(key)); }
  const R* find(i32 a, i32 b) const { return find(pair(a, b)); }
  std::span<const R> all(i64 key) const {
    size_t first = TableKeys::find(key);
    return first < _rows.size() ? std::span(&_rows[first], groupEnd(first) - first) : std::span<const R>();
  }
  template <class Fits>
  const R* first(Fits fits) const {
    auto it = std::find_if(_rows.begin(), _rows.end(), fits);
    return it == _rows.end() ? nullptr : &*it;
  }
  i64 keyOf(const R& row) const { return _keys[size_t(&row - _rows.data())]; }

  const std::vector<R>& rows() const { return _rows; }
  auto begin() const { return _rows.begin(); }
  auto end() const { return _rows.end(); }
  size_t size() const { return _rows.size(); }
  bool empty() const { return _rows.empty(); }

  // ---- while loading
  void add(i64 key, R row) {
    _keys.push_back(key);
    _rows.push_back(std::move(row));
  }
  void finish() {
    std::vector<R> sorted;
    for (u32 i : sort()) sorted.push_back(std::move(_rows[i]));
    if (!sorted.empty()) _rows = std::move(sorted);
  }
  R* change(i64 key) { return const_cast<R*>(find(key)); }
  std::vector<R>& rows() { return _rows; }

 private:
  const R* at(size_t i) const { return i < _rows.size() ? &_rows[i] : nullptr; }
  std::vector<R> _rows;
};
