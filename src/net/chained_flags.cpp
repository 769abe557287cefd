#include "net/chained_flags.h"

void ChainedFlags::Read(InPacket& packet) {
  _flags.clear();
  for (auto [word, mask] :
       packet.GetList(packet.GetUInt8(), [](InPacket& p) { return std::pair<u8, u32>{p.GetUInt8(), p.GetUInt32()}; }))
    for (u32 bit = 0; bit < 32; ++bit)
      if (mask >> bit & 1) _flags.push_back(word * 32u + bit);
}

void ChainedFlags::Write(OutPacket& packet) const {
  std::map<u8, u32> words;
  for (u32 id : _flags) words[u8(id >> 5)] |= 1u << (id & 31);
  packet.AddUInt8(u8(words.size()));
  for (auto [word, mask] : words) packet.AddUInt8(word).AddUInt32(mask);
}
