// A row of the lists of achievements and quests. Both come in the same record.
#pragma once
#include "activities/windows/channels.h"
#include "engine/ui/control.h"
#include "items/windows/reward_slot.h"
#include "ui/kit_controls.h"
#include "ui/pool.h"

struct AchievementGoal {  // "Defeat 50 × Sedge Hare"
  struct Parameter {
    i32 value = 0;
    u8 kind = 0;
  };
  u16 condition = 0;
  std::array<Parameter, 3> parameters;
  static AchievementGoal Read(InPacket&);
  std::string ToString(i32 target) const;
};

struct UIAchievementItem;
struct AchievementClaims {  // the<AchievementClaims>()
  Signal<const UIAchievementItem&> OnClaim;
};

struct UIAchievementItem : Component {
  enum AchivementTypeItem : i32 { Achievement, DailyQuest, PlayTimeQuest };
  enum State : u8 { InProgress, Reached, Claimed };
  u32 ID = 0, Tier = 0;

  Need<Button> _claimButton;
  Need<Text> _nameText, _countText, _timeText;
  Need<UI::UIProgressBar> _bar;
  Need<SceneObject> _rewards, _completed, _badge, _additionalButton;  // the last holds the second digit of the tier
  Ref<SceneObject> _claimedFrame;
  Need<Image> _tierFrame;
  std::vector<Ref<Image>> _digits;
  Need<UIPool> _rewardPool;
  Ref<IntEventChannelSO> _sendClaimEvent{kClaimAllQuests};  // of quests: all of a kind are claimed at once

  void Parse(InPacket&, bool isUpdate, AchivementTypeItem);  // an update has no key
  void OnClickClaim();
  u64 Key() const { return u64(ID) << 32 | Tier; }
  static std::string GetParamValue(i32 value, u8 kind);

 private:
  void ShowTier();
  AchivementTypeItem _type = Achievement;
};

inline UIAchievementItem* FindAchievement(const std::vector<Ref<UIAchievementItem>>& rows, u32 id, u32 tier) {
  for (auto& row : rows)
    if (row && row->ID == id && row->Tier == tier) return row.get();
  return nullptr;
}
