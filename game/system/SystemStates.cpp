#include "game/system/SystemStates.h"

#include "engine/objects/Scene.h"
#include "game/cellar/Files.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/GlobalConfigManager.h"

static const Json::Registered<EmptyState> registeredEmpty;
static const Json::Registered<StallState> registeredStall;
static const Json::Registered<RestartState> registeredRestart;

std::string EmptyState::SceneID() const {
  return App().GetGlobalConfig().levelLoadScene;
}

void EmptyState::OnStateEntered(const std::any&) {
  Scene::Load(SceneID());
}

void StallState::OnStateEntered(const std::any&) {
  App().PopToStalledPhase();
}

void RestartState::OnStateEntered(const std::any&) {
  Scene::Load(Files::deviceLoadingScene);
}
