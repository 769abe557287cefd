// A list of choices in a search form; each stands for some flags.
#pragma once
#include "engine/ui/control.h"
#include "ui/pool.h"

struct UIAuctionHouseSearchEquipment : Component {  // a choice
  Need<Toggle> _toggle;
  Need<Text> _nameText;

  u64 Flag() const { return _flag; }
  bool IsOn() const { return _toggle->isOn; }
  void SetOn(bool on) { _toggle->set(on); }
  void SetData(u64 flag, i32 textId, bool useLanguageItemFile);  // the text is of an item's name, or a general one

 private:
  u64 _flag = 0;
};

struct UIFilterList : Component {
  Need<ScrollView> _list;
  Need<UIPool> _pool;

  void Add(u64 flag, i32 textId, bool isItem = false);
  void Clear();
  std::vector<UIAuctionHouseSearchEquipment*> Rows() const;
  u64 Chosen() const;      // the flags of all that are on
  void Choose(u64 flags);  // all that share one are on, the others off
};
