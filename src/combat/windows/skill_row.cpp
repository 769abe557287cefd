#include "combat/windows/skill_row.h"

#include "data/language.h"
#include "data/my_util.h"

COMPONENT(UISkillSlot, Component, _toggle, _canvasGroup, _slot, _nameText, _levelText)

void UISkillSlot::onCreate() {
  _toggle->onValueChanged.on(this, [this](bool on) {
    if (!on) _toggle->set(true, false);  // touched again: it is still the chosen one
    OnChosen.raise(_id);
  });
  _slot->onClick.on(this, [this](Ref<UISpellSlot>) { _toggle->set(!_toggle->isOn); });
  _slot->onRightClick.on(this, [this](Ref<UISpellSlot>) {
    if (_learned) OnBind.raise(_id);
  });
}
static f32 brightness(Color c) {
  return 0.2126f * std::pow(c.r, 2.2f) + 0.7152f * std::pow(c.g, 2.2f) + 0.0722f * std::pow(c.b, 2.2f);
}
void UISkillSlot::SetData(const Skill& skill, bool isMine) {
  constexpr f32 kReadable = 0.32f;  // darker colours need an edge to be read on a row
  _id = skill.Id, _learned = skill.Learned;
  _slot->Assign(skill);
  _slot->m_DragAndDropEnabled = _learned && isMine;
  _slot->_toolTipEnabled = isMine;  // it tells what the player lacks
  _canvasGroup->setAlpha(_learned ? 1 : 0.5f);
  _nameText->write([id = _id] { return LanguageManager::GetText(LanguageFile::SkillName, id); });
  _levelText->write([level = skill.Level, learned = _learned] { return learned ? MyUtil::BuildString(422, level + 1) : ""; });
  Color rank = SkillRank::GetColor(skill.Level);
  rank.a = 1;
  _levelText->setColor(skill.Level ? rank : Color{1, 1, 1, 1});
  _levelText->outline = skill.Level && brightness(rank) < kReadable ? 2 : 0;
}
