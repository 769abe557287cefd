#include "net/login_data.h"

#include "net/network_manager.h"

void LoginData::SendLogin() {
  auto& data = the<LoginData>();
  auto& link = NetworkManager::Get();
  if (link.CurrentConnectionType == ConnectionType::ChangeChannel)
    OutPacket(PacketCode::SERVER_MOVE_AUTH).AddUInt32(data.AccountID).AddString(link.ChannelChangeToken).Send();
  else OutPacket(PacketCode::LOGIN).AddString(data.AccountData).AddString(data.JWT).Send();
}
