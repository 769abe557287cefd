#include "world/world_player.h"

#include "assets/asset_manager.h"
#include "character/character_manager.h"
#include "data/database.h"
#include "engine/animation/bone_anchor.h"
#include "engine/core/clock.h"
#include "engine/render/renderer.h"

COMPONENT(WorldPlayer, Component, _animator)
COMPONENT(PlayerFigure, Component, classNumber, items)

namespace {
constexpr sv kPartNames[] = {"Helm", "Armor", "Pant", "Glove", "Boot"};  // from slot HELM on
sv sexOf(u8 baseClass) { return 0x2C5B >> baseClass & 1 ? "Male" : "Female"; }
enum Kinds : u8 {
  kTwoHandedSword = 2,
  kSpear = 7,
  kBow,
  kCrossbow,
  kStick = 13,
  kShield = 15,
  kQuiver = 75,
  kGun = 84,
  kBook = 89,
  kOrb
};
}  // namespace

WorldPlayer* WorldPlayer::CreatePreview(u8 classByte, const std::vector<EquipmentData>& equipment, SceneObject* parent) {
  SceneObject* made = AssetManager::LoadTemplate("Player");
  auto* player = made ? made->get<WorldPlayer>() : nullptr;
  if (!player) return made ? destroy(made), nullptr : nullptr;
  if (parent) made->setParent(parent);
  player->IsPreview = player->IsVisible = player->IsLive = true;
  player->SetClass(classByte);
  for (auto& item : equipment)
    if (item.Slot != PET) player->CreateEquipment(item);
  player->LoadModel();
  player->SetDirection(180, false);
  player->PlayIdle();
  made->setActive(false);
  return player;
}

void PlayerFigure::onCreate() {
  std::vector<EquipmentData> worn;
  for (size_t i = 0; i + 1 < items.size(); i += 2) worn.push_back({u8(items[i]), u16(items[i + 1])});
  auto* player = WorldPlayer::CreatePreview(u8(classNumber << 4), worn, object);
  if (!player) return;
  player->SetDirection(0, false);  // as this object looks
  player->object->setActive(true);
}

void WorldPlayer::SetClass(u8 classByte) { _baseClass = u8(CharacterClass::Number(classByte)); }
const EquipmentData* WorldPlayer::Worn(u8 slot) const {
  for (auto& item : _equipment)
    if (item.Slot == slot) return &item;
  return nullptr;
}
void WorldPlayer::CreateEquipment(const EquipmentData& data) {
  if (data.Slot >= _parts.size()) return;
  std::erase_if(_equipment, [&](auto& e) { return e.Slot == data.Slot; });
  _equipment.push_back(data);
}

// ---- the model
void WorldPlayer::LoadModel() {
  if (!IsVisible) return;
  sv sex = sexOf(_baseClass);
  for (u8 slot = 0; slot < PET; ++slot) {
    auto* item = Worn(slot);
    auto* info = item ? DatabaseManager::GetItemInfo(item->ID) : nullptr;
    if (slot >= HELM && slot <= BOOTS) {
      sv part = kPartNames[slot - HELM];
      std::string own = str("Base_", part, "_", sex, "_", _baseClass),
                  worn = info ? str(part, "_", sex, "_", info->ItemIndex) : "";
      Wear(slot, Mesh::find(worn) ? worn : own, true);
    } else if (info) {
      auto* file = DatabaseManager::GetItemEquipment(item->ID);
      std::string hand = file ? slot == WEAPON_01 ? file->Right : slot == WEAPON_02 ? file->Left : "" : "";
      Wear(slot, hand.empty() ? info->Filename : hand, slot == WINGS);
    }
  }
}
void WorldPlayer::Wear(u8 slot, sv name, bool skinned) {
  Mesh* mesh = Mesh::find(name);
  auto& part = _parts[slot];
  if (part && part->name == name) return;
  if (part) destroy(part.get());
  part = {};
  if (!mesh) return;
  auto* o = new SceneObject(std::string(name));
  o->setParent(object);
  o->layer = object->layer;
  part = o;
  if (!skinned) {
    bool right = slot == WEAPON_01;
    auto* anchor = o->add<BoneAnchor>();
    anchor->bone = right ? "GripRight" : "GripLeft";
    auto* item = Worn(slot) ? DatabaseManager::GetItemInfo(Worn(slot)->ID) : nullptr;
    constexpr f32 arms = 38;  // degrees that they hang off the body in the bind pose
    Quat held = item && item->Kind2 == kShield ? lookRotation({-1, 0, 0}, {0, 0.34f, 0.94f}) : euler(0, 90, 0);
    anchor->turn = aroundAxis({0, 0, 1}, right ? arms : -arms) * held;
    if (mesh->data.skinned) {  // bows have bones of their own
      auto* string = o->add<Animator>();
      string->setController(AnimationController::find("bow"));
      string->switchTo(stateHash("Idle"));
    }
  }
  o->add<SkinnedRenderer>()->mesh = mesh;
}

void WorldPlayer::SetDirection(f32 degrees, bool smooth) {
  _direction = degrees;
  if (!smooth) object->setLocalRotation(euler(degrees, 0, 0));
}
void WorldPlayer::onFrame() {
  constexpr f32 degreesASecond = 360;
  f32 now = yawOf(object->localRotation() * Vec3{0, 0, 1}), way = std::remainder(_direction - now, 360.f);
  if (std::abs(way) < 0.1f) return;
  f32 step = degreesASecond * f32(Time::delta());
  object->setLocalRotation(euler(now + std::clamp(way, -step, step), 0, 0));
}

// ---- what it does
void WorldPlayer::PlayIdle() {
  constexpr f32 usualSpeed = 0.25f;
  _animator->speed = usualSpeed;
  _animator->switchTo(stateHash(str("Unk", GetIdleAnimtion())));
}
i32 WorldPlayer::GetIdleAnimtion() const {  // weapons are drawn: the stance is that of a fighter
  auto kind = [&](u8 slot) {
    auto* info = Worn(slot) ? DatabaseManager::GetItemInfo(Worn(slot)->ID) : nullptr;
    return std::pair<u8, bool>(info ? info->Kind2 : 0, info && info->TwoHand);
  };
  auto [right, twoHand] = kind(WEAPON_01);
  u8 left = kind(WEAPON_02).first;
  i32 bare = _baseClass == 9 ? 19 : 7;
  if (left == kBook) return 375;
  switch (right) {
    case 0: {
      constexpr i32 relaxed[] = {1, 1, 2, 1, 1, 3, 1, 5, 6, 6, 1, 1, 2, 1};
      bool empty = left == 0 || left == 10 || left == 11 || left == kQuiver;
      return empty ? relaxed[std::min<size_t>(_baseClass, std::size(relaxed) - 1)] : bare;
    }
    case 1:
    case 3:
    case 4:
    case 5:
    case 6:
    case 65:
    case 78:
    case 81: return twoHand ? 8 : bare;
    case kTwoHandedSword: return twoHand ? 18 : 7;
    case kBow: return 11;
    case kCrossbow: return 12;
    case kStick: return 13;
    case kGun: return 340;
    case kOrb: return 376;
    default: return twoHand ? 10 : 7;
  }
}
