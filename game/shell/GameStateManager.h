#pragma once

#include "engine/base/Action.h"
#include "game/cellar/Parameter.h"
#include "json/Type.h"

class BaseApp;
class OstrelApp;

// What the application is doing: showing the hub, fighting, waiting. A state belongs to one scene, or to any.
class IGameState {
 public:
  virtual ~IGameState() = default;
  virtual std::string Name() const = 0;
  virtual std::string SceneID() const = 0;  // "" means any scene
  virtual void OnStateEntered(const std::any& param) = 0;
  virtual void OnStateExited() = 0;
  virtual void OnUpdate() = 0;
  virtual void OnLateUpdate() = 0;
};

// The base of every game state. Each one keeps its name in a static StateKey.
class OstrelGameState : public Tracked, public IGameState {
 public:
  // Works for all states. For ManagerOrder.h, a state needs a static Json::Registered<XState> in its .cpp.
  template <class T>
  static void Describe(Type<T>& type) {
    if constexpr (!std::is_same_v<T, OstrelGameState>) type.template Base<OstrelGameState>();
  }

  std::string SceneID() const override { return _sceneID; }
  virtual void SetSceneID(std::string id) { _sceneID = std::move(id); }
  void OnUpdate() override {}
  void OnLateUpdate() override {}

  void Setup(OstrelApp& app) { _app = &app; }
  void Teardown() { _app = nullptr; }
  OstrelApp& App() const { return *_app; }

 private:
  std::string _sceneID;
  OstrelApp* _app = nullptr;
};

// A change of scene, and the state that begins once the new scene is loaded.
struct TransitionInfo {
  std::string NextSceneID;  // "" loads none
  Ref<IGameState> NextState;
  int32_t NextUIScreenLayer = 0;
  std::string NextUIScreenID;  // shown once the scene has been loaded
  std::any NextUIScreenParam;
  Action<> OnTransitionComplete;
};

// Switches between the game states. A state of the current scene begins at once. For a state of another
// scene, the application changes the scene first; until then, no state is current.
class GameStateManager : public Tracked {
 public:
  void Setup(BaseApp& app, const std::vector<Ref<IGameState>>& states);
  void Teardown();
  void OnUpdate();
  void OnLateUpdate();

  // Owns the state until the teardown.
  void Keep(std::unique_ptr<OstrelGameState> state) { _kept.push_back(std::move(state)); }
  void RegisterGameState(const Ref<IGameState>& state);  // throws when the name is taken
  Ref<IGameState> GetState(const std::string& name) const;
  template <class T>
  Ref<T> GetState(const std::string& name) const {
    return As<T>(GetState(name));
  }
  Ref<IGameState> GetCurrentState() const { return _currentState; }
  void SwitchToState(const std::string& name, std::any param = {}, bool forceTransition = false);

 private:
  void Enter(const Ref<IGameState>& state, const std::any& param);

  std::map<std::string, Ref<IGameState>> _states;
  std::vector<std::unique_ptr<OstrelGameState>> _kept;
  Ref<IGameState> _currentState;
  BaseApp* _app = nullptr;
  bool _first = true;  // the boot is still running, and carries out the first transition
};
