#include "game/app/SystemStates.h"

#include "engine/objects/Scene.h"
#include "game/app/OstrelApp.h"
#include "game/common/Files.h"
#include "game/data/config/GlobalConfigManager.h"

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
