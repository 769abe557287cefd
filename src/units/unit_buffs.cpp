// What works on a unit, as the server tells it: each buff with the effect that shows it, and what some do to whoever has them.
#include "app/player_events.h"
#include "assets/asset_bundle_id.h"
#include "assets/asset_loader.h"
#include "assets/build_settings.h"
#include "combat/class_companions.h"
#include "combat/skill_effect_manager.h"
#include "net/packet_receiver.h"
#include "units/buff_template.h"
#include "units/player_intent.h"
#include "units/viewport_manager.h"
#include "units/world_unit.h"

namespace {
constexpr sv kSkillPath = "Skills/Skill FBX/";
constexpr u16 kWayHome = 28;  // looks different in the other edition

std::shared_ptr<AsyncData> where(WorldUnit& unit) {
  auto place = std::make_shared<AsyncData>();
  place->Position = unit.Position();
  place->Rotation = unit.object->rotation();
  return place;
}
}  // namespace

// ---- which ones
void WorldUnit::AddBuff(u16 id, bool viewport) {
  if (m_Buff.try_emplace(id, UnitBuff{id, {}}).second) ApplyBuffEffect(id, viewport);
}
void WorldUnit::RemoveBuff(u16 id) {
  if (auto buff = m_Buff.extract(id)) buff.mapped().Effect.Despawn();
  RemoveBuffEffect(id);
}
void WorldUnit::InitBuff() {
  while (!m_Buff.empty()) RemoveBuff(m_Buff.begin()->first);
}

void ViewportManager::HandleViewportBuffList(InPacket& p) {
  WorldUnit* unit = FindUnit(p.GetUInt32());
  if (!unit) return;
  unit->InitBuff();
  for (u16 id : p.GetList(p.GetUInt8(), [](InPacket& entry) { return entry.GetUInt16(); })) unit->AddBuff(id, true);
}
void ViewportManager::HandleViewportBuffUpdate(InPacket& p) {
  WorldUnit* unit = FindUnit(p.GetUInt32());
  u16 id = p.GetUInt16();
  if (!unit) return;
  if (p.GetBool()) unit->RemoveBuff(id);
  else unit->AddBuff(id, false);
}

// ---- what they do
void WorldUnit::ApplyBuffEffect(u16 id, bool viewport) {
  AssetCallback arrive(this, [this, id, viewport](SceneObject* o, AsyncData*) {
    UnitBuff* buff = GetBuff(id);
    auto* shown = o ? o->get<BuffTemplate>() : nullptr;
    if (!shown || !buff || buff->Effect) return PoolManager::Despawn(o);
    buff->Effect = o;
    shown->Set(this, viewport);
  });
  RCManagerAsync::LoadObjectAsset(AssetBundleID::BUFF, "EffectBuff/",
                                  str("Buff_", id, id == kWayHome && IsBrightvale() ? "_China" : ""), arrive, ForMe());
  switch (id) {
    case BuffID::Stun:
    case BuffID::Sleep:
      if (IsMe()) the<PlayerEvents>().OnDizzy.raise(true);
      if (IsLive) StopAnimation();  // whom the same blow has killed, falls
      [[fallthrough]];
    case BuffID::Rooted:
    case BuffID::Restriction:
    case BuffID::Binding:
      if (IsMe()) the<PlayerIntent>().Interrupt();
      return SetMoving(false);
    case BuffID::Blind: return IsMe() ? the<PlayerEvents>().OnBlind.raise(true) : void();
    case BuffID::Gravekeeper: return LoadReaper();
    case BuffID::Illusion: return UpdateIllusion();
  }
}
void WorldUnit::RemoveBuffEffect(u16 id) {
  switch (id) {
    case BuffID::Stun:
    case BuffID::Sleep: GoOn(); return IsMe() ? the<PlayerEvents>().OnDizzy.raise(false) : void();
    case BuffID::Blind: return IsMe() ? the<PlayerEvents>().OnBlind.raise(false) : void();
    case BuffID::Gravekeeper:
      if (auto reaper = std::exchange(Reaper, {})) reaper->OnDisappear();
      return;
    case BuffID::Illusion: return UpdateIllusion();
  }
}

void WorldUnit::LoadReaper() {
  if (Reaper) return;
  AssetCallback arrive(this, [this](SceneObject* o, AsyncData*) {
    if (!o) return;
    if (!Reaper && HasBuff(BuffID::Gravekeeper)) {
      o->setPosition(Position());
      o->setRotation(object->rotation());
      SkillReaper::Appear(o, this);
      if (Reaper) return;
    }
    PoolManager::Despawn(o);
  });
  RCManagerAsync::LoadObjectAsset(AssetBundleID::SKILLS, kSkillPath, "Reaper", arrive, ForMe());
}

// ---- effects that end by themselves
void ViewportManager::HandleEffect(InPacket& p) {
  WorldUnit* unit = FindUnit(p.GetUInt32());
  if (unit) unit->PlayEffect(p.GetUInt16());
}
void WorldUnit::PlayEffect(u16 effect) {
  auto place = where(*this);
  place->Unit = this;
  RCManagerAsync::LoadObjectAsset(AssetBundleID::EFFECT, "Effect/", str("Effect_", effect), {}, place);
}
void WorldUnit::SkillEffect(u32, u16 skill, bool follow) {
  auto place = where(*this);
  if (follow) place->Parent = object, place->Follow = true;
  RCManagerAsync::LoadObjectAsset(AssetBundleID::SKILLS, kSkillPath, str("SkillEffect_", skill, "_Hit"), {}, place);
  if (auto* more = SkillEffectManager::Instance()) more->RunEffect(skill, *object);
}

PACKETS(Always, {VIEWPORT_BUFF_LIST, ViewportManager::HandleViewportBuffList},
        {VIEWPORT_BUFF_UPDATE, ViewportManager::HandleViewportBuffUpdate}, {EFFECT, ViewportManager::HandleEffect})
