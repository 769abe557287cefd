// What the exchange of special events offers: a thing for points or for nothing, with its limits, and with choices that the
// player makes for it. Its three windows are the list of rewards, the chosen one, and the picker of options.
#pragma once
#include "data/timer.h"
#include "items/item.h"
#include "items/stored_item.h"

namespace SpecialRewardFlags {
enum : u32 { PRICE, BUILD_DATA, EVENT, EXPIRATION_DATE, PURCHASE_LIMIT, PURCHASE_COOLDOWN };
}

struct SpecialRewardItemData {
  u32 SectionId = 0, Id = 0;
  ::Item Item;
  ChainedFlags Flags;
  std::string BuildData, EventName;
  i32 Price = 0, PurchaseAmount = 0, PurchaseMaxAmount = 0;
  u32 EventId = 0;
  SimpleTimer RemainingTimer, PurchaseTimer;

  bool IsExpired() const;
  bool IsCoolingDown() const;
  bool IsUsable() const;
  static SpecialRewardItemData Read(InPacket&, u32 section);
};
using SpecialReward = std::shared_ptr<const SpecialRewardItemData>;

// ---- the options that the player gives it -------------------------------------------------------------------------
struct SpecialEventOptionData {
  std::string Label;
  i32 Value = 0;
};
struct RewardOptionRow {
  std::string Property;  // names it in the answer
  std::vector<SpecialEventOptionData> Options;
  i32 Chosen = -1;  // to begin with; beyond the options: none
};
struct RewardOptionGroup {
  i32 Title = 0;            // a general text
  bool IsDistinct = false;  // no two rows may have the same value
  std::vector<RewardOptionRow> Rows = {};
};
std::vector<RewardOptionGroup> GetRewardOptions(const Item&, const StoredItem&);

using ChosenOptions = std::vector<std::pair<std::string, i32>>;  // property and value, -1: none
std::string ToJSON(const ChosenOptions&);
void ApplyOptions(Item&, const StoredItem&, const ChosenOptions&);  // what the tables do not know changes nothing
