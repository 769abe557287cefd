#include "character/windows/stat_points.h"

#include "character/character_manager.h"
#include "data/my_util.h"

COMPONENT(UISkillTreeMajesticStat, Component, _nameText, _statText, _pointsInput)
COMPONENT(UISkillTreeStatPoints, Component, _remainingPointsText, _statAddButton, _stats, HandleClickAddStat)

static constexpr size_t kLeadership = 4;
static constexpr i32 kClassWithLeadership = 4, kFirstStatName = 100;

void UISkillTreeStatPoints::onCreate() {
  for (size_t s = 0; s < std::min(_stats.size(), kStats); ++s) {
    auto changed = [this, s](i64 points) {
      if (_updating) return;
      _added[s] = i32(points);
      UpdateStatData();
    };
    _stats[s]->_nameText->setId(kFirstStatName + i32(s));
    _stats[s]->_pointsInput->onEndEdit.on(this, changed);
    _stats[s]->_pointsInput->onValueChanged.on(this, changed);
  }
}
void UISkillTreeStatPoints::Open(i32 total) {
  _total = total;
  _added = {};
  if (_stats.size() > kLeadership)
    _stats[kLeadership]->object->setActive(the<CharacterManager>().BaseClass == kClassWithLeadership);
  object->setActive(true);
  UpdateStatData();
}
void UISkillTreeStatPoints::UpdateStatData() {
  auto& me = the<CharacterManager>();
  _updating = true;
  for (size_t s = 0; s < std::min(_stats.size(), kStats); ++s) {
    const i32 stat = i32(s), bonus = me.GetTotalStat(stat) - me.GetStat(stat);
    _stats[s]->_statText->set(MyUtil::BuildString(1563, me.GetStat(stat), _added[s] + bonus));
    _stats[s]->_pointsInput->SetRange(0, _added[s] + Remaining());
    _stats[s]->_pointsInput->SetValue(_added[s], false, false);
  }
  _updating = false;
  _remainingPointsText->set(MyUtil::BuildString(1564, Remaining()));
  _statAddButton->setInteractable(Remaining() == 0);
}
void UISkillTreeStatPoints::HandleClickAddStat() {
  if (Remaining() > 0) return;
  object->setActive(false);
  if (OnConfirm) OnConfirm(_added);
}
