// What a unit rides: its model comes later, stands where the unit stands, and lifts the rider into the saddle.
#include "app/player_events.h"
#include "assets/asset_bundle_id.h"
#include "assets/asset_loader.h"
#include "assets/build_settings.h"
#include "character/character_manager.h"
#include "data/database.h"
#include "map/world_data.h"
#include "units/animation_choice.h"
#include "units/animation_tables.h"
#include "units/equipment.h"
#include "units/mount_item.h"
#include "units/viewport_manager.h"
#include "units/world_player.h"

namespace {
const Database::ItemInfo* mountInfo(u16 id) {
  auto* info = id == WorldUnit::kNone ? nullptr : DatabaseManager::GetItemInfo(id);
  return info && info->Slot == EquipmentType::MOUNT ? info : nullptr;
}
bool isShown(const WorldUnit& unit) { return ViewportManager::IsShownOf(the<ViewportManager>().MountDisplay, unit.IsOwn()); }
bool isAllowed(const WorldUnit& unit) { return !IsBrightvale() || !unit.IsSafe(); }  // where it stands
}  // namespace

// ---- coming and going
void WorldUnit::SetMountId(u16 id) {
  if (std::exchange(_mountId, id) == id) return;
  UnloadMount();
  auto* player = ToPlayer();
  if (player && id != kNone) player->SetState(0);        // nobody rests in the saddle
  if (IsMe()) the<PlayerEvents>().OnUpdateGear.raise();  // some skills need one, whether or not it is shown
}
i32 WorldUnit::GetMountType() const { return _mount ? i32(_mount->_type) : -1; }
bool WorldUnit::IsMount() const { return _mount && _mount->object->active(); }

void WorldUnit::LoadMount() {
  if (!isShown(*this) || _mountId == kNone) return;
  if (_mount && _mount->ID == _mountId) return DisplayMount(isAllowed(*this));
  UnloadMount();
  auto* info = mountInfo(_mountId);
  if (!info) return;
  AssetCallback arrive(this, [this, id = _mountId](SceneObject* o, AsyncData*) { OnLoadMount(o, id); });
  RCManagerAsync::LoadObjectAsset(AssetBundleID::MOUNT, "Mounts/", info->Filename, arrive, ForMe());
}
void WorldUnit::OnLoadMount(SceneObject* o, u16 id) {
  if (!o) return;
  auto* mount = o->get<MountItem>();
  if (!mount || !IsVisible || !isShown(*this) || id != _mountId || _mount) return PoolManager::Despawn(o);
  if (auto* item = o->get<Equipment>()) item->Build(id, 7, false, false);
  _mount = mount;
  o->setParent(object);
  o->layer = object->layer;
  mount->LoadMount(id);
  mount->setEnabled(true);
  if (auto* player = ToPlayer()) player->UpdateVisualEffect();
  DisplayMount(isAllowed(*this));
  PlayMount(IsMove ? MountState::Move : MountState::Idle);  // it may come from a pool, awake
}
void WorldUnit::UnloadMount() {
  if (!_mount) return;
  PoolManager::Despawn(std::exchange(_mount, {}).get());
}

// ---- what is to be seen of it
void WorldUnit::UpdateMountDisplay() {
  if (IsBrightvale()) DisplayMount(isAllowed(*this));
}
void WorldUnit::DisplayMount(bool display) {
  if (!_mount) return;
  auto* player = ToPlayer();
  bool teleports = IsMe() && the<CharacterManager>().IsTeleporting;
  bool shown = (display || (player && player->IsPreview)) && !teleports && isShown(*this);
  if (_mount->object->active() == shown) return;
  _mount->object->setActive(shown);
  if (player) player->UpdateVisualEffect();
  if (shown) PlayMount(IsMove ? MountState::Move : MountState::Idle);
}

void WorldUnit::PlayMount(i32 state) {
  if (!IsMount()) return;
  using A = MountAnimation;
  bool flies = WorldData::IsFlyZone();
  auto play = [&](i32 animation, f32 speed = kUsualAnimationSpeed) { _mount->PlayAnimation(animation, speed); };
  bool isHorse = _mount->_type == MountType::Horse, isWolf = _mount->_type == MountType::Direwolf;
  switch (state) {
    case MountState::Idle: return play(flies ? A::IdleFly : A::Idle);
    case MountState::Move: return play(flies ? A::MoveFly : A::Move);
    case MountState::Interrupt: return play(flies ? A::InterruptFly : A::Interrupt);
    case MountState::Attack: return play(flies ? A::AttackFly : A::Attack, CurrentAnimationSpeed);
    case MountState::AttackEarth: return isHorse ? play(A::AttackEarth, CurrentAnimationSpeed) : void();
    case MountState::AttackSummon: return isHorse ? play(A::AttackSummon) : void();
    case MountState::AttackPlasma: return isWolf ? play(A::AttackPlasma) : void();
  }
}

void WorldUnit::UpdatePositionByMount() {
  if (!BodyContainer) return;
  Vec3 ground{0, _lift, 0};
  if (!IsLive) return BodyContainer->setLocalPosition(ground);
  if (_bodyPosition != Vec3() || !IsMount() || !_mount->SitBone) return BodyContainer->setLocalPosition(ground + _bodyPosition);
  BodyContainer->setPosition(_mount->SitBone->position());
  BodyContainer->setLocalPosition(BodyContainer->localPosition() + _mount->SitPosition);
}
