#include "events/redspire.h"

#include "app/audio_manager.h"
#include "assets/asset_manager.h"
#include "assets/scene_loader.h"
#include "data/defines.h"
#include "data/my_util.h"
#include "engine/ui/plain_text.h"
#include "events/event_manager.h"
#include "map/world_data.h"
#include "map/world_manager.h"
#include "net/packet_receiver.h"
#include "social/chat_manager.h"
#include "ui/popup.h"
#include "ui/timers.h"
#include "ui/world_events.h"
#include "units/viewport_manager.h"
#include "units/world_player.h"

COMPONENT(Redspire, Component)

static void tell(i32 textId) { the<ChatManager>().AddEventMessage(TextManager::GetText(textId)); }
static bool isCurrentEvent() { return the<EventManager>().ID == EventID::REDSPIRE; }

void Redspire::onCreate() {
  PacketReceiver::RegisterCallback(PacketCode::EVENT_REDSPIRE_MONSTER, this, &Redspire::HandleMonster);
  PacketReceiver::RegisterCallback(PacketCode::EVENT_REDSPIRE_WEAPON, this, &Redspire::HandleWeapon);
  PacketReceiver::RegisterCallback(PacketCode::EVENT_REDSPIRE_MESSAGE, this, &Redspire::HandleMessage);
  PacketReceiver::RegisterCallback(PacketCode::EVENT_REDSPIRE_WEAPON_GET, this, &Redspire::HandleWeaponGet);
  the<WorldEvents>().OnChangeMap.on(this, [this](u16) { _weapon = {}; });
  the<WorldManager>().OnLoadMapFinished.on(this, [this](u16 map) {
    if (map == WorldData::kEmberGate && State == ArenaState::PLAYING) Play();
  });
}
void Redspire::Init() {
  Count = TotalCount = 0;
  _weapon = {};
}

void Redspire::StateChange(u8 state, u8 subState) {
  const bool isPlaying = state == ArenaState::PLAYING;
  if (state < ArenaState::PLAYING || (isPlaying && (State == ArenaState::PLAYEND || subState < SubState))) BeginRound();
  if (isPlaying) Play();  // each time: the player may have been away
  else if (state != State) WorldManager::PlayBackground(0, true);
  if (isPlaying) BeginTask(subState);
  State = state, SubState = subState;
  OnState.raise();
}
void Redspire::BeginRound() {  // whoever goes straight into the next one is on the same map
  DestroyWeapon();
  _weapon = {};
  if (WorldManager::World() == WorldData::kEmberGate) UIUpperTimer::UpdateText("");
}
void Redspire::Play() {
  WorldManager::PlayBackground(1, true);
  if (!_weaponRoutine.running()) _weaponRoutine = start(WeaponC());
}
void Redspire::BeginTask(u8 subState) {
  switch (subState) {
    case DOOR_STANDBY:
      AudioManager::PlayClip("eDownGate");
      OnBridgeFall.raise();
      return tell(1107);
    case DOOR_KILL: return UIUpperTimer::UpdateText(1108);
    case STATUE_KILL: UIUpperTimer::UpdateText(1110); return tell(1111);
    case DELIVER_WEAPON: return UIUpperTimer::UpdateText(1112);
    case WEAPON_DELIVERED: return UIUpperTimer::UpdateText(1113);
    case COMPLETE: return UIUpperTimer::UpdateText("");
    default: return;
  }
}

void Redspire::HandleMonster(InPacket& p) {
  if (!SceneLoader::IsGameplay() || !isCurrentEvent()) return;
  Count = p.GetInt32(), TotalCount = p.GetInt32();
  if (SubState != MONSTER_KILL && SubState != BOSS_KILL) return;
  if (Count >= TotalCount) UIUpperTimer::UpdateText("");
  else UIUpperTimer::UpdateText(SubState == MONSTER_KILL ? 1106 : 1109, Count, TotalCount);
}

