#include "game/ui/framework/flow/Chain.h"

#include "engine/base/Log.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/ui/framework/UIManager.h"

namespace {

class FuncLinkCommand final : public LinkCommand {
 public:
  explicit FuncLinkCommand(Action<SingleUseCallback<>> function) : _function(std::move(function)) {}

 private:
  void OnSelectiveExecute(SingleUseCallback<> onComplete) override { _function(onComplete); }
  bool OwnerIsGone() const override { return _function.FellSilent(); }

  Action<SingleUseCallback<>> _function;
};

class CoroutineLinkCommand final : public LinkCommand {
 public:
  explicit CoroutineLinkCommand(Query<Routine(SingleUseCallback<>)> routine) : _routine(std::move(routine)) {}

 private:
  void OnSelectiveExecute(SingleUseCallback<> onComplete) override {
    if (_routine) _running = App().CoroutineRunner().Start(_routine(onComplete));
  }
  bool OwnerIsGone() const override { return _routine.FellSilent(); }
  void OnTeardown() override { _running.Stop(); }

  Query<Routine(SingleUseCallback<>)> _routine;
  RoutineHandle _running;
};

}  // namespace

void LinkCommand::Execute(SingleUseCallback<> onComplete) {
  _onCompleteCallbacks.push_back(std::move(onComplete));
  if (std::exchange(_executing, true)) return;
  const SingleUseCallback<> end = _end = Action<>(this, &LinkCommand::OnExecutionComplete);
  auto report = std::make_shared<SingleUseCallback<>>(end);
  _report = report;
  const Ref<LinkCommand> self = this;
  try {
    OnSelectiveExecute([report = std::move(report)] { report->Invoke(); });
  } catch (...) {
    Log::CurrentException("a step of a chain");
    end.Invoke();
  }
  if (self) OnUpdate();
}

void LinkCommand::OnUpdate() {
  if (!_executing || !(OwnerIsGone() || _report.expired())) return;
  OnTeardown();
  _end.Invoke();
}

void LinkCommand::OnExecutionComplete() {
  _executing = false;
  // The chain may release this command during the callbacks.
  const std::vector<SingleUseCallback<>> callbacks = std::exchange(_onCompleteCallbacks, {});
  for (const SingleUseCallback<>& callback : callbacks) callback.Invoke();
}

void LinkCommand::Teardown() {
  _onCompleteCallbacks.clear();
  OnTeardown();
  _executing = false;
}

// --- building

Chain& Chain::ThenRunCommands(std::vector<std::shared_ptr<LinkCommand>> commands) {
  _steps.push_back(std::move(commands));
  return *this;
}

Chain& Chain::ThenHandleUiUri(const std::string& uri) {
  const Action<SingleUseCallback<>> handle([uri](SingleUseCallback<> onComplete) {
    App().GetUIManager().HandleUiUrl(uri, std::move(onComplete));
  });
  return ThenRunFunctions(std::vector{handle});
}

Chain& Chain::ThenRunFunctions(std::vector<Action<SingleUseCallback<>>> functions) {
  Commands commands;
  for (Action<SingleUseCallback<>>& function : functions) {
    commands.push_back(std::make_shared<FuncLinkCommand>(std::move(function)));
  }
  return ThenRunCommands(std::move(commands));
}

Chain& Chain::ThenRunFunctions(std::vector<Action<>> functions) {
  Commands commands;
  for (Action<>& function : functions) {
    const Action<SingleUseCallback<>> reporting(
        [function = std::move(function)](SingleUseCallback<> onComplete) {
          function();
          onComplete.Invoke();
        });
    commands.push_back(std::make_shared<FuncLinkCommand>(reporting));
  }
  return ThenRunCommands(std::move(commands));
}

Chain& Chain::ThenRunCoroutines(std::vector<Query<Routine(SingleUseCallback<>)>> routines) {
  Commands commands;
  for (auto& routine : routines)
    commands.push_back(std::make_shared<CoroutineLinkCommand>(std::move(routine)));
  return ThenRunCommands(std::move(commands));
}

Chain& Chain::AddExecutionConditions(std::vector<Condition> conditions) {
  std::ranges::move(conditions, std::back_inserter(_conditions));
  return *this;
}

Chain& Chain::AddStateChangedCallback(Action<Chain&, State> callback) {
  _stateChangedCallbacks.push_back(std::move(callback));
  return *this;
}

Chain& Chain::Commit() {
  const std::shared_ptr<Chain> held = shared_from_this();
  if (!std::exchange(_committed, true)) std::exchange(_onCommitChain, nullptr)(*this);
  return *this;
}

// --- running

void Chain::SetState(State state) {
  const State before = std::exchange(_currentState, state);
  if (before == state) return;
  for (size_t i = 0; i < _stateChangedCallbacks.size(); ++i) {
    const Action<Chain&, State> callback = _stateChangedCallbacks[i];
    Guarded([&] { callback(*this, before); }, [&] { return "a listener of the chain " + _name; });
  }
}

bool Chain::ConditionsAreMet() const {
  bool met = false;
  Guarded([&] { met = std::ranges::all_of(_conditions, [](const Condition& holds) { return holds(); }); },
          [&] { return "a condition of the chain " + _name; });
  return met;
}

bool Chain::Begin(SingleUseCallback<> onFinished) {
  if (_currentState != State::Pending) return false;
  const bool allowed = !_forceAbandon && ConditionsAreMet();
  if (allowed && !_steps.empty()) {
    _onFinished = std::move(onFinished);
    SetState(State::Executing);
    return true;
  }
  SetState(allowed ? State::Complete : State::Abandoned);
  onFinished.Invoke();
  return true;
}

void Chain::OnUpdate() {
  const std::shared_ptr<Chain> held = shared_from_this();
  for (const std::shared_ptr<LinkCommand>& command : Commands(_running)) command->OnUpdate();
  while (_alive && _currentState == State::Executing && !_steps.empty() && _running.empty()) {
    _running = std::move(_steps.front());
    _steps.erase(_steps.begin());
    if (_running.empty()) {
      OnFinishedExecutingParallelCommands();
      continue;
    }
    const Commands commands = _running;
    const std::weak_ptr<Chain> self = held;
    const SingleUseCallbackGroup reports(static_cast<int32_t>(commands.size()), [self] {
      if (const std::shared_ptr<Chain> chain = self.lock()) chain->OnFinishedExecutingParallelCommands();
    });
    for (size_t i = 0; i < commands.size(); ++i) commands[i]->Execute(reports.Item(static_cast<int32_t>(i)));
  }
}

void Chain::OnFinishedExecutingParallelCommands() {
  _running.clear();
  if (!_alive) return;
  if (!_steps.empty()) return OnUpdate();
  SetState(State::Complete);
  _onFinished.Invoke();
}

void Chain::Teardown() {
  _alive = false;
  const std::vector<Commands> waiting = std::exchange(_steps, {});
  const Commands running = std::exchange(_running, {});
  _onCommitChain = nullptr;
  _onFinished = {};
  _conditions.clear();
  _stateChangedCallbacks.clear();
  for (const Commands& commands : waiting) {
    for (const std::shared_ptr<LinkCommand>& command : commands) command->Teardown();
  }
  for (const std::shared_ptr<LinkCommand>& command : running) command->Teardown();
}
