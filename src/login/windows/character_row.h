// One row of the list of characters. It knows the character's id only.
#pragma once
#include "engine/ui/control.h"
#include "login/character_list.h"

struct UICharacterListItem : Component {
  u32 ID = 0;
  Need<Toggle> _toggle;
  Need<Image> _background, Avatar;
  Need<Text> NameText, DataText, _stateText;
  Need<Button> _buttonDelete, _buttonRecover, _buttonCancelAH;
  std::vector<Color> _colors;  // of the background: usual, being deleted, locked, on the market
  Signal<u32> OnSelect, OnDelete, OnRecover, OnCancelAH;

  void SetData(const CharacterListData&);
  void SetState(u8 state);
  void SetOn(bool on) { _toggle->set(on); }
  void onCreate() override;
  void onEnable() override;
};
