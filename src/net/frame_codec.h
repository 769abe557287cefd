// The frame of both links: two key bytes, then, shifted by the key that they choose, i32 serial, u16 opcode,
// i32 length (payload + 6) and the payload.
#pragma once
#include "net/packet.h"

struct FrameKeys {  // the servers hold the same; the entries of key_1 differ from each other, as do those of key_2
  std::array<u8, 8> key_1, key_2;
  std::array<std::array<u8, 8>, 8> key_final;
};

class PacketEncode {  // one for both links: consecutive frames never share a key byte
 public:
  PacketEncode();  // with the keys of the settings
  explicit PacketEncode(const FrameKeys&);
  Bytes Encode(u16 code, std::span<const u8> payload);

 private:
  FrameKeys _keys;
  u8 LastKey1 = 255, LastKey2 = 255;
  u32 Serial = 0;
  u32 _random;
};

class TcpReceive {  // cuts the received stream back into packets
 public:
  explicit TcpReceive(const FrameKeys& keys) : _keys(keys) {}
  // False when no frame can look like this: the connection must end. Packets completed before are in `out`.
  bool WriteData(std::span<const u8>, std::vector<InPacket>& out);

 private:
  bool readHeader();
  FrameKeys _keys;
  std::array<u8, 12> _header;
  size_t _headerSize = 0;
  u8 _key = 0;
  u16 _code = 0;
  Bytes _payload;
  size_t _payloadSize = 0;  // received so far
};
