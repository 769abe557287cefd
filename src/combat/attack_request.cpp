// One attack of the local player, from the wish to the packet.
#include "app/audio_manager.h"
#include "assets/scene_loader.h"
#include "character/character_manager.h"
#include "character/user_manager.h"
#include "combat/attack_manager.h"
#include "combat/auto_attack.h"
#include "combat/auto_attack_proc.h"
#include "combat/battle_rules.h"
#include "combat/skill_manager.h"
#include "combat/skill_processor.h"
#include "combat/skill_rules.h"
#include "combat/skill_traits.h"
#include "data/database.h"
#include "data/item_color.h"
#include "data/language.h"
#include "engine/core/chance.h"
#include "engine/core/clock.h"
#include "items/inventory.h"
#include "items/wardrobe.h"
#include "map/world_data.h"
#include "map/world_manager.h"
#include "net/packet.h"
#include "social/chat_manager.h"
#include "social/party_manager.h"
#include "units/viewport_manager.h"
#include "units/world_player.h"

namespace {
constexpr u8 kStrike = 0;    // SkillType and TargetType of what hits one enemy
constexpr u8 kAroundMe = 1;  // TargetArea

struct Wish {
  WorldPlayer& me;
  u16 skill = 0;  // 0: the basic attack
  const SkillTraits& traits;
  const Database::SkillInfo* info = nullptr;
  WorldUnit* target = nullptr;
  Vec3 towards{}, aim{};  // where the player turns; what is aimed at
  f32 reach = 1;
  u8 skillType() const { return info ? info->SkillType : kStrike; }
  u8 targetType() const { return info ? info->TargetType : kStrike; }
  bool isHarmless() const { return skillType() >= 1 && skillType() <= 3; }
  bool isHelp() const { return isHarmless() && !traits.Is(SkillTraits::ForAnybody); }  // for the player, or a friend
  bool needsNoAim() const { return isHelp() || (info && info->TargetArea == kAroundMe); }
};
bool isHunting() { return the<AutoAttack>().IsAutoAttack; }
bool giveUpTarget() {  // hunting, another one may be reached
  if (isHunting()) ViewportManager::SetTarget(ViewportManager::kNone);
  return false;
}
// Whom a button is held for is walked to until nothing stands between.
bool walkRound(const Wish& w) {
  auto& attack = the<AttackManager>();
  if (isHunting() || !attack.IsAttackButton() || !w.target || !attack.IsFoe(*w.target)) return giveUpTarget();
  AutoAttackProc::BeingFollowTarget(w.target->ID, w.target->object, INFINITY, w.skill != 0);
  return false;
}
bool isSafe(const Wish& w) { return w.me.IsSafe() || WorldManager::IsSafeZone(w.aim.x, w.aim.z); }

// ---- for whom, and where
bool isFriend(WorldUnit& unit) {
  auto* player = unit.ToPlayer();
  return player && !the<AttackManager>().IsAttackable(player);
}
void takeAim(Wish& w, std::optional<Vec3> point) {
  const Vec3 here = w.me.Position();
  const bool canBeHelped = w.target && w.target->IsLive && w.traits.Is(SkillTraits::ForFriends) && isFriend(*w.target);
  if (w.isHelp() && w.target != &w.me && !canBeHelped) w.target = nullptr;
  w.towards = w.target ? w.target->Position() : point.value_or(here);
  w.aim = !w.target && w.needsNoAim() ? here : w.towards;
}

// ---- is it possible?
bool canSee(const Wish& w) {
  if (WorldManager::World() == WorldData::kCrownweir || w.traits.Is(SkillTraits::ForAnybody)) return true;
  return !WorldManager::IsWall(w.me.Position(), w.aim, w.target);
}
void leaveOutWrongPlayers(Wish& w) {
  auto* player = w.target ? w.target->ToPlayer() : nullptr;
  if (!player || player == &w.me || w.traits.Is(SkillTraits::ForAnybody)) return;
  if (the<AttackManager>().IsAttackable(player) == w.traits.Is(SkillTraits::ForFriends)) w.target = nullptr;
}
bool isAllowedInSafeZone(const Wish& w) {
  if (w.isHarmless()) return true;
  u16 world = WorldManager::World();
  if (world == WorldData::kEmberGate || (world == WorldData::kSinkingRing && !BattleRules::IsRingOpen())) return false;
  return !BattleRules::IsOstraWar();
}
bool isPartySkillAllowed(const Wish& w) {
  auto& party = the<PartyManager>();
  if (w.skill == SkillID::PartyAura) return party.IsParty();
  if (w.skill != SkillID::SummonParty) return true;
  return party.IsParty() && w.target && w.target != &w.me && party.IsPartyMember(w.target->ID);
}
// What the skill asks of stats, mount and weapons has been looked at before.
bool canUseSkill(Wish& w) {
  leaveOutWrongPlayers(w);
  if (w.traits.mark && !(w.target && w.target->HasBuff(w.traits.mark))) return false;
  if (isSafe(w) && !isAllowedInSafeZone(w)) return false;
  auto& skills = the<SkillManager>();
  if (SkillRules::NeedsAmmunition(skills.GetSkill(w.skill)->EquipmentRequirement) && !the<AttackManager>().HasAmmunition())
    return false;
  w.reach = f32(skills.GetSkillDistance(w.skill));
  return (w.target || w.targetType() != 0) && isPartySkillAllowed(w);
}
bool canStrike(Wish& w) {
  bool here = WorldManager::World() == WorldData::kSinkingRing ? BattleRules::IsRingOpen() : !isSafe(w);
  auto* player = w.target->ToPlayer();
  if (!here || (player && !the<AttackManager>().IsAttackable(player))) return false;
  auto weapons = WeaponsInHand::OfLocalPlayer();
  w.reach = isAnyOf(weapons.right.kind, {ItemKind2::BOW, ItemKind2::CROSSBOW, ItemKind2::MAGIC_GUN}) ? 5 : 1;
  return the<AttackManager>().HasAmmunition();
}
// Who is too far away is walked to, and attacked from there.
bool isInReach(const Wish& w) {
  if (isAnyOf(w.skill, {SkillID::Teleport, SkillID::Defend}) || (w.skillType() == 1 && w.reach == 0)) return true;
  f32 far = WorldData::DistanceFloor(w.me.Position(), w.aim), hunts = f32(the<AttackManager>().GetAttackRange());
  if (far <= w.reach && !(isHunting() && far > hunts)) return true;
  const f32 reach = isHunting() ? std::min(w.reach, hunts) : w.reach;
  if (w.target) AutoAttackProc::BeingFollowTarget(w.target->ID, w.target->object, reach, w.skill != 0);
  return false;
}

// ---- doing it
void turnAndStrike(Wish& w) {
  auto& player = the<PlayerIntent>();
  const bool isOther = w.target && w.target->ID != player.Now().index && the<AttackManager>().IsFoe(*w.target);
  if (isOther || w.skill == SkillID::Teleport) player.End();  // the newest counts; who steps away, leaves the fight, too
  player.Interrupt();
  w.me.SetMoving(false);
  Vec3 here = w.me.Position();
  if (w.skill == SkillID::Teleport) w.towards = w.aim = here;
  if (w.towards.x != here.x || w.towards.z != here.z) w.me.SetDirection(w.towards, false);
  if (w.info && w.info->TargetArea == kAroundMe) w.aim = here;
  bool variant = w.traits.bonus.effect == SkillTraits::OtherMotion && w.traits.HasBonus();
  w.me.CurrentAttack = w.skill;
  w.me.PlayAnimation(AttackManager::GetAttackAnimation(&w.me, w.skill, variant), false);
  w.me.CurrentAttackAction = w.me.CurrentAction;
  w.me.StartAttack(w.skill);
}
bool isDash(const Wish& w) { return w.traits.Is(SkillTraits::Dash) || (w.traits.Is(SkillTraits::DashToTarget) && w.target); }
void dash(const Wish& w) {  // to the last free tile before the aim
  const Vec3 here = w.me.Position(), ahead = normalized({w.aim.x - here.x, 0, w.aim.z - here.z});
  for (f32 way = WorldData::DistanceFloor(here, w.aim) - 1; way >= 1; --way)
    if (const Vec3 to = here + ahead * way; WorldManager::IsWalkZone(to.x, to.z, 0))
      return AttackManager::SendPosition(&w.me, to.x, to.z, w.me.Direction());
}
void sendAttack(const Wish& w) {
  constexpr bool kUnchecked = false;
  f32 now = f32(Time::now());
  OutPacket(PacketCode::ATTACK)
      .AddUInt32(the<UserManager>().Index)
      .AddUInt32(w.target ? w.target->ID : ViewportManager::kNone)
      .AddBool(w.skill != 0)
      .AddUInt16(w.skill)
      .AddFloat(w.aim.x)
      .AddFloat(w.aim.z)
      .AddFloat(w.me.Direction())
      .AddFloat(now)
      .AddFloat(now)
      .AddBool(kUnchecked)
      .AddInt32(the<CharacterManager>().AttackSpeed)
      .AddBool(kUnchecked)
      .AddFloat(w.me.GetAnimationTime())
      .SendTick();
}
void startCooldown(const Wish& w) {
  auto& skills = the<SkillManager>();
  if (!w.traits.Is(SkillTraits::OneCooldown)) return skills.SetSkillCooldown(w.skill);
  for (auto& other : AllSkillTraits())
    if (other.Is(SkillTraits::OneCooldown)) skills.SetSkillCooldown(other.id);
}
void play(std::string attack, f32 loudness = 1) {
  AudioManager::PlayClip({.Path = "Attack/", .Asset = std::move(attack), .Loudness = loudness});
}
}  // namespace

