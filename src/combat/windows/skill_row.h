// A skill in a list: its cell, its name and its level.
#pragma once
#include "combat/windows/spell_slot.h"

struct UISkillSlot : Component {
  Need<Toggle> _toggle;
  Need<CanvasGroup> _canvasGroup;
  Need<UISpellSlot> _slot;
  Need<Text> _nameText, _levelText;
  Signal<u16> OnChosen, OnBind;

  void SetData(const Skill&, bool isMine = true);  // only the player's own go onto buttons
  void SetOn(bool on) { _toggle->set(on, false); }
  u16 Id() const { return _id; }
  void onCreate() override;

 private:
  u16 _id = 0;
  bool _learned = false;
};
