#include "ui/choice_row.h"

COMPONENT(UIChoiceRow, UIScrollComponent, _toggle)

void UIChoiceRow::onCreate() {
  _toggle->join(object->above<ToggleGroup>());
  _toggle->onValueChanged.on(this, [this](bool on) { HandleChoice(on); });
}
void UIChoiceRow::ShowChoice(bool on) {
  if (auto& g = _toggle->group; g && g->on == _toggle.get()) g->on = {};  // it showed the chosen one, which is now out of sight
  _toggle->set(on, false);
  if (auto* colors = _toggle->object->get<TextState>()) colors->Show(on);
}
