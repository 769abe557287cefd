// Cosmetic effects on a player, on what the player carries and on the mount. Called whenever one of them has changed.
#include "assets/asset_loader.h"
#include "engine/render/renderer.h"
#include "items/item.h"
#include "net/packet_receiver.h"
#include "units/equipment.h"
#include "units/mount_item.h"
#include "units/viewport_manager.h"
#include "units/world_player.h"

namespace {
enum EffectType : u8 { kBody, kWings, kWeapons, kMount };
constexpr u8 kSlotOfBody = 16;
constexpr struct {
  u8 slot, type;
} kPlaces[] = {{kSlotOfBody, kBody},
               {EquipmentType::WINGS, kWings},
               {EquipmentType::WEAPON_01, kWeapons},
               {EquipmentType::WEAPON_02, kWeapons},
               {EquipmentType::MOUNT, kMount}};
}  // namespace

struct WorldPlayer::EffectPlace {
  VisualEffectCarrier* carrier = nullptr;  // none: there is nothing to carry one
  SceneObject* object = nullptr;           // none: it must not carry one now
};
WorldPlayer::EffectPlace WorldPlayer::FindEffectPlace(u8 slot) {
  if (slot == kSlotOfBody) return {this, object};
  auto placeOf = [](auto* c) { return c ? EffectPlace{c, c->object->activeInHierarchy() ? c->object : nullptr} : EffectPlace(); };
  if (slot == EquipmentType::MOUNT) return placeOf(_mount.get());
  Equipment* item = GetEquipment(slot);
  return item && item->ID == Item::kRaven ? EffectPlace{item} : placeOf(item);  // it sits where a weapon would be, and is none
}
const PlayerVisualEffect* WorldPlayer::GetVisualEffect(u8 type) const {
  auto last = std::find_if(VisualEffectList.rbegin(), VisualEffectList.rend(), [&](auto& e) { return e.Type == type; });
  return last == VisualEffectList.rend() ? nullptr : &*last;
}

void WorldPlayer::UpdateVisualEffect() {
  bool shown = ViewportManager::IsShownOf(the<VisualEffectManager>().Status, IsOwn());
  for (auto& [slot, type] : kPlaces) {
    auto [carrier, anchor] = FindEffectPlace(slot);
    if (!carrier) continue;
    auto* wanted = shown && anchor ? GetVisualEffect(type) : nullptr;
    if (!wanted || *wanted != carrier->VisualEffect) carrier->RemoveVisualEffect();
    if (!wanted || carrier->HasVisualEffect(type, wanted->ID)) continue;
    auto place = std::make_shared<AsyncData>();
    place->Parent = anchor;
    place->Follow = true;
    AssetCallback arrive(this, [this, e = *wanted, at = slot](SceneObject* o, AsyncData*) { OnLoadVisualEffect(o, e, at); });
    RCManagerAsync::LoadObjectAsset("visual_effect", "EffectVisual/", str("Effect_", type, "_", wanted->ID), arrive, place);
  }
}
void WorldPlayer::OnLoadVisualEffect(SceneObject* o, PlayerVisualEffect e, u8 slot) {
  if (!o) return;
  auto [carrier, anchor] = FindEffectPlace(slot);
  bool shown = ViewportManager::IsShownOf(the<VisualEffectManager>().Status, IsOwn());
  auto* wanted = shown && anchor ? GetVisualEffect(e.Type) : nullptr;
  if (!wanted || *wanted != e || carrier->HasVisualEffect(e.Type, e.ID)) return PoolManager::Despawn(o);
  carrier->SetVisualEffect(e.Type, e.ID, o);
  std::vector<MeshShell*> shells;
  o->all(shells, true);
  for (auto* shell : shells)
    if (auto* mesh = anchor->inside<MeshRenderer>(true)) shell->around = mesh->object;
}

// ---- for everybody
void VisualEffectManager::HandleVisualEffect(InPacket& p) {
  WorldPlayer* player = ViewportManager::FindPlayer(p.GetUInt32());
  if (!player) return;
  auto list = p.GetList([](InPacket& entry) {
    u8 type = entry.GetUInt8();
    return PlayerVisualEffect{type, entry.GetUInt16()};
  });
  player->VisualEffectList.assign(list.begin(), list.end());
  player->UpdateVisualEffect();
}
void VisualEffectManager::UpdateVisualEffectStatus(i32 status) {
  if (std::exchange(Status, status) == status) return;
  for (auto& [index, unit] : ViewportManager::Units())
    if (auto* player = unit ? unit->ToPlayer() : nullptr) player->UpdateVisualEffect();
}

PACKETS(Always, {VISUAL_EFFECT_VIEWPORT, to<&VisualEffectManager::HandleVisualEffect>})
