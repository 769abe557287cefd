// Where packets of the game server go: about 170 opcodes straight to the managers that own them (fixed_packets.cpp), all others
// to whoever registered for them.
#pragma once
#include "net/packet_callbacks.h"

class PacketReceiver {
 public:
  // PacketReceiver::RegisterCallback(PacketCode::MIX, this, &UIMix::HandleMix); any callable will do in place of the member
  // function
  template <class C, class F>
  static void RegisterCallback(PacketCode code, C* owner, F handler) {
    Get()._callback.add(code, owner, handler);
  }
  static void RemoveCallback(PacketCode code, const Thing* owner) { Get()._callback.remove(code, owner); }
  static bool ReceivePacket(InPacket&);  // false: nobody handles it; an exception ends here and is reported
  static PacketReceiver& Get();

  Signal<u8> OnConnectResult, OnLoginResult;  // the result of opcodes 0 and 1, before the session reacts to it

  static void HandleItemDefines(InPacket&);

 private:
  PacketCallbacks<PacketCode> _callback;
};
