// Signals: subscribers in order. A raise works on a snapshot and skips subscribers that died or left meanwhile;
// an exception ends the raise and reaches the raiser. A subscription ends with its owner.
#pragma once
#include "engine/core/thing.h"

struct Subscription {
  RawRef owner;
  bool live = true;
  virtual ~Subscription() = default;
  bool reachable() const { return live && owner.thing(); }
};

class Connection {  // to end one subscription early; may be dropped
 public:
  Connection() = default;
  explicit Connection(std::weak_ptr<Subscription> s) : subscription_(std::move(s)) {}
  void off() {
    if (auto s = subscription_.lock()) s->live = false;
    subscription_.reset();
  }

 private:
  std::weak_ptr<Subscription> subscription_;
};

class SignalCore {  // all that does not depend on the arguments, compiled once
 public:
  void off(const Thing* owner);
  bool empty() const;  // nobody would be called

 protected:
  using List = std::vector<std::shared_ptr<Subscription>>;
  Connection add(Thing* owner, std::unique_ptr<Subscription>);
  struct Raise {
    std::shared_ptr<const List> list;
    size_t next = 0;
    Subscription* step();
  };
  std::shared_ptr<List> list_;  // copied on write while a raise holds it

 private:
  List& own();
};

template <class... A>
class Signal : public SignalCore {
  struct Call : Subscription {
    virtual void call(A...) = 0;
  };

 public:
  template <class F>
  Connection on(Thing* owner, F f) {
    struct Function final : Call {
      F f;
      explicit Function(F&& x) : f(std::move(x)) {}
      void call(A... a) override { f(a...); }
    };
    return add(owner, std::unique_ptr<Subscription>(new Function(std::move(f))));
  }
  template <class C, class B, class... P>
  Connection on(C* owner, void (B::*f)(P...)) {
    return on(static_cast<Thing*>(owner), [owner, f](A... a) { (owner->*f)(a...); });
  }
  void raise(A... a) const {
    if (!list_) return;
    for (Raise r{list_}; auto* s = r.step();) static_cast<Call*>(s)->call(a...);
  }
};
