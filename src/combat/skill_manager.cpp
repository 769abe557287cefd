#include "combat/skill_manager.h"

#include "app/player_events.h"
#include "assets/scene_loader.h"
#include "character/buffs.h"
#include "character/character_manager.h"
#include "character/skill_tree_majestic_manager.h"
#include "character/skill_tree_manager.h"
#include "character/user_manager.h"
#include "combat/skill_rules.h"
#include "combat/skill_traits.h"
#include "data/database.h"
#include "engine/core/clock.h"
#include "engine/core/lookup.h"
#include "items/item.h"
#include "net/packet_receiver.h"

f64 CooldownData::RemainTime() const { return EndTime - Time::wall(); }

Color SkillRank::GetColor(i32 rank) {
  constexpr u32 colors[] = {0xFFFFFF00, 0x66FF66FF, 0x3366FFFF, 0x7F00FFFF, 0xE5097FFF, 0xFF9933FF};
  return colorOf(colors[rank >= 0 && rank < 5 ? rank : 5]);
}

SkillManager::SkillManager() {
  _skillBind.fill(kNone);
  SceneLoader::OnLoadScene().on(this, [this](i32) {
    _skills.clear();
    _skillCooldown.clear();
    _skillBind.fill(kNone);
    _selectedSkill = kNone;
  });
  auto& player = the<PlayerEvents>();  // whatever decides which of them can be used
  player.OnUpdatePower.on(this, [this](u8, f32) { OnSkillBindState.raise(); });
  player.OnUpdateLevel.on(this, [this](i32) { OnSkillBindState.raise(); });
  player.OnUpdateGear.on(this, [this] { OnSkillBindState.raise(); });
  the<CharacterManager>().OnUpdateStat.on(this, [this](i32, i32, i32) { OnSkillBindState.raise(); });
  the<UserManager>().OnChangeClass.on(this, [this](u8, u8) { OnSkillBindState.raise(); });
  the<PlayerBuffs>().OnChange.on(this, [this] { OnSkillBindState.raise(); });
}

// ---- the book
std::vector<Skill> SkillManager::GetSortedList() const {
  std::vector<Skill> list;
  for (auto& [id, skill] : _skills) list.push_back(skill);
  std::ranges::stable_partition(list, &Skill::Learned);
  return list;
}
const Skill* SkillManager::GetSkill(i32 id) const { return valueIn(_skills, id); }
void SkillManager::AddSkill(const Skill& s) { _skills[s.Id] = s; }
void SkillManager::UpdateSkill(const Skill& s) {
  AddSkill(s);
  OnSkillAdd.raise(s.Id, s.Level);
}
void SkillManager::SelectSkill(u16 id) {
  _selectedSkill = id;
  OnSkillSelect.raise(id);
}

static void readUpgrade(InPacket& p, Skill& s) {
  s.UseUpgrade = p.GetBool();
  s.AddValue = p.GetInt32();
  s.EquipmentRequirement = p.GetUInt8();
  s.MountRequirement = p.GetUInt8();
}
void SkillManager::HandleSkillList(InPacket& p) {
  _skills.clear();
  while (!p.IsEmpty()) {
    Skill s;
    s.Id = p.GetUInt16();
    s.Learned = p.GetBool();
    s.Level = p.GetUInt8();
    readUpgrade(p, s);
    AddSkill(s);
  }
  OnSkillInit.raise();
}
void SkillManager::HandleSkillUpdate(InPacket& p) {
  constexpr u8 kForgotten = 255;
  Skill s{.Id = p.GetUInt16(), .Level = p.GetUInt8(), .Learned = true};
  if (s.Level == kForgotten) {
    _skills.erase(s.Id);
    OnSkillRemove.raise(s.Id);
  } else {
    readUpgrade(p, s);
    UpdateSkill(s);
  }
  SkillBindState();
}

// ---- bound ones
i32 SkillManager::GetFreeSkillBindSlot() const {
  auto free = std::ranges::find(_skillBind, kNone);
  if (free == _skillBind.end())  // lost ones give way last: they may return with their weapon
    free = std::ranges::find_if(_skillBind, [this](u16 id) { return !GetSkill(id); });
  return free == _skillBind.end() ? -1 : i32(free - _skillBind.begin());
}
void SkillManager::BindSkill(u16 id) { BindSkill(GetFreeSkillBindSlot(), id); }
void SkillManager::BindSkill(i32 slot, u16 id) {
  if (slot < 0 || slot >= kBinds || _skillBind[size_t(slot)] == id) return;
  if (id != kNone) std::ranges::replace(_skillBind, id, kNone);  // each has one place
  _skillBind[size_t(slot)] = id;
  SendSkillBind();
  OnSkillBindInit.raise();
  SkillBindState();
}
void SkillManager::SendSkillBind() {
  OutPacket p(PacketCode::SKILL_BIND);
  for (u16 id : _skillBind) p.AddUInt16(id);
  p.Send();
}
void SkillManager::HandleSkillBind(InPacket& p) {
  for (u16& id : _skillBind) id = p.GetUInt16();
  OnSkillBindInit.raise();
  SkillBindState();
}

