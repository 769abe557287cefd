#include "engine/core/signal.h"

SignalCore::List& SignalCore::own() {
  if (!list_) list_ = std::make_shared<List>();
  else if (list_.use_count() > 1) list_ = std::make_shared<List>(*list_);
  std::erase_if(*list_, [](auto& s) { return !s->reachable(); });
  return *list_;
}

Connection SignalCore::add(Thing* owner, std::unique_ptr<Subscription> made) {
  std::shared_ptr<Subscription> s = std::move(made);
  s->owner = RawRef(owner);
  own().push_back(s);
  return Connection(s);
}

void SignalCore::off(const Thing* owner) {
  if (!list_) return;
  for (auto& s : *list_)
    if (s->owner.thing() == owner) s->live = false;
}

bool SignalCore::empty() const {
  return !list_ || std::none_of(list_->begin(), list_->end(), [](auto& s) { return s->reachable(); });
}

Subscription* SignalCore::Raise::step() {
  while (next < list->size())
    if (auto* s = (*list)[next++].get(); s->reachable()) return s;
  return nullptr;
}
