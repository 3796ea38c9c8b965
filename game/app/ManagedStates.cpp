// Registers the game states, and the manager that switches between them.
#include "game/common/Managed.h"
#include "game/common/ManagerOrder.h"

namespace {

void SetUp(GameStateManager& manager, OstrelApp& app) {
  std::vector<Ref<IGameState>> states;
  for (const std::string_view name : ManagerOrder::gameStates) {
    std::unique_ptr<OstrelGameState> state = Json::Create<OstrelGameState>(name);
    if (!state) throw std::runtime_error("There is no game state " + std::string(name));
    state->Setup(app);
    states.push_back(state.get());
    manager.Keep(std::move(state));
  }
  manager.Setup(app, states);
}

const Managed<GameStateManager> states({.setUp = SetUp,
                                        .update = &GameStateManager::OnUpdate,
                                        .lateUpdate = &GameStateManager::OnLateUpdate,
                                        .tearDown = &GameStateManager::Teardown});

}  // namespace

GameStateManager& OstrelApp::GetGameStateManager() const {
  return states.Of(*this);
}
