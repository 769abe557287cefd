#include "ui/count.h"

#include "engine/core/log.h"

COMPONENT(UICount, Component, _badge, _number)

void UICount::Add(i32 more) {
  _total += more;
  if (!_badge || !_number) return;  // all of it ends
  _number->set(str(_total));
  _badge->setActive(_total > 0);
  auto* holder = object->parent() ? object->parent()->above<UICount>() : nullptr;
  if (holder) holder->Add(more);
}
