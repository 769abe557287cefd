/*
 * Measures the way from received bytes to values. The first figure takes 10,000 encoded frames
 * apart and passes each packet to its handler, the second reads long lists of records out of one
 * packet. Streams and packets are made in the preparation, so encoding is not timed.
 */
#include "benchmarks/bench.h"
#include "engine/core/client.h"
#include "net/frame_codec.h"
#include "net/network_settings.h"
#include "net/packet_receiver.h"

namespace {
struct UnitRecord {
  u32 index;
  u16 kind;
  u8 x, y;
  f32 direction;
  i32 level;
  i64 health, mostHealth;
  u32 flags, guild;
  u8 state[5];
};
// The order of the reads is the order in the payload: 4 + 2 + 1 + 1 + 4 + 4 + 8 + 8 + 4 + 4 + 5 =
// 45 bytes. Each read is a statement of its own, which fixes that order.
UnitRecord readUnit(InPacket& p) {
  UnitRecord u;
  u.index = p.GetUInt32();
  u.kind = p.GetUInt16();
  u.x = p.GetUInt8();
  u.y = p.GetUInt8();
  u.direction = p.GetFloat();
  u.level = p.GetInt32();
  u.health = p.GetInt64();
  u.mostHealth = p.GetInt64();
  u.flags = p.GetUInt32();
  u.guild = p.GetUInt32();
  for (u8& s : u.state) s = p.GetUInt8();
  return u;
}
constexpr i32 kRecords = 2900;  // as many as a packet holds
}  // namespace

FIGURE("net", "10,000 packets out of the stream and to their handlers", "ms", 5) {
  auto client = std::make_shared<Client>();
  auto listener = std::make_shared<Thing>();
  PacketReceiver::RegisterCallback(PacketCode::MIX, listener.get(), [](InPacket& p) { p.GetUInt32(); });
  Bytes stream;
  // One encoder makes all frames in turn, with the same keys as the receiver below.
  PacketEncode encode(NetworkSettings::kRealmKeys);
  for (int i = 0; i < 10000; ++i) {
    Bytes frame = encode.Encode(u16(PacketCode::MIX), Bytes(45));
    stream.insert(stream.end(), frame.begin(), frame.end());
  }
  return [client, listener, stream] {
    // The stream starts from its first frame in every run, so it gets a new receiver with nothing
    // left over.
    TcpReceive receive(NetworkSettings::kRealmKeys);
    std::vector<InPacket> packets;
    receive.WriteData(stream, packets);
    for (auto& p : packets) PacketReceiver::ReceivePacket(p);
  };
}

FIGURE("net", "1,000,000 unit records of 45 bytes", "ms", 20) {
  auto packet = std::make_shared<InPacket>(0, Bytes(kRecords * 45, 1));
  return [packet] {
    // 344 full lists and a last one of 2,400 records, which min() cuts short.
    for (i32 left = 1'000'000; left > 0; left -= kRecords) {
      // Goes back to the start, so that one packet serves all 345 lists.
      packet->Rewind();
      // Every byte of the payload is 1, so the last byte of the last record must be 1 too.
      if (packet->GetList(std::min(left, kRecords), readUnit).back().state[4] != 1) bench::missed("wrong value");
    }
  };
}
