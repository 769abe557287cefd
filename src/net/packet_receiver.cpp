#include "net/packet_receiver.h"

#include "engine/core/client.h"
#include "net/above.h"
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
    if (code == PacketCode::NOT_AUTHORIZED) return Above::ShowSimplePopUp(1907), true;
    return Get()._callback.call(packet);
  } catch (...) {
    Logger::LogException(codeName(code), true);
    return true;
  }
}

void PacketReceiver::HandleItemDefines(InPacket&) {}  // TODO values of ItemDefine
