#include "activities/windows/tournament_rows.h"

COMPONENT(UiTournamentChoice, UIScrollComponent, _toggle, _nameText, _selectEvent)

TournamentChoice* TournamentChoice::Choose(UIScrollRect& list, u32 id) {
  TournamentChoice* chosen = nullptr;
  for (auto& row : list.Data()) {
    auto& choice = static_cast<TournamentChoice&>(*row);
    if (choice.Id == id) chosen = &choice;
    if (std::exchange(choice.IsOn, choice.Id == id) != choice.IsOn) list.UpdateHolder(row.get());
  }
  return chosen;
}

void UiTournamentChoice::onCreate() {
  _toggle->onValueChanged.on(this, [this](bool) {
    _toggle->set(true, false);  // a chosen row stays so until another one is chosen
    _selectEvent->RaiseEvent(_id);
  });
}
void UiTournamentChoice::UpdateView(UIScrollViewItem& row) {
  auto& choice = static_cast<TournamentChoice&>(row);
  _id = choice.Id;
  _nameText->set(choice.Name);
  _toggle->set(choice.IsOn, false);
}
