#pragma once

#include <coroutine>

#include "engine/base/Tracked.h"

class Component;
class Routine;
class RoutineHandle;

// What a routine can wait for:
//   co_await NextFrame();  co_await EndOfFrame();  co_await Seconds(2);  // scaled time
//   co_await Child();          // ends with its parent
//   co_await Start(Child());   // lives on without it
// To wait for a condition, use a loop: while (!request.Done()) co_await NextFrame();
struct NextFrame {};
struct EndOfFrame {};
struct Seconds {
  explicit Seconds(float seconds) : seconds(seconds) {}
  float seconds;
};

// The state of a running routine, shared with all routines inside that it waits for.
struct RoutineRun {
  enum class Wait { NextFrame, EndOfFrame, Time, Run };

  std::coroutine_handle<> innermost;
  Wait wait = Wait::NextFrame;
  int64_t frame = 0;  // in which the wait began
  double until = 0;
  std::shared_ptr<RoutineRun> other;
  std::optional<float> yielded;

  LifeLink owner, alsoWith;
  bool hasAlso = false;
  bool inside = false;  // its code is on the stack
  bool ended = false;
  bool stopped = false;
};

// A resumable function. Pass it to a component's Start, await it inside another routine, or call Step. It
// takes parameters by value, and must not be a lambda with captures.
class [[nodiscard]] Routine {
 public:
  struct promise_type;
  using Handle = std::coroutine_handle<promise_type>;

  Routine() = default;
  Routine(Routine&& other) noexcept : _handle(std::exchange(other._handle, nullptr)) {}
  Routine& operator=(Routine&& other) noexcept {
    std::swap(_handle, other._handle);
    return *this;
  }
  ~Routine() {
    if (_handle) _handle.destroy();
  }

  // Runs up to the next wait, without regard to what the last one was for. False if the routine has ended.
  bool Step();
  // The progress that the last step has yielded with co_yield.
  std::optional<float> Yielded() const;

 private:
  friend class Routines;
  explicit Routine(Handle handle) : _handle(handle) {}
  Handle _handle;
};

// A started routine: co_await it, or stop it. Stopping an ended one is harmless.
class RoutineHandle {
 public:
  RoutineHandle() = default;
  bool Running() const { return _run && !_run->ended && !_run->stopped; }
  void Stop();

 private:
  friend struct Routine::promise_type;
  friend class Routines;
  explicit RoutineHandle(std::shared_ptr<RoutineRun> run) : _run(std::move(run)) {}
  std::shared_ptr<RoutineRun> _run;
};

struct Routine::promise_type {
  std::shared_ptr<RoutineRun> run;
  std::coroutine_handle<> parent;

  struct Final {
    bool await_ready() noexcept { return false; }
    std::coroutine_handle<> await_suspend(Handle ending) noexcept;
    void await_resume() noexcept {}
  };
  struct Child {
    Handle child;
    bool await_ready() { return !child; }
    std::coroutine_handle<> await_suspend(Handle parent);
    void await_resume() {}
  };
  struct OtherRun {
    bool ready;
    bool await_ready() { return ready; }
    void await_suspend(std::coroutine_handle<>) {}
    void await_resume() {}
  };

  Routine get_return_object() { return Routine(Handle::from_promise(*this)); }
  std::suspend_always initial_suspend() { return {}; }
  Final final_suspend() noexcept { return {}; }
  void return_void() {}
  void unhandled_exception();

  std::suspend_always await_transform(NextFrame) { return WaitFor(RoutineRun::Wait::NextFrame); }
  std::suspend_always await_transform(EndOfFrame) { return WaitFor(RoutineRun::Wait::EndOfFrame); }
  std::suspend_always await_transform(Seconds wait);
  Child await_transform(const Routine& child) { return {child._handle}; }
  OtherRun await_transform(const RoutineHandle& handle);
  std::suspend_always yield_value(float value) {
    run->yielded = value;
    return WaitFor(RoutineRun::Wait::NextFrame);
  }

 private:
  std::suspend_always WaitFor(RoutineRun::Wait wait);
};

// All started routines of the running game. The frame runs them; components start and stop them.
class Routines {
 public:
  // Runs the routine up to its first wait. It ends when the owner is gone, when the owner's object is
  // switched off, or when `also` is gone.
  static RoutineHandle Start(Component& owner, Routine routine, const Tracked* also = nullptr);
  static void StopAllOf(const Component& owner);

  static void RunFrame();
  static void RunEndOfFrame();
  static void Reset();
};
