// The pets that the player owns. The first three slots are those that go along, one of each type; pages of others follow.
#pragma once
#include "items/storage.h"

struct FyrlManager : SingletonStorage<FyrlManager> {
  static constexpr i32 kEquipped = 3;  // slots

  FyrlManager() : SingletonStorage(30, kEquipped, &kFyrlBagSelect) {}
  static i32 GetEquipmentSlot(u8 type) { return type < kEquipped ? kEquipped - 1 - type : -1; }  // −1: such ones never go along
  static i32 PlaceFor(u16 item);         // where such a pet goes along; −1: it is none, or never does
  static bool TakeAlong(i32 slotOfBag);  // asks for it; false: what lies there can't
  bool HasFyrlType(u8 type) const;       // anywhere

  void AutoRepair();  // asks for it as far as the player's setting allows
  bool EndAutoRepair(i32 slot) { return !_autoRepairs.extract(slot).empty(); }  // one was answered; false: the player wanted it

 private:
  void Reset() override {
    SingletonStorage::Reset();
    _autoRepairs.clear();
  }
  std::multiset<i32> _autoRepairs;  // slots, once for each that nobody has answered yet
};
