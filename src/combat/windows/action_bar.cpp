// All ten bound skills at once, the selected one, and the potions: what a keyboard has in place of the thumb's buttons.
#include "combat/skill_manager.h"
#include "combat/windows/book_cells.h"
#include "engine/core/log.h"
#include "engine/ui/control.h"
#include "engine/ui/text.h"
#include "ui/keys.h"

namespace {
struct ActionBarSkillSlot : Component {
  Need<UISpellSlot> _slot;
  Need<Text> _keyText;

  void onCreate() override;
  void onFirstFrame() override { _keyText->set(str((_slot->m_ID + 1) % SkillManager::kBinds)); }
  void Bind(u16 skill) {
    if (!_slot->IsFollowing()) the<SkillManager>().BindSkill(_slot->m_ID, skill);
  }
};
COMPONENT(ActionBarSkillSlot, Component, _slot, _keyText)

struct UIActionBar : Component {
  std::vector<Ref<UISpellSlot>> _skillBind;
  Need<UISpellSlot> _selectedSkillSlot;

  void onCreate() override;
  void onFrame() override;
  void HandleSkillSelect(u16 id);
  void HandleSelectSkill(i32 slot);  // by its place on the bar

 private:
  void ShowAgain() {  // the selected skill, once its weapon is in the hand again
    if (!_selectedSkillSlot->IsAssigned()) HandleSkillSelect(the<SkillManager>().SelectedSkill());
  }
  BookCells _cells;
};
COMPONENT(UIActionBar, Component, _skillBind, _selectedSkillSlot)

void ActionBarSkillSlot::onCreate() {
  auto select = [this](Ref<UISpellSlot>) { object->above<UIActionBar>()->HandleSelectSkill(_slot->m_ID); };
  _slot->onClick.on(this, select);
  _slot->onRightClick.on(this, select);
  // What the player drags here is bound, what it drags away no longer.
  _slot->onAssign.on(this, [this](Ref<UISpellSlot> s) { Bind(s->GetSkillId()); });
  _slot->onUnassign.on(this, [this](Ref<UISpellSlot>) { Bind(SkillManager::kNone); });
}

void UIActionBar::onCreate() {
  for (i32 i = 0; auto& s : _skillBind) {
    s->m_ID = i;
    _cells.Add(*s, i++);
  }
  _cells.Add(*_selectedSkillSlot);
  auto& book = the<SkillManager>();
  book.OnSkillSelect.on(this, &UIActionBar::HandleSkillSelect);
  book.OnSkillInit.on(this, &UIActionBar::ShowAgain);
  book.OnSkillAdd.on(this, [this](u16, u8) { ShowAgain(); });
}
void UIActionBar::HandleSkillSelect(u16 id) {
  auto* skill = the<SkillManager>().GetSkill(id);
  if (!skill || !skill->Learned) return;
  _selectedSkillSlot->Assign(*skill);
  _selectedSkillSlot->ShowCooldown(id);
}
void UIActionBar::HandleSelectSkill(i32 slot) {
  if (slot < 0 || slot >= i32(_skillBind.size())) return;
  if (auto* skill = _skillBind[size_t(slot)]->GetSkill()) the<SkillManager>().SelectSkill(skill->Id);
}
void UIActionBar::onFrame() { HandleSelectSkill(Keys::Pressed(KeyUse::Skill)); }
}  // namespace
