// An item as the server describes it. Copies are items of their own; only the gems in their sockets are shared.
#pragma once
#include "data/item_rows.h"
#include "data/option_rows.h"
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

struct ItemRecord {  // what the server says of it
  static constexpr u16 kNone = 0xFFFF, kZen = CURRENCY_TYPE::ZEN, kPickaxe = 41, kRaven = 6661;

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
};

struct ItemOffer {  // what it costs where it is shown
  i64 Price = 0, AuctionHouseBuy = 0;
  u16 CurrencyId = ItemRecord::kNone, AuctionHouseCurrency = ItemRecord::kNone;
  u32 AuctionHouseId = 0;
};

struct ItemValues {  // reckoned from the tables for the local player's character, see Convert
  i32 damage_min = 0, damage_max = 0, defense = 0, defense_success_rate = 0, ancient_stat_value = 0, required_level = 0;
  std::array<i32, 5> required_stat{};  // strength, agility, vitality, energy, leadership
  i32 PetPower = 0, CursePower = 0, WizardryPower = 0, max_durability = 0;
  std::map<ItemOptionType, i32> OptionMap;
  u16 AncientOptionID = 0;
  bool Available = false;  // the character can use it
};

struct Item : ItemRecord, ItemOffer, ItemValues {
  // An UpgradeType: which excellent options or ancient bonus it brings is open.
  static constexpr i32 kUpgradeByChance = 4;
  bool IsNew = false, IsBusy = false;  // IsBusy: a request about it is under way
  i32 UpgradeType = -1;                // of a preview: by which upgrade
  bool IsRandomOption = false;         // of a preview: its option is yet to be drawn
  enum Undrawn : u8 { QUELT = 1, WINGS_ELEMENTAL = 2, GUARDIAN_MOUNT = 4 };
  u8 UndrawnOptions = 0;  // of a preview: the lists that are yet to be drawn; its tooltip tells what is possible

  u32 UpgradeAttributeId = 0xFFFFFFFF;  // of the upgrade window's preview
  u8 UpgradeAttributeColorId = 0, UpgradeAttributesMin = 0, UpgradeAttributesMax = 0;
  std::vector<ItemUpgradeAttributeData> UpgradeAttributes;

  Item() = default;
  explicit Item(u16 id) { Id = id; }
  static constexpr u16 Get(u8 type, u16 index) { return u16(index + (type & 0x7F) * 512); }
  void Update(const Item& other) { static_cast<ItemRecord&>(*this) = other; }
  Item CreateCopy() const;  // with its prices; neither new nor busy

  // ---- item_record.cpp: as packets carry it. Both throw on what contradicts itself
  static Item ConvertFromPacket(InPacket&);
  void ParseUpgradeAttribute(u32 group, InPacket&);
  u8 GetPreviewAttributes() const;  // what others see of it, see EquipmentData

  // ---- item_values.cpp
  void Convert();  // reckons ItemValues anew
  static i32 GreatestDurability(i32 ofItsKind, i32 level, bool isExcellent, bool isAncient);

  // ---- item.cpp
  bool IsItem() const { return Id != kNone; }
  const Database::ItemInfo* GetItemInfo() const;
  u8 GetKind() const;  // ItemKind2; 0 when it is not in the tables
  Sprite* GetIcon() const;
  bool IsExcellent() const;
  bool IsMagicalWeapon() const;
  bool IsWingType(u8 type) const;  // whether wings take graded options of type 1, 2 or 3
  u8 GetAncientValue() const { return ancient >> 4; }
  u8 GetAncientID() const { return ancient & 15; }  // which of the item's sets: 1 to 3
  u8 GetHarmonyID() const { return harmony >> 4; }
  u8 GetHarmonyLevel() const { return std::min<u8>(harmony & 15, 13); }
  u8 GetHarmonyType() const;  // 1 weapon, 2 magic weapon, 3 armour, 0 none of these
  u8 GetHarmonyEnhancedType() const;

  bool HasChainedId(u32 id) const { return Flags.HasId(id); }
  void RemoveChainedId(u32 id) { Flags.Remove(id); }
  const ItemTimer* FindTimer(ItemTimer::ID) const;
  i32 GetRemainTimer(ItemTimer::ID) const;        // seconds; 0 without one, as the next
  i32 GetTimer(ItemTimer::ID) const;              // seconds that were left when it came
  f32 GetDurabilityPercent(bool inTenths) const;  // 0 to 100; inTenths: 0, 0.1 … 1

  bool HasWingsGradedOption(i32 id) const { return HasOption(WingsGradedOptions, id); }
  bool HasHarmonyOption(i32 id) const { return HasOption(HarmonyEnhanced, id); }
  bool HasEarringOption(i32 id) const { return HasOption(EarringOptions, id); }
  bool IsSocketOption(u8 id) const { return HasOption(SocketOptions, id); }
  bool HasGuardianMountOption(i32 id) const;
  bool HasAttributes(u32 group) const { return Attributes.contains(group); }
  std::optional<GradedOptionData> GetSocketOption(i32 socket) const { return OptionAt(SocketOptions, socket); }
  std::optional<GradedOptionData> GetQueltOption(i32 socket) const { return OptionAt(QueltOptions, socket); }
  void SetSocketOption(i32 socket, u8 option, u8 level);
  u8 GetQueltRank(u8 socket) const;  // how many; 255: the socket is closed
  u8 GetQueltDataLevel(u8 socket, u8 rank) const;
  bool IsPentagramSocketBlocked(u8 socket) const { return !QueltList.contains(socket); }
  bool IsPentagramBonusOptionCondition(const Database::ItemPentagramOption&) const;

  static std::string GetName(const Item&, bool additional, bool loot);  // additional: that it has options; loot: sockets, amount
  static Color GetNameColor(const Item&);
  static Color GetNameColor(u16 id, i32 level, bool isExcellent, bool isAncient, bool isAdditional, u8 element);
  static std::string GetItemNameWithColor(const Item&);            // for rich text
  static std::string GetNameFull(const Item&, bool loot = false);  // the same with what GetName adds

 private:
  using Options = std::vector<GradedOptionData>;
  static bool HasOption(const Options&, i32 id);
  static std::optional<GradedOptionData> OptionAt(const Options&, i32 index);
};

// In a storage, and where windows show that very item.
using SharedItem = std::shared_ptr<Item>;
