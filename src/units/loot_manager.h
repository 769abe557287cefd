// What lies on the ground in view, and taking it. The server decides who may; here only floods of requests are held back.
#pragma once
#include "engine/core/client.h"
#include "items/item.h"

struct LootObject;

struct LootData {
  u32 Index = 0;
  f32 X = 0, Y = 0;  // on the map
  u8 State = 0;      // not 0: it has just fallen
  ::Item Item;
  Vec3 Position;
  u8 VFXFlags = 0;               // 1 glows, 2 sparkles
  f64 Denied = -INFINITY;        // when it was last asked for, or no way led there: if it can be had, it is gone
  Ref<::LootObject> LootObject;  // none until it has been loaded
};

class LootManager : public Thing {  // the<LootManager>()
 public:
  Signal<const LootData&> LootAddEvent;
  Signal<u32> LootRemoveEvent;  // also of what was not there

  std::map<u32, LootData> ItemList;
  bool IsDisplayItemName = true, IsDisplayZen = true;  // names on the ground; those of gold

  void Init();
  void HandleViewportAdd(InPacket&);
  void HandleLoot(InPacket&);
  void RemoveLoot(u32 index);
  void RemoveAllLoot();
  void UpdateDisplayNameStatus(bool);
  void UpdateDisplayZen(bool);

  LootData* GetLootData(u32 index);
  bool IsLoot(u32 index) const { return ItemList.contains(index); }
  size_t GetLootAmount() const { return ItemList.size(); }
  bool IsLootAvailable() const;                                   // no request is waiting for its answer
  void Loot(u32 index, bool check_distance, bool hunts = false);  // from afar the player walks there first
  bool AutoLoot();         // false: nothing to take. What could not be had is left alone for a while
  void LootClosestItem();  // the same comes last here
  void Deny(u32 index);    // it cannot be had now

 private:
  void HandleLoadScene(i32 scene);
  void AddLoot(LootData);
  static void CreateLootEffect(const LootData&);
  void UpdateNames();
  bool FitsInFullBag(const Item&) const;
  f64 _lastTimeLoot = 0;  // of the request without an answer; 0: none
  u32 _asked = 0;         // what it is about
  bool _hunts = false;    // and who asked: hunting by itself
  std::set<u8> _told;     // its refusals of which the player has read: each once a hunt
  bool _isBagFull = false;
  std::set<std::pair<u16, u8>> _fullPiles;  // items and levels for which a full bag had no room; until their number changes
};
