// Calls from a lower layer to what stands above it. The caller's layer declares the end and calls it like a function:
//   inline OpenEnd<void(bool)> RemoveAllUnits{"ViewportManager.RemoveAllUnits", "world"};
// src/client/open_ends.cpp connects it. Until then a call does nothing and gives a default value.
#pragma once
#include "engine/core/client.h"

struct AnyOpenEnd {
  const char *name, *owner;  // whose folder has to connect it
  AnyOpenEnd(const char* n, const char* o);
  AnyOpenEnd(const AnyOpenEnd&) = delete;
  virtual ~AnyOpenEnd() = default;
  virtual bool connected() const = 0;
  static const std::vector<AnyOpenEnd*>& all();
};

template <class F>
class OpenEnd;
template <class R, class... A>
class OpenEnd<R(A...)> : public AnyOpenEnd {
 public:
  using AnyOpenEnd::AnyOpenEnd;
  R operator()(A... a) const {
    if (call_) return call_(a...);
    return R();
  }
  bool connected() const override { return bool(call_); }

  // Returns what was there; a test puts it back.
  std::function<R(A...)> connect(std::function<R(A...)> f) { return std::exchange(call_, std::move(f)); }

 private:
  std::function<R(A...)> call_;
};

// The table: static const ConnectedEnds world = {{RemoveAllUnits, to<&ViewportManager::RemoveAllUnits>}, …};
struct ConnectedEnd {
  template <class R, class... A, class F>
  ConnectedEnd(OpenEnd<R(A...)>& end, F f) {
    end.connect(f);
  }
};
using ConnectedEnds = std::vector<ConnectedEnd>;

template <auto f>
struct MemberCall;
template <class C, class R, class... A, R (C::*f)(A...)>
struct MemberCall<f> {
  R operator()(A... a) const { return (the<C>().*f)(a...); }
};
template <class C, class R, class... A, R (C::*f)(A...) const>
struct MemberCall<f> {
  R operator()(A... a) const { return (the<C>().*f)(a...); }
};
template <auto f>
constexpr MemberCall<f> to{};  // the member function of the<C>()
