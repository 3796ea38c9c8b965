#include "engine/objects/Routine.h"

#include "engine/base/Bin.h"
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/objects/Object.h"

namespace {

struct Started {
  std::shared_ptr<RoutineRun> run;
  Routine routine;
};

std::vector<Started> running;
bool atEndOfFrame = false;
int64_t endsSeen = 0;  // how often the end of a frame has come

bool Abandoned(const RoutineRun& run) {
  return run.stopped || !run.owner.Alive() || (run.hasAlso && !run.alsoWith.Alive());
}

bool Due(const RoutineRun& run) {
  switch (run.wait) {
    case RoutineRun::Wait::NextFrame:
      return !atEndOfFrame && run.frame < Clock::FrameNumber();
    case RoutineRun::Wait::EndOfFrame:
      return atEndOfFrame && run.frame < endsSeen;
    case RoutineRun::Wait::Time:
      return !atEndOfFrame && run.frame < Clock::FrameNumber() && Clock::Time() >= run.until;
    case RoutineRun::Wait::Run:
      return run.other->ended || run.other->stopped;
  }
  return false;
}

void Resume(RoutineRun& run) {
  run.inside = true;
  run.yielded.reset();
  run.innermost.resume();
  run.inside = false;
}

// Continues all routines whose wait is over, and also those that waited for one that has just ended.
void RunDue() {
  const size_t count = running.size();  // what starts meanwhile has run already
  for (bool again = true; again;) {
    again = false;
    for (size_t i = 0; i < std::min(count, running.size()); ++i) {
      const std::shared_ptr<RoutineRun> run = running[i].run;
      if (run->ended || run->inside || Abandoned(*run) || !Due(*run)) continue;
      if (run->wait == RoutineRun::Wait::Run && run->other->stopped) {
        run->stopped = true;  // waiting for a stopped routine never ends
        continue;
      }
      Resume(*run);
      again |= run->ended;
    }
  }
}

// Routines whose code may still be on the stack are kept until the outermost frame has ended.
void Sweep() {
  std::erase_if(running, [](Started& started) {
    if (!started.run->ended && !Abandoned(*started.run)) return false;
    started.run->stopped |= !started.run->ended;
    Bin::Add(std::make_unique<Routine>(std::move(started.routine)));
    return true;
  });
}

}  // namespace

void RoutineHandle::Stop() {
  if (_run) _run->stopped = true;
}

bool Routine::Step() {
  if (!_handle || _handle.done()) return false;
  promise_type& promise = _handle.promise();
  if (!promise.run) {
    promise.run = std::make_shared<RoutineRun>();
    promise.run->innermost = _handle;
  }
  Resume(*promise.run);
  return !promise.run->ended;
}

std::optional<float> Routine::Yielded() const {
  return _handle && _handle.promise().run ? _handle.promise().run->yielded : std::nullopt;
}

std::coroutine_handle<> Routine::promise_type::Final::await_suspend(Handle ending) noexcept {
  promise_type& promise = ending.promise();
  promise.run->innermost = promise.parent;
  if (promise.parent) return promise.parent;
  promise.run->ended = true;
  return std::noop_coroutine();
}

std::coroutine_handle<> Routine::promise_type::Child::await_suspend(Handle parent) {
  child.promise().run = parent.promise().run;
  child.promise().parent = parent;
  child.promise().run->innermost = child;
  return child;
}

void Routine::promise_type::unhandled_exception() {
  Log::CurrentException("a routine");
}

std::suspend_always Routine::promise_type::WaitFor(RoutineRun::Wait wait) {
  run->wait = wait;
  run->frame = wait == RoutineRun::Wait::EndOfFrame ? endsSeen : Clock::FrameNumber();
  return {};
}

std::suspend_always Routine::promise_type::await_transform(Seconds wait) {
  run->until = Clock::Time() + wait.seconds;
  return WaitFor(RoutineRun::Wait::Time);
}

Routine::promise_type::OtherRun Routine::promise_type::await_transform(const RoutineHandle& handle) {
  if (!handle._run || handle._run->ended) return {true};
  run->other = handle._run;
  WaitFor(RoutineRun::Wait::Run);
  return {false};
}

RoutineHandle Routines::Start(Component& owner, Routine routine, const Tracked* also) {
  if (!routine._handle || owner.Gone() || !owner.Owner().Active()) return {};
  auto run = std::make_shared<RoutineRun>();
  run->innermost = routine._handle;
  run->owner = owner.Link();
  if (also) {
    run->alsoWith = also->Link();
    run->hasAlso = true;
  }
  routine._handle.promise().run = run;
  running.push_back({run, std::move(routine)});
  Resume(*run);
  return RoutineHandle(run);
}

void Routines::StopAllOf(const Component& owner) {
  const LifeLink link = owner.Link();
  for (const Started& started : running) {
    if (started.run->owner == link) started.run->stopped = true;
  }
}

void Routines::RunFrame() {
  RunDue();
  Sweep();
}

void Routines::RunEndOfFrame() {
  ++endsSeen;
  atEndOfFrame = true;
  RunDue();
  atEndOfFrame = false;
  Sweep();
}

void Routines::Reset() {
  running.clear();
}
