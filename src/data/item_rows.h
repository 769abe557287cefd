// Rows of the item tables: what an item is and how it looks. An item id is group × 512 + index.
#pragma once
#include "engine/core/math.h"
#include "engine/core/thing.h"

struct Sprite;

namespace Database {

struct ItemInfo {
  u16 ID = 0;
  u8 ItemType = 0;  // the group
  u16 ItemIndex = 0;
  u8 ModelType = 0;  // whose model files it uses
  u16 ModelIndex = 0;
  std::string Filename;
  i16 Slot = 0;  // -1: can not be worn
  i32 Level = 0;
  u8 Kind1 = 0, Kind2 = 0, Kind3 = 0;
  bool TwoHand = false;
  i16 Attribute = 0;
  u16 Durability = 0;
  i32 RequiredLevel = 0;
  std::array<i32, 5> RequiredStat{};
  i32 DamageMin = 0, DamageMax = 0, Power = 0, AttackSpeed = 0, Defense = 0, DefenseSuccessRate = 0;
  std::array<u8, 7> Resistance{};
  std::vector<u8> RequiredClass;  // for each class the change-up step it needs; 0: may not use it
  Ref<Sprite> Icon;
  std::vector<Ref<Sprite>> IconMap;  // by variant, for the few items that have some

  bool IsStackable() const;
  bool IsClassAllowed(u8 classId, u8 changeUp) const;
  u8 GetRequiredClass(u8 classId) const;
  Sprite* GetElementalIcon(i32 variant) const;
  u8 ExcellentType() const;  // family of its excellent options; 255: none
  bool IsExcellent() const;
  bool IsMasteryBrenn() const;
  bool IsMasteryEquipment() const { return MasteryEquipmentType() != 0; }
  u8 MasteryEquipmentType() const;  // 2 armour, 1 weapon, 0 none
};

struct ItemNewModel {
  u16 Id = 0;
  bool Male = false, IsTest = false;
};
struct ItemClassEquipment {
  u16 Id = 0;
  i32 Class = 0;
  std::string Filename;
};
struct ItemEquipment {
  u16 Id = 0;
  std::string Right, Left;
};
struct ItemEquipmentPosition {
  u16 Id = 0;
  Vec3 Position, Rotation;
};
namespace ItemEffect {
struct Node {
  std::string Effect, Id;  // Id: the node it hangs on
  u8 ToChild = 0;
};
}  // namespace ItemEffect
namespace ItemEnchantEffect {
struct Node {
  u8 R = 0, G = 0, B = 0;
  i32 MeshIndex = 0;  // -1: all
};
}  // namespace ItemEnchantEffect
struct ItemToolTip {
  struct Text {
    i32 TextId = 0, ColorId = 0;
  };
  std::vector<Text> TextList;
};

}  // namespace Database
