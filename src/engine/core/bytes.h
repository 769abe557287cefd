// Our own binary files: numbers in the machine's order (little-endian), texts with their length before them.
#pragma once
#include "engine/core/types.h"

struct ByteWriter {
  Bytes out;
  template <class T>
    requires(std::is_arithmetic_v<T> || std::is_enum_v<T>)
  void add(T v) {
    addAll(std::span(&v, 1));
  }
  void addAll(const auto& range) {
    std::span s(range);
    auto* p = reinterpret_cast<const u8*>(s.data());
    out.insert(out.end(), p, p + s.size_bytes());
  }
  void addText(sv text) {
    if (text.size() > 0xFFFF) throw std::runtime_error("a text is too long");
    add(u16(text.size()));
    addAll(text);
  }
};

struct ByteReader {  // throws "cut short" in place of reading past the end
  std::span<const u8> in;
  size_t at = 0;

  size_t left() const { return in.size() - at; }
  std::span<const u8> take(size_t n) {
    if (n > left()) throw std::runtime_error("cut short");
    at += n;
    return in.subspan(at - n, n);
  }
  template <class T>
    requires std::is_trivially_copyable_v<T>
  T get() {
    T v;
    std::memcpy(&v, take(sizeof v).data(), sizeof v);
    return v;
  }
  std::string text() {
    auto b = take(get<u16>());
    return {b.begin(), b.end()};
  }
  template <class T>
  std::vector<T> all(size_t count) {  // refuses before it allocates
    if (count > left() / sizeof(T)) throw std::runtime_error("cut short");
    std::vector<T> v(count);
    auto b = take(count * sizeof(T));
    if (count) std::memcpy(v.data(), b.data(), b.size());
    return v;
  }
};
