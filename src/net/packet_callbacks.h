// Handlers by opcode, called in the order in which they registered. A handler ends with its owner.
#pragma once
#include "engine/core/signal.h"
#include "net/packet.h"

template <class Code>
class PacketCallbacks {
 public:
  template <class C, class F>
  void add(Code code, C* owner, F f) {
    if constexpr (std::is_member_function_pointer_v<F>) {
      add(code, owner, [owner, f](InPacket& packet) { (owner->*f)(packet); });
    } else {
      _lists[u16(code)].on(owner, [f](InPacket& packet) {
        packet.Rewind();  // each reads it from the start
        f(packet);
      });
    }
  }
  void remove(Code code, const Thing* owner) {
    if (auto list = _lists.find(u16(code)); list != _lists.end()) list->second.off(owner);
  }
  bool call(InPacket& packet) const {  // false: nobody listens
    auto list = _lists.find(packet.Code());
    if (list == _lists.end() || list->second.empty()) return false;
    list->second.raise(packet);
    return true;
  }

 private:
  std::unordered_map<u16, Signal<InPacket&>> _lists;
};
