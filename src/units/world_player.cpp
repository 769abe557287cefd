#include "units/world_player.h"

#include "app/audio_manager.h"
#include "character/character_manager.h"
#include "combat/attack_manager.h"
#include "data/item_color.h"
#include "engine/core/chance.h"
#include "engine/render/marks.h"
#include "events/castle_siege.h"
#include "events/redspire.h"
#include "items/item_kind.h"
#include "map/mini_map_manager.h"
#include "map/world_data.h"
#include "map/world_manager.h"
#include "net/packet.h"
#include "social/guild_info.h"
#include "social/guild_manager.h"
#include "units/animation_choice.h"
#include "units/channels.h"
#include "units/creature_traits.h"
#include "units/equipment.h"
#include "units/name_plate.h"
#include "units/viewport_manager.h"
#include "units/world_creature.h"

COMPONENT(WorldPlayer, WorldUnit)

static UnitBehind* showBehind(SceneObject* unit) {  // whatever hides it
  auto* behind = new SceneObject("behind");
  behind->setParent(unit);
  return behind->add<UnitBehind>();
}
void WorldPlayer::Init() {
  WorldUnit::Init();
  Type = WorldObjectType::Player;
  _usingPlayerSkeleton = true;
  if (!IsMe()) return;
  showBehind(object);
  auto* foe = showBehind(object);
  the<ViewportManager>().OnTarget.on(foe, [foe](u32 target) {
    auto* creature = ViewportManager::FindCreature(target);  // a building would only be a large patch before others
    const bool isBuilding = creature && CreatureTraitsOf(creature->ModelId()).Is(CreatureTraits::NoShadow);
    foe->unit = isBuilding ? nullptr : ViewportManager::FindUnitObject(target);
  });
  the<ViewportManager>().OnCreateMe.raise(object);
  ListenToInput();
}
void WorldPlayer::OnDestroyObject() {
  DestroyFyrl();
  VisualEffectList.clear();
  RemoveVisualEffect();
  WorldUnit::OnDestroyObject();
}
void WorldPlayer::onFirstFrame() {
  if (!IsPreview) TriggerOnChangeCoordinate();
}

void WorldPlayer::Load(InPacket& p) {
  IsLive = true;
  f32 x = p.GetFloat(), z = p.GetFloat(), direction = p.GetFloat();
  UpdateHP(p.GetUInt8());
  Level = p.GetInt16();
  State = p.GetUInt8();
  p.GetUInt16();
  SetClass(p.GetUInt8());
  u8 pkLevel = p.GetUInt8();
  std::string name = p.GetString();
  SetMovementSpeed(p.GetFloat());
  u8 colors = p.GetUInt8();
  std::string a = p.GetString(), b = p.GetString();
  SetNameColor(colors, std::move(a), std::move(b));

  const bool isShown =
      IsVisible || IsMe() || ViewportManager::GetPercentOfActivePlayers() < the<ViewportManager>().PlayerSoulDisplay;
  if (IsMe() && std::exchange(the<CharacterManager>().IsTeleporting, false)) EndTeleport();
  UpdatePosition(x, z, direction, kPlace);
  SetMoving(false);
  GoOn();
  UpdateWeaponsOut(true);
  UpdateMountDisplay();
  SetColliderActive(true);
  SetName(std::move(name));
  SetPKLevel(pkLevel);
  if (WorldManager::World() == WorldData::kEmberGate)
    if (auto* gate = Redspire::Instance()) gate->SetWeapon(this);
  if (constexpr u16 kArrival = 19; State == 1) PlayEffect(kArrival);
  CreateShadow();
  MiniMapManager::AddUnit(this);
  SetVisibleStatus(isShown);
}

