// What windows with recipes have in common: the list of these, and the section that tells what one of them takes.
#pragma once
#include "data/timer.h"
#include "ui/choice_row.h"
#include "upgrade/windows/mix_rows.h"
#include "upgrade/windows/upgrade_kit.h"

struct MixCosts {
  i64 Price = 0;                                  // for one
  u8 SuccessRate = 0, AdditionalSuccessRate = 0;  // percent
  i64 RewardPoints = 0;
  bool RewardPointsCap = false;  // the player cannot hold more
  std::vector<MixMaterials> Materials;
  i32 TotalSuccessRate() const { return SuccessRate + AdditionalSuccessRate; }
};
struct MixInformation : MixCosts {
  enum Form { Mix, PetTrainer };  // the latter has no flags, and its seeds have their level
  enum Flag : u8 { Talisman = 2 };
  u16 Id = 0;
  u8 Flags = 0, MaxAmount = 0;
  std::string Name;
  std::optional<Timer> Ends;  // none: it stays
  std::vector<MixResult> Results;

  bool IsOver() const { return Ends && Ends->GetRemain() <= 0; }
  static MixInformation Read(InPacket&, Form);
};

// ---- the list -----------------------------------------------------------------------------------------------------
struct RecipeEntry : UIScrollViewItem {
  i32 Id = 0;
  std::string Name;
  std::optional<Timer> Ends;
  bool IsOn = false;
  RecipeEntry(i32 id, std::string name, std::optional<Timer> ends = {}) : Id(id), Name(std::move(name)), Ends(ends) {}
  static void Choose(UIScrollRect&, i32 id);  // this one alone
};
struct UIRecipeRow : UIChoiceRow {
  Need<Text> _nameText;
  Need<IntEventChannelSO> _selectEvent;  // id
  void UpdateView(UIScrollViewItem&) override;

 private:
  void HandleChoice(bool on) override;
  i32 _id = 0;
};
struct UIMixList : UIRecipeRow {  // greyed out once its time is over
  Need<CanvasGroup> _canvasGroup;
  Need<Text> _durationText;
  void UpdateView(UIScrollViewItem&) override;
  void onEnable() override { start(CountC()); }
  void onDisable() override { stopRoutines(); }

 private:
  Routine CountC();
  void ShowDuration();
  std::optional<Timer> _ends;
};

// ---- what one takes -----------------------------------------------------------------------------------------------
struct UIRecipeSection : Component {
  Need<SceneObject> _materialList;
  Need<UIPool> _materialPool;
  Need<UIUpgradeCost> _cost;
  Ref<UITalisman> _talisman;
  Need<Button> _button;
  i32 _buttonText = 0;
  bool _pointsForEach = false;     // else reward points come once
  bool _placesMayBeEmpty = false;  // open ones, which are then filled by nobody

  void Show(MixCosts);  // its materials, too
  void Clear();         // nothing is known
  void SetRewardPointsCap(bool on) { _costs.RewardPointsCap = on; }
  void Refresh(i64 amount);  // draws it for so many, by what the player owns
  void SetButton(bool isReady) { _button->setInteractable(isReady && _isPossible); }
  void SetButtonText(i32 text) { _button->object->inside<Text>(true)->setId(text); }
  bool IsTalismanOn() const { return _talisman && _talisman->IsOn(); }
  std::vector<UIMixMaterialItem*> Materials() const;
  void onCreate() override;

 private:
  void ShowRate();
  MixCosts _costs;
  bool _isKnown = false, _isPossible = false;  // possible: there is enough of all
};