bool AttackManager::IsOpenTo(WorldUnit& foe) {
  auto* me = ViewportManager::GetPlayerMine();
  if (!me) return false;
  const Wish w{.me = *me, .skill = 0, .traits = TraitsOf(0), .target = &foe, .aim = foe.Position()};
  const bool isPeace = isSafe(w) && BattleRules::HasPeace();
  return !isPeace && canSee(w);
}

bool AttackManager::CanAct(const WorldPlayer* me) {
  return me && me->IsLive && !me->IsStun() && !me->IsNonLoopAnimation() && !me->IsPreviousAnimation();
}
bool AttackManager::ProcessAttack(u32 index, bool useSkill, Vec3 point) {
  const u16 skill = useSkill ? the<SkillManager>().SelectedSkill() : u16(0);
  return (skill || !useSkill) && Strike(skill, index, point);
}
bool AttackManager::Strike(u16 skill, u32 index, Vec3 point) {
  auto& skills = the<SkillManager>();
  if (skill && (!skills.GetSkill(skill) || skills.IsSkillCooldown(skill) || !skills.IsAllowedToUseSkill(skill))) return false;

  auto* me = ViewportManager::GetPlayerMine();
  if (!CanAct(me) || (skill == SkillID::Teleport && the<CharacterManager>().IsTeleporting)) return false;
  if (the<PlayerIntent>().HasPress()) return false;
  Wish w{*me, skill, TraitsOf(skill), skill ? DatabaseManager::GetSkillInfo(i32(skill)) : nullptr,
         ViewportManager::FindUnit(index)};
  if (!skill && !w.target) return false;
  const bool hasPoint = point.x != kNoPoint.x || point.z != kNoPoint.z;
  takeAim(w, hasPoint ? std::optional(point) : std::nullopt);
  if (w.target && !w.target->IsLive) return false;
  if (BattleRules::HasPeace() && isSafe(w)) return giveUpTarget();

  if (skill == SkillID::Defend) w.target = me;
  else {
    if (!canSee(w)) return walkRound(w);
    if (w.target && (w.target == me || !isAnyOf(w.target->Type, {WorldObjectType::Player, WorldObjectType::Creature})))
      return false;
    if (w.target && hasPoint) ViewportManager::SetTarget(w.target->ID);
  }
  if (skill ? !canUseSkill(w) : !canStrike(w)) return false;
  if (!isInReach(w)) return false;

  turnAndStrike(w);
  if (isDash(w)) dash(w);
  sendAttack(w);
  if (!skill) SkillProcessor::LaunchArrow(me, w.target, 0, true);
  else {
    if (w.traits.Is(SkillTraits::Foretold)) SkillManager::LaunchSkillInitial(skill, me, w.target, w.aim);
    startCooldown(w);
    if (skill == SkillID::FrostShot) play("Iceblast");
  }
  if (skill == SkillID::Defend) return true;
  if (!skill) PlaySwordSwing(*me);
  if (w.targetType() == kStrike && w.skillType() == kStrike) PlaySingleTargetHit();
  return true;
}