void Redspire::HandleMessage(InPacket& p) {
  constexpr i32 kFirst = 1116, kDialogs = 4, kAll = 10;  // texts, in the order of the kinds
  u8 kind = p.GetUInt8();
  std::string player = p.GetString();
  if (kind < kDialogs) UIPopUpManager::Show(1115, kFirst + kind);
  else if (kind < kAll) the<ChatManager>().AddEventMessage(MyUtil::BuildString(kFirst + kind, asPlain(player)));
}
void Redspire::HandleWeaponGet(InPacket& p) {
  enum { TooFar = 1, Taken };
  u8 result = p.GetUInt8();
  if (result == TooFar) tell(1126);
  if (result == Taken) tell(1127);
}

// ---- the weapon ---------------------------------------------------------------------------------------------------
void Redspire::HandleWeapon(InPacket& p) {
  if (!SceneLoader::IsGameplay() || !isCurrentEvent()) return;
  const u32 before = _weapon.carrier;
  const bool isPlaying = State == ArenaState::PLAYING;
  if (isPlaying) {
    _weapon.isThere = true;
    _weapon.carrier = p.GetUInt32();
    _weapon.type = p.GetUInt8();
    _weapon.x = p.GetFloat(), _weapon.z = p.GetFloat();
    _weapon.reach = p.GetUInt8();
    kRedspireWeaponType->RaiseEvent(_weapon.type);
  } else {
    _weapon = {};
  }
  const bool isMissing =
      isPlaying && SubState <= DELIVER_WEAPON && _weapon.carrier == kNobody && !WeaponEffect;  // it has just fallen
  if (_weapon.carrier == before && !isMissing) return;
  DestroyWeapon();
  ShowWeapon();
}
void Redspire::ShowWeapon() {
  if (!_weapon.isThere || WeaponEffect) return;
  if (_weapon.carrier == kNobody) CreateWeapon(_weapon.x, _weapon.z);
  else SetWeapon(ViewportManager::FindPlayer(_weapon.carrier));
}
void Redspire::SetWeapon(WorldPlayer* player) {
  if (player && player->ID == _weapon.carrier && !WeaponEffect) CreateWeapon(*player);
}
SceneObject* Redspire::LoadWeapon() {
  auto* effect = AssetManager::LoadEffectTemplate(str("RedspireWeapon0", _weapon.type + 1), "", true);
  WeaponEffect = effect;
  return effect;
}
void Redspire::CreateWeapon(WorldPlayer& player) {
  auto* effect = LoadWeapon();
  if (!effect) return;
  effect->setParent(player.object);
  effect->setLocalPosition({});
  effect->setLocalRotation({});
}
void Redspire::CreateWeapon(f32 x, f32 z) {
  auto* effect = std::isfinite(x + z) ? LoadWeapon() : nullptr;
  if (effect) effect->setPosition(WorldManager::GetHeight(x, z));
}
void Redspire::DestroyWeapon() {
  WeaponEffect.Despawn();
  WeaponEffect = {};
  kRedspireWeaponToggle->RaiseEvent(false);
}

Routine Redspire::WeaponC() {  // shows the weapon, and offers it to whoever stands beside it
  for (;;) {
    co_await seconds(1);
    if (WorldManager::World() != WorldData::kEmberGate || State != ArenaState::PLAYING || SubState > DELIVER_WEAPON) break;
    if (!isCurrentEvent()) continue;  // another one has been told of meanwhile
    ShowWeapon();
    auto* me = ViewportManager::GetPlayerMine();
    if (SubState != DELIVER_WEAPON || _weapon.carrier != kNobody || !me) continue;
    kRedspireWeaponToggle->RaiseEvent(WorldData::Distance2(me->Position(), {_weapon.x, 0, _weapon.z}) <= _weapon.reach);
  }
  DestroyWeapon();
  _weapon = {};
}
