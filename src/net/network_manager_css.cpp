#include "net/network_manager_css.h"

#include <nlohmann/json.hpp>

#include "assets/app_helper.h"
#include "assets/build_settings.h"
#include "data/defines.h"
#include "data/language.h"
#include "engine/core/fault_reports.h"
#include "engine/platform/device.h"
#include "net/logger.h"
#include "net/network_settings.h"

NetworkManagerCSS::NetworkManagerCSS() : Link("connect link", enumNames(PacketCodeCSS())) {
  the<FaultReports>().OnReport.on(this, Logger::SendException);
  _callback.add(PacketCodeCSS::CONNECT_SUCCESS, this, &NetworkManagerCSS::handleHandShake);
}
NetworkManagerCSS& NetworkManagerCSS::Get() { return the<NetworkManagerCSS>(); }

void NetworkManagerCSS::ReceivedData(std::string json) {
  auto& link = Get();
  link._userDataConnectJson = std::move(json);
  if (link._userDataConnectJson.empty()) return;
  try {
    auto data = nlohmann::json::parse(link._userDataConnectJson);
    UserDataConnect read{{data.value("connect_ip", "")}, 0};
    if (auto more = data.find("servers"); more != data.end() && !more->is_null())
      for (auto& host : *more) read.hosts.push_back(host);
    i64 port = data.value("connect_port", i64(0));
    if (port != u16(port)) throw std::out_of_range(str("connect_port ", port));
    read.port = u16(port);
    link._userDataConnect = std::move(read);
  } catch (const std::exception& e) { log(Log::Warning, "account service: unusable answer: ", e.what()); }
}

void NetworkManagerCSS::StartConnection() {
  auto& link = Get();
  if (link.IsConnected() || link.connecting() || link._pause.running()) return;
  auto& settings = the<NetworkSettings>();
  auto& data = link._userDataConnect;
  if (link.isTest) {
    link.connect(settings.testHost, settings.testPort);
  } else if (data && !data->hosts[0].empty()) {
    auto& host = data->hosts[link._ipPoolIndex++ % data->hosts.size()];
    link.connect(host, data->port ? data->port : settings.connectPort);
  } else {
    link.connect(IsBrightvale() ? settings.brightvaleHost : settings.host, settings.connectPort);
  }
}
void NetworkManagerCSS::SetTest() { Get().isTest = true; }

void NetworkManagerCSS::CloseConnection() { Get().close(); }
void NetworkManagerCSS::close() {
  _isHandShake = false;
  _handShake.stop();
  _pause.stop();
  disconnect();
}

void NetworkManagerCSS::opened() {
  _handShake.in(10);
  OnConnect.raise();
}
void NetworkManagerCSS::connectTimedOut() {
  close();
  StartConnection();
}
void NetworkManagerCSS::lost() {
  bool beforeHandShake = !_isHandShake;
  close();
  if (beforeHandShake) _pause.in(0.5);
  OnDisconnect.raise();
}
void NetworkManagerCSS::eachFrame() {
  if (_handShake.passed()) {
    log(Log::Warning, "connect link: no handshake");
    close();
    _pause.in(0.5);
  }
  if (_pause.passed() || !_sendQueue.empty()) StartConnection();
}

void NetworkManagerCSS::received(InPacket& packet) { ReceivePacket(packet); }
void NetworkManagerCSS::ReceivePacket(InPacket& packet) {
  auto& link = Get();
  try {
    if (!link._callback.call(packet)) link.dropped(packet.Code(), "nobody handles it");
  } catch (...) { Logger::LogException(CodeName(PacketCodeCSS(packet.Code())), true); }
}

void NetworkManagerCSS::SendPacket(const OutPacket& packet) {
  auto& link = Get();
  if (link._isHandShake) {
    link.transmit(packet);
  } else if (IsQueued(PacketCodeCSS(packet.Code()))) {
    link.dropped(packet.Code(), "one is waiting for the handshake already");
  } else {
    link._sendQueue.push_back(packet);
    StartConnection();
  }
}
bool NetworkManagerCSS::IsQueued(PacketCodeCSS code) {
  return std::ranges::any_of(Get()._sendQueue, [code](auto& p) { return p.Code() == u16(code); });
}
void NetworkManagerCSS::CleanQueue() { Get()._sendQueue.clear(); }

void NetworkManagerCSS::handleHandShake(InPacket& packet) {
  if (!IsConnected()) return;  // closed since it came
  _handShake.stop();
  auto& defines = the<GameDefines>();
  for (i32* length : {&defines.AccountLenghtMin, &defines.AccountLenghtMax, &defines.PasswordLenghtMin,
                      &defines.PasswordLenghtMax, &defines.EmailLenghtMin, &defines.EmailLenghtMax})
    *length = packet.GetInt32();
  _isHandShake = true;
  sendSuccessConnectService();
  for (auto& waiting : std::exchange(_sendQueue, {})) transmit(waiting);
  OnConnectHandShake.raise();
}

void NetworkManagerCSS::sendSuccessConnectService() {
  auto& device = the<Device>();
  OutPacket answer(PacketCodeCSS::CONNECT_SUCCESS);
  answer.AddBool(IsUpdate).AddString(AppHelper::GetBuildType()).AddUInt32(Settings::Version).AddString(AppHelper::GetPlatform());
  answer.AddString(device.identifier).AddString(device.name).AddString(device.model).AddString(device.kind);
  answer.AddString(the<LanguageManager>().CurrentSystemLanguage);
  answer.AddString("").AddString("").AddBool(false).AddBool(false);  // device check: there is none
  answer.AddString(device.region).AddString(_userDataConnectJson).AddString(Client::current().environment.applicationId);
  answer.AddString(CurrentBundleVersion::Version).AddInt32(CurrentBundleVersion::BundleVersionCode);
  transmit(answer);
}
