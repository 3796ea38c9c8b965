#pragma once

#include "engine/base/Action.h"
#include "game/cellar/Parameter.h"
#include "json/Type.h"

class BaseApp;
class OstrelApp;

// What the application is doing: showing the hub, fighting, waiting. It lives in a scene, or in any.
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
  // Serves every state. A static Json::Registered<XState> in the state's .cpp lets ManagerOrder.h name it.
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

// A change of scene that is on its way, and the state that begins when it has arrived.
struct TransitionInfo {
  std::string NextSceneID;  // "" loads none
  Ref<IGameState> NextState;
  int32_t NextUIScreenLayer = 0;
  std::string NextUIScreenID;  // shown once the scene has been loaded
  std::any NextUIScreenParam;
  Action<> OnTransitionComplete;
};

// Switches between the game states. A state of the scene that is showing begins at once; one of another scene
// begins when the application has carried out the transition. No state is current meanwhile.
class GameStateManager : public Tracked {
 public:
  void Setup(BaseApp& app, const std::vector<Ref<IGameState>>& states);
  void Teardown();
  void OnUpdate();
  void OnLateUpdate();

  // Until the teardown.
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
  bool _first = true;  // the boot, still running, carries out the first transition
};
