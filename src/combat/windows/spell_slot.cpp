#include "combat/windows/spell_slot.h"

#include "character/character_manager.h"
#include "combat/skill_manager.h"
#include "combat/skill_tooltip.h"
#include "data/database.h"
#include "data/element_attribute.h"
#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "items/wardrobe.h"
#include "ui/tooltip.h"

COMPONENT(UISpellSlot, UISlotBase, m_SlotGroup, onAssign, onUnassign, onClick, onRightClick)
COMPONENT(UISlotCooldown, Component, m_TargetSlot, m_TargetGraphic, m_FinishGraphic, m_TargetText, m_FinishOffsetY,
          m_FinishFadingPct)

// ---- what it shows
const Database::SkillInfo* UISpellSlot::GetSkillInfo() const { return DatabaseManager::GetSkillInfo(GetSkill()); }
bool UISpellSlot::Assign(const Skill& given) {
  const Skill skill = given;  // it may be the one in here
  auto* info = DatabaseManager::GetSkillInfo(&skill);
  if (!info) return false;
  if (GetSkillId() != skill.Id && DraggingSlot() == this) StopDragging();  // else this one would be dropped
  if (m_Skill) Unassign();
  Assign(Ref<Sprite>(info->Icon));
  SetEmptyIcon(false);
  m_Skill = skill;
  UpdateRank();
  UpdateElementalAttribute();
  onAssign.raise(this);
  return true;
}
bool UISpellSlot::Assign(UISlotBase& source) {
  auto* slot = dynamic_cast<UISpellSlot*>(&source);
  return slot && slot->m_Skill && Assign(*slot->m_Skill);
}
void UISpellSlot::Unassign() {
  UISlotBase::Unassign();
  m_Skill.reset();
  StopCooldown();
  onUnassign.raise(this);
}
bool UISpellSlot::PerformSlotSwap(UISlotBase& other) {
  auto* source = dynamic_cast<UISpellSlot*>(&other);
  if (!source) return false;
  const auto mine = m_Skill, theirs = source->m_Skill;
  const bool there = mine && source->Assign(*mine), here = theirs && Assign(*theirs);
  return there && here;
}
void UISpellSlot::UpdateRank() { SetFrameColor(SkillRank::GetColor(m_Skill ? m_Skill->Level : 0)); }
void UISpellSlot::UpdateElementalAttribute() {
  auto* info = GetSkillInfo();
  if (!info) return;
  const u8 mine = WardrobeManager::Instance()->GetElementalAttribute();
  if (!ElementAttributeType::Is(mine)) {
    SetElementalAttribute(0);
    return SetElementalAttributeStatus(false);
  }
  const bool takesMine = info->ElementalAttribute == ElementAttributeType::MAX;
  if (takesMine) SetElementalAttribute(mine);
  SetElementalAttributeStatus(takesMine || info->ElementalAttribute == mine);
}
void UISpellSlot::StartCooldown(f64 start, f64 end) {
  if (m_Cooldown) m_Cooldown->StartCooldown(start, end);
}
void UISpellSlot::StopCooldown() {
  if (m_Cooldown) m_Cooldown->InterruptCooldown();
}

// ---- the skill book
void UISpellSlot::ShowBind(i32 bind) {
  auto& skills = the<SkillManager>();
  const u16 id = skills.GetBinds()[size_t(bind)];
  auto* skill = skills.GetSkill(id);
  const bool before = std::exchange(_following, true);
  if (!skill) Unassign();
  else if (m_Skill && m_Skill->Id == id) ShowLevel();
  else Assign(*skill);
  _following = before;
  if (skill) ShowCooldown(id);
}
void UISpellSlot::ShowLevel() {
  auto* skill = m_Skill ? the<SkillManager>().GetSkill(m_Skill->Id) : nullptr;
  if (!skill) return;
  m_Skill = *skill;
  UpdateRank();
}
void UISpellSlot::ShowCooldown(u16 id) {
  if (!m_Skill || m_Skill->Id != id) return;
  auto* c = the<SkillManager>().GetSkillCooldown(id);
  if (c && c->RemainTime() > 0) StartCooldown(c->StartTime, c->EndTime);
  else StopCooldown();
}
void UISpellSlot::ShowState() {
  if (!m_Skill) return;
  auto& skills = the<SkillManager>();
  auto* skill = skills.GetSkill(m_Skill->Id);
  if (skill) return SetBusy(!skill->Learned || skills.IsRequiredStat(skill->Id, false) != SkillManager::Requirement::OK);
  const bool before = std::exchange(_following, true);
  Unassign();
  _following = before;
}

// ---- gestures
void UISpellSlot::onPointerClick(PointerEvent& e) {
  if (!m_Skill) return;
  if (e.button == PointerButton::Left) onClick.raise(this);
  if (e.button == PointerButton::Right) onRightClick.raise(this);
}
void UISpellSlot::BuildToolTip() {
  auto* tips = UIToolTipManager::Instance();
  if (!m_Skill || !tips || tips->CurrentParent() == object) return;
  tips->CreateToolTip(object, false);
  tips->SetText(SkillToolTipManager::Build(*m_Skill, true, true, the<CharacterManager>().BaseClass, false));
}

// ---- its cooldown
static void show(const auto& part, bool shown) {
  if (part) part->object->setActive(shown);
}
void UISlotCooldown::onCreate() {
  if (!m_TargetSlot) m_TargetSlot = object->above<UISlotBase>();
  if (auto* slot = dynamic_cast<UISpellSlot*>(m_TargetSlot.get())) slot->SetCooldownComponent(this);
  if (m_TargetSlot) return;
  log(Log::Warning, "The slot cooldown script cannot operate without a target slot, disabling script.");
  setEnabled(false);
}
void UISlotCooldown::onEnable() {
  InterruptCooldown();
  if (auto* slot = dynamic_cast<UISpellSlot*>(m_TargetSlot.get())) slot->ShowCooldown(slot->GetSkillId());
}
void UISlotCooldown::StartCooldown(f64 start, f64 end) {
  if (!isRunning() || !m_TargetGraphic) return;
  _start = start, _end = end;
  if (end - Time::wall() <= 0) return;
  m_IsOnCooldown = true;
  show(m_TargetGraphic, true);
  show(m_TargetText, true);
  show(m_FinishGraphic, true);
  onFrame();
}
void UISlotCooldown::InterruptCooldown() {
  m_IsOnCooldown = false;
  show(m_TargetGraphic, false);
  show(m_TargetText, false);
  show(m_FinishGraphic, false);
}
void UISlotCooldown::onFrame() {
  if (!m_IsOnCooldown) return;
  const f64 remains = _end - Time::wall();
  if (remains <= 0) return InterruptCooldown();
  const f32 part = f32(remains / Duration());
  m_TargetGraphic->setFill(part);
  if (m_TargetText) m_TargetText->set(str(std::lround(remains)));
  if (!m_FinishGraphic) return;
  Rect* line = Rect::of(m_FinishGraphic->object);
  const f32 height = Rect::of(m_TargetGraphic->object)->extent().y, fades = m_FinishFadingPct / 100;
  line->setAt({line->at.x, m_FinishOffsetY - height + height * part});
  m_FinishGraphic->setAlpha(part <= fades ? part / fades : part >= 1 - fades ? 1 - (part - (1 - fades)) / fades : 1);
}
