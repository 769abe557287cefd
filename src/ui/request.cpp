#include "ui/request.h"

#include "engine/ui/control.h"
#include "net/network_manager.h"
#include "net/network_manager_css.h"
#include "net/packet_receiver.h"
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
  PacketReceiver::RegisterCallback(code, this, [this, read](InPacket& p) {
    Free();
    if (read) read(p);
  });
}
void Request::Listen(PacketCodeCSS code, std::function<void(InPacket&)> read) {
  _codeCSS = code;
  NetworkManagerCSS::RegisterCallback(code, this, [this, read](InPacket& p) {
    Free();
    if (read) read(p);
  });
}

Request::~Request() {
  for (auto& control : _locked)
    if (control && _isWaiting) control->lock(*this, false);
}
bool Request::Send(const OutPacket& packet) { return !_isWaiting && Ask(packet); }
bool Request::Ask(const OutPacket& packet) {
  if (!_codeCSS && !NetworkManager::Get().IsConnected()) return false;
  if (!std::exchange(_freesItself, true)) FreeByItself();
  Wait(true);
  _codeCSS ? packet.SendCSS() : packet.Send();
  return true;
}
void Request::FreeByItself() {
  if (auto* window = _owner->object->above<UIWindow>())
    window->OnStateChangeEvent.on(this, [this](bool open) {
      if (!open) Free();
    });
  if (!_codeCSS) return void(NetworkManager::Get().OnDisconnect.on(this, &Request::Free));
  NetworkManagerCSS::Get().OnDisconnect.on(this, [this] {
    if (!NetworkManagerCSS::IsQueued(*_codeCSS)) Free();  // else it leaves with the next link
  });
}
void Request::Free() {
  if (_isWaiting) Wait(false);
}
void Request::Wait(bool on) {
  if (_isWaiting == on) return;
  _isWaiting = on;
  if (_spinner) UIServerWait::Show(*_spinner, *this, on);
  for (auto& control : _locked)
    if (control) control->lock(*this, on);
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
