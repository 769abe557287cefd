#include "login/reconnect.h"

#include "app/live_setting_flag.h"
#include "assets/scene_loader.h"
#include "character/user_manager.h"
#include "data/defines.h"
#include "engine/core/clock.h"
#include "engine/core/frame.h"
#include "engine/core/scene.h"
#include "net/login_data.h"
#include "net/network_manager.h"
#include "net/network_manager_css.h"
#include "net/packet_receiver.h"
#include "ui/world_events.h"
#include "units/loot_manager.h"
#include "units/viewport_manager.h"
#include "units/world_player.h"

COMPONENT(Reconnect, Component)

static constexpr f64 kMinute = 60;  // that a busy server gets for each of its answers

CharacterPlace CharacterPlace::Read(InPacket& packet) {
  CharacterPlace place;
  place.world = packet.GetUInt16();
  place.x = packet.GetFloat();
  place.y = packet.GetFloat();
  place.direction = packet.GetFloat();
  place.mapChangeStamp = packet.GetInt64();
  place.worldName = packet.GetUInt16();
  return place;
}

void Reconnect::onCreate() {
  auto& game = NetworkManager::Get();
  game.OnDisconnect.on(this, &Reconnect::linkLost);
  game.OnConnect.on(this, &Reconnect::linkConnected);
  game.OnConnectTimeOut.on(this, &Reconnect::tryAgain);
  NetworkManagerCSS::Get().OnConnectHandShake.on(this, &Reconnect::handShaken);
  NetworkManagerCSS::RegisterCallback(PacketCodeCSS::NORMAL_LOGIN, this, &Reconnect::handleLogin);
  NetworkManagerCSS::RegisterCallback(PacketCodeCSS::SOCIAL_LOGIN, this, &Reconnect::handleLogin);
  PacketReceiver::RegisterCallback(PacketCode::CHARACTER_LIST, this, &Reconnect::handleCharacterList);
  PacketReceiver::RegisterCallback(PacketCode::CHARACTER_SELECT, this, &Reconnect::handleCharacterSelect);
  _lost = game.IsLost();  // while this scene was read
}

void Reconnect::linkConnected() {
  show(false);
  _arrival = Time::now() + _grace;
}
void Reconnect::linkLost() {
  _arrival = INFINITY;
  const bool isMove = NetworkManager::Get().CurrentConnectionType == ConnectionType::ChangeChannel;
  if (_open) tryAgain();
  else _lost = !isMove;
  if (auto* me = ViewportManager::GetPlayerMine()) me->SetMoving(false);  // the server has the player here
  ViewportManager::RemoveAllUnits(false);
  the<LootManager>().RemoveAllLoot();
  if (isMove) the<WorldEvents>().OnChangeMap.raise(the<UserManager>().World);  // it is another channel's
}

void Reconnect::onFrame() {
  // Whoever ended the link on purpose has asked for another scene by now.
  if (std::exchange(_lost, false) && !the<Scenes>().loading() && !the<Frame>().quitting()) show(true);
  if (_open && Time::now() >= _deadline) step();
  if (Time::now() < _arrival) return;
  _grace *= 2;  // else nobody would ever be in at a server that needs longer for all who are back at once
  NetworkManager::CloseConnection(false);  // and once more
}

void Reconnect::show(bool on) {
  if (_open == on) return;
  _open = on;
  _login = Login::None;
  _deadline = Time::now() + ReconnectTime;
  OnShow.raise(on);
}

void Reconnect::tryAgain() {
  if (_login != Login::Waiting) _login = Login::None;
}

void Reconnect::step() {
  _deadline = Time::now() + ReconnectTime;
  if (_login == Login::Waiting || _login == Login::Answered) return;
  auto& link = NetworkManagerCSS::Get();
  if (_login == Login::Sent && link.IsReady() && Time::now() < _patience) return;
  if (_login == Login::Sent) NetworkManagerCSS::CloseConnection();  // nobody answers there any more
  _login = link.IsReady() ? Login::Sent : Login::Waiting;
  auto& login = the<LoginData>();
  if (login.IsSocial) OutPacket(PacketCodeCSS::SOCIAL_LOGIN).AddUInt8(login.SocialProvider).AddString(login.SocialID).SendCSS();
  else OutPacket(PacketCodeCSS::NORMAL_LOGIN).AddString(login.Account).AddString(login.Password).SendCSS();
}

// One login at a time: the server may give a new token for each, and only the last one counts.
void Reconnect::handShaken() {
  if (!_open || _login == Login::Answered) return;
  _patience = Time::now() + kMinute;  // somebody is there, who may have everybody's logins to answer after a restart
  bool left = _login == Login::Waiting;
  _login = left ? Login::Sent : Login::None;
  _deadline = Time::now() + ReconnectTime;
  if (!left) step();
}

void Reconnect::handleLogin(InPacket& packet) {
  if (!_open) return;
  _login = Login::Answered;
  if (u8 result = packet.GetUInt8(); result != 0) {
    the<LoginData>().Notice = {39, result == 1 ? packet.GetInt32() : 36};
    return Cancel();
  }
  auto& login = the<LoginData>();
  login.AccountID = packet.GetUInt32();
  login.AccountData = packet.GetString();
  login.IsAuth = packet.GetBool();
  login.JWT = packet.GetString();
  NetworkManager::Reconnect();
}

void Reconnect::Cancel() {  // a login that is under way would sign in later, whoever stands before the form
  if (_login == Login::Sent) NetworkManagerCSS::CloseConnection();
  NetworkManagerCSS::CleanQueue();
  show(false);
  SceneLoader::LoadScene(SceneLoader::kLogin);
  NetworkManager::CloseConnection(false);
}

void Reconnect::handleCharacterList(InPacket& packet) {
  auto& defines = the<GameDefines>();
  defines.NameLenghtMin = packet.GetInt32();
  defines.NameLenghtMax = packet.GetInt32();
  if (packet.GetUInt8() == 0) return NetworkManager::CloseConnection(false);
  _asked = true;
  if (_arrival != INFINITY) _arrival = Time::now() + _grace;
  OutPacket(PacketCode::CHARACTER_SELECT).AddUInt32(the<UserManager>().ID).Send();
}

void Reconnect::handleCharacterSelect(InPacket& packet) {
  const bool asked = std::exchange(_asked, false);
  _arrival = INFINITY;
  _grace = kMinute;
  if (u8 result = packet.GetUInt8(); result != 0) {
    if (!asked) return;  // to whoever pressed "Play" twice, and was let in by then
    the<LoginData>().Notice = {90, result <= 4 ? 90 + result : 91};
    SceneLoader::LoadScene(SceneLoader::kLogin);
    NetworkManager::CloseConnection(false);
    return;
  }
  NetworkManager::Get().CharacterChosen();
  LiveSettingFlag::SendFlags();
  auto& user = the<UserManager>();
  user.EnterWorldAgain(CharacterPlace::Read(packet));
  if (!asked && std::exchange(user.AlsoAsked, 0)) user.AskForLogout(1);  // it is the other one by now: the player chooses again
}
