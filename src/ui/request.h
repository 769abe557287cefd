// A request whose answer begins with a result byte, 0 for yes. Until it is there the window is locked; a refusal is told in the
// dialog of its result. A member of the window's component:
//   _delete.Listen(PacketCode::CHARACTER_DELETE, {{2, 0, 2676}, {Refusal::kOthers, 0, 1772}});
//   _delete.Send(OutPacket(PacketCode::CHARACTER_DELETE).AddUInt32(id));
#pragma once
#include "engine/core/thing.h"
#include "net/packet.h"

struct Refusal {
  static constexpr i32 kOthers = -1;  // all results that have no row of their own
  i32 result, title, content;         // general texts
};

class Request : public Thing {
 public:
  std::function<void(bool)> Lock;             // true as it is sent; false with its answer, or when the link is lost
  std::function<void(InPacket&)> OnAccepted;  // reads on behind the result
  std::function<void(u8 result)> OnRefused;

  void Listen(PacketCode, std::vector<Refusal>);
  void Send(const OutPacket&);  // nothing while the link is down

 private:
  void HandleAnswer(InPacket&);
  std::vector<Refusal> _refusals;
};
