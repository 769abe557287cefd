#include "units/object_interactable.h"

#include "assets/asset_loader.h"
#include "assets/scene_loader.h"
#include "data/item_color.h"
#include "data/language.h"
#include "engine/core/lookup.h"
#include "map/world_data.h"
#include "map/world_manager.h"
#include "net/network_manager.h"
#include "net/packet_receiver.h"
#include "social/chat_manager.h"
#include "ui/manager.h"
#include "ui/popup.h"
#include "units/viewport_manager.h"
#include "units/world_player.h"

COMPONENT(ObjectInteractable, Component, Collider)

namespace {
struct Registry : Thing {  // the<Registry>()
  std::map<u32, ObjectInteractable::ObjectData> objects;
  u32 asked = ObjectInteractable::kNone;

  Registry() {
    SceneLoader::OnLoadScene().on(this, [this](i32) { clear(); });
    the<NetworkManager>().OnDisconnect.on(this, &Registry::clear);
  }
  void clear() {
    for (auto& [index, data] : objects) PoolManager::Despawn(data.Object.get());
    objects.clear();
    asked = ObjectInteractable::kNone;
  }
};

void load(const ObjectInteractable::ObjectData& data, Vec3 at, f32 rotation) {
  auto place = std::make_shared<AsyncData>();
  place->Position = at;
  place->Rotation = euler(rotation, 0, 0);
  auto loaded = [index = data.Index](SceneObject* o, AsyncData*) {
    if (!o) return;
    auto* entry = ObjectInteractable::GetObjectData(index);
    if (!entry || entry->Object) return PoolManager::Despawn(o);
    entry->Object = o;
    if (auto* c = o->get<ObjectInteractable>()) {
      c->Index = index;
      c->ID = entry->ID;
      c->SetInteractable(entry->Interactable);
    }
  };
  RCManagerAsync::LoadObjectAsset("effect", "Effect/", str("IObject_", data.ID), AssetCallback(loaded), place);
}
}  // namespace

std::map<u32, ObjectInteractable::ObjectData>& ObjectInteractable::ObjectList() { return the<Registry>().objects; }
u32 ObjectInteractable::InteractIndex() { return the<Registry>().asked; }
ObjectInteractable::ObjectData* ObjectInteractable::GetObjectData(u32 index) { return valueIn(ObjectList(), index); }

void ObjectInteractable::HandleViewport(InPacket& p) {
  auto& registry = the<Registry>();
  u32 index = p.GetUInt32();
  if (!p.GetBool()) {
    if (registry.asked == index) registry.asked = kNone;
    if (auto gone = registry.objects.extract(index)) PoolManager::Despawn(gone.mapped().Object.get());
    return;
  }
  ObjectData data{index, p.GetUInt16(), p.GetBool(), {}};
  if (ObjectData* known = GetObjectData(index)) {
    known->Interactable = data.Interactable;
    auto* component = known->Object ? known->Object->get<ObjectInteractable>() : nullptr;
    if (component) component->SetInteractable(data.Interactable);
    return;
  }
  f32 x = p.GetFloat(), z = p.GetFloat();
  registry.objects.emplace(index, data);
  load(data, WorldManager::GetHeight(x, z), p.GetFloat());
}

void ObjectInteractable::Interact(u32 index, u8 type) {
  OutPacket(PacketCode::OBJECT_INTERACT).AddUInt32(index).AddUInt8(type).Send();
}
void ObjectInteractable::HandleInteract(InPacket& p) {
  if (p.GetUInt8()) return;
  u32 index = the<Registry>().asked = p.GetUInt32();
  if (p.GetUInt8()) return;
  PopUpData question{.TypePopUp = PopUpData::FULL, .Title = 1348, .Content = p.GetInt32()};
  question.While = [index] { return the<Registry>().asked == index; };  // else it has left, or another question came
  question.OnAccept = [index] {
    Interact(index, 1);
    the<Registry>().asked = kNone;
  };
  question.OnCancel = [index] {
    if (the<Registry>().asked == index) the<Registry>().asked = kNone;
  };
  UIPopUpManager::Show(question);
}

void ObjectInteractable::onCreate() { Collider->onClick.on(this, &ObjectInteractable::HandleClick); }
void ObjectInteractable::SetInteractable(bool on) {
  IsInteractable = on;
  Collider->setEnabled(on);
}
void ObjectInteractable::HandleClick() {
  WorldPlayer* me = ViewportManager::GetPlayerMine();
  if (!SceneLoader::IsGameplay() || !IsInteractable || !UIManager::IsAllowedToClickObject() || !me) return;
  if (WorldData::DistanceFloor(object->position(), me->Position()) <= Distance) Interact(Index, 0);
  else the<ChatManager>().AddEventMessage(TextManager::GetText(935), ItemColorType::GetColor(ItemColorType::LOW_LEVEL));
}

PACKETS(Gameplay, {OBJECT_VIEWPORT, ObjectInteractable::HandleViewport})
PACKETS(Always, {OBJECT_INTERACT, ObjectInteractable::HandleInteract})
