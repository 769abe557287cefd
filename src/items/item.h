// An item as the server describes it. Copies are items of their own; only the gems in their sockets are shared.
#pragma once
#include "data/item_rows.h"
#include "items/item_kind.h"
#include "net/chained_flags.h"

struct GradedOptionData {
  u8 Id = 0, Grade = 0;
};
struct QueltData {
  u8 Option = 0, Level = 0;
};
struct ItemAttributeData {
  u32 Id = 0;
  i32 Value = 0;
  u8 Type = 0;
};
struct ItemAttributeGroup {
  u32 Id = 0;
  bool IsActive = false;
  u8 ColorId = 0;
  std::vector<ItemAttributeData> Attributes;
};
struct ItemStatAttributeData {
  u32 Id = 0;
  i32 Value = 0;
  u8 Type = 0, ColorId = 0;
};
struct ItemUpgradeAttributeData {
  u32 Id = 0;
  i32 MinValue = 0, MaxValue = 0;
  u8 Type = 0;
};
struct ItemBagData {  // what may come out of a bag
  enum Flag : u16 {
    STACK = 1,
    LEVEL = 2,
    LUCK = 4,
    OPTION = 8,
    ANCIENT = 16,
    SOCKET = 32,
    EXPIRATION_TIME = 64,
    EXCELLENT = 128
  };
  u16 ItemId = 0, Flags = 0;
  i32 StackMin = 0, StackMax = 0;
  u8 LevelMin = 0, LevelMax = 0, Luck = 0, OptionMin = 0, OptionMax = 0, Ancient = 0, SocketMin = 0, SocketMax = 0;
  i64 ExpirationTime = 0;
  bool IsFlag(u16 bit) const { return Flags & bit; }
};
struct ItemTimer {
  enum ID : u8 { EXPIRE, BROKEN, FYRL_BONUS };
  i32 CTime = 0;  // seconds that were left when it came
  f64 Timer = 0;  // when that was, on the client's clock
  i32 Remain() const;
};

struct Item;
struct GemSocketData {
  u8 ColorId = 0;
  std::shared_ptr<const Item> GemItem;  // none: empty
  bool Available = false;
};

struct Item {
  static constexpr u16 kNone = 0xFFFF, kZen = 7183, kPickaxe = 41;

  u16 Id = kNone;  // group × 512 + index
  u8 level = 0;
  i32 durability = 0;  // of what is stacked: how many
  u8 luck = 0, Option = 0, excellent = 0, ancient = 0, harmony = 0, OptionPvP = 0, SocketBonus = 255;
  ChainedFlags Flags;  // ItemChainedFlag

  i32 BuffDuration = 0;
  i64 Experience = 0, Amount = 0;
  u8 Quality = 0;
  std::vector<ItemBagData> ItemsBagData;
  u16 RepairCurrency = 0, VendorExtensionCurrency = kNone;
  i64 RepairPrice = 0, VendorExtensionPrice = 0;
  std::map<ItemTimer::ID, ItemTimer> Timers;
  i32 PetExperience = 0, PetMaxExperience = 0, PetLevel = 0;
  i32 GuardianMountOptionChangeCount = 0, GuardianMountOptionChangeCountMax = 0;

  std::vector<GradedOptionData> SocketOptions, QueltOptions, HarmonyEnhanced, WingsGradedOptions, EarringOptions;
  std::map<u8, std::map<u8, QueltData>> QueltList;  // by socket and rank
  std::vector<u8> WingsElementalOptions, GuardianMountOptions;
  u8 HarmonyBonus = 0, WingsElementalLevel = 0, MasteryBonus = 255, GuardianMountEliteOption = 255, ElementalAttribute = 0;
  bool HarmonyValid = false;
  std::vector<u16> PandoraPickaxeMaps;
  std::map<u32, ItemAttributeGroup> Attributes;
  std::vector<ItemStatAttributeData> StatAttributes, RandomAttributes, GemAttributes;
  std::vector<GemSocketData> GemSockets;

  u32 UpgradeAttributeId = 0xFFFFFFFF;  // of the upgrade window's preview
  u8 UpgradeAttributeColorId = 0, UpgradeAttributesMin = 0, UpgradeAttributesMax = 0;
  std::vector<ItemUpgradeAttributeData> UpgradeAttributes;

  Item() = default;
  explicit Item(u16 id) : Id(id) {}
  static constexpr u16 Get(u8 type, u16 index) { return u16(index + (type & 0x7F) * 512); }

  // ---- item_record.cpp: as packets carry it. Both throw on what contradicts itself
  static Item ConvertFromPacket(InPacket&);
  void ParseUpgradeAttribute(u32 group, InPacket&);
  u8 GetPreviewAttributes() const;  // what others see of it, see EquipmentData

  // ---- item.cpp
  bool IsItem() const { return Id != kNone; }
  const Database::ItemInfo* GetItemInfo() const;
  u8 GetKind() const;  // ItemKind2; 0 when it is not in the tables
  Sprite* GetIcon() const;
  bool IsExcellent() const;
  bool HasChainedId(u32 id) const { return Flags.HasId(id); }
  i32 GetRemainTimer(ItemTimer::ID) const;

  static std::string GetName(const Item&, bool additional, bool loot);  // additional: that it has options; loot: sockets, amount
  static Color GetNameColor(const Item&);
  static Color GetNameColor(u16 id, i32 level, bool isExcellent, bool isAncient, bool isAdditional, u8 element);
  static std::string GetItemNameWithColor(const Item&);            // for rich text
  static std::string GetNameFull(const Item&, bool loot = false);  // the same with what GetName adds
};
