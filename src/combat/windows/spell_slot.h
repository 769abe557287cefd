// The cell that shows a skill, in every window and on the HUD, and its cooldown. In templates: <spell-slot/>
#pragma once
#include "combat/skill.h"
#include "ui/slot_base.h"

namespace Database {
struct SkillInfo;
}
struct UISlotCooldown;

struct UISpellSlot : UISlotBase {
  ENUM_IN_CLASS(UISpellSlot_Group, None, Binded, List, ActionBind, Mobile, BindedUI, Tree)
  UISpellSlot_Group m_SlotGroup = UISpellSlot_Group::None;
  Event<Ref<UISpellSlot>> onAssign, onUnassign, onClick,
      onRightClick;  // an assigned cell is emptied before it gets another skill

  using UISlotBase::Assign;
  bool Assign(const Skill&);  // a copy of it; false: the tables don't know it
  bool Assign(UISlotBase& source) override;
  void Unassign() override;
  bool IsAssigned() const override { return m_Skill.has_value(); }
  const Skill* GetSkill() const { return m_Skill ? &*m_Skill : nullptr; }
  u16 GetSkillId() const { return m_Skill ? m_Skill->Id : u16(0); }  // 0: none
  const Database::SkillInfo* GetSkillInfo() const;

  void UpdateRank();
  void UpdateElementalAttribute();  // the pentagram has changed
  void SetCooldownComponent(UISlotCooldown* c) { m_Cooldown = c; }
  void StartCooldown(f64 start, f64 end);
  void StopCooldown();

  // ---- shows what the skill book says
  void ShowBind(i32 bind);                         // the skill that is bound there
  void ShowLevel();                                // and what else upgrades have changed
  void ShowCooldown(u16 skill);                    // if it is this one
  void ShowState();                                // whether it can be used
  bool IsFollowing() const { return _following; }  // what changes now follows from the book; else the player does it

  bool TakesDrops() const override { return true; }  // what is grey can't be used now, but gives way
  bool CanSwapWith(UISlotBase& other) override { return dynamic_cast<UISpellSlot*>(&other); }
  bool PerformSlotSwap(UISlotBase& source) override;
  void BuildToolTip() override;
  void onPointerClick(PointerEvent&) override;

 private:
  std::optional<Skill> m_Skill;
  Ref<UISlotCooldown> m_Cooldown;
  bool _following = false;
};

struct UISlotCooldown : Component {             // a cover that sinks from the top, with a line at its edge
  Ref<UISlotBase> m_TargetSlot;                 // none: the one above
  Ref<Image> m_TargetGraphic, m_FinishGraphic;  // the cover, the line
  Ref<Text> m_TargetText;
  f32 m_FinishOffsetY = 0, m_FinishFadingPct = 25;  // the line fades in and out over so much of the time
  bool IsOnCooldown() const { return m_IsOnCooldown; }
  f64 Duration() const { return _end - _start; }

  void StartCooldown(f64 start, f64 end);  // by Time::wall()
  void InterruptCooldown();
  void onCreate() override;
  void onEnable() override;
  void onDisable() override { InterruptCooldown(); }
  void onFrame() override;

 private:
  void Show(f32 remaining);
  f64 _start = 0, _end = 0;
  bool m_IsOnCooldown = false;
};
