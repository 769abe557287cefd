// What the player wears: slots are those of EquipmentType.
#pragma once
#include "items/storage.h"

struct WardrobeManager : SingletonStorage<WardrobeManager> {
  WardrobeManager();
  i32 GetEquipSlot(const SharedItem&) const;  // where it would go; −1: it can not be put on now
  bool PutOn(u8 storage, i32 slot) const;     // asks for it, or tells why not
  std::string WhyNotWorn(Item) const;         // the first reason that holds, with what is asked for
  i32 GetAncientSetCount(u16 set) const;      // different pieces of a set
  bool IsAncientItem(i32 id, u16 set) const;
  i32 GetAncientMasteryOptionValue(u16 set, i32 option) const;  // summed over the worn pieces, as the next
  i32 GetAncientMasteryFullOptionValue(u16 set, i32 option) const;
  u8 GetElementalAttribute() const;  // of the pentagram; 0: none
  bool IsEarringBonus() const;       // both are of one group
  void AutoRepair() const;           // asks for what has worn down as far as the player's setting allows

 private:
  template <class F>
  i32 SumOfSet(u16 set, F valueOf) const;
};
