// Things in the world that players may use: levers, chests, altars. The server says which, and asks before it happens.
#pragma once
#include "engine/physics/collider.h"

class InPacket;

struct ObjectInteractable : Component {
  static constexpr u32 kNone = 0xFFFFFFFF;

  Need<::Collider> Collider;
  u32 Index = kNone;
  u16 ID = 0;       // of its kind
  u8 Distance = 2;  // tiles from which it can be reached
  bool IsInteractable = false;

  void SetInteractable(bool);
  void onCreate() override;

  struct ObjectData {
    u32 Index = kNone;
    u16 ID = 0;
    bool Interactable = false;
    Ref<SceneObject> Object;  // none until it has been loaded
  };
  static std::map<u32, ObjectData>& ObjectList();
  static ObjectData* GetObjectData(u32 index);
  static u32 InteractIndex();  // whose question waits for an answer

  static void HandleViewport(InPacket&);
  static void HandleInteract(InPacket&);
  static void Interact(u32 index, u8 type);  // 0 clicked, 1 confirmed

 private:
  void HandleClick();
};
