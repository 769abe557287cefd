// What the game server and the client say to each other before the list of characters: the greeting, the login, and the moves
// to another channel. The link itself is NetworkManager's.
#include "assets/app_helper.h"
#include "assets/build_settings.h"
#include "assets/scene_loader.h"
#include "character/user_manager.h"
#include "login/refusals.h"
#include "map/world_manager.h"
#include "net/login_data.h"
#include "net/network_manager.h"
#include "net/packet_receiver.h"
#include "net/sender.h"
#include "ui/popup.h"
#include "units/viewport_manager.h"

static void HandleConnectSuccess(InPacket& packet) {
  auto& link = NetworkManager::Get();
  u8 result = packet.GetUInt8();
  PacketReceiver::Get().OnConnectResult.raise(result);
  switch (result) {
    case 0:  // who are you?
      OutPacket(PacketCode::CONNECT_SUCCESS)
          .AddUInt32(the<LoginData>().AccountID)
          .AddString(link.ChannelChangeToken)
          .AddUInt32(Settings::Version)
          .AddBool(link.CurrentConnectionType == ConnectionType::ReconnectChannel)
          .AddString(AppHelper::GetPlatform())
          .Send();
      break;
    case 1: {  // accepted
      u32 index = packet.GetUInt32();
      OutPacket::UpdateSeed(packet.GetInt64());
      the<UserManager>().Index = index;
      ViewportManager::UpdateIndex(index);
      LoginData::SendLogin();
      link.Accepted();
      break;
    }
    case 2:
    case 3: NetworkManager::CloseConnection(false); break;
  }
}

static void HandleLoginResult(InPacket& packet) {
  NetworkManager::Get().LoginAnswered();
  u8 result = packet.GetUInt8();
  PacketReceiver::Get().OnLoginResult.raise(result);
  if (result == 0) {
    if (SceneLoader::IsLogin()) SceneLoader::LoadScene(SceneLoader::kCharacterSelect);
    else if (SceneLoader::IsGameplay()) Sender::SendCharacterList();
  } else if (result == 4 || result == 5) {
    if (!SceneLoader::IsGameplay()) return;
    the<LoginData>().Notice = {39, FindResult(result, kLoginRefusals)->text};
    SceneLoader::LoadScene(SceneLoader::kLogin);
  } else {
    NetworkManager::CloseConnection(false);
  }
}

static void HandleServerMoveData(InPacket& packet) {
  packet.GetUInt16();
  packet.GetString();
  u16 port = packet.GetUInt16();
  std::string token = packet.GetString();
  WorldManager::StartServerMove();
  NetworkManager::ChangeChannel(port, std::move(token));
}

static void HandleServerMoveAuth(InPacket& packet) {
  auto& link = NetworkManager::Get();
  link.LoginAnswered();
  link.CurrentConnectionType = ConnectionType::ConnectChannel;
  const u8 result = packet.GetUInt8();
  link.ChannelChangeToken.clear();
  if (result != 0) return NetworkManager::CloseConnection(false);  // which brings the player back from behind the cover
  Sender::SendCharacterList();
}

static void HandleServerChange(InPacket& packet) {
  if (packet.GetUInt8() == 1) UIPopUpManager::Show(0, 1328);
}

PACKETS(Always, {CONNECT_SUCCESS, HandleConnectSuccess}, {LOGIN, HandleLoginResult}, {SERVER_MOVE_DATA, HandleServerMoveData},
        {SERVER_MOVE_AUTH, HandleServerMoveAuth}, {SERVER_CHANGE, HandleServerChange})
