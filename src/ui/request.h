// A request and its answer. Meanwhile its window is locked; it is free again when the answer comes, when the link is lost, and
// when the window closes. A member of the window's component:
//   _delete.Listen(PacketCode::CHARACTER_DELETE, {{2, 0, 2676}, {Refusal::kOthers, 0, 1772}});
//   _delete.Send(OutPacket(PacketCode::CHARACTER_DELETE).AddUInt32(id));
// Such an answer begins with a result byte, 0 for yes; a refusal is told in the dialog of its result. Others go to whoever reads
// them:
//   _enter.Listen(PacketCode::EVENT_ENTER, this, &UIEventV2::HandleEnter);
#pragma once
#include "engine/core/thing.h"
#include "net/packet.h"

struct UIWindow;

struct Refusal {
  static constexpr i32 kOthers = -1;  // all results that have no row of their own
  i32 result, title, content;         // general texts
};

class Request : public Thing {
 public:
  std::function<void(bool)> Lock;             // true as it is sent, false once
  std::function<void(InPacket&)> OnAccepted;  // reads on behind the result
  std::function<void(u8 result)> OnRefused;

  void Listen(PacketCode, std::vector<Refusal>);
  void Listen(PacketCode, std::function<void(InPacket&)> read = {});
  void Listen(PacketCodeCSS, std::function<void(InPacket&)> read = {});  // of the connect server
  template <class Code, class C, class D>
  void Listen(Code code, C* owner, void (D::*read)(InPacket&)) {
    Listen(code, [owner, read](InPacket& p) { (owner->*read)(p); });
  }
  void FreeOnClose(UIWindow&);

  bool Send(const OutPacket&);  // false: not while the link to the game server is down
  bool IsWaiting() const { return _isWaiting; }
  void Free();  // whoever asked no longer waits

 private:
  void ReadResult(InPacket&);
  std::vector<Refusal> _refusals;
  bool _isWaiting = false, _isCSS = false;
};
