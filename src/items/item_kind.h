// What the program knows of kinds and capabilities of items by their numbers.
#pragma once
#include "engine/core/types.h"

struct ItemKind1 {
  enum : u8 {
    WEAPON = 1,
    PENDANT,
    ARMOR,
    RING,
    WINGS = 6,
    MASTERY_WEAPON = 14,  // and three kinds of mastery armour
    MASTERY_ARMOR = 15,
    MASTERY_BOOTS = 18,
    MASTERY_ARM_GUARD = 27
  };
};

struct ItemKind2 {
  enum : u8 {
    FIST = 3,
    SCEPTER = 6,
    SPEAR,
    BOW,
    CROSSBOW,
    ARROW,
    BOLT,
    STAFF,
    STICK,
    BOOK,
    SHIELD,
    HELM,
    ARMOR,
    PANTS,
    GLOVES,
    BOOTS,
    WINGS_LVL1 = 23,
    WINGS_LVL2,
    WINGS_LVL3,
    CAPE,
    CLOAK,
    WINGS_LVL2_5,
    WIZARD_PENDANT = 30,
    SEED = 40,
    SPHERE = 41,
    SEED_SPHERE = 42,
    PENTAGRAM = 43,
    QUELT = 44,
    POTION = 51,
    JEWEL = 56,
    GEMSTONE = 58,
    REFINE_STONE = 59,
    FYRL = 63,
    FYRL_MOUNT = 64,
    BLADE = 65,
    QUIVER = 75,
    WINGS_LVL4,
    EARRING,
    RUNIC_MACE,
    GUARDIAN_MOUNT,
    WINGS_POWER,
    SHORT_SWORD = 81,
    MAGIC_GUN = 84,
    MAGIC_BOOK = 89,
    ORB,
    WINGS_LVL5
  };
  static constexpr bool IsJewel(u8 kind) { return kind == JEWEL || kind == GEMSTONE || kind == REFINE_STONE; }
  static constexpr bool HasElement(u8 kind) { return kind == PENTAGRAM || kind == QUELT; }
};

struct ItemKind3 {
  enum : u8 { SOCKET = 2, LUCKY = 4, ARCHANGEL = 6, ARCHANGEL_LIT = 8 };
};

enum class ItemOptionType : u8 {
  PHYSICAL_DAMAGE,
  WIZARDRY_DAMAGE,
  CURSE_DAMAGE,
  DEFENSE_SUCCESS_RATE,
  DEFENSE,
  LUCK,
  HP_RECOVERY,
  PHYSICAL_DAMAGE_MUL,
  WIZARDRY_DAMAGE_MUL,
  ATTACK_SPEED,
  WINGSTEED_STAMINA,
  WINGSTEED_DEFENSE,
  UNK12,
  MAX_MANA,
  MAX_STAMINA,
  DARK_HORSE_DEFENSE
};

namespace CURRENCY_TYPE {  // items that are money
enum : u16 { ZEN = 7183, CREDITS = 7288, EVENT_POINT = 7289, SKARN = 7453 };
}

struct ItemChainedFlag {  // set by the server alone
  enum : u32 {
    EXCHANGE,
    WAREHOUSE,
    DROP,
    SELL,
    BIND,
    EXPIRE,
    BROKEN,
    REPAIR,
    EXCHANGE_TIME,
    USABLE,
    AUCTION,
    DISASSEMBLE,
    RETURN_NPC,
    MULTIUSE,
    DESTROY,
    UPGRADE_AVAILABLE,
    UPGRADE_LEVEL,  // from here to UPGRADE_SOCKET_EXPANSION: a tab of the upgrade window each
    UPGRADE_OPTION,
    UPGRADE_HARMONY,
    UPGRADE_PVP,
    UPGRADE_MYSTERIOUS_STONE,
    UPGRADE_SEED,
    UPGRADE_ID,
    UPGRADE_QUELT,
    UPGRADE_MASTERY,
    UPGRADE_WINGS_ELEMENTAL,
    UPGRADE_GUARDIAN_LEVEL,
    UPGRADE_GUARDIAN_ELITE,
    UPGRADE_EARRING_LEVEL,
    UPGRADE_HARMONY_BONUS,
    UPGRADE_SOCKET_EXPANSION,
    BUFF_DURATION,
    EXPERIENCE,
    ITEM_BAG,
    CURRENCY_AMOUNT,
    ATTRIBUTES,
    STAT_ATTRIBUTES,
    RANDOM_ATTRIBUTES,
    GEM_SOCKET,
    GEM_SOCKET_BONUS,
    GEM_ATTRIBUTES,
    QUALITY,
    UPGRADE_GEM_SOCKET_INSERT,
    UPGRADE_GEM_SOCKET_CREATE
  };
};
