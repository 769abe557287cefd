#include "net/frame_codec.h"

#include "engine/core/client.h"
#include "net/network_settings.h"

namespace {
constexpr i32 kCountedHeader = 6;  // the part of the header that the length field counts: opcode and length

template <class T>
void write(u8* to, T v) {
  std::memcpy(to, &v, sizeof v);
}
template <class T>
T read(const u8* from) {
  T v;
  std::memcpy(&v, from, sizeof v);
  return v;
}
int indexOf(const std::array<u8, 8>& keys, u8 key) {  // -1: none
  auto found = std::find(keys.begin(), keys.end(), key);
  return found == keys.end() ? -1 : int(found - keys.begin());
}
}  // namespace

PacketEncode::PacketEncode() : PacketEncode(the<NetworkSettings>().keys) {}
PacketEncode::PacketEncode(const FrameKeys& keys)
    : _keys(keys), _random(u32(std::chrono::steady_clock::now().time_since_epoch().count())) {}

Bytes PacketEncode::Encode(u16 code, std::span<const u8> payload) {
  u8 i, j;
  do {
    _random = _random * 1664525 + 1013904223;
    i = _random >> 29, j = _random >> 26 & 7;
  } while (i == LastKey1 || j == LastKey2);
  LastKey1 = i, LastKey2 = j;

  Bytes frame(12 + payload.size());
  frame[0] = _keys.key_1[i], frame[1] = _keys.key_2[j];
  write(&frame[2], ++Serial);
  write(&frame[6], code);
  write(&frame[8], i32(payload.size()) + kCountedHeader);
  std::copy(payload.begin(), payload.end(), frame.begin() + 12);
  u8 key = _keys.key_final[i][j];
  for (u8& b : std::span(frame).subspan(2)) b -= key;
  return frame;
}

bool TcpReceive::readHeader() {
  int i = indexOf(_keys.key_1, _header[0]), j = indexOf(_keys.key_2, _header[1]);
  if (i < 0 || j < 0) return false;
  _key = _keys.key_final[size_t(i)][size_t(j)];
  for (u8& b : std::span(_header).subspan(2)) b += _key;
  _code = read<u16>(&_header[6]);
  i32 length = read<i32>(&_header[8]);
  if (length < kCountedHeader || length - kCountedHeader > InPacket::kMostPayload) return false;
  _payload.resize(size_t(length - kCountedHeader));
  _payloadSize = 0;
  return true;
}

bool TcpReceive::WriteData(std::span<const u8> data, std::vector<InPacket>& out) {
  auto take = [&](u8* to, size_t most, u8 key) {
    size_t n = std::min(most, data.size());
    std::transform(data.begin(), data.begin() + i64(n), to, [key](u8 b) { return u8(b + key); });
    data = data.subspan(n);
    return n;
  };
  while (!data.empty()) {
    if (_headerSize < _header.size()) {
      _headerSize += take(&_header[_headerSize], _header.size() - _headerSize, 0);
      if (_headerSize < _header.size()) return true;
      if (!readHeader()) return false;
    }
    _payloadSize += take(_payload.data() + _payloadSize, _payload.size() - _payloadSize, _key);
    if (_payloadSize < _payload.size()) return true;
    out.emplace_back(_code, std::exchange(_payload, {}));
    _headerSize = 0;
  }
  return true;
}
