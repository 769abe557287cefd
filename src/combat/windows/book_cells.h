// Cells that follow the skill book: they show the bound skills, their levels, elements and cooldowns, and whether they can be
// used now. A cell without a place among the bound ones keeps its skill, and loses it with the book.
#pragma once
#include "combat/windows/spell_slot.h"

class BookCells : public Thing {
 public:
  static constexpr i32 kNoBind = -1;

  explicit BookCells(bool tellsState = true);
  void Add(UISpellSlot&, i32 bind = kNoBind);
  void ShowFrom(i32 firstBind);  // another page: the cell of bind 0 shows this one

 private:
  struct Cell {
    Ref<UISpellSlot> slot;
    i32 bind;
  };
  template <class F>
  void Each(F f) {
    for (auto& c : _cells)
      if (c.slot) f(*c.slot);
  }
  void Show(const Cell&);
  void ShowAll();
  void ShowElements(i32 changedGear);
  std::vector<Cell> _cells;
  i32 _firstBind = 0;
  bool _tellsState;
};
