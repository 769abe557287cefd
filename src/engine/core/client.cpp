/*
 * Makes the newest Client the current one and gives the place back to the one before when it ends.
 * A type's index is the same in every Client, while the parts themselves belong to one.
 */
#include "engine/core/client.h"

static Client* currentClient = nullptr;

Client::Client(Environment e) : environment(std::move(e)), before_(currentClient) { currentClient = this; }

Client::~Client() {
  ending.raise();
  while (!order_.empty()) {
    auto last = std::move(order_.back());
    order_.pop_back();
    size_t index = last->index;
    // The pointer is cleared only after the destructor, so a part can still be reached while it
    // ends. One made anew during this is appended to order_ and destroyed by the same loop.
    last.reset();
    parts_[index] = nullptr;
  }
  currentClient = before_;
}

Client& Client::current() {
  if (!currentClient) throw std::logic_error("no Client exists");
  return *currentClient;
}
bool Client::exists() { return currentClient; }

size_t Client::nextIndex() {
  static size_t next = 0;
  return next++;
}

void Client::put(size_t index, void* value, std::unique_ptr<AnyPart> part) {
  if (parts_.size() <= index) parts_.resize(index + 1);
  parts_[index] = value;
  part->index = index;
  order_.push_back(std::move(part));
}