// ---- its name
void WorldPlayer::SetPKLevel(u8 level) {
  PKLevel = level;
  UpdateNameColor();
  if (auto* wings = GetEquipment(EquipmentType::WINGS)) wings->SetPKColor(level);
  if (IsMe()) kPKLevel->RaiseEvent(level);
}
std::pair<Color, Color> WorldPlayer::GetNameColor() const {
  constexpr u32 byLevel[] = {0x66CCFFFF, 0x99DDFFFF, 0x99DDFFFF, 0xFFFFFFFF, 0xFF9933FF, 0xCC0000FF, 0x990000FF};
  Color a, b;
  if (parseHtmlColor(_nameColorA, a) && parseHtmlColor(_nameColorB, b)) return {a, b};
  if ((WorldManager::World() == WorldData::kCrownweir && the<CastleSiege>().IsStarted) || PKLevel >= std::size(byLevel))
    return ObjectBase::GetNameColor();
  return {colorOf(byLevel[PKLevel]), colorOf(byLevel[PKLevel])};
}
void WorldPlayer::SetGuildInfo() {
  if (_name3D) _name3D->SetTeam(_team.color, _team.name, _team.emblem);
  auto* guild = the<GuildManager>().GetGuildInfo(GuildID);
  SetGuildInfo(guild && guild->IsLoaded ? guild : nullptr);  // else its name is yet to come
}
void WorldPlayer::SetGuildInfo(const GuildInfo* info) {
  if (!_name3D) return;
  _name3D->SetGuild(info, info ? GuildAlliance : "");
  UpdateGuildColor();
}
void WorldPlayer::UpdateGuildColor() {
  if (!_name3D) return;
  constexpr u8 kOurs = 4;
  Color color{1, 1, 1, 1};
  if (auto* ring = GetEntityProjector(EntityProjectorId::PvP)) {
    color = ring->Color;
  } else if (auto& ours = the<GuildManager>();
             (GuildID && GuildID == ours.ID()) || (GuildAllianceID && GuildAllianceID == ours.AllianceID())) {
    color = ItemColorType::GetColor(kOurs);
  }
  _name3D->SetGuildColor(color);
}
void WorldPlayer::SetTeam(Color color, std::string name, std::vector<u8> emblem) {
  _team = {color, std::move(name), std::move(emblem)};
  SetGuildInfo();
}
void WorldPlayer::SetPVPMark(bool on) {
  if (on) LoadProjector(EntityProjectorId::PvP);
  else UnloadProjector(EntityProjectorId::PvP);
  UpdateGuildColor();
}
void WorldPlayer::SetPVPMarkColor(Color c) {
  SetProjectorColor(EntityProjectorId::PvP, c);
  UpdateGuildColor();
}
bool WorldPlayer::IsShadow() const { return ViewportManager::IsKindShown(the<ViewportManager>().CurrentShadowStatus, true); }

// ---- what it does
i32 WorldPlayer::ApplyAnimation(i32 animation) {
  constexpr i32 kIdle = 1, kWalk = 28, kInterruptMount = 277;
  if (animation == kIdle) return GetIdleAnimtion();
  if (animation == kWalk) return GetWalkAnimation();
  if (animation != kInterruptMount) return animation;
  return GetEquipmentType(EquipmentType::WEAPON_01) == ItemKind2::ORB          ? 399
         : GetEquipmentType(EquipmentType::WEAPON_02) == ItemKind2::MAGIC_BOOK ? 398
                                                                               : animation;
}
void WorldPlayer::PlayWalk() {
  if (IsLive && !IsStun()) State = 0;
  WorldUnit::PlayWalk();
}
void WorldPlayer::StartAttack(u16 skill) {
  State = 0;
  WorldUnit::StartAttack(skill);
}
void WorldPlayer::PlayInterrupt() {
  if (!IsLive || IsStun()) return;
  PlayAnimation(IsMount() ? 277 : 276, false);
  PlayInterruptSound();
  PlayMount(MountState::Interrupt);
}
void WorldPlayer::Attack(u32 target, u8, u16 skill, f32, f32, f32 direction, i32 data) {
  if (!IsLive || IsStun()) return;
  FaceTarget(target, direction, false);
  if (IsMe()) return;
  CurrentAttack = skill;
  PlayAnimation(AttackManager::GetAttackAnimation(this, skill, data != 0), false);
  CurrentAttackAction = CurrentAction;
}
void WorldPlayer::Cry(const std::string& path, const std::string& clip) {
  const f32 loudness = ViewportManager::Loudness(Position());
  if (auto* audio = AudioManager::Instance(); audio && loudness > 0) audio->Play(path, clip, false, false, loudness);
}
void WorldPlayer::PlayDieSound() {
  if (WorldManager::World() == WorldData::kSinkingRing) return Cry("Monster/", str("eMonsterBoom", 1 + the<Chance>().below(2)));
  Cry("", !IsMaleOrFemale() ? "Die02" : _baseClass == 4 ? "Die03" : "Die01");
}
void WorldPlayer::PlayInterruptSound() {
  Cry("", !IsMaleOrFemale() ? "Interrupt04" : _baseClass == 4 ? "Interrupt05" : str("Interrupt0", 1 + the<Chance>().below(3)));
}
