#include "combat/windows/skill_row.h"

#include "data/my_util.h"
#include "ui/language_listener.h"

COMPONENT(UISkillSlot, Component, _toggle, _canvasGroup, _slot, _nameText, _levelText)

void UISkillSlot::onCreate() {
  _toggle->onValueChanged.on(this, [this](bool on) {
    if (on) OnChosen.raise(_id);
    else _toggle->set(true, false);  // touched again: it is still the chosen one
  });
  _slot->onClick.on(this, [this](Ref<UISpellSlot>) { _toggle->set(true); });
  _slot->onRightClick.on(this, [this](Ref<UISpellSlot>) {
    if (_learned) OnBind.raise(_id);
  });
  FollowLanguage(this, [this] { ShowWords(); });
}
void UISkillSlot::SetData(const Skill& skill, bool isMine) {
  _id = skill.Id, _level = skill.Level, _learned = skill.Learned;
  _slot->Assign(skill);
  _slot->m_DragAndDropEnabled = _learned && isMine;
  _slot->_toolTipEnabled = isMine;  // it tells what the player lacks
  _canvasGroup->setAlpha(_learned ? 1 : 0.5f);
  ShowWords();
}
static f32 brightness(Color c) {
  return 0.2126f * std::pow(c.r, 2.2f) + 0.7152f * std::pow(c.g, 2.2f) + 0.0722f * std::pow(c.b, 2.2f);
}
void UISkillSlot::ShowWords() {
  constexpr f32 kReadable = 0.32f;  // darker colours need an edge to be read on a row

  _nameText->set(LanguageManager::GetText(LanguageFile::SkillName, _id));
  _levelText->set(_learned ? MyUtil::BuildString(422, _level + 1) : "");
  Color rank = SkillRank::GetColor(_level);
  rank.a = 1;
  _levelText->setColor(_level ? rank : Color{1, 1, 1, 1});
  _levelText->outline = _level && brightness(rank) < kReadable ? 2 : 0;
}