void AttackManager::UseSelectedSkill(Vec3 point, WorldUnit* pointed, bool isHeld) {
  enum : u8 { kFoe, kPlace, kNobody, kFriend, kMarkedFoe };  // TargetType
  auto& skills = the<SkillManager>();
  const u16 selected = skills.SelectedSkill();
  auto* info = DatabaseManager::GetSkillInfo(skills.GetSkill(selected));  // some go with the weapon that gives them
  const u8 kind = info ? info->TargetType : kFoe;
  u32 target = ViewportManager::kNone;
  if (kind == kFriend) {
    for (auto* whom : {pointed, ViewportManager::FindUnit(ViewportManager::Target())})
      if (target == ViewportManager::kNone && whom && whom->IsLive && !whom->IsMe() && isFriend(*whom)) target = whom->ID;
  } else if (isAnyOf(kind, {kFoe, kMarkedFoe})) {
    if (pointed && IsFoe(*pointed)) ViewportManager::SetTarget(pointed->ID), ViewportManager::IsManualTarget() = true;
    else if (isHeld ? ViewportManager::Target() == ViewportManager::kNone : !ChooseFoe(selected)) return;
    target = ViewportManager::Target();
  }
  auto strike = [this, skill = info ? selected : u16(0), target, at = target == ViewportManager::kNone ? point : kNoPoint] {
    Strike(skill, target, at);
  };
  isHeld ? strike() : the<PlayerIntent>().Press(strike);
}

