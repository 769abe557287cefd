#include "ui/choice_row.h"

COMPONENT(UIChoiceRow, UIScrollComponent, _toggle)

void UIChoiceRow::onCreate() {
  _toggle->join(object->above<ToggleGroup>());
  _toggle->onValueChanged.on(this, [this](bool on) { HandleChoice(on); });
}
void UIChoiceRow::ShowChoice(bool on) {
  _toggle->clear();  // it may have shown the chosen one, which is now out of sight
  _toggle->set(on, false);
  if (auto* colors = _toggle->object->get<TextState>()) colors->Show(on);
}
