#include "tests/fuzz/targets.h"

#include "engine/core/client.h"
#include "engine/core/log.h"
#include "net/frame_codec.h"
#include "net/network_manager.h"
#include "net/network_manager_css.h"
#include "net/packet_receiver.h"

namespace {
constexpr FrameKeys kPlainKeys = {{0, 1, 2, 3, 4, 5, 6, 7}, {0, 1, 2, 3, 4, 5, 6, 7}, {}};

// A received stream: however it is cut into reads, the same packets come out.
void stream(std::span<const u8> input) {
  if (input.empty()) return;
  size_t step = size_t(input[0]) + 1;
  input = input.subspan(1);
  TcpReceive whole(kPlainKeys), pieces(kPlainKeys);
  std::vector<InPacket> a, b;
  bool good = whole.WriteData(input, a), goodPieces = true;
  for (size_t at = 0; at < input.size() && goodPieces; at += step)
    goodPieces = pieces.WriteData(input.subspan(at, std::min(step, input.size() - at)), b);
  auto same = [](const InPacket& x, const InPacket& y) { return x.Code() == y.Code() && x.Payload() == y.Payload(); };
  if (good != goodPieces || !std::equal(a.begin(), a.end(), b.begin(), b.end(), same)) std::abort();
}

// Packets to their handlers, each as u16 opcode, u8 length and that many bytes; the highest bit means the connect server.
void packets(std::span<const u8> input) {
  Client client;
  NetworkManager::Get();
  NetworkManagerCSS::Get();
  while (input.size() >= 3) {
    u16 code = u16(input[0] | input[1] << 8);
    size_t length = std::min<size_t>(input[2], input.size() - 3);
    InPacket packet(code & 0x7FFF, Bytes(input.begin() + 3, input.begin() + 3 + i64(length)));
    if (code & 0x8000) NetworkManagerCSS::ReceivePacket(packet);
    else PacketReceiver::ReceivePacket(packet);
    input = input.subspan(3 + length);
  }
  takeFaults();  // an exception may end a packet, but nothing else
}
}  // namespace

const std::map<sv, FuzzTarget> kFuzzTargets = {{"stream", stream}, {"packets", packets}};
