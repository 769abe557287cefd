// The skills, buffs and items that hunting by itself uses: a row of cells each, the list that one is chosen from, and when the
// further skills are used. Stands beside the window's other settings.
#pragma once
#include "assets/channel.h"
#include "combat/auto_attack.h"
#include "engine/ui/text.h"
#include "ui/kit_controls.h"
#include "ui/list.h"
#include "ui/window.h"

struct UIHuntSlot;

struct UIHuntCells : Component {
  enum Row : u8 { Skills, Buffs, BuffItems };

  Need<UIWindow> _window;
  std::vector<Ref<UIHuntSlot>> _skills, _buffs, _buffItems;
  Need<SceneObject> _skillListWindow, _skillSettingsWindow;
  Need<UIScrollRect> _skillListScrollView;
  Need<Text> _skillSettingsText;
  Need<Slider> _skillSettingsDelaySlider;
  Need<UI::UISliderExtended> _skillSettingsBasicConditionSlider, _skillSettingsSubConditionSlider;

  void Read();   // from the settings
  void Write();  // into them
  void HandleClickClosePanels() { ClosePanels(); }
  void HandleClickApplySkill();
  void onCreate() override;

 private:
  std::vector<Ref<UIHuntSlot>>& Slots(Row row) { return row == Skills ? _skills : row == Buffs ? _buffs : _buffItems; }
  std::span<u16> Stored(Row);
  void InitOptions();
  void ClosePanels();
  void HandleClickSlot(UIHuntSlot&, bool right);
  void ShowPicks(Row, i32 slot);
  std::vector<ScrollItem> SkillPicks() const;
  static std::vector<ScrollItem> ItemPicks();
  void HandlePick(u16 id);
  void ShowConditions(i32 slot);

  AutoAttack& _hunt = the<AutoAttack>();
  Row _row = Skills;
  i32 _slot = -1;  // that a panel is about
};
