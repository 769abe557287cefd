// What both skill trees share: the points left, pages, the reset, the class quests that come first, and waiting for answers.
#pragma once
#include "character/tree_channels.h"
#include "character/windows/tree_slot.h"
#include "ui/list.h"
#include "ui/pool.h"
#include "ui/request.h"

struct UIQuestItem : Component {  // a class quest, and whether it is done
  Need<Text> _questText;
  Need<SceneObject> _checkBox;
  void Parse(InPacket&);
};

struct TreePanel : Component {  // it lives in a tab: active while that is chosen
  Need<Text> _pointsText;
  Need<UIPage> _page;
  Need<Button> _resetButton, _questRequirementButton, _addButton;
  Need<SceneObject> _skillContent, _spinner, _questOverlay;
  Need<SceneObject> _closed;  // in place of the skills, while there are none
  Need<ScrollView> _questScrollRect;
  Need<UIPool> _questPool;
  Need<Template> _slotTemplate;

  void onCreate() override;
  void onEnable() override { UpdateList(); }
  void onDisable() override { ChooseNone(); }
  void HandleClickReset();
  void HandleClickQuest() { OutPacket(PacketCode::JOB_QUEST_DIALOG).Send(); }

 protected:
  virtual void UpdateList() {}
  virtual i32 GetPoints() const { return 0; }
  virtual void SelectAgain() {}  // for more points
  template <class Tree>
  void Follow(Tree& tree, PacketCode reset) {
    _resetCode = reset;
    _reset.Listen(reset, 239, {{1, 1158}, {2, 1159}});
    _reset.OnAccepted = [this](InPacket&) { ChooseNone(); };  // its panel would tell the old figures
    _reset.Locks(*_resetButton);
    _add.Locks(*_addButton);
    for (auto* request : {&_reset, &_add}) request->Shows(*_spinner);
    tree.OnUpdatePoints.on(this, [this](i32) { ShowPoints(); });
    tree.OnUpdateData.on(this, &TreePanel::HandleNewTree);
    tree.OnQuestStatus.on(this, &TreePanel::HandleSkillQuestStatus);
    ShowPoints();
  }
  void HandleClassChange();
  void Choose(UISkillTreeSlot*, SkillTreeAddPoints);
  virtual void ChooseNone();
  static constexpr ResultText kRefusals[] = {{1, 873}, {2, 874}, {3, 875}, {4, 876}};  // of more points

  u8 _section = 0;
  bool _isGrowing = false;  // the chosen node: it is told of again with the answer, unless the player has chosen since
  Request _reset{this}, _add{this};

 private:
  void ShowPoints();
  void HandleNewTree();
  void HandleSkillQuestStatus(InPacket&);
  Ref<UISkillTreeSlot> _chosen;
  PacketCode _resetCode{};
};
