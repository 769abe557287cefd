#include "login/channel_change.h"

#include "data/composite_format.h"
#include "data/language.h"
#include "net/channels.h"
#include "net/packet_receiver.h"
#include "net/server_data.h"
#include "ui/popup.h"

using enum PacketCode;

// What the player reads when the server refuses; result 2 comes with a number.
static void showRefusal(u8 result, InPacket& packet, std::span<const i32> texts) {
  if (result == 0 || result > texts.size()) return;
  std::string text = TextManager::GetText(texts[result - 1]);
  UIPopUpManager::Show(1800, result == 2 ? format(text, packet.GetInt32()) : text);
}

ChannelChange::ChannelChange() {
  PacketReceiver::RegisterCallback(CHANNEL_LIST, this, &ChannelChange::handleList);
  PacketReceiver::RegisterCallback(CHANNEL_SELECT, this, &ChannelChange::handleSelect);
}

void ChannelChange::RequestList() { OutPacket::SendSimple(CHANNEL_LIST); }
void ChannelChange::handleList(InPacket& packet) {
  OnList.raise();
  u8 result = packet.GetUInt8();
  if (result == 0) ServerData::ParseServerData(packet);
  else showRefusal(result, packet, std::array{1802, 1803, 1804});
}

bool ChannelChange::CanRequest() const {
  auto* server = ServerData::GetServer(ServerData::Get().SelectedServer);
  return server && server->IsEnabled;
}
void ChannelChange::Request() {
  if (!CanRequest()) return;
  auto* server = ServerData::GetServer(ServerData::Get().SelectedServer);
  OutPacket(CHANNEL_SELECT).AddUInt32(server->ID).AddUInt16(server->Port).Send();
}
void ChannelChange::handleSelect(InPacket& packet) {
  u8 result = packet.GetUInt8();
  if (result != 0) return showRefusal(result, packet, std::array{1802, 1803, 1804, 1805, 2448});
  ServerData::Get().CurrentChannel = packet.GetUInt32();
  kChannelChange->RaiseEvent();
}
