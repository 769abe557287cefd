// One message of either protocol: integers and floats little-endian, texts as UTF-8 with a closing 0, booleans as a byte.
#pragma once
#include "net/packet_code.h"

static_assert(std::endian::native == std::endian::little);

// What handlers get of a packet: [] throws when the index is out of range, so that a bad number ends only that packet.
template <class T>
struct PacketList : std::vector<T> {
  using std::vector<T>::vector;
  T& operator[](size_t i) { return this->at(i); }
  const T& operator[](size_t i) const { return this->at(i); }
};

// Reads in order. Past the end every reader gives 0, false or nothing.
class InPacket {
 public:
  static constexpr i32 kMostPayload = 131072;

  InPacket(u16 code, Bytes payload) : _code(code), _buffer(std::move(payload)) { Rewind(); }
  InPacket(InPacket&&) = default;
  InPacket& operator=(InPacket&&) = default;

  u16 Code() const { return _code; }
  const Bytes& Payload() const { return _buffer; }
  bool IsEmpty() const { return _next == _end; }
  void Rewind() { _next = _buffer.data(), _end = _next + _buffer.size(); }

  u8 GetUInt8() { return Get<u8>(); }
  bool GetBool() { return Get<u8>() != 0; }
  i16 GetInt16() { return Get<i16>(); }
  u16 GetUInt16() { return Get<u16>(); }
  i32 GetInt32() { return Get<i32>(); }
  u32 GetUInt32() { return Get<u32>(); }
  i64 GetInt64() { return Get<i64>(); }
  u64 GetUInt64() { return Get<u64>(); }
  f32 GetFloat() { return Get<f32>(); }
  std::string GetString();
  PacketList<u8> GetArray(i32 length);  // always that long, up to the largest payload; zeros when fewer bytes are left
  void Skip(i32 count) { _next += std::clamp<i64>(count, 0, _end - _next); }

  // `count` records as the packet says, or as many as it holds: GetList(p.GetUInt8(), [](InPacket& p) { return p.GetUInt32(); })
  template <class Read>
  auto GetList(i64 count, Read read) {
    PacketList<std::decay_t<decltype(read(*this))>> list;
    for (const u8* before = nullptr; count > 0 && !IsEmpty() && _next != before; --count) {
      before = _next;
      list.push_back(read(*this));
    }
    return list;
  }
  template <class Read>
  auto GetList(Read read) {  // until the end of the packet
    return GetList(INT64_MAX, read);
  }

 private:
  template <class T>
  T Get() {
    T value{};
    if (size_t(_end - _next) < sizeof(T)) {
      _next = _end;
      return value;
    }
    std::memcpy(&value, _next, sizeof(T));
    _next += sizeof(T);
    return value;
  }
  u16 _code;
  Bytes _buffer;
  const u8 *_next, *_end;
};

// OutPacket(PacketCode::WALK).AddUInt8(x).AddUInt8(y).Send();
class OutPacket {
 public:
  explicit OutPacket(PacketCode code) : _code(u16(code)) {}
  explicit OutPacket(PacketCodeCSS code) : _code(u16(code)) {}
  static OutPacket Create(PacketCode code) { return OutPacket(code); }

  u16 Code() const { return _code; }
  i32 Size() const { return i32(_bufferList.size()); }
  const Bytes& Payload() const { return _bufferList; }

  OutPacket& AddValue(u8 v) { return Add(v); }
  OutPacket& AddUInt8(u8 v) { return Add(v); }
  OutPacket& AddBool(bool v) { return Add(u8(v)); }
  OutPacket& AddInt16(i16 v) { return Add(v); }
  OutPacket& AddUInt16(u16 v) { return Add(v); }
  OutPacket& AddInt32(i32 v) { return Add(v); }
  OutPacket& AddUInt32(u32 v) { return Add(v); }
  OutPacket& AddInt64(i64 v) { return Add(v); }
  OutPacket& AddUInt64(u64 v) { return Add(v); }
  OutPacket& AddFloat(f32 v) { return Add(v); }
  OutPacket& AddString(sv text);  // ends at the first 0 character: what follows could pass for other fields
  OutPacket& AddArray(std::span<const u8> bytes);

  void Send() const;     // to the game server; dropped while the link is down
  void SendCSS() const;  // to the connect server; waits for the handshake
  static void SendSimple(PacketCode code) { OutPacket(code).Send(); }

  // The game server's clock in milliseconds, set at each login. Movement and attacks carry it as their last field.
  static void UpdateSeed(i64 value);
  void SendTick();

 private:
  template <class T>
  OutPacket& Add(T v) {
    u8 raw[sizeof(T)];
    std::memcpy(raw, &v, sizeof(T));
    _bufferList.insert(_bufferList.end(), raw, raw + sizeof(T));
    return *this;
  }
  u16 _code;
  Bytes _bufferList;
};
