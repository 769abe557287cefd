// The ways to upgrade an item: what each asks of the server, and what the item would become. One tab of the upgrade window each.
// A new way is a row of UpgradeKind, a case of ItemUpgrade::Preview and a tab in item-upgrade.xml. What upgrading and making
// share stands in windows/upgrade_kit.h (costs, talisman, result), mix_rows.h (materials, results) and recipes.h.
#pragma once
#include "items/item.h"
#include "net/packet_code.h"
#include "ui/result_texts.h"

struct UIItemUpgradeTab {  // an item allows those whose flag it has: ItemChainedFlag::UPGRADE_LEVEL + tab
  enum : i32 {
    None = -1,
    LEVEL,
    OPTION,
    HARMONY,
    PVP,
    MYSTERIOUS_STONE,
    SEED,
    UPGRADE,
    QUELT,
    MASTERY,
    WINGS_ELEMENTAL,
    GUARDIAN_LEVEL,
    GUARDIAN_ELITE,
    EARRING_LEVEL,
    HARMONY_BONUS,
    SOCKET_EXPANSION,
    Count
  };
  static bool IsEnabled(const Item&, i32 tab);
};

struct UpgradeMaterial {
  u16 Id = 0;
  i32 Amount = 0;
};
struct UpgradeCosts {  // as the server answers
  i64 Price = 0;
  u8 SuccessRate = 0;  // percent; 0: impossible, or not known yet
  i32 RewardPoints = 0;
  bool RewardPointsCap = false;  // the player cannot hold more
  bool Warning = false;          // the player has to agree first
  i32 MaxLevel = 0;              // how far it could go; 0: not said
  std::vector<UpgradeMaterial> Materials;
};

struct UpgradeKind {
  enum Field : u8 { End, Price, Rate, Points, Warning, MaxLevel, Counted };  // Counted: the materials begin with their number
  enum Result : u8 { CodeFirst, PlaceFirst };
  PacketCode Requirements, Action;
  std::array<Field, 6> Answer;  // the materials come last
  Result Order;
  i32 Title;  // above a refusal
  std::span<const ResultText> Refusals;

  static const UpgradeKind& Of(i32 tab);
  UpgradeCosts Read(InPacket&) const;
};

struct ItemUpgrade {
  static bool HasHarmony(const Item&);
  static void Preview(i32 tab, Item&, bool removesHarmony);  // makes a reckoned copy into what it would become
  static i32 GetMaxStars(i32 tab);                           // 0: the tab has none, or the server tells
  static i32 GetStars(i32 tab, const Item&);
  static i32 GetQuestion(i32 tab, const Item&, bool removesHarmony);  // general text to be confirmed; 0: none
};
