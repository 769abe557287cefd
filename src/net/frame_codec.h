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
  FrameKeys keys_;
  u8 LastKey1 = 255, LastKey2 = 255;
  u32 Serial = 0;
  u32 random_;
};

class TcpReceive {  // cuts the received stream back into packets
 public:
  explicit TcpReceive(const FrameKeys& keys) : keys_(keys) {}
  // False when no frame can look like this: the connection must end. Packets completed before are in `out`.
  bool WriteData(std::span<const u8>, std::vector<InPacket>& out);

 private:
  bool readHeader();
  FrameKeys keys_;
  std::array<u8, 12> header_;
  size_t headerSize_ = 0;
  u8 key_ = 0;
  u16 code_ = 0;
  Bytes payload_;
  size_t payloadSize_ = 0;  // received so far
};
