#include "ui/passing_menu.h"

#include "engine/platform/input.h"
#include "engine/ui/pointer.h"
#include "ui/key_turn.h"

COMPONENT(UIPassingMenu, Component, _area)

void UIPassingMenu::onCreate() {
  KeyTurn::On(*object, KeyLayer::Menu).onEscape.on(this, [this] { object->setActive(false); });
}
void UIPassingMenu::onFrame() {
  auto& in = the<Input>();
  const bool pressed = in.button(0) || std::ranges::any_of(in.touches(), &Touch::fresh);  // a thumb may hold the stick
  if (std::exchange(_pressed, pressed) || !pressed) return;
  auto* touched = the<Pointers>().hit(the<Pointers>().place());
  bool beside = !touched || (!touched->isUnder(object) && !(_area && touched->isUnder(_area.get())));
  if (beside) object->setActive(false);
}
