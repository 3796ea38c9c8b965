#include "game/app/SystemStates.h"

#include "engine/objects/Scene.h"
#include "game/app/OstrelApp.h"
#include "game/common/Files.h"

std::string EmptyState::SceneID() const {
  return "";  // later: GlobalConfigManager's levelLoadScene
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
