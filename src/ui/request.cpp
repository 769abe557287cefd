#include "ui/request.h"

#include "net/network_manager.h"
#include "net/network_manager_css.h"
#include "net/packet_receiver.h"
#include "ui/popup.h"
#include "ui/window.h"

void Request::Listen(PacketCode code, std::vector<Refusal> refusals) {
  _refusals = std::move(refusals);
  Listen(code, this, &Request::ReadResult);
}
void Request::Listen(PacketCode code, std::function<void(InPacket&)> read) {
  PacketReceiver::RegisterCallback(code, this, [this, read](InPacket& p) {
    Free();
    if (read) read(p);
  });
  NetworkManager::Get().OnDisconnect.on(this, &Request::Free);
}
void Request::Listen(PacketCodeCSS code, std::function<void(InPacket&)> read) {
  _isCSS = true;
  NetworkManagerCSS::RegisterCallback(code, this, [this, read](InPacket& p) {
    Free();
    if (read) read(p);
  });
  NetworkManagerCSS::Get().OnDisconnect.on(this, [this, code] {
    if (!NetworkManagerCSS::IsQueued(code)) Free();  // else it leaves with the next link
  });
}
void Request::FreeOnClose(UIWindow& window) {
  window.OnStateChangeEvent.on(this, [this](bool open) {
    if (!open) Free();
  });
}

bool Request::Send(const OutPacket& packet) {
  if (!_isCSS && !NetworkManager::Get().IsConnected()) return false;
  _isWaiting = true;
  if (Lock) Lock(true);
  _isCSS ? packet.SendCSS() : packet.Send();
  return true;
}
void Request::Free() {
  if (std::exchange(_isWaiting, false) && Lock) Lock(false);
}
void Request::ReadResult(InPacket& p) {
  const u8 result = p.GetUInt8();
  if (result == 0) {
    if (OnAccepted) OnAccepted(p);
    return;
  }
  for (auto& row : _refusals)
    if (row.result == result || row.result == Refusal::kOthers) {
      UIPopUpManager::Show(row.title, row.content);
      break;
    }
  if (OnRefused) OnRefused(result);
}
