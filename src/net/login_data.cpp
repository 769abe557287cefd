#include "net/login_data.h"

#include "net/network_manager.h"

void LoginData::ClearData() {
  auto& data = the<LoginData>();
  for (auto* text : {&data.Account, &data.Password, &data.SocialID, &data.JWT}) text->clear();
  data.AccountID = 0;
  data.SocialProvider = 0;
}

void LoginData::SendLogin() {
  auto& data = the<LoginData>();
  auto& link = NetworkManager::Get();
  if (link.CurrentConnectionType == ConnectionType::ChangeChannel)
    OutPacket(PacketCode::SERVER_MOVE_AUTH).AddUInt32(data.AccountID).AddString(link.ChannelChangeToken).Send();
  else OutPacket(PacketCode::LOGIN).AddString(data.AccountData).AddString(data.JWT).Send();
}
