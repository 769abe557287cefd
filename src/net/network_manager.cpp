#include "net/network_manager.h"

#include "assets/app_helper.h"
#include "assets/build_settings.h"
#include "assets/scene_loader.h"
#include "data/language.h"
#include "net/above.h"
#include "net/channels.h"
#include "net/login_data.h"
#include "net/packet_receiver.h"
#include "net/sender.h"

using enum ConnectionType;

NetworkManager::NetworkManager() : Link("game link", enumNames(PacketCode())) {
  PacketReceiver::RegisterCallback(PacketCode::PING, this, &NetworkManager::handlePing);
  SceneLoader::OnLoadScene().on(this, &NetworkManager::sceneLoaded);
}
NetworkManager& NetworkManager::Get() { return the<NetworkManager>(); }

void NetworkManager::StartConnection(std::string ipAddress, u16 port, bool init) {
  auto& link = Get();
  if (link.IsConnected()) return;
  link._ipAddress = ipAddress;
  link._port = port;
  if (init) link._connectTimeoutAttempts = 0;
  link.OnBeginConnect.raise();
  link.connect(std::move(ipAddress), port);
}

void NetworkManager::opened() { authorization_.in(10); }

void NetworkManager::connectTimedOut() {
  bool wasMoving = moving_;
  close(false);
  if (++_connectTimeoutAttempts == 3) return giveUp();
  moving_ = wasMoving;
  if (SceneLoader::IsLogin()) Above::UpdateWaitState(21, true);
  StartConnection(_ipAddress, _port, false);
}

void NetworkManager::giveUp() {
  OnConnectTimeOut.raise();
  if (CurrentConnectionType != ConnectionType::ChangeChannel || !SceneLoader::IsGameplay()) return;
  ChannelChangeToken.clear();
  SceneLoader::LoadScene(1);
}

void NetworkManager::CloseConnection(bool onExit) { Get().close(onExit); }
void NetworkManager::lost() { close(false); }
void NetworkManager::close(bool onExit) {
  authorization_.stop();
  ping_.stop();
  bool wasMoving = std::exchange(moving_, false), wasConnected = disconnect();
  if (!onExit && (SceneLoader::IsCharacterSelect() || SceneLoader::IsCharacterCreate())) {
    Above::RemoveAllUnits(true);
    Above::RemoveAllLoot();
    SceneLoader::LoadScene(1);
  }
  if (!wasConnected) return;
  OnDisconnect.raise();
  kDisconnected->RaiseEvent();
  if (wasMoving && !onExit) giveUp();
}

void NetworkManager::sceneLoaded(i32) {  // the link was lost while the scene loaded
  if ((SceneLoader::IsCharacterSelect() || SceneLoader::IsCharacterCreate()) && !IsConnected()) SceneLoader::LoadScene(1);
}

void NetworkManager::ChangeChannel(u16 port, std::string token) {
  auto& link = Get();
  link.CurrentConnectionType = ConnectionType::ChangeChannel;
  link.ChannelChangeToken = std::move(token);
  link.moving_ = false;  // the end of the old connection is part of the change
  link.close(false);
  link.moving_ = true;
  StartConnection(link._ipAddress, port, true);
}

void NetworkManager::Reconnect() {
  auto& link = Get();
  link.CurrentConnectionType = ReconnectChannel;
  StartConnection(link._ipAddress, link._port, true);
}

void NetworkManager::SendPacket(const OutPacket& packet) { Get().transmit(packet); }
void NetworkManager::received(InPacket& packet) {
  if (!PacketReceiver::ReceivePacket(packet)) dropped(packet.Code(), "nobody handles it");
}

void NetworkManager::eachFrame() {
  if (authorization_.passed()) {
    close(false);
    if (SceneLoader::IsLogin()) kAuthorizationTimeout->RaiseEvent(TextManager::GetText(1136));
  }
  if (ping_.passed()) {
    OutPacket(PacketCode::PING).AddFloat(f32(Time::now())).Send();
    ping_.in(10);
  }
}
void NetworkManager::handlePing(InPacket& packet) { Ping = f32(Time::now()) - packet.GetFloat(); }

// ---- the packets of this link

void PacketReceiver::HandleConnectSuccess(InPacket& packet) {
  auto& link = NetworkManager::Get();
  u8 result = packet.GetUInt8();
  Get().OnConnectResult.raise(result);
  switch (result) {
    case 0:  // who are you?
      OutPacket(PacketCode::CONNECT_SUCCESS)
          .AddUInt32(the<LoginData>().AccountID)
          .AddString(link.ChannelChangeToken)
          .AddUInt32(Settings::Version)
          .AddBool(link.CurrentConnectionType == ReconnectChannel)
          .AddString(AppHelper::GetPlatform())
          .Send();
      break;
    case 1: {  // accepted
      u32 index = packet.GetUInt32();
      OutPacket::UpdateSeed(packet.GetInt64());
      Above::SetUserIndex(index);
      Above::UpdateIndex(index);
      LoginData::SendLogin();
      link.ping_.in(10);
      link.OnConnect.raise();
      break;
    }
    case 2:
    case 3: NetworkManager::CloseConnection(false); break;
  }
}

void PacketReceiver::HandleLoginResult(InPacket& packet) {
  NetworkManager::Get().authorization_.stop();
  u8 result = packet.GetUInt8();
  Get().OnLoginResult.raise(result);
  if (result == 0) {
    if (SceneLoader::IsLogin()) {
      Above::UpdateWaitState(6, true);
      SceneLoader::LoadScene(2);
    } else if (SceneLoader::IsGameplay()) {
      Sender::SendCharacterList();
    }
  } else if (result == 4 || result == 5) {
    if (SceneLoader::IsGameplay()) SceneLoader::LoadScene(1);
  } else {
    NetworkManager::CloseConnection(false);
  }
}

void PacketReceiver::HandleServerMoveData(InPacket& packet) {
  packet.GetUInt16();
  packet.GetString();
  u16 port = packet.GetUInt16();
  std::string token = packet.GetString();
  Above::StartServerMove();
  NetworkManager::ChangeChannel(port, std::move(token));
}

void PacketReceiver::HandleServerMoveAuth(InPacket& packet) {
  auto& link = NetworkManager::Get();
  link.authorization_.stop();
  link.moving_ = false;
  link.CurrentConnectionType = ConnectChannel;
  u8 result = packet.GetUInt8();
  if (result == 1) {
    NetworkManager::CloseConnection(false);
  } else if (result == 0) {
    link.ChannelChangeToken.clear();
    Sender::SendCharacterList();
  }
}

void PacketReceiver::HandleServerChange(InPacket& packet) {
  if (packet.GetUInt8() == 1) Above::ShowSimplePopUp(0, TextManager::GetText(1328));
}

PACKETS(Always, {CONNECT_SUCCESS, PacketReceiver::HandleConnectSuccess}, {LOGIN, PacketReceiver::HandleLoginResult},
        {SERVER_MOVE_DATA, PacketReceiver::HandleServerMoveData}, {SERVER_MOVE_AUTH, PacketReceiver::HandleServerMoveAuth},
        {SERVER_CHANGE, PacketReceiver::HandleServerChange})
