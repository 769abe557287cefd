#include "units/player_intent.h"

#include "character/character_manager.h"
#include "combat/attack_manager.h"
#include "combat/auto_attack.h"
#include "combat/battle_rules.h"
#include "data/item_color.h"
#include "data/language.h"
#include "engine/core/frame.h"
#include "engine/core/lookup.h"
#include "events/pandora.h"
#include "map/rest_spot.h"
#include "map/world_data.h"
#include "map/world_manager.h"
#include "net/network_manager.h"
#include "net/packet.h"
#include "social/chat_manager.h"
#include "units/controls.h"
#include "units/loot_manager.h"
#include "units/viewport_manager.h"
#include "units/world_player.h"

PlayerIntent::PlayerIntent() { the<Frame>().at(Moment::Pointer).on(this, &PlayerIntent::Update); }  // before units walk

void PlayerIntent::Begin(Intent intent) {
  if (intent.what != Intent::Walk && !intent.goal) return;
  const bool isSame = intent.goal && intent.goal.get() == _now.goal.get() && intent.what == _now.what;
  if (isSame) intent.goesOn |= _now.goesOn;  // one blow of that fight
  else _wayTo.reset();
  if (intent.what == Intent::Fight && the<AutoAttack>().IsAutoAttack) intent.by = Intent::Hunt;
  if (!isSame && intent.by != Intent::Hunt) _pushedTo.reset();  // hunts go from one to the other, and all may be refused
  if (intent.by == Intent::Hand) {
    if (!isSame) _press = nullptr;
    else if (_now.isSkill && !intent.isSkill) intent.isSkill = true, intent.reach = _now.reach;  // the skill comes first
  }
  _now = intent;
  if (intent.what == Intent::Walk) Update();  // what the hand does is seen at once
}
void PlayerIntent::Press(std::function<void()> act) {
  _press = std::move(act);
  _sincePress.Set(0);
  Update();
}
void PlayerIntent::Stop() {
  End();
  if (auto* me = ViewportManager::GetPlayerMine()) me->SetMoving(false);
}
void PlayerIntent::Interrupt() {
  _pushedTo.reset();
  if (!_now.goesOn || _now.by == Intent::Hunt) return End();
  _now.isSkill = false;
  _now.reach = INFINITY;  // how near the next blow has to be, its try tells
}

// Blows push, too, and on a slow link all steps that were on their way are refused: only time tells.
bool PlayerIntent::IsPushedInVain(Vec3 to) {
  constexpr i32 kMayHappen = 2;
  constexpr f64 kHopeless = 5;   // seconds
  constexpr f32 kSamePlace = 1;  // tiles; some servers reckon it anew each time
  if (!_pushedTo || WorldData::Distance2(*_pushedTo, to) > kSamePlace) _pushedTo = to, _pushes = 0, _sincePush.Set(0);
  return ++_pushes > kMayHappen && _sincePush.GetElapsed() > kHopeless;
}
void PlayerIntent::FindWayAnew(Vec3 from) {
  auto* me = ViewportManager::GetPlayerMine();
  if (!me || me->IsImmobilized()) return;  // who can't take a step, was refused none
  if (!_now.what) _pushedTo.reset();       // who wants to go nowhere, was refused no step
  else if (IsPushedInVain(from)) return the<AutoAttack>().IsAutoAttack ? GiveUp() : Stop();
  if (!me->IsMove) return;  // the server has ended the walk
  _wayTo.reset();
  _search = {};  // at once: who stood meanwhile would tell the server
  me->ClearPath();
  me->MovementTarget = WorldManager::GetHeight(from);
}

bool PlayerIntent::IsLedToFoe() const { return _now.what == Intent::Fight && the<AttackManager>().IsAttackButton(); }

static bool canGoOn(const WorldPlayer* me) {
  return me && me->IsLive && !WorldManager::IsLoading() && !NetworkManager::Get().IsLost();
}
void PlayerIntent::Update() {
  auto* me = ViewportManager::GetPlayerMine();
  if (!canGoOn(me)) return _press = nullptr, End();
  const bool isAway = the<CharacterManager>().IsTeleporting;
  constexpr f64 kMeant = 3;  // seconds
  if (_sincePress.GetElapsed() > kMeant) _press = nullptr;
  if (_press && !isAway && AttackManager::CanAct(me)) std::exchange(_press, nullptr)();
  if (!_now.what) return;
  if (IsOver(*me)) return End();
  const bool isInBlow = me->IsNonLoopAnimation() && _now.by != Intent::Hunt;  // hunts lose no time with its end
  const bool isSteered = StickController::IsMoving() && !IsLedToFoe();
  if (isInBlow || isSteered || isAway || me->IsTranslated) return;
  if (_now.what == Intent::Walk) return Walk(*me);
  const f32 distance = DistanceFrom(me->Position());
  if (distance > _now.reach) Approach(*me, distance);
  else if (_now.what == Intent::Fight) Strike(*me, distance);
  else if (!me->IsMove && (_now.what != Intent::Loot || the<LootManager>().IsLootAvailable())) Arrive();
}
bool PlayerIntent::IsOver(const WorldPlayer& me) const {
  if (_now.what == Intent::Walk) return false;
  const SceneObject* goal = _now.goal.get();
  if (!goal || !goal->activeInHierarchy() || (_now.what == Intent::Rest && me.IsMount())) return true;
  if (_now.what != Intent::Fight) return false;
  auto* unit = ViewportManager::FindUnit(_now.index);
  if (!unit || !unit->IsLive) return true;
  return _now.goesOn && !the<AttackManager>().IsFoe(*unit);  // some only while a key is held
}
f32 PlayerIntent::DistanceFrom(Vec3 me) const {
  const Vec3 goal = _now.goal.get()->position();
  switch (_now.what) {
    case Intent::Mine: return WorldData::Distance2(me, goal) - 1;  // from its edge
    case Intent::Talk: return f32(WorldData::DistanceToInt(me, goal));
    case Intent::Rest: return WorldData::Distance2(me, goal);
    default: return WorldData::DistanceFloor(me, goal);
  }
}

