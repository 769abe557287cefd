#include "engine/core/inbox.h"

#include "engine/core/log.h"

void Poster::operator()(std::function<void()> f) const {
  std::lock_guard hold(queue_->lock);
  if (queue_->open) queue_->actions.push_back(std::move(f));
}
void Poster::operator()(RawRef owner, std::function<void()> f) const {
  (*this)([owner, f = std::move(f)] {
    if (owner.thing()) f();
  });
}

Inbox::Inbox() { poster_.queue_ = std::make_shared<Poster::Queue>(); }
Inbox::~Inbox() {
  std::lock_guard hold(poster_.queue_->lock);
  poster_.queue_->open = false;
  poster_.queue_->actions.clear();
}
void Inbox::run() {
  std::vector<std::function<void()>> now;
  {
    std::lock_guard hold(poster_.queue_->lock);
    now.swap(poster_.queue_->actions);
  }
  for (auto& f : now) try {
      f();
    } catch (...) { reportFault("posted action"); }
}
