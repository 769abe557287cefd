#include "ui/request.h"

#include "net/network_manager.h"
#include "net/packet_receiver.h"
#include "ui/popup.h"

void Request::Listen(PacketCode code, std::vector<Refusal> refusals) {
  _refusals = std::move(refusals);
  PacketReceiver::RegisterCallback(code, this, &Request::HandleAnswer);
  NetworkManager::Get().OnDisconnect.on(this, [this] {
    if (Lock) Lock(false);
  });
}
void Request::Send(const OutPacket& packet) {
  if (!NetworkManager::Get().IsConnected()) return;
  if (Lock) Lock(true);
  packet.Send();
}
void Request::HandleAnswer(InPacket& p) {
  if (Lock) Lock(false);
  u8 result = p.GetUInt8();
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