void PlayerIntent::Walk(WorldPlayer& me) {
  const bool isByHand = _now.by == Intent::Hand;
  if (isByHand && the<AttackManager>().IsAttackButton()) {
    me.LookAt(_now.place.x, _now.place.z, true);
    return Stop();
  }
  const bool hasBegun = _wayTo.has_value();
  if (hasBegun ? me.IsMove : me.IsImmobilized()) return;
  _wayTo = _now.place;
  if (hasBegun || !FindWay(me, _now.place, isByHand ? _wayTo : std::nullopt)) Arrive();
}

bool PlayerIntent::FindWay(WorldPlayer& me, Vec3 to, std::optional<Vec3> marker) const {
  const bool wouldEndHunt = _now.by == Intent::Hunt && WorldManager::IsSafeZone(to.x, to.z);
  return !wouldEndHunt && me.FindPath(to, marker);
}
// Beside a tile where nobody can stand ways may end at its corner, and over corners no blow reaches.
bool PlayerIntent::WalkRoundCorner(WorldPlayer& me, Vec3 goal) const {
  const Vec3 here = me.Position();
  for (Vec3 side : {Vec3{goal.x, 0, here.z}, Vec3{here.x, 0, goal.z}})
    if (WorldManager::IsWalkZone(side.x, side.z, 0) && FindWay(me, side)) return true;
  return false;
}
void PlayerIntent::Approach(WorldPlayer& me, f32 distance) {
  const Vec3 here = me.Position(), goal = _now.goal.get()->position();
  _patience.Set(1);
  constexpr f32 kOnTheSpot = 0.5f;  // ways end in the middle of a tile, and none leads nearer within one
  if (_now.what == Intent::Rest && !me.IsMove && (distance <= kOnTheSpot || me.IsSameCoordinate(goal))) _now.reach = distance;
  if ((me.IsMove && _wayTo == goal) || me.IsImmobilized() || !_search.Elapsed(0.25)) return;
  _wayTo = goal;
  const Vec3 end = _now.what == Intent::Mine ? moveTowards(here, {goal.x, here.y, goal.z}, distance) : goal;
  constexpr i32 kDetour = 24;  // tiles
  const bool isOneOfMany = _now.by == Intent::Hunt;
  if (FindWay(me, end) && !(isOneOfMany && me.GetPathLenght() > kDetour)) return;
  constexpr f32 kCorner = 1.5f;
  if (isAnyOf(_now.what, {Intent::Fight, Intent::Loot}) && distance < kCorner && WalkRoundCorner(me, goal)) return;
  constexpr f32 kEarshot = 2;  // whom no way leads nearer to, as behind a counter, is talked to from here
  if (_now.what == Intent::Talk && distance <= kEarshot) _now.reach = kEarshot;
  else if (the<AutoAttack>().IsAutoAttack) GiveUp();
  else _wayTo.reset();  // it tries again
}
void PlayerIntent::GiveUp() {
  const Intent left = _now;
  _pushedTo.reset();
  Stop();
  if (left.what == Intent::Loot) the<LootManager>().Deny(left.index);
  if (left.what != Intent::Fight) return;
  the<AutoAttack>().PassOver(left.index);
  ViewportManager::RemoveTarget(left.index);
}

void PlayerIntent::Strike(WorldPlayer& me, f32 distance) {
  auto& attack = the<AttackManager>();
  auto& foe = *ViewportManager::FindUnit(_now.index);
  const bool isOneOfMany = _now.by == Intent::Hunt && !_now.goesOn;
  if (attack.ProcessAttack(_now.index, _now.isSkill, foe.Position()) || isOneOfMany || distance > _now.reach) return;
  if (foe.IsSafe() && BattleRules::HasPeace())
    return _now.goesOn ? Begin({.what = Intent::Walk, .place = foe.Position()}) : End();  // as on any ground
  if (!attack.IsOpenTo(foe)) return Approach(me, distance);                               // something stands between
  if (!_now.isSkill || _patience.GetRemain() > 0) return;
  the<ChatManager>().AddEventMessage(TextManager::GetText(320), ItemColorType::GetColor(ItemColorType::LOW_LEVEL));
  Interrupt();  // a fight goes on without it
}
void PlayerIntent::Arrive() {
  const Intent done = _now;
  End();  // the act may begin another one
  const auto* me = ViewportManager::GetPlayerMine();
  switch (done.what) {
    case Intent::Walk:
      if (done.by != Intent::Server || !me->IsSameCoordinate(done.place)) return;
      return OutPacket(PacketCode::AUTOMATIC_MOVE).AddFloat(me->Position().x).AddFloat(me->Position().z).Send();
    case Intent::Mine: return the<PandoraManager>().RequestData(u16(done.index));
    case Intent::Loot: return the<LootManager>().Loot(done.index, false, done.by == Intent::Hunt);
    case Intent::Talk: return ViewportManager::NpcTalk(done.index);
    case Intent::Rest: return ViewportManager::OnClickRest(done.goal.get()->get<AI_Rest>());
    default: return;
  }
}
