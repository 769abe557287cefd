// What hunting by itself does: errands with a rhythm of their own, and ten times a second one action.
#include "combat/auto_attack_proc.h"

#include "character/buffs.h"
#include "character/character_manager.h"
#include "character/user_manager.h"
#include "combat/attack_manager.h"
#include "combat/auto_attack.h"
#include "combat/skill_manager.h"
#include "combat/skill_traits.h"
#include "data/database.h"
#include "data/item_color.h"
#include "data/language.h"
#include "engine/core/lookup.h"
#include "items/inventory.h"
#include "items/wardrobe.h"
#include "map/world_data.h"
#include "map/world_manager.h"
#include "social/chat_manager.h"
#include "social/party_manager.h"
#include "units/controls.h"
#include "units/loot_manager.h"
#include "units/viewport_manager.h"
#include "units/world_creature.h"
#include "units/world_player.h"
#include "upgrade/fyrl_manager.h"

COMPONENT(AutoAttackProc, Component)

static constexpr i32 kPetSlot = 8;

void AutoAttackProc::Fight(WorldUnit& foe) {  // how near it has to be, the first try tells
  the<PlayerIntent>().Begin({.what = Intent::Fight, .index = foe.ID, .goal = foe.object, .reach = INFINITY, .goesOn = true});
}
void AutoAttackProc::onCreate() {
  the<AutoAttack>().OnUpdateStatus.on(this, &AutoAttackProc::UpdateStatus);
  the<WorldManager>().OnLoadNewMapFinished.on(this, [this](u16) {  // a server may put whoever comes back elsewhere
    StartFrom({the<UserManager>().X, 0, the<UserManager>().Y});
  });
}
void AutoAttackProc::UpdateStatus(bool on) {
  auto& player = the<PlayerIntent>();
  if (on ? player.Now().what == Intent::Fight : player.Now().by == Intent::Hunt) player.Stop();  // the hunt has its own
  auto& skills = the<SkillManager>();
  if (!on) {
    const auto before = std::exchange(_selectedBefore, std::nullopt);
    if (!before) return;
    const u16 again = skills.GetSkill(*before) ? *before : _lastSelected;
    if (skills.GetSkill(again)) skills.SelectSkill(again);
    return;
  }
  if (!_selectedBefore) _selectedBefore = skills.SelectedSkill(), _lastSelected = 0;
  _buffedAt.clear();
  _hasToldOfPlayers = false;
  if (auto* me = ViewportManager::GetPlayerMine()) StartFrom(me->Position());
  for (Timer* t : {&_buffItems, &_repair, &_potion, &_loot, &_petChange}) t->Set(0);
  _petId = WardrobeManager::Instance()->GetItemID(kPetSlot);
}

void AutoAttackProc::onFrame() {
  auto& hunt = the<AutoAttack>();
  auto* me = ViewportManager::GetPlayerMine();
  if (!hunt.IsAutoAttack || !me) return;
  const Intent& intent = the<PlayerIntent>().Now();
  const bool isFree = !intent.what || intent.by == Intent::Hunt;  // what the player wants comes first
  const bool isSteered = StickController::IsMoving();
  MoveStart(me->Position());
  if (!isSteered && isFree && _location.Elapsed(2)) ReturnToStart(*me);
  if (_buffItems.Elapsed(5)) UseBuffItems(*me);
  if (_repair.Elapsed(1)) Repair();
  if (_potion.Elapsed(0.5)) DrinkPotion();
  if (hunt.AutoPetChange && _petChange.Elapsed(5)) PutPetOnAgain();
  if (!isFree || (_loot.Elapsed(1) && the<LootManager>().AutoLoot())) return;
  if (!isSteered && !me->IsMove && _action.Elapsed(0.1f)) Act(*me);
}

