#include "combat/windows/book_cells.h"

#include "combat/skill_manager.h"
#include "items/wardrobe.h"
#include "units/equipment_data.h"

BookCells::BookCells(bool tellsState) : _tellsState(tellsState) {
  auto& book = the<SkillManager>();  // skills and binds come in any order, and go and return by themselves
  book.OnSkillInit.on(this, &BookCells::ShowAll);
  book.OnSkillBindInit.on(this, &BookCells::ShowAll);
  book.OnSkillAdd.on(this, [this](u16, u8) { ShowAll(); });
  book.OnSkillRemove.on(this, [this](u16) { ShowAll(); });
  book.OnSkillCooldown.on(this, [this](u16 id) { Each([id](UISpellSlot& s) { s.ShowCooldown(id); }); });
  if (tellsState) book.OnSkillBindState.on(this, [this] { Each([](UISpellSlot& s) { s.ShowState(); }); });
  auto* worn = WardrobeManager::Instance();
  worn->OnItemUpdate.on(this, [this](i32 slot, const SharedItem&) { ShowElements(slot); });
  worn->OnItemRemove.on(this, &BookCells::ShowElements);
}
void BookCells::Add(UISpellSlot& slot, i32 bind) {
  _cells.push_back({&slot, bind});
  Show(_cells.back());
}
void BookCells::ShowFrom(i32 firstBind) {
  _firstBind = firstBind;
  ShowAll();
}
void BookCells::Show(const Cell& c) {
  if (!c.slot) return;
  if (c.bind == kNoBind) c.slot->ShowLevel();
  else c.slot->ShowBind(_firstBind + c.bind);
  if (_tellsState) c.slot->ShowState();
}
void BookCells::ShowAll() {
  for (size_t i = 0; i < _cells.size(); ++i) Show(_cells[i]);
}
void BookCells::ShowElements(i32 changedGear) {
  if (changedGear == EquipmentType::PENTAGRAM) Each([](UISpellSlot& s) { s.UpdateElementalAttribute(); });
}
