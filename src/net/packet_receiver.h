// Where packets of the game server go. What always goes to the same function stands at the end of the file that has it:
//   PACKETS(Gameplay, {WALK, ViewportManager::HandleObjectWalk}, {POSITION, ViewportManager::HandleObjectPosition})
//   PACKETS(Always, {SKILLS, to<&SkillManager::HandleSkillList>})
// The first word says in which scene the packet counts. All others go to whoever registered: windows come and go.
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
  static bool HasRow(PacketCode);        // in a PACKETS: it goes there and nowhere else
  static PacketReceiver& Get();

  Signal<u8> OnConnectResult, OnLoginResult;  // the result of opcodes 0 and 1, before the session reacts to it

  static void HandleItemDefines(InPacket&);

 private:
  PacketCallbacks<PacketCode> _callback;
};

namespace PacketRows {
enum Scene : u8 { Always, Gameplay };
struct Row {
  PacketCode code;
  void (*handler)(InPacket&);
};
struct List {
  List(Scene, const char* file, std::initializer_list<Row>);  // throws when an opcode has a row already
};
template <auto f>
void to(InPacket& packet) {  // the member function f of the<M>()
  [&]<class M>(void (M::*)(InPacket&)) { (the<M>().*f)(packet); }(f);
}
}  // namespace PacketRows

#define PACKETS(scene, ...)                                              \
  static const PacketRows::List packets##scene = [] {                    \
    using enum PacketCode;                                               \
    using PacketRows::to;                                                \
    return PacketRows::List(PacketRows::scene, __FILE__, {__VA_ARGS__}); \
  }();
