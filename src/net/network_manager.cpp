#include "net/network_manager.h"

#include "assets/scene_loader.h"
#include "data/language.h"
#include "net/channels.h"
#include "net/login_data.h"
#include "net/packet_receiver.h"
#include "net/sender.h"

using enum ConnectionType;

static constexpr LoginNotice kNoAnswer{39, 1214};
static bool isAmongCharacters() { return SceneLoader::IsCharacterSelect() || SceneLoader::IsCharacterCreate(); }

NetworkManager::NetworkManager() : Link("game link", enumNames(PacketCode())) {
  PacketReceiver::RegisterCallback(PacketCode::PING, this, &NetworkManager::handlePing);
  SceneLoader::OnLoadScene().on(this, &NetworkManager::sceneLoaded);
  the<LanguageManager>().OnChooseLanguage.on(this, Sender::SendLanguage);
}
NetworkManager& NetworkManager::Get() { return the<NetworkManager>(); }

void NetworkManager::StartConnection(std::string ipAddress, u16 port, bool init) {
  auto& link = Get();
  if (link.Link::IsConnected()) return;
  link._ipAddress = ipAddress;
  link._port = port;
  if (init) link._connectTimeoutAttempts = 0;
  link.OnBeginConnect.raise();
  link.connect(std::move(ipAddress), port);
}

void NetworkManager::opened() {
  _authorization.in(10);
  _returns = CurrentConnectionType > ConnectChannel;
}
void NetworkManager::Accepted() {
  _ping.in(10);
  _silence = 0;
  OnConnect.raise();
}
void NetworkManager::LoginAnswered() {
  _authorization.stop();
  _moving = false;
}
void NetworkManager::CharacterChosen() { _returns = false; }

void NetworkManager::connectTimedOut() {
  bool wasMoving = _moving;
  close(false);
  if (++_connectTimeoutAttempts == 3) return giveUp();
  _moving = wasMoving;
  StartConnection(_ipAddress, _port, false);
}

void NetworkManager::giveUp() {
  OnConnectTimeOut.raise();
  if (CurrentConnectionType != ConnectionType::ChangeChannel || !SceneLoader::IsGameplay()) return;
  ChannelChangeToken.clear();
  the<LoginData>().Notice = kNoAnswer;
  SceneLoader::LoadScene(SceneLoader::kLogin);
}

void NetworkManager::CloseConnection(bool onExit) { Get().close(onExit); }
void NetworkManager::lost() {
  if (isAmongCharacters()) the<LoginData>().Notice = kNoAnswer;
  close(false);
}
void NetworkManager::close(bool onExit) {
  _nextPort.reset();
  _authorization.stop();
  _ping.stop();
  bool wasMoving = std::exchange(_moving, false), wasConnected = disconnect();
  if (!onExit && isAmongCharacters()) SceneLoader::LoadScene(SceneLoader::kLogin);
  if (!wasConnected) return;
  OnDisconnect.raise();
  kDisconnected->RaiseEvent();
  if (wasMoving && !onExit) giveUp();
}

void NetworkManager::sceneLoaded(i32) {
  if (!isAmongCharacters()) return;
  _returns = false;
  if (IsConnected()) return;  // else it was lost while the scene loaded
  the<LoginData>().Notice = kNoAnswer;
  SceneLoader::LoadScene(SceneLoader::kLogin);
}

void NetworkManager::ChangeChannel(u16 port, std::string token) {
  auto& link = Get();
  link.CurrentConnectionType = ConnectionType::ChangeChannel;
  link.ChannelChangeToken = std::move(token);
  link._nextPort = port;  // what else this server has said is about its own world, which ends with the link
}
void NetworkManager::move(u16 port) {
  _moving = false;  // the end of the old connection is part of the change
  close(false);
  _moving = true;
  StartConnection(_ipAddress, port, true);
}

void NetworkManager::Reconnect() {
  auto& link = Get();
  link.CurrentConnectionType = ReconnectChannel;
  StartConnection(link._ipAddress, link._port, true);
}

bool NetworkManager::IsConnected() const { return Link::IsConnected() && !_returns; }
void NetworkManager::SendPacket(const OutPacket& packet) {
  using enum PacketCode;
  constexpr PacketCode always[] = {CONNECT_SUCCESS,  LOGIN, SERVER_MOVE_AUTH, CHARACTER_LIST,
                                   CHARACTER_SELECT, PING,  AUTOATTACK_STATE, LOGOUT};
  auto& link = Get();
  if (link.IsConnected() || std::ranges::count(always, PacketCode(packet.Code()))) link.transmit(packet);
  else link.dropped(packet.Code(), "not connected");
}
void NetworkManager::received(InPacket& packet) {
  _silence = 0;
  if (!PacketReceiver::ReceivePacket(packet)) dropped(packet.Code(), "nobody handles it");
}

void NetworkManager::eachFrame() {
  if (auto port = std::exchange(_nextPort, {})) move(*port);
  if (_authorization.passed()) {
    close(false);
    if (SceneLoader::IsLogin()) NetworkManager::Get().OnAuthorizationTimeout.raise(TextManager::GetText(1136));
  }
  if (_ping.passed()) {
    OutPacket(PacketCode::PING).AddFloat(f32(Time::now())).Send();
    _ping.in(10);
  }
  // Pings go out and nothing comes back. When this program has slept or stood still, that is one long frame, and counts little.
  constexpr f64 kLongestSilence = 30, kMostOfAFrame = 0.25;
  if (_ping.running() && (_silence += std::min(Time::unscaledDelta(), kMostOfAFrame)) >= kLongestSilence) {
    log(Log::Warning, "game link: the server has said nothing for ", kLongestSilence, " s");
    lost();
  }
}
void NetworkManager::handlePing(InPacket& packet) { Ping = f32(Time::now()) - packet.GetFloat(); }
