// Data tables as text: one row a line, cells split by tabs, no quoting. Empty lines and those that begin with // or # are
// skipped.
#pragma once
#include "engine/core/math.h"

// The cells of one row from left to right. Past the last cell a getter gives its type's least value (text: empty).
// A cell that does not convert throws an error that names file, line, cell and value. Lives as long as its FileReader.
class LineReader {
 public:
  LineReader(sv line, sv file, u32 number) : _rest(line), _file(file), _line(number) {}

  char16_t GetInt8();  // one character
  i16 GetInt16() { return integer<i16>(); }
  i32 GetInt32() { return integer<i32>(); }
  i64 GetInt64() { return integer<i64>(); }
  u8 GetUInt8() { return integer<u8>(); }
  u16 GetUInt16() { return integer<u16>(); }
  u32 GetUInt32() { return integer<u32>(); }
  u64 GetUInt64() { return integer<u64>(); }
  f32 GetFloat();
  bool GetBool() { return GetUInt8() != 0; }
  std::string GetString();
  u16 ReadItem(bool readUnsafe = false);  // two cells, group and index; unsafe: any two 32-bit numbers
  void Skip(i32 amount);
  bool IsEmpty() const { return !_more; }
  [[noreturn]] void Fail(sv what) const;  // throws, naming file and line

 private:
  bool next(sv& cell);
  [[noreturn]] void fail(sv cell, sv what) const;
  u64 integer(sv cell, i64 least, u64 most) const;
  template <class Int>
  Int integer() {
    using L = std::numeric_limits<Int>;
    sv cell;
    return next(cell) ? Int(integer(cell, i64(L::min()), u64(L::max()))) : L::min();
  }

  sv _rest, _file;
  u32 _line, _cell = 0;
  bool _more = true;
};

class FileReader {
 public:
  explicit FileReader(sv file, sv bundle = "database");  // no rows when the text is missing
  struct Text {
    std::string text;
  };
  FileReader(Text, sv nameForMessages);
  FileReader(const FileReader&) = delete;

  std::vector<LineReader> Lines;

 private:
  std::string _name, _text;
};

// What a record's columns are made of: row >> r.Id >> item(r.Target) >> skip(2) >> r.Values;
struct ItemCells {
  u16& id;
};
inline ItemCells item(u16& id) { return {id}; }
struct SkippedCells {
  i32 amount;
};
inline SkippedCells skip(i32 cells) { return {cells}; }

inline LineReader& operator>>(LineReader& r, SkippedCells s) { return r.Skip(s.amount), r; }
inline LineReader& operator>>(LineReader& r, ItemCells c) { return c.id = r.ReadItem(), r; }
inline LineReader& operator>>(LineReader& r, u8& v) { return v = r.GetUInt8(), r; }
inline LineReader& operator>>(LineReader& r, u16& v) { return v = r.GetUInt16(), r; }
inline LineReader& operator>>(LineReader& r, i16& v) { return v = r.GetInt16(), r; }
inline LineReader& operator>>(LineReader& r, i32& v) { return v = r.GetInt32(), r; }
inline LineReader& operator>>(LineReader& r, f32& v) { return v = r.GetFloat(), r; }
inline LineReader& operator>>(LineReader& r, bool& v) { return v = r.GetBool(), r; }
inline LineReader& operator>>(LineReader& r, std::string& v) { return v = r.GetString(), r; }
inline LineReader& operator>>(LineReader& r, Vec3& v) { return r >> v.x >> v.y >> v.z; }
template <class T, size_t N>
LineReader& operator>>(LineReader& r, std::array<T, N>& all) {
  for (T& one : all) r >> one;
  return r;
}
template <class T>
struct CellsToTheEnd {
  std::vector<T>& list;
  bool (*stop)(const T&);
};
template <class T>
LineReader& operator>>(LineReader& r, CellsToTheEnd<T> c) {
  while (!r.IsEmpty()) {
    T one{};
    r >> one;
    if (c.stop && c.stop(one)) break;
    c.list.push_back(std::move(one));
  }
  return r;
}
template <class T>  // until the row ends, or at the first value for which stop holds
CellsToTheEnd<T> rest(std::vector<T>& list, std::type_identity_t<bool (*)(const T&)> stop = nullptr) {
  return {list, stop};
}
