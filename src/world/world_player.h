// The figure of a player's character, in its class's clothes or in what it wears.
#pragma once
#include "engine/animation/animator.h"

struct EquipmentData {  // what is seen of a worn item
  u8 Slot = 0;
  u16 ID = 0;
  u8 Attributes = 0;  // level in bits 0 to 4, excellent, ancient
};

struct WorldPlayer : Component {
  enum Slots : u8 { WEAPON_01, WEAPON_02, HELM, ARMOR, PANTS, GLOVES, BOOTS, WINGS, PET };  // right hand, left hand …
  Need<Animator> _animator;

  u8 PKLevel = 255;
  bool IsLive = false, IsVisible = false;
  bool IsPreview = false;  // stands in a window or beside a list, never in the world

  // In the list of characters and where new ones are made; none without the template.
  static WorldPlayer* CreatePreview(u8 classByte, const std::vector<EquipmentData>&, SceneObject* parent = nullptr);

  void SetClass(u8 classByte);
  void LoadModel();  // whatever is missing or is of another class
  void CreateEquipment(const EquipmentData&);
  void SetDirection(f32 degrees, bool smooth);
  void PlayIdle();
  void onFrame() override;

 private:
  void Wear(u8 slot, sv mesh, bool skinned);
  i32 GetIdleAnimtion() const;
  const EquipmentData* Worn(u8 slot) const;
  u8 _baseClass = 0;
  f32 _direction = 0;
  std::vector<EquipmentData> _equipment;
  std::array<Ref<SceneObject>, 9> _parts;  // by slot
};

struct PlayerFigure : Component {  // a preview that a template places
  i32 classNumber = 0;
  std::vector<i32> items;  // slot and item id, in turns
  void onCreate() override;
};