// ---- errands ------------------------------------------------------------------------------------------------------
void AutoAttackProc::StartFrom(Vec3 here) { _initialPosition = here, _awaySince = Time::now(); }
void AutoAttackProc::MoveStart(Vec3 here) {
  constexpr f32 kStepAside = 8;  // tiles; as far as one hunts
  const Intent& intent = the<PlayerIntent>().Now();
  if (StickController::IsMoving() || (intent.what == Intent::Walk && intent.by == Intent::Hand)) {
    if (!_ledFrom) _ledFrom = here;
  } else if (auto from = std::exchange(_ledFrom, std::nullopt); from && WorldData::Distance2(*from, here) > kStepAside) {
    StartFrom(here);
  }
}
void AutoAttackProc::ReturnToStart(WorldPlayer& me) {
  const f64 now = Time::now();
  const u8 wait = the<AutoAttack>().GetTimeToGoBack();
  if (me.IsSameCoordinate(_initialPosition)) _awaySince = now;
  else if (wait && now - _awaySince > wait) {
    the<PlayerIntent>().Begin({.what = Intent::Walk, .place = _initialPosition, .by = Intent::Hunt});
    _awaySince = now;
  }
}
void AutoAttackProc::UseBuffItems(const WorldPlayer& me) {
  constexpr f64 kCostOne = 300, kRefused = 60;  // seconds until the next try
  auto& bag = *InventoryManager::Instance();
  for (u16 item : the<AutoAttack>().BuffItem) {
    auto* buff = item == Item::kNone ? nullptr : DatabaseManager::GetBuff(item, true);
    const i32 amount = bag.GetItemAmount(item);
    const f64 leftAlone = amount < _buffItemsBefore[item] ? kCostOne : kRefused;
    if (!buff || !Lacks(me, buff->Id, the<PlayerBuffs>().HasBuff(buff->Id), leftAlone)) continue;
    const i32 slot = bag.SearchItem(item);
    if (slot < 0 || bag.IsBusy(slot)) continue;
    UserManager::SearchItemAndUse(item);
    if (!bag.IsBusy(slot)) continue;  // nobody asked: the player is dead, or holds it
    _buffedAt[{me.ID, buff->Id}] = Time::now();
    _buffItemsBefore[item] = amount;
  }
}
void AutoAttackProc::Repair() {
  if (the<AutoAttack>().AutoRepairPercent) WardrobeManager::Instance()->AutoRepair();
  if (the<AutoAttack>().AutoRepairPetPercent) the<FyrlManager>().AutoRepair();
}
constexpr u8 kMostCare = 90;  // percent; who heals and drinks above it has no time to fight. Older settings may be higher
static bool isLifeBelow(u8 percent) {
  auto& user = the<UserManager>();
  const bool isKnown = user.GetPowerMax(UnitPower::Life) > 0;
  return isKnown && user.GetPowerPercent(UnitPower::Life) < std::min(percent, kMostCare);
}
void AutoAttackProc::DrinkPotion() {
  if (isLifeBelow(the<AutoAttack>().UsePotionPercent)) the<UserManager>().HPPotionUse();
}
void AutoAttackProc::PutPetOnAgain() {
  if (_petId == Item::kNone || WardrobeManager::Instance()->GetItem(kPetSlot)) return;
  if (i32 slot = InventoryManager::Instance()->SearchItem(_petId); slot >= 0)
    UserManager::StorageItemMove(StorageType::Inventory, slot, StorageType::Wardrobe, kPetSlot);
}

// ---- one action: buff, heal or attack -----------------------------------------------------------------------------
static void tell(i32 textId) {
  the<ChatManager>().AddEventMessage(TextManager::GetText(textId), ItemColorType::GetColor(ItemColorType::LOW_LEVEL));
}
void AutoAttackProc::Act(WorldPlayer& me) {
  if (me.IsSafe()) {
    tell(204600);
    return the<AutoAttack>().StartStopAutoAttack(false);
  }
  auto* target = ViewportManager::FindUnit(ViewportManager::Target());
  if (target && WorldData::DistanceFloor(me.Position(), target->Position()) > f32(the<AutoAttack>().GetAttackRange()))
    ViewportManager::SetTarget(ViewportManager::kNone);
  if (me.IsNonLoopAnimation()) return;  // a blow is under way: whoever was chosen for it stays chosen
  if (!Buff(me) && !Heal(me)) Attack();
}

void AutoAttackProc::Select(u16 skill) {
  if (skill) _lastSelected = skill;
  the<SkillManager>().SelectSkill(skill);
}
bool AutoAttackProc::Cast(u16 skill, const WorldPlayer& on) {
  Select(skill);
  if (!on.IsMe()) ViewportManager::SetTarget(on.ID);
  return the<AttackManager>().ProcessAttack(on.IsMe() ? ViewportManager::kNone : on.ID, true);
}
bool AutoAttackProc::Lacks(const WorldPlayer& player, u16 buff, bool isThere, f64 leftAlone) {
  const std::pair cast(player.ID, buff);
  if (isThere) return _buffedAt.erase(cast), false;  // once it ends, it is cast again at once
  auto* last = valueIn(_buffedAt, cast);
  return !last || Time::now() - *last > leftAlone;
}
WorldPlayer* AutoAttackProc::MemberWithout(u16 buff, i32 reach) {
  const Vec3 here = ViewportManager::GetPlayerMine()->Position();
  for (auto& [slot, member] : the<PartyManager>().Members()) {
    auto* player = PartyManager::FindHelpable(member);
    if (!player || WorldData::DistanceFloor(here, player->Position()) > f32(reach)) continue;
    if (Lacks(*player, buff, player->HasBuff(buff))) return player;
  }
  return nullptr;
}
bool AutoAttackProc::Buff(WorldPlayer& me) {
  constexpr u8 kBuffs = 1, kNobodyElse = 2;
  const i32 reach = the<AutoAttack>().GetAttackRange();
  auto& skills = the<SkillManager>();
  for (u16 id : the<AutoAttack>().Buff) {
    auto* info = id ? DatabaseManager::GetSkillInfo(id) : nullptr;
    if (!info || info->SkillType != kBuffs || skills.IsSkillCooldown(id) || !skills.IsAllowedToUseSkill(id)) continue;
    WorldPlayer* whom = &me;
    if (!Lacks(me, info->BuffID, me.HasBuff(info->BuffID)))
      whom =
          info->TargetType == kNobodyElse ? nullptr : MemberWithout(info->BuffID, std::min(skills.GetSkillDistance(id), reach));
    if (!whom || !Cast(id, *whom)) continue;
    _buffedAt[{whom->ID, info->BuffID}] = Time::now();
    return true;
  }
  return false;
}

