#include "login/channel_change.h"

#include "data/composite_format.h"
#include "data/language.h"
#include "net/channels.h"
#include "net/packet_receiver.h"
#include "net/server_data.h"
#include "ui/result_texts.h"

using enum PacketCode;

constexpr i32 kTitle = 1800;
constexpr ResultText kRefusals[] = {{1, 1802}, {2, 1803, ResultText::Number}, {3, 1804}, {4, 1805}, {5, 2448}};

ChannelChange::ChannelChange() {
  PacketReceiver::RegisterCallback(CHANNEL_LIST, this, &ChannelChange::handleList);
  PacketReceiver::RegisterCallback(CHANNEL_SELECT, this, &ChannelChange::handleSelect);
}

void ChannelChange::handleList(InPacket& packet) {
  OnList.raise();
  if (const u8 result = packet.GetUInt8()) ShowResult(result, packet, kTitle, std::span(kRefusals).first(3));
  else ServerData::ParseServerData(packet);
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
  if (const u8 result = packet.GetUInt8()) return ShowResult(result, packet, kTitle, kRefusals);
  ServerData::Get().CurrentChannel = packet.GetUInt32();
  kChannelChange->RaiseEvent();
}
