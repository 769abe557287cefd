// What the program knows of kinds and capabilities of items by their numbers.
#pragma once
#include "engine/core/types.h"

struct ItemKind2 {
  enum : u8 {
    FIST = 3,
    SPEAR = 7,
    BOW,
    CROSSBOW,
    ARROW,
    BOLT,
    STAFF,
    STICK,
    BOOK,
    SHIELD,
    SEED = 40,
    SPHERE = 41,
    SEED_SPHERE = 42,
    PENTAGRAM = 43,
    QUELT = 44,
    JEWEL = 56,
    GEMSTONE = 58,
    REFINE_STONE = 59,
    FYRL = 63,
    FYRL_MOUNT = 64,
    QUIVER = 75,
    RUNIC_MACE = 78,
    GUARDIAN_MOUNT,
    SHORT_SWORD = 81,
    MAGIC_GUN = 84,
    MAGIC_BOOK = 89,
    ORB
  };
};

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
