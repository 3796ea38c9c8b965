#pragma once

#include "engine/base/Query.h"
#include "engine/objects/Routine.h"
#include "game/cellar/SingleUseCallback.h"

enum class ChainPriority : int32_t { Low = 0, NormalUIFlow = 10, BackKey = 11, ProcessingWait = 100 };

// One piece of work in a chain. If it is executed again while it is running, it does not start twice, but
// reports to both callers. It also ends if no report can come any more, because it has thrown, its owner is
// gone, or nothing holds the callback.
class LinkCommand : public Tracked {
 public:
  void Execute(SingleUseCallback<> onComplete);
  void OnUpdate();
  void Teardown();

 protected:
  virtual void OnSelectiveExecute(SingleUseCallback<> onComplete) = 0;
  virtual bool OwnerIsGone() const { return false; }
  virtual void OnTeardown() {}

 private:
  void OnExecutionComplete();

  bool _executing = false;
  SingleUseCallback<> _end;
  std::weak_ptr<void> _report;  // exists as long as a report can still come
  std::vector<SingleUseCallback<>> _onCompleteCallbacks;
};

// An ordered flow of the UI: steps that never overlap with those of other chains. The commands of one step
// run side by side; the next step starts when all of them have reported.
class Chain : public Tracked, public std::enable_shared_from_this<Chain> {
 public:
  enum class State : int32_t { Pending = 0, Executing = 1, Complete = 2, Abandoned = 3 };
  using Condition = Query<bool()>;
  using OnChain = Action<Chain&>;

  Chain(std::string name, ChainPriority priority, OnChain onCommit)
      : _name(std::move(name)), _priority(priority), _onCommitChain(std::move(onCommit)) {}

  // --- building; each returns the chain itself
  Chain& ThenRunCommands(std::vector<std::shared_ptr<LinkCommand>> commands);
  // Each function reports when it is done.
  Chain& ThenRunFunctions(std::vector<Action<SingleUseCallback<>>> functions);
  Chain& ThenRunFunctions(std::vector<Action<>> functions);
  Chain& AddExecutionConditions(std::vector<Condition> conditions);  // all must hold when the chain starts
  Chain& AddStateChangedCallback(Action<Chain&, State> callback);    // also gets the previous state
  Chain& Commit();

  const std::string& Name() const { return _name; }
  ChainPriority Priority() const { return _priority; }
  bool Processed() const { return _currentState == State::Complete || _currentState == State::Abandoned; }
  // A higher priority compares as smaller.
  int CompareTo(const Chain& other) const {
    return static_cast<int32_t>(other._priority) - static_cast<int32_t>(_priority);
  }

  // --- for the flow manager
  bool Begin(SingleUseCallback<> onFinished);  // false when it has run already
  void OnUpdate();
  void Teardown();

  // --- used only by tests so far
  Chain& ThenHandleUiUri(const std::string& uri);
  // Each routine gets the callback to report with. They run on the application's runner.
  Chain& ThenRunCoroutines(std::vector<Query<Routine(SingleUseCallback<>)>> routines);
  void CancelIfPending() { _forceAbandon = true; }
  State CurrentState() const { return _currentState; }
  bool Committed() const { return _committed; }

 private:
  using Commands = std::vector<std::shared_ptr<LinkCommand>>;
  bool ConditionsAreMet() const;
  void SetState(State state);
  void OnFinishedExecutingParallelCommands();

  std::string _name;
  ChainPriority _priority;
  bool _committed = false;
  State _currentState = State::Pending;
  std::vector<Commands> _steps;  // still to run
  Commands _running;
  SingleUseCallback<> _onFinished;
  bool _alive = true;
  bool _forceAbandon = false;
  OnChain _onCommitChain;
  std::vector<Condition> _conditions;
  std::vector<Action<Chain&, State>> _stateChangedCallbacks;
};