void AttackManager::SendPosition(WorldPlayer* me, f32 x, f32 z, f32 direction) {
  if (!SceneLoader::IsGameplay()) return;
  OutPacket(PacketCode::POSITION)
      .AddUInt32(me->ID)
      .AddFloat(x)
      .AddFloat(z)
      .AddFloat(direction)
      .AddInt64(the<UserManager>().MapChangeTimestamp)
      .SendTick();
  me->UpdatePosition(x, z, direction, ObjectBase::kSlide);
}

void AttackManager::PlaySwordSwing(WorldUnit& unit) {
  constexpr u16 kLightSword = 10;
  u8 kind = unit.GetEquipmentType(EquipmentType::WEAPON_01);
  bool isBlade = (kind >= 1 && kind <= ItemKind2::SPEAR) || isAnyOf(kind, {ItemKind2::STAFF, ItemKind2::STICK, ItemKind2::BLADE,
                                                                           ItemKind2::RUNIC_MACE, ItemKind2::SHORT_SWORD});
  const f32 loudness = ViewportManager::Loudness(unit.Position());
  if (kind == ItemKind2::MAGIC_GUN) play("Gun_Attack_MagicGun", loudness);
  else if (isBlade)
    play(unit.GetEquipmentID(EquipmentType::WEAPON_01) == kLightSword ? "eSwingLightSword"
                                                                      : str("Skill_Weapon0", 1 + the<Chance>().below(2)),
         loudness);
}
void AttackManager::PlaySingleTargetHit(f32 loudness) { play(str("MeleeHit", 1 + the<Chance>().below(5)), loudness); }

void AttackManager::RestoreAttackSettings() { IsArrowBoltReload = false; }
bool AttackManager::HasAmmunition() {
  if (WeaponsInHand::OfLocalPlayer().HasAmmunition()) return true;
  constexpr f64 kBetweenLines = 5;  // who follows or hunts tries again in every frame
  if (Time::now() - _toldOfArrows >= kBetweenLines) {
    _toldOfArrows = Time::now();
    the<ChatManager>().AddEventMessage(TextManager::GetText(1374), ItemColorType::GetColor(ItemColorType::LOW_LEVEL));
  }
  ReloadArrowBolt();
  return false;
}
void AttackManager::ReloadArrowBolt() {
  auto* worn = WardrobeManager::Instance();
  auto weapon = worn->GetItem(EquipmentType::WEAPON_01);
  u8 kind = weapon ? weapon->GetKind() : u8(0);
  bool isBow = kind == ItemKind2::BOW;
  if (IsArrowBoltReload || (!isBow && kind != ItemKind2::CROSSBOW) || worn->GetItem(EquipmentType::WEAPON_02)) return;
  i32 slot = InventoryManager::Instance()->SearchItem(isBow ? Item::Get(4, 15) : Item::Get(4, 7));
  if (slot < 0 || InventoryManager::Instance()->IsBusy(slot)) return;
  IsArrowBoltReload = true;
  UserManager::StorageItemMove(StorageType::Inventory, slot, StorageType::Wardrobe, EquipmentType::WEAPON_02);
}
