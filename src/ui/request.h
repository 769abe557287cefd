// A request and its answer: the one way in which windows wait for a server. A member of the component that asks:
//   Request _delete{this};
//   _delete.Listen(PacketCode::CHARACTER_DELETE, 0, {{2, 2676}, {ResultText::kOthers, 1772}});  // in onCreate
//   _delete.Shows(*_spinner);
//   _delete.Locks(*_deleteButton);
//   _delete.Send(OutPacket(PacketCode::CHARACTER_DELETE).AddUInt32(id));
// It is free again with the answer, or NOT_AUTHORIZED in its place, with a lost link, and when the window around the component
// closes. No time frees it but GivesUpAfter: a server that stood still for a while answers everything that it was asked.
#pragma once
#include "engine/core/object.h"
#include "net/packet.h"
#include "ui/result_texts.h"

struct Control;

class Request : public Thing {
 public:
  explicit Request(Component* owner) : _owner(owner) {}
  ~Request() override;

  // Whatever pays, uses up or changes something: nothing goes out while an answer is awaited, so a double tap pays once.
  bool Send(const OutPacket& p) { return Send(p, p.Code()); }
  // A page, a list, the details of a choice: always goes out, and the last one counts. Few answers say what they are about, but
  // servers answer in turn: one to an older question is read, but ends no wait, so what `Locks` names can't be paid at its price.
  bool Ask(const OutPacket& p) { return Ask(p, p.Code()); }  // both: false when nothing was sent, as while the link is down
  // Things of a list wait each for itself, and are sent once: `what` is the thing, which the answer names, too.
  bool Send(const OutPacket&, u64 what);
  bool Ask(const OutPacket&, u64 what);
  std::function<std::optional<u64>(InPacket&)> Names;  // none: whatever waits

  // Answers that begin with a result, 0 for yes: refusals are told by these rows, in dialogs with this title.
  void Listen(PacketCode, i32 title, std::vector<ResultText>);
  std::function<void(InPacket&)> OnAccepted;  // reads on behind the result
  std::function<void(u8 result)> OnRefused;
  // All others go to whoever reads them. With several codes, a question ends with the answer of its own one. Codes that have a
  // row in PACKETS are refused: the answer would never come here. Whoever hears of such an answer calls Free.
  void Listen(PacketCode, std::function<void(InPacket&)> read = {});
  void Listen(PacketCodeCSS, std::function<void(InPacket&)> read = {});  // of the connect server
  template <class Code, class C, class D>
  void Listen(Code code, C* owner, void (D::*read)(InPacket&)) {
    Listen(code, [owner, read](InPacket& p) { (owner->*read)(p); });
  }

  void Shows(SceneObject& spinner) { _spinner = &spinner; }  // a server-spinner, which others may share
  void Locks(SceneObject&);  // the control on it can't be used meanwhile, whatever else says so; nor by a second tap of the same
                             // touch, however fast the answer to a Send is
  void Locks(Component& at) { Locks(*at.object); }
  bool Repeats = false;              // but whoever wants ten of what is sold one by one presses ten times
  f64 GivesUpAfter = INFINITY;       // seconds: where servers may say nothing at all
  std::function<void(bool)> OnWait;  // true as something is sent, false once nothing is awaited
  Signal<> OnNews;                   // data that nobody asked for: some servers answer a button of the same page with them alone

  bool IsWaiting() const { return !_waiting.empty(); }
  bool IsWaiting(u64 what) const { return std::ranges::find(_waiting, what) != _waiting.end(); }
  // The answer that is being read is to an older question: what is chosen by now has another price. One more comes.
  bool IsOutdated() const { return _isOutdated; }
  void Free() { Wait({}); }  // whoever asked no longer waits

 private:
  bool Go(const OutPacket&, u64 what, std::vector<u64> others);
  void Wait(std::vector<u64>);
  void Answered(InPacket&);
  bool TakeOldest(std::optional<u64> answer);  // of the questions that it may be to; true when it was not the newest
  void AskAgain();
  void GiveUp();
  void FreeByItself();
  void ReadResult(InPacket&);

  Ref<Component> _owner;  // which has this as a member, and may be destroyed while its memory stays
  Ref<SceneObject> _spinner;
  std::vector<Ref<Control>> _locked;
  i32 _title = 0;
  std::vector<ResultText> _refusals;
  std::optional<PacketCodeCSS> _codeCSS;
  std::vector<u64> _waiting;         // for what
  std::vector<u64> _asked;           // whose answers are still to come, whether anybody waits for them or not
  std::optional<OutPacket> _newest;  // of these questions
  f64 _patience = INFINITY;          // until when, after an outdated answer
  f64 _givesUp = INFINITY;           // game clock
  i32 _codes = 0;                    // that it listens for
  bool _freesItself = false, _isOutdated = false;
};
