// What all windows share in which things are upgraded or made: what it costs, a talisman that helps, and how it went.
#pragma once
#include "items/windows/item_slot.h"
#include "ui/extensions.h"
#include "ui/pool.h"
#include "ui/result_texts.h"

// Why nothing was made of what a recipe takes.
inline constexpr ResultText kMakingRefusals[] = {{2, 843}, {3, 844}, {4, 845}, {5, 846},  {6, 847},
                                                 {7, 848}, {8, 849}, {9, 850}, {10, 851}, {11, 0}};

struct UIUpgradeCost : Component {  // a line each: gold, chance, reward points
  Need<Text> _priceText, _successRateText, _rewardPointsText;
  void SetPrice(i64);                                  // red when the player has less
  void SetSuccessRate(i32 percent, i32 extra = 0);     // extra: what is added to it, and told
  void SetRewardPoints(i64 points, bool isAtMaximum);  // below 1 nothing is said
  void Clear();
  static bool IsAffordable(i64 price);
  static i64 PriceOf(i64 amount, i64 one);  // the largest number, when it is more than that
};

struct UITalisman : Component {  // can be chosen while the player has one; else a button tells of it
  static constexpr i32 kLuckBonus = 10;
  u16 _item = 0;
  Need<Toggle> _toggle;
  Need<SceneObject> _infoButton;
  Need<Text> _caption;
  bool IsOn() const { return object->active() && _toggle->isOn; }
  void Update();  // by the bag
  void SetUsable(bool);
  void Reset() { _toggle->set(false); }
  void OnClickInfo();
  void onCreate() override;
};

struct UIUpgradeResult : Component {  // a banner, and the things that have come of it
  Need<Text> _resultText;
  Ref<SceneObject> _resultList;
  Ref<UIPool> _resultPool;
  void SetSuccess();
  void SetFail();
  void AddItems(InPacket&, i64 count);
  void Hide();

 private:
  void Show(i32 text, i32 color);
};
