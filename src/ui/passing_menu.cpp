#include "ui/passing_menu.h"

#include "engine/core/client.h"
#include "engine/core/clock.h"
#include "engine/ui/pointer.h"
#include "ui/key_turn.h"

COMPONENT(UIPassingMenu, Component, _area)

void UIPassingMenu::onCreate() {
  KeyTurn::On(*object, KeyLayer::Menu).onEscape.on(this, [this] { object->setActive(false); });
}
void UIPassingMenu::onEnable() {
  auto& pointers = the<Pointers>();
  _presses = pointers.presses(), _since = Time::unscaledNow();
  _cause = pointers.hit(pointers.place());
}
void UIPassingMenu::onFrame() {
  auto& pointers = the<Pointers>();
  if (std::exchange(_presses, pointers.presses()) == pointers.presses()) return;
  auto* touched = pointers.hit(pointers.place());
  if (touched && touched == _cause.get() && Time::unscaledNow() - _since < Pointers::kOneTouch) return;  // a double click
  bool beside = !touched || (!touched->isUnder(object) && !(_area && touched->isUnder(_area.get())));
  if (beside) object->setActive(false);
}
