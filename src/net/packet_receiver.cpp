#include "net/packet_receiver.h"

#include "data/defines.h"
#include "net/fixed_packets.h"
#include "net/logger.h"

PacketReceiver& PacketReceiver::Get() { return the<PacketReceiver>(); }

bool PacketReceiver::ReceivePacket(InPacket& packet) {
  auto code = PacketCode(packet.Code());
  try {
    if (auto* fixed = fixedHandler(code)) {
      (*fixed)(packet);
      return fixed->connected();
    }
    if (isWithoutEffect(code)) return true;
    return Get()._callback.call(packet);
  } catch (...) {
    Logger::LogException(codeName(code), true);
    return true;
  }
}

void PacketReceiver::HandleItemDefines(InPacket& packet) {
  auto& limits = the<ItemDefine>();
  limits.MAX_HARMONY_BONUS = packet.GetUInt8();
  limits.MAX_OPTION = packet.GetUInt8();
  limits.MAX_LEVEL = packet.GetUInt8();
  limits.ClassicHarmony = packet.GetBool();
}