bool AutoAttackProc::Heal(WorldPlayer& me) {
  auto& hunt = the<AutoAttack>();
  auto& skills = the<SkillManager>();
  if (!AutoAttack::IsHealer(the<CharacterManager>().BaseClass)) return false;
  const Skill* skill = skills.GetSkill(SkillID::Heal);
  if (!skill) skill = skills.GetSkill(SkillID::HealByOrb);
  if (!skill || !skill->Learned || !skills.IsAllowedToUseSkill(skill->Id)) return false;
  WorldPlayer* whom = nullptr;
  if (hunt.AutoPartyHealingPercent && the<PartyManager>().IsParty())
    whom = the<PartyManager>().FindLowestHPMember(std::min(hunt.AutoPartyHealingPercent, kMostCare), hunt.GetAttackRange());
  if (!whom && isLifeBelow(hunt.AutoHealingPercent)) whom = &me;
  return whom && (Cast(skill->Id, *whom) || FollowingTarget.get() == whom->object);  // or is on the way there
}

bool AutoAttackProc::IsDue(const AutoAttackSkill& skill, i32 around, i32 attacking, f64 sinceLastUse) {
  i32 counted = skill.BasicCondition == 1 ? around : skill.BasicCondition == 2 ? attacking : INT32_MAX;
  return counted > skill.SubCondition && (!skill.Delay || sinceLastUse >= skill.Delay);
}

void AutoAttackProc::Attack() {
  auto& hunt = the<AutoAttack>();
  auto& skills = the<SkillManager>();
  auto& attack = the<AttackManager>();
  auto* target = ViewportManager::FindCreature(ViewportManager::Target());
  const bool isPrey = target && !target->IsSummoned && target->Type == WorldObjectType::Creature;
  const bool isPlayer = ViewportManager::FindPlayer(ViewportManager::Target());
  if (!isPrey) ViewportManager::SetTarget(ViewportManager::kNone);
  for (u16 id : std::span(hunt.Skill).subspan(1))
    if (TraitsOf(id).mark && skills.IsAllowedToUseSkill(id) && attack.UpdateAutoTarget(id)) break;
  if (ViewportManager::Target() == ViewportManager::kNone) attack.UpdateAutoTarget(0);
  target = ViewportManager::FindCreature(ViewportManager::Target());
  if (!target || isPlayer) TellOfPlayers();

  i32 around = 0, attacking = 0;
  ViewportManager::GetMonstersNearMe(around, attacking);
  const f64 now = Time::now();
  constexpr f64 kWorthWaiting = 2;  // seconds; plain blows fill longer ones
  auto* rest = skills.GetSkillCooldown(hunt.Skill[0]);
  const bool isReady = !hunt.RegularAttack || !rest || rest->RemainTime() <= kWorthWaiting;
  u16 choice = hunt.Skill[0] && isReady && skills.IsAllowedToUseSkill(hunt.Skill[0]) ? hunt.Skill[0] : 0;
  for (size_t i = 0; i < AutoAttack::MaxSkillData; ++i) {
    u16 id = hunt.Skill[i + 1], mark = TraitsOf(id).mark;
    if (!id || !IsDue(hunt.SkillData[i], around, attacking, now - hunt.LastSkillUse[id])) continue;
    if (skills.IsSkillCooldown(id) || (mark && !(target && target->HasBuff(mark))) || !skills.IsAllowedToUseSkill(id)) continue;
    choice = id;
    break;
  }
  Select(choice);
  if (target && (choice || hunt.RegularAttack) && attack.ProcessAttack(target->ID, choice != 0)) hunt.LastSkillUse[choice] = now;
}
void AutoAttackProc::TellOfPlayers() {
  auto& attack = the<AttackManager>();
  const Vec3 here = ViewportManager::GetPlayerMine()->Position();
  for (auto& [index, unit] : ViewportManager::Units()) {
    auto* player = unit && !_hasToldOfPlayers ? unit->ToPlayer() : nullptr;
    if (!player || player->IsMe() || !player->IsLive || !attack.IsAttackable(player)) continue;
    if (WorldData::DistanceFloor(here, player->Position()) > f32(attack.GetAttackRange())) continue;
    _hasToldOfPlayers = true;
    tell(204601);
  }
}
