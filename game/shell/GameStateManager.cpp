#include "game/shell/GameStateManager.h"

#include "engine/base/Bin.h"
#include "game/cellar/LoggingManager.h"
#include "game/shell/BaseApp.h"

void GameStateManager::Setup(BaseApp& app, const std::vector<Ref<IGameState>>& states) {
  _app = &app;
  _first = true;
  for (const Ref<IGameState>& state : states) RegisterGameState(state);
}

void GameStateManager::Teardown() {
  if (_currentState) _currentState->OnStateExited();
  _currentState = nullptr;
  _states.clear();
  _app = nullptr;
  for (std::unique_ptr<OstrelGameState>& state : std::exchange(_kept, {})) Bin::Add(std::move(state));
}

void GameStateManager::OnUpdate() {
  if (_currentState) _currentState->OnUpdate();
}

void GameStateManager::OnLateUpdate() {
  if (_currentState) _currentState->OnLateUpdate();
}

void GameStateManager::RegisterGameState(const Ref<IGameState>& state) {
  const std::string name = state->Name();
  if (!_states.emplace(name, state).second) {
    throw std::invalid_argument("There are two game states " + name);
  }
}

Ref<IGameState> GameStateManager::GetState(const std::string& name) const {
  const auto state = _states.find(name);
  return state == _states.end() ? nullptr : state->second;
}

void GameStateManager::SwitchToState(const std::string& name, std::any param, bool forceTransition) {
  LoggingManager::Log("Switching state to: " + name);
  const Ref<IGameState> next = GetState(name);
  if (!next) return LoggingManager::LogWarning("State not found: " + name);
  if (next == _currentState) {
    return LoggingManager::LogWarning("Trying to re-enter the current state to next: " + name);
  }
  if (_currentState) std::exchange(_currentState, nullptr)->OnStateExited();

  const std::string scene = next->SceneID();
  if (!forceTransition && (scene.empty() || scene == _app->CurrentSceneID())) return Enter(next, param);

  TransitionInfo transition{.NextSceneID = scene, .NextState = next};
  transition.OnTransitionComplete = {this, [this, next, param = std::move(param)] {
                                       if (_app && next) Enter(next, param);
                                     }};
  if (std::exchange(_first, false)) {
    _app->OverrideNextTransition(transition);
  } else {
    _app->TriggerTransition(transition);
  }
}

void GameStateManager::Enter(const Ref<IGameState>& state, const std::any& param) {
  _currentState = state;
  state->OnStateEntered(param);
}
