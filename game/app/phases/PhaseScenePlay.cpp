#include "game/app/phases/PhaseScenePlay.h"

#include "engine/drawing/ParticleSystem.h"
#include "engine/objects/World.h"
#include "game/app/phases/PhasePreloadManagerLoad.h"
#include "game/assets/quality/QualitySettingsManager.h"
#include "game/combat/view/BattleManager.h"
#include "game/common/HelpersScreen.h"
#include "game/common/OstrelApp.h"
#include "game/ui/framework/popups/FadeToColorController.h"

static const Json::Registered<PhaseScenePlay> registered;

void PhaseScenePlay::Setup(BaseApp& hostApp) {
  Helpers::QuoncesSetFirstRun();
  hostApp.GetEventManager().QueueEvent(OstrelApp::phaseStatusUpdateName, "");
  static_cast<OstrelApp&>(hostApp).FinishSceneLoad();
}

Phase::PhaseResponse PhaseScenePlay::Update(BaseApp& hostApp) {
  switch (_frames++) {
    case 0:
      Uncover(static_cast<OstrelApp&>(hostApp));
      break;
    case 1:
      ClampParticles(hostApp);
      break;
    case 2:
      hostApp.GetEventManager().QueueEvent(ScenePlayEventName);
      hostApp.GetEventManager().QueueEvent(PhasePreloadManagerLoad::StartPreloadingEventName);
      break;
    default:
      _frames = 3;
  }
  return PhaseResponse::Normal;
}

void PhaseScenePlay::Uncover(OstrelApp& app) const {
  const Ref<FadeToColorController> cover = app.GetSceneCover();
  if (cover && cover->IsFadedOut()) {
    cover->FadeIn(Color{0, 0, 0, 1}, FadeToColorController::STANDARD_FADE_DURATION, {});
  }
  app.SetHasGottenThroughLoad(true);
}

void PhaseScenePlay::ClampParticles(BaseApp& app) const {
  const std::optional<int32_t> most = app.GetQualitySettingsManager().GetExtra("MaxEnvParticles");
  if (!most) return;
  for (const Ref<ParticleSystem>& particles : World::FindAll<ParticleSystem>()) particles->maximum = *most;
}

void PhaseScenePlay::Teardown(BaseApp& hostApp) {
  static_cast<OstrelApp&>(hostApp).GetBattleManager().TeardownBattle();
  hostApp.GetEventManager().QueueEvent(SceneStopEventName);
}
