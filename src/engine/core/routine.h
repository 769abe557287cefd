// Resumable routines: C++20 coroutines owned by a component. Take parameters by value.
//   Routine UIClock::UpdateC() { for (;;) { refresh(); co_await seconds(1); } }        start(UpdateC());
// Waits: nextFrame, endOfFrame, nextFixedStep, seconds, unscaledSeconds (0 and less give up one frame), until, another
// Routine (one that ends at once continues at once), a started routine's handle, a shared Operation.
#pragma once
#include "engine/core/thing.h"

class RoutineHandle {
 public:
  RoutineHandle() = default;
  bool running() const;
  void stop();  // also from within the routine: it ends at its next wait

 private:
  friend class Routines;
  u32 slot_ = 0, generation_ = 0;
};

struct Operation {  // anything that ends later: a load, a request, a tween; shared by who does it and who waits
  virtual ~Operation() = default;
  bool done = false;
};

enum class WaitFor : u8 { NextFrame, FixedStep, EndOfFrame, Seconds, UnscaledSeconds, Condition };
struct Wait {
  WaitFor what;
  f64 seconds = 0;
  std::function<bool()> condition;
};
inline Wait nextFrame() { return {WaitFor::NextFrame, 0, {}}; }
inline Wait endOfFrame() { return {WaitFor::EndOfFrame, 0, {}}; }
inline Wait nextFixedStep() { return {WaitFor::FixedStep, 0, {}}; }
inline Wait seconds(f64 s) { return {WaitFor::Seconds, s, {}}; }
inline Wait unscaledSeconds(f64 s) { return {WaitFor::UnscaledSeconds, s, {}}; }
inline Wait until(std::function<bool()> c) { return {WaitFor::Condition, 0, std::move(c)}; }  // asked each frame, and at once

class Routine {
 public:
  struct promise_type {
    u32 slot = 0;  // of the started routine it belongs to
    std::coroutine_handle<> parent;
    std::exception_ptr error;

    promise_type() = default;  // else a routine's first argument would become its slot: no number that a server may send
    Routine get_return_object() { return Routine(std::coroutine_handle<promise_type>::from_promise(*this)); }
    std::suspend_always initial_suspend() noexcept { return {}; }
    struct Final {
      bool await_ready() noexcept { return false; }
      std::coroutine_handle<> await_suspend(std::coroutine_handle<promise_type> h) noexcept {
        return h.promise().parent ? h.promise().parent : std::noop_coroutine();
      }
      void await_resume() noexcept {}
    };
    Final final_suspend() noexcept { return {}; }
    void return_void() {}
    void unhandled_exception() { error = std::current_exception(); }

    struct Suspend {
      Wait wait;
      bool await_ready() { return wait.condition && wait.condition(); }
      void await_suspend(std::coroutine_handle<promise_type> h) { enqueue(std::move(wait), h); }
      void await_resume() {}
    };
    Suspend await_transform(Wait w) { return {std::move(w)}; }
    Suspend await_transform(RoutineHandle h) {
      return {until([h] { return !h.running(); })};
    }
    template <class T>
      requires std::is_base_of_v<Operation, T>
    Suspend await_transform(std::shared_ptr<T> o) {
      return {until([o] { return !o || o->done; })};
    }
    struct Child {
      std::coroutine_handle<promise_type> child;
      bool await_ready() { return !child || child.done(); }
      std::coroutine_handle<> await_suspend(std::coroutine_handle<promise_type> h) {
        child.promise().parent = h;
        child.promise().slot = h.promise().slot;
        return child;
      }
      void await_resume() {
        if (child && child.promise().error) std::rethrow_exception(std::exchange(child.promise().error, nullptr));
      }
    };
    Child await_transform(const Routine& r) { return {r.handle_}; }
    static void enqueue(Wait, std::coroutine_handle<promise_type>);
  };

  Routine(Routine&& o) noexcept : handle_(std::exchange(o.handle_, {})) {}
  Routine& operator=(Routine&& o) noexcept {
    std::swap(handle_, o.handle_);
    return *this;
  }
  ~Routine() {
    if (handle_) handle_.destroy();
  }

 private:
  friend class Routines;
  explicit Routine(std::coroutine_handle<promise_type> h) : handle_(h) {}
  std::coroutine_handle<promise_type> handle_;
};

struct Component;
class Routines {  // the scheduler; the frame drives it
 public:
  RoutineHandle start(Component& owner, Routine);
  void stop(RoutineHandle);
  void stopAll(const Component& owner);
  bool running(RoutineHandle) const;

  void run(WaitFor);  // resumes whatever waits for this moment: NextFrame (with times and conditions), FixedStep, EndOfFrame
  ~Routines();

 private:
  friend struct Routine::promise_type;
  using Coroutine = std::coroutine_handle<Routine::promise_type>;
  struct Running {
    Coroutine top;
    RawRef owner;
    u32 generation = 1;
    bool executing = false, stopped = false;
  };
  struct Waiting {
    Coroutine at;
    u32 slot, generation;
    f64 until = 0;
    std::function<bool()> condition;
  };
  struct Timed {
    std::vector<Waiting> list;
    f64 earliest = 1e300;
  };
  void resume(const Waiting&);
  void finish(u32 slot);
  void takeDue(Timed&, f64 now);

  std::vector<Running> running_{1};
  std::vector<u32> free_;
  std::vector<Waiting> nextFrame_, fixedStep_, endOfFrame_, conditions_, due_;
  Timed scaled_, unscaled_;
};
