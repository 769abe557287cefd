#include "login/connect_server_service.h"

#include "assets/scene_loader.h"
#include "data/language.h"
#include "engine/platform/http.h"
#include "login/social_login.h"
#include "net/network_manager_css.h"
#include "net/network_settings.h"

COMPONENT(ConnectServerService, Component, _updateInitEvent, _updateText)

void ConnectServerService::onCreate() {
  if (_updateInitEvent) _updateInitEvent->OnEventRaised.on(this, &ConnectServerService::SendConnect);
  SceneLoader::OnLoadScene().on(this, [this](i32 scene) {
    if (scene == 1) SendConnect();
  });
  auto& link = NetworkManagerCSS::Get();
  link.OnConnectHandShake.on(this, [this] {
    _connected = true;
    cancel(&ConnectServerService::TellOfSilence);
    show(24, "Connected");
  });
  link.OnDisconnect.on(this, [this] { _connected = false; });

  Ask();
}

void ConnectServerService::Ask() {
  constexpr f64 kAgain = 10;  // seconds
  std::string address =
      str(the<NetworkSettings>().accountService, "/api/cs?m=", escapedForAddress(FakeBrowser::CreateUserMetadata()),
          "&product=", escapedForAddress(Client::current().environment.productName));
  the<Http>().get({.address = std::move(address), .mostBytes = 1 << 20, .wholeSeconds = 10}, this, [this](HttpAnswer& answer) {
    if (answer.ok()) NetworkManagerCSS::ReceivedData(std::string(answer.text()));
    else log(Log::Warning, "account service: ", answer.error), later(&ConnectServerService::Ask, kAgain);
    if (!std::exchange(_dataReceived, true) && _readyToConnect) SendConnect();
  });
}

void ConnectServerService::SendConnect() {
  _readyToConnect = true;
  if (_connected) return;
  if (_dataReceived) NetworkManagerCSS::StartConnection();
  show(22, "Connecting");
  constexpr f64 kPatience = 10;  // seconds
  later(&ConnectServerService::TellOfSilence, kPatience);
}
void ConnectServerService::TellOfSilence() { show(204201, "The server doesn't answer. Trying again …"); }
void ConnectServerService::show(i32 text, sv otherwise) {
  if (_updateText) _updateText->set(TextManager::GetText(text, otherwise));
}
