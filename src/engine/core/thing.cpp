#include "engine/core/thing.h"

static Slots::Slot firstSlot[1]{{nullptr, 1}};  // slot 0 is "none"
constinit Slots::Slot* Slots::table = firstSlot;
static size_t used = 1, room = 1;
static std::vector<u32>& freeSlots() {
  static auto* f = new std::vector<u32>;  // things of static life end after everything else
  return *f;
}

size_t Slots::count() { return used; }

Thing::Thing() {
  auto& free = freeSlots();
  if (!free.empty()) {
    slot_ = free.back();
    free.pop_back();
    Slots::table[slot_].thing = this;
  } else {
    if (used == room) {
      auto* bigger = new Slots::Slot[room = room * 2 + 1022];  // the rest is written when its turn comes
      std::copy(Slots::table, Slots::table + used, bigger);
      if (Slots::table != firstSlot) delete[] Slots::table;
      Slots::table = bigger;
    }
    slot_ = u32(used++);
    Slots::table[slot_] = {this, 1};
  }
  generation_ = Slots::table[slot_].generation;
}

Thing::~Thing() {
  Slots::table[slot_].thing = nullptr;
  ++Slots::table[slot_].generation;
  freeSlots().push_back(slot_);
}

void Slots::retire(Thing* t) { ++table[t->slot_].generation; }

void Slots::exchange(Thing* a, Thing* b) {
  std::swap(table[a->slot_].thing, table[b->slot_].thing);
  std::swap(a->slot_, b->slot_);
  std::swap(a->generation_, b->generation_);
}

void throwNone(sv type) { throw std::runtime_error("reference to " + std::string(type) + " is none"); }
