// A mark on the large map.
#pragma once
#include "engine/ui/control.h"
#include "units/world_unit.h"

struct UIMiniMapObject : PointerTarget {
  enum Kind : u8 { Unit, Gate, Spot, PartyMember, Data, MiningArea };
  Need<::Text> Text;
  Need<Image> Icon;
  Kind Type = Unit;
  Vec3 Position;
  std::string ToolTip;
  Ref<::ObjectBase> ObjectBase;  // whom it follows
  u16 MiningIndex = 0xFFFF;
  u32 PartyIndex = 0xFFFFFFFF;

  void SetToolTip(std::string);
  void SetText(std::string, Color = {1, 1, 1, 1});
  void SetIcon(const std::vector<Ref<Sprite>>&, size_t index);  // an unknown one shows the first picture
  u32 handles() const override { return Press; }
  void onPointerDown(PointerEvent&) override;
  void onPointerUp(PointerEvent&) override;
};
