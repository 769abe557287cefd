#include "character/user_manager.h"

#include "app/player_events.h"
#include "assets/app_helper.h"
#include "assets/scene_loader.h"
#include "engine/core/clock.h"
#include "login/reconnect.h"
#include "map/world_data.h"
#include "map/world_manager.h"
#include "net/network_manager.h"
#include "net/packet_receiver.h"
#include "net/sender.h"
#include "ui/manager.h"
#include "ui/popup.h"
#include "ui/result_texts.h"
#include "ui/world_events.h"
#include "units/loot_manager.h"
#include "units/player_intent.h"
#include "units/viewport_manager.h"
#include "units/world_player.h"

UserManager::UserManager() {
  NetworkManager::Get().OnDisconnect.on(this, [this] {  // the next server knows of neither
    IsLoadingWorld = false;
    AlsoAsked = 0;
    _askedToLeave.reset();
  });
}
void UserManager::Init() {
  InitCharacter();
  SceneLoader::OnLoadScene().on(this, [this](i32 scene) {
    if (scene != SceneLoader::kCharacterSelect && scene != SceneLoader::kCharacterCreate) return;
    auto& events = the<WorldEvents>();
    events.OnChangeMap.raise(WorldData::kNoWorld);  // all that is about the last one's map ends with it
    events.OnWorldTeleport.raise();
    InitCharacter();
  });
}
void UserManager::InitCharacter() {
  ID = AlsoAsked = 0;
  Name.clear();
  PKLevel = 255;
  World = 0;
  X = Y = Direction = 0;
  _power = _powerMax = {};
}
bool UserManager::IsLive() {
  auto* me = ViewportManager::GetPlayerMine();
  return SceneLoader::IsGameplay() && me && me->IsLive;
}

void UserManager::SetPlace(const CharacterPlace& place) {
  World = place.world;
  X = place.x, Y = place.y;
  Direction = place.direction;
  MapChangeTimestamp = place.mapChangeStamp;
  WorldName = place.worldName;
}
void UserManager::Teleport(const CharacterPlace& place) {
  auto& events = the<WorldEvents>();
  if (place.world != World) {
    const bool isWayBack = _cameFrom == place.world;
    _cameFrom = isWayBack ? std::nullopt : std::optional(World);
    events.OnChangeMap.raise(place.world);
    if (!isWayBack) events.OnMoveOn.raise();
  }
  events.OnWorldTeleport.raise();
  SetPlace(place);
}
void UserManager::EnterWorldAgain(const CharacterPlace& place) {
  Teleport(place);
  MovementSerial = 0;
  IsLoadingWorld = true;
  if (SceneLoader::IsGameplay()) WorldManager::StartLoading();
}
// Whose first map still loads has no unit yet, and is sent on all the same.
void UserManager::HandleRespawn(InPacket& p) {
  auto* me = ViewportManager::GetPlayerMine();
  if (!me && !IsLoadingWorld) return;
  Teleport(CharacterPlace::Read(p));
  WorldManager::StartLoading();
  if (me) me->IsLive = true;
}
void UserManager::HandleWarp(InPacket& p) {
  auto* me = ViewportManager::GetPlayerMine();
  if (!me && !IsLoadingWorld) return;
  the<PlayerEvents>().OnLeave.raise();
  if (me) me->SetMoving(false);
  const auto place = CharacterPlace::Read(p);
  if (place.world == World) the<WorldEvents>().OnMoveOn.raise();  // as from one arena into the next
  Teleport(place);
  ViewportManager::RemoveAllUnits(false);
  the<LootManager>().RemoveAllLoot();
  WorldManager::StartLoading();
}
void UserManager::HandleAutomaticMove(InPacket& p) {
  enum : u8 { kGo, kNoMore };
  auto& player = the<PlayerIntent>();
  u8 kind = p.GetUInt8();
  if (kind == kGo) {
    const f32 x = p.GetFloat(), z = p.GetFloat();
    player.Begin({.what = Intent::Walk, .place = {x, 0, z}, .by = Intent::Server});
  } else if (kind == kNoMore && player.Now().by == Intent::Server) {
    player.End();
  }
}

bool UserManager::IsLogout() const {
  constexpr f64 kPatience = 3;  // seconds: whom the server keeps without a word walks on, and may ask again
  return _askedToLeave && Time::wall() - *_askedToLeave < kPatience;
}
void UserManager::AskForLogout(u8 kind) {
  if (IsLogout() || !NetworkManager::Get().Link::IsConnected()) return;  // also whom the server has not let in yet
  _askedToLeave = Time::wall();
  Sender::SendLogout(kind);
}
void UserManager::HandleLogout(InPacket& p) {
  u8 kind = p.GetUInt8(), stage = p.GetUInt8();
  if (stage == 1 && !NetworkManager::Get().IsLost()) UIManager::CreateQuitTimer();  // a server that was left lets nobody wait
  if (stage != 1) _askedToLeave.reset();
  if (stage != 0) return;
  if (kind == 0) AppHelper::Quit();
  if (kind == 1 || kind == 2) SceneLoader::LoadScene(kind == 1 ? SceneLoader::kCharacterSelect : SceneLoader::kLogin);
  if (kind == 0 || kind == 2) NetworkManager::CloseConnection(kind == 0);  // the next scene is asked for: nobody reconnects
}

void UserManager::HandleChangeName(InPacket& p) {
  constexpr ResultText refusals[] = {{1, 85}, {2, 1248}, {3, 1247}, {4, 1246}, {5, 2677}};
  u8 result = p.GetUInt8();
  if (result == 0) {
    Name = p.GetString();
    u8 colors = p.GetUInt8();
    std::string a = p.GetString(), b = p.GetString();
    if (auto* me = ViewportManager::GetPlayerMine()) {
      me->SetNameColor(colors, std::move(a), std::move(b));
      me->SetName(Name);
    }
    UIPopUpManager::Show(0, 1245);
  } else {
    ShowResult(result, p, 91, refusals);
  }
  OnChangeName.raise(result == 0);
}

PACKETS(Gameplay, {RESPAWN, to<&UserManager::HandleRespawn>}, {WARP, to<&UserManager::HandleWarp>})
PACKETS(Always, {AUTOMATIC_MOVE, to<&UserManager::HandleAutomaticMove>}, {LOGOUT, to<&UserManager::HandleLogout>},
        {CHANGE_NAME, to<&UserManager::HandleChangeName>})