// ---- whether it can be used
static i32 priceOf(const Skill& skill, i32 atFirst) { return atFirst + skill.Level * 5 * atFirst / 100; }  // more with each level
SkillManager::Requirement SkillManager::IsRequiredStat(u16 id, bool basic) const {
  using enum Requirement;
  auto* skill = GetSkill(id);
  auto* info = DatabaseManager::GetSkillInfo(skill);
  if (!info) return ERROR;
  auto& character = the<CharacterManager>();
  for (i32 i = 0; i < 5; ++i)
    if (character.GetStat(i) < info->RequiredStat[size_t(i)]) return STAT;
  if (character.GetLevel() < info->RequiredLevel) return LEVEL;
  if (!info->IsClassAllowed(character.BaseClass, character.ChangeUp)) return CLASS;
  if (basic) return OK;

  auto lacks = [&](u8 power, i32 price) { return the<UserManager>().GetPower(power) < priceOf(*skill, price); };
  if (lacks(UnitPower::Mana, info->Mana)) return MANA;
  if (lacks(UnitPower::Stamina, info->Stamina)) return STAMINA;
  auto weapons = WeaponsInHand::OfLocalPlayer();
  bool fits = SkillRules::FitsMount(skill->MountRequirement, UserManager::GetMountID()) &&
              SkillRules::FitsWeapons(skill->EquipmentRequirement, id, weapons) && SkillRules::FitsCondition(id, weapons);
  return fits ? OK : EQUIPMENT;
}
bool SkillManager::IsAllowedToUseSkill(u16 id) {
  auto* skill = GetSkill(id);
  if (!skill || !skill->Learned) return false;
  auto result = IsRequiredStat(id, false);
  if (result == Requirement::MANA) {
    auto& user = the<UserManager>();
    const i32 most = user.GetPowerMax(UnitPower::Mana);  // 0: not told yet
    if (most <= 0 || most >= priceOf(*skill, DatabaseManager::GetSkillInfo(skill)->Mana)) user.ManaPotionUse();
  }
  return result == Requirement::OK;
}

// ---- cooldowns
const CooldownData* SkillManager::GetSkillCooldown(i32 id) const { return valueIn(_skillCooldown, id); }
void SkillManager::SetSkillCooldown(u16 id) {
  auto* info = DatabaseManager::GetSkillInfo(i32(id));
  if (f32 seconds = info ? SkillRules::GetCooldown(*info) : 0; seconds > 0) SetSkillCooldown(id, seconds);
}
void SkillManager::SetSkillCooldown(u16 id, f32 seconds) {
  _skillCooldown[id] = {id, Time::wall(), Time::wall() + f64(seconds)};
  OnSkillCooldown.raise(id);
}
bool SkillManager::IsSkillCooldown(i32 id) const {
  auto* c = GetSkillCooldown(id);
  return c && c->RemainTime() > 0;
}
void SkillManager::HandleSkillCooldown(InPacket& p) {
  u16 id = p.GetUInt16();
  SetSkillCooldown(id, p.GetFloat());
}

// ---- how far it reaches
i32 SkillManager::GetSkillDistance(i32 id) const {
  auto* info = DatabaseManager::GetSkillInfo(id);
  if (!info) return 0;
  const SkillTraits& traits = TraitsOf(id);
  i32 reach = info->Distance;
  if (traits.bonus.effect == SkillTraits::Reach && traits.HasBonus()) reach = i32(traits.bonus.value);
  if (traits.bonus.effect == SkillTraits::Further && traits.HasBonus()) ++reach;
  if (CharacterManager::HasMount(Item::Get(13, 4))) reach += 2;
  reach += the<SkillTreeMajesticManager>().GetDistance(id);

  auto has = [](u16 buff) { return the<PlayerBuffs>().HasBuff(buff); };
  if (isAnyOf(id, {43, 723, 1501}) && has(324)) return reach + 1 + the<SkillTreeManager>().HasSkill(802, 1);
  if (isAnyOf(id, {731, 2012}) && has(366)) return 5;
  if (isAnyOf(id, {732, 2012}) && has(365)) return 6;
  return id == 2013 && has(367) ? 7 : reach;
}

PACKETS(Always, {SKILLS, to<&SkillManager::HandleSkillList>}, {SKILL_UPDATE, to<&SkillManager::HandleSkillUpdate>},
        {SKILL_BIND, to<&SkillManager::HandleSkillBind>}, {SKILL_CD, to<&SkillManager::HandleSkillCooldown>})
