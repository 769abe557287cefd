#include "ui/request.h"

#include "engine/core/clock.h"
#include "engine/core/frame.h"
#include "engine/ui/control.h"
#include "net/network_manager.h"
#include "net/network_manager_css.h"
#include "net/packet_receiver.h"
#include "ui/buttons.h"
#include "ui/server_wait.h"
#include "ui/window.h"

void Request::Listen(PacketCode code, i32 title, std::vector<ResultText> refusals) {
  _title = title;
  _refusals = std::move(refusals);
  Listen(code, this, &Request::ReadResult);
}
void Request::Listen(PacketCode code, std::function<void(InPacket&)> read) {
  if (PacketReceiver::HasRow(code))
    throw std::logic_error(str("a request waits for ", CodeName(code), ", which has a row in PACKETS"));
  ++_codes;
  PacketReceiver::RegisterCallback(code, this, [this, read](InPacket& p) {
    if (!_owner) return;
    Answered(p);
    if (read) read(p);
  });
}
void Request::Listen(PacketCodeCSS code, std::function<void(InPacket&)> read) {
  _codeCSS = code;
  NetworkManagerCSS::RegisterCallback(code, this, [this, read](InPacket& p) {
    if (!_owner) return;
    Answered(p);
    if (read) read(p);
  });
}
void Request::Locks(SceneObject& o) {
  auto* control = o.get<Control>();
  if (!control) throw std::logic_error(str(o.path(), " is no control"));
  _locked.push_back(control);
}

Request::~Request() {
  for (auto& control : _locked)
    if (control && IsWaiting()) control->lock(*this, false);
}
bool Request::Send(const OutPacket& packet, u64 what) {
  if (IsWaiting(what) || !Go(packet, what, _waiting)) return false;
  for (auto& control : _locked)
    if (control && !Repeats) control->rest();
  return true;
}
bool Request::Ask(const OutPacket& packet, u64 what) {
  if (!Go(packet, what, {})) return false;
  if (_codes && !Names) _asked.push_back(what), _newest = packet;
  _patience = INFINITY;
  return true;
}
bool Request::Go(const OutPacket& packet, u64 what, std::vector<u64> waiting) {
  if (!_codeCSS && !NetworkManager::Get().IsConnected()) return false;
  if (!std::exchange(_freesItself, true)) FreeByItself();
  waiting.push_back(what);
  _givesUp = Time::now() + GivesUpAfter;
  Wait(std::move(waiting));
  _codeCSS ? packet.SendCSS() : packet.Send();
  return true;
}
void Request::FreeByItself() {
  if (auto* window = _owner->object->above<UIWindow>())
    window->OnStateChangeEvent.on(this, [this](bool open) {
      if (!open) Free();
    });
  the<Frame>().at(Moment::Inbox).on(this, [this] {
    if (Time::wall() > _patience) AskAgain();
    if (Time::now() > _givesUp) Free();
  });
  if (!_codeCSS) {
    NetworkManager::Get().OnDisconnect.on(this, &Request::GiveUp);
    return PacketReceiver::RegisterCallback(PacketCode::NOT_AUTHORIZED, this, [this](InPacket&) { GiveUp(); });  // to anything
  }
  NetworkManagerCSS::Get().OnDisconnect.on(this, [this] {
    if (!NetworkManagerCSS::IsQueued(*_codeCSS)) Free();  // else it leaves with the next link
  });
}
void Request::Answered(InPacket& p) {
  const auto what = Names ? Names(p) : _codes > 1 ? std::optional<u64>(p.Code()) : std::nullopt;
  p.Rewind();
  const bool isAsked = what && !Names ? std::ranges::count(_asked, *what) : IsWaiting() || !_asked.empty();
  if (!isAsked) OnNews.raise();  // also while data of another kind are on their way
  _isOutdated = TakeOldest(what);
  _patience = _isOutdated ? Time::wall() + 5 : INFINITY;  // the server may have passed a question over: then it is asked again
  if (_isOutdated) return;
  if (!what) return Free();
  auto waiting = _waiting;
  std::erase(waiting, *what);
  Wait(std::move(waiting));
}
bool Request::TakeOldest(std::optional<u64> answer) {
  const auto isIt = [&](u64 asked) { return !answer || asked == *answer; };
  if (auto oldest = std::ranges::find_if(_asked, isIt); oldest != _asked.end()) _asked.erase(oldest);
  return std::ranges::any_of(_asked, isIt);
}
void Request::AskAgain() {
  _asked.clear();
  _patience = INFINITY;
  if (IsWaiting()) Ask(OutPacket(*_newest));
}
void Request::GiveUp() {
  _asked.clear();
  _patience = INFINITY;
  Free();
}
void Request::Wait(std::vector<u64> waiting) {
  if (!_owner || waiting == _waiting) return;
  _waiting = std::move(waiting);
  const bool on = IsWaiting();
  if (_spinner) UIServerWait::Show(*_spinner, *this, on);
  for (auto& control : _locked) {
    if (!control) continue;
    if (auto* button = control->object->get<UIBusy>()) button->Show(on);
    control->lock(*this, on);
    if (!on && !Repeats) control->restSincePress();  // who pressed again while he waited means nothing that the answer brings
  }
  if (OnWait) OnWait(on);
}

void Request::ReadResult(InPacket& p) {
  const u8 result = p.GetUInt8();
  if (result == 0) {
    if (OnAccepted) OnAccepted(p);
    return;
  }
  ShowResult(result, p, _title, _refusals);
  if (OnRefused) OnRefused(result);
}
