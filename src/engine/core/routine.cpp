#include "engine/core/routine.h"

#include "engine/core/client.h"
#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "engine/core/object.h"

bool RoutineHandle::running() const { return Client::exists() && the<Routines>().running(*this); }
void RoutineHandle::stop() {
  if (Client::exists()) the<Routines>().stop(*this);
}

RoutineHandle Routines::start(Component& owner, Routine r) {
  u32 slot;
  if (free_.empty()) {
    slot = u32(running_.size());
    running_.emplace_back();
  } else {
    slot = free_.back();
    free_.pop_back();
  }
  Coroutine top = std::exchange(r.handle_, {});
  top.promise().slot = slot;
  running_[slot].top = top;
  running_[slot].owner = RawRef(&owner);
  RoutineHandle h;
  h.slot_ = slot;
  h.generation_ = running_[slot].generation;
  resume({top, slot, h.generation_, 0, {}});
  return h;
}

bool Routines::running(RoutineHandle h) const { return h.slot_ && running_[h.slot_].generation == h.generation_; }

void Routines::stop(RoutineHandle h) {
  if (!running(h)) return;
  Running& r = running_[h.slot_];
  ++r.generation;
  if (r.executing) r.stopped = true;
  else finish(h.slot_);
}

void Routines::stopAll(const Component& owner) {
  for (u32 i = 1; i < running_.size(); ++i)
    if (running_[i].top && !running_[i].stopped && running_[i].owner.thing() == &owner) {
      RoutineHandle h;
      h.slot_ = i;
      h.generation_ = running_[i].generation;
      stop(h);
    }
}

void Routines::finish(u32 slot) {
  Running& r = running_[slot];
  Coroutine top = std::exchange(r.top, {});
  r.stopped = r.executing = false;
  free_.push_back(slot);
  top.destroy();
}

void Routines::resume(const Waiting& w) {
  if (running_[w.slot].generation != w.generation) return;
  running_[w.slot].executing = true;
  w.at.resume();
  Running& r = running_[w.slot];  // the list may have moved
  r.executing = false;
  if (r.top.done() && !r.stopped) {
    ++r.generation;
    if (auto error = r.top.promise().error) {
      auto* owner = static_cast<Component*>(r.owner.thing());
      try {
        std::rethrow_exception(error);
      } catch (...) {
        reportFault(
            str("routine of ", owner ? str(owner->object->path(), " (", owner->info->name, ")") : "a destroyed component"));
      }
    }
    finish(w.slot);
  } else if (r.stopped) {
    finish(w.slot);
  }
}

void Routine::promise_type::enqueue(Wait wait, std::coroutine_handle<promise_type> h) {
  Routines& all = the<Routines>();
  u32 slot = h.promise().slot;
  if (all.running_[slot].stopped) return;  // it ends here
  Routines::Waiting w{h, slot, all.running_[slot].generation, 0, std::move(wait.condition)};
  auto time = [&](Routines::Timed& list, f64 now) {
    if (!(wait.seconds > 0)) return all.nextFrame_.push_back(std::move(w));
    w.until = now + wait.seconds;
    list.earliest = std::min(list.earliest, w.until);
    list.list.push_back(std::move(w));
  };
  switch (wait.what) {
    case WaitFor::NextFrame: return all.nextFrame_.push_back(std::move(w));
    case WaitFor::FixedStep: return all.fixedStep_.push_back(std::move(w));
    case WaitFor::EndOfFrame: return all.endOfFrame_.push_back(std::move(w));
    case WaitFor::Condition: return all.conditions_.push_back(std::move(w));
    case WaitFor::Seconds: return time(all.scaled_, Time::now());
    case WaitFor::UnscaledSeconds: return time(all.unscaled_, Time::unscaledNow());
  }
}

void Routines::takeDue(Timed& t, f64 now) {
  if (now < t.earliest) return;
  t.earliest = 1e300;
  size_t kept = 0;
  for (auto& w : t.list) {
    if (w.until <= now) {
      due_.push_back(std::move(w));
      continue;
    }
    t.earliest = std::min(t.earliest, w.until);
    if (&t.list[kept] != &w) t.list[kept] = std::move(w);
    ++kept;
  }
  t.list.resize(kept);
}

void Routines::run(WaitFor moment) {
  std::vector<Waiting> now;
  if (moment == WaitFor::FixedStep) now.swap(fixedStep_);
  else if (moment == WaitFor::EndOfFrame) now.swap(endOfFrame_);
  else {
    now.swap(nextFrame_);
    due_ = std::move(now);
    takeDue(scaled_, Time::now());
    takeDue(unscaled_, Time::unscaledNow());
    now = std::exchange(due_, {});
    auto asked = std::exchange(conditions_, {});
    for (auto& w : now) resume(w);
    for (auto& w : asked) {
      if (running_[w.slot].generation != w.generation) continue;
      bool met = false;
      try {
        met = w.condition();
      } catch (...) {
        reportFault("condition of a waiting routine");
        met = true;  // the routine goes on and meets the same trouble itself
      }
      if (met) resume(w);
      else conditions_.push_back(std::move(w));
    }
    return;
  }
  for (auto& w : now) resume(w);
}

Routines::~Routines() {
  for (auto& r : running_)
    if (r.top) std::exchange(r.top, {}).destroy();
}
