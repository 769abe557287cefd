// What the server tells of everybody's fights. Who is not in view, is not meant.
#include "assets/asset_bundle_id.h"
#include "assets/asset_loader.h"
#include "assets/scene_loader.h"
#include "character/character_manager.h"
#include "character/user_manager.h"
#include "combat/attack_manager.h"
#include "combat/damage_numbers.h"
#include "combat/skill_manager.h"
#include "combat/skill_processor.h"
#include "combat/skill_traits.h"
#include "data/database.h"
#include "data/element_attribute.h"
#include "data/item_color.h"
#include "engine/core/chance.h"
#include "map/world_manager.h"
#include "net/network_manager.h"
#include "net/packet_receiver.h"
#include "units/viewport_manager.h"
#include "units/world_creature.h"
#include "units/world_player.h"

AttackManager::AttackManager() {
  SceneLoader::OnLoadScene().on(this, [this](i32 scene) {
    RestoreAttackSettings();  // another character
    if (scene != SceneLoader::kUpdate && scene != SceneLoader::kGameplay) IsPVP = false;
  });
  NetworkManager::Get().OnDisconnect.on(this, [this] { IsArrowBoltReload = false; });  // nobody answers any more
}

// ---- attacks
namespace {
enum AttackType : u8 { NORMAL, SKILL, SPECIAL_SKILL, EFFECT };
struct Echo {
  u32 source, target;
  u8 kind;
  u16 skill;
  f32 x, z, direction;
  i32 data;
};

void replay(WorldUnit& unit, const Echo& e) {
  bool mine = unit.IsMe();
  if (!mine) unit.SetMoving(false);
  auto* info = DatabaseManager::GetSkillInfo(i32(e.skill));
  if (!mine && !e.skill) AttackManager::PlaySwordSwing(unit);
  if (!mine && (!info || (!info->SkillType && !info->TargetType)))
    AttackManager::PlaySingleTargetHit(ViewportManager::Loudness(unit.Position()));
  if (e.target != e.source) unit.LastTarget = e.target;
  if (mine) return;
  unit.Attack(e.target, e.kind, e.skill, e.x, e.z, e.direction, e.data);
  if (e.kind != SPECIAL_SKILL) unit.StartAttack(e.skill);
}
void showSpecialSkill(WorldUnit& source, u16 skill) {
  if (!source.ToCreature()) return;
  auto place = std::make_shared<AsyncData>();
  place->Position = source.Position();
  place->Rotation = source.object->rotation();
  RCManagerAsync::LoadObjectAsset(AssetBundleID::SKILLS, "Skills/", str("SpecialSkill_", skill), {}, place);
}
}  // namespace

void AttackManager::HandleObjectAttack(InPacket& p) {
  Echo e{};
  e.source = p.GetUInt32();
  e.kind = p.GetUInt8();
  e.skill = p.GetUInt16();
  e.target = p.GetUInt32();
  auto* target = ViewportManager::FindUnit(e.target);
  if (e.kind == EFFECT) {
    if (target) target->SkillEffect(e.source, e.skill, p.GetBool());
    return;
  }
  e.x = p.GetFloat(), e.z = p.GetFloat(), e.direction = p.GetFloat();
  e.data = p.GetInt32();
  auto* source = ViewportManager::FindUnit(e.source);
  if (!source || !std::isfinite(e.x) || !std::isfinite(e.z) || !std::isfinite(e.direction)) return;
  if (!TraitsOf(e.skill).Is(SkillTraits::Still)) replay(*source, e);

  if (e.kind == SPECIAL_SKILL) showSpecialSkill(*source, e.skill);
  else if (e.skill) SkillManager::LaunchSkill(e.skill, source, target, WorldManager::GetHeight(e.x, e.z), e.data);
  else if (!source->IsMe()) SkillProcessor::LaunchArrow(source, target, 0, false);
  if (e.skill == SkillID::Teleport && source->IsMe()) {
    the<CharacterManager>().IsTeleporting = true;
    source->BeginTeleport();
  }
}

