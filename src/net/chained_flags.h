// A set of small ids. On the wire only the words of 32 ids that hold one travel: u8 count, then u8 word and u32 mask for each.
#pragma once
#include "net/packet.h"

class ChainedFlags {
 public:
  void Read(InPacket&);
  void Write(OutPacket&) const;
  void Add(u32 id) {
    if (!HasId(id)) _flags.push_back(id);
  }
  void Remove(u32 id) {
    if (auto at = std::find(_flags.begin(), _flags.end(), id); at != _flags.end()) _flags.erase(at);
  }
  bool HasId(u32 id) const { return std::find(_flags.begin(), _flags.end(), id) != _flags.end(); }
  void Clear() { _flags.clear(); }
  const std::vector<u32>& Get() const { return _flags; }  // in the order in which they came
  void Set(const ChainedFlags& other) {                   // each id once
    auto ids = other._flags;
    _flags.clear();
    for (u32 id : ids) Add(id);
  }

 private:
  std::vector<u32> _flags;
};