// ---- damage
namespace {
enum Type : u8 { kIgnore = 1, kExcellent, kCritical, kReflect, kPoison, kDebuff, kResist, kBlock, kParry, kAbsorb };
enum Property : u32 { kDouble = 64, kCombo = 128, kTriple = 256, kInterrupt = 512 };

struct Look {
  Color color;
  f32 size = 1;
  bool flashes = false;
};
Look lookOf(u8 type, bool onPlayer) {
  switch (type) {
    case kIgnore: return {colorOf(0xBDCEF5FF), 1.2f, true};
    case kExcellent: return {ItemColorType::GetColor(ItemColorType::EXCELLENT), 1.2f, true};
    case kCritical: return {ItemColorType::GetColor(ItemColorType::OPTION), 1.1f, true};
    case kReflect: return {colorOf(0x993399FF)};
    case kPoison: return {colorOf(0x00B300FF)};
    case kDebuff: return {colorOf(0x990099FF)};
  }
  return {onPlayer ? colorOf(0xFA1300FF) : ItemColorType::GetColor(ItemColorType::LEVEL)};
}
constexpr i32 kDigits = -1, kMissed = 1, kAvoided = 6;  // else the text in their place
i32 textOf(u8 type) { return type >= kResist && type <= kAbsorb ? type - kResist + 2 : kMissed; }
constexpr f32 kLine = 0.6f;  // from one number to the next below it
f32 heightOfNumber() { return 2.2f + the<Chance>().between(-0.3f, 0.3f); }
}  // namespace

WorldUnit* AttackManager::FindHurt(u32 index) const {  // none: nothing is to be shown of it
  auto* unit = ViewportManager::FindUnit(index);
  return unit && (DisplayDamageEnemies || unit->IsMe()) ? unit : nullptr;
}

void AttackManager::HandleDamage(InPacket& p) {
  auto* unit = FindHurt(p.GetUInt32());
  if (!unit) return;
  i32 damage = p.GetInt32(), shield = p.GetInt32();
  u32 flags = p.GetUInt32();
  u8 type = flags & 15;
  if (flags & kInterrupt) unit->PlayInterrupt();
  Look look = lookOf(type, unit->ToPlayer());
  bool flashes = look.flashes;
  if (damage <= 0) look = {{1, 1, 1, 1}};

  LastMove = the<Chance>().between(-2, 2);
  f32 aside = shield > 0 ? -0.5f : 0, height = heightOfNumber();
  DamageData d{.Position = unit->Position(),
               .Damage = damage,
               .Color = look.color,
               .Size = look.size,
               .StartPosition = {aside, height, aside},
               .Move = LastMove,
               .TypeID = damage > 0 ? kDigits : textOf(type),
               .Additional = flags & (kCombo | kTriple) ? 1
                             : flags & kDouble          ? 0
                                                        : -1};
  DamageClassic::AddDamage(d);
  if (shield > 0) {
    d.Damage = shield, d.TypeID = kDigits;
    d.Color = colorOf(0xFFCC00FF);
    d.StartPosition = {0, height - kLine, 0};
    DamageClassic::AddDamage(d);
  }
  if (flashes) unit->PlayEffect(20);
  if (!unit->IsMe()) return;
  if (damage > 0) OnDamageReceive.raise(0);
  if (shield > 0) OnDamageReceive.raise(1);
}

void AttackManager::HandleElementalDamage(InPacket& p) {
  auto* unit = FindHurt(p.GetUInt32());
  if (!unit) return;
  u8 element = p.GetUInt8();
  i32 damage = p.GetInt32();
  enum : u8 { kAvoid = 1, kCriticalHit, kPunish };
  u8 kind = p.GetUInt8();
  bool isStrong = kind == kPunish || kind == kCriticalHit;
  DamageClassic::AddDamage({.Position = unit->Position(),
                            .Damage = damage,
                            .Color = kind == kPunish        ? colorOf(0xF2F2F2FF)
                                     : kind == kCriticalHit ? colorOf(0xB3B3B3FF)
                                     : kind == kAvoid       ? Color{1, 1, 1, 1}
                                                            : ElementAttributeType::GetColor(element),
                            .Size = isStrong ? 1.2f : 1,
                            .StartPosition = {0.45f, heightOfNumber(), 0.45f},
                            .Move = LastMove + 4,
                            .TypeID = kind == kAvoid ? kAvoided
                                      : damage > 0   ? kDigits
                                                     : kMissed});
}

void AttackManager::HandleHP(InPacket& p) {
  if (auto* unit = ViewportManager::FindUnit(p.GetUInt32())) unit->UpdateHP(p.GetUInt8());
}

PACKETS(Gameplay, {ATTACK, to<&AttackManager::HandleObjectAttack>}, {DAMAGE, to<&AttackManager::HandleDamage>},
        {HP, to<&AttackManager::HandleHP>})
PACKETS(Always, {ELEMENTAL_DAMAGE, to<&AttackManager::HandleElementalDamage>})
