#include "game/tutorial/cutscenes/AwayInScenes.h"

#include "engine/toolkit/Tweens.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/tutorial/cutscenes/CutsceneManager.h"
#include "game/tutorial/cutscenes/CutsceneUIController.h"

static const Json::Registered<AwayInScenes> registered;

void AwayInScenes::OnSwitchedOn() {
  const Ref<OstrelApp> app = OstrelApp::Instance();
  if (!app) return;
  const auto follow = [this] {
    const bool isAway = App().GetCutsceneManager().CurrentCutscene() != nullptr;
    TweenAlpha::Begin(Owner(), CutsceneUIController::CharacterAnimationDuration, isAway ? 0 : 1);
  };
  _heard.On(app->GetEventManager(), CutsceneUIController::EVENT_CUTSCENE_STARTED, {this, follow});
  _heard.On(app->GetEventManager(), CutsceneUIController::EVENT_CUTSCENE_ENDED, {this, follow});
  if (app->GetCutsceneManager().CurrentCutscene()) follow();
}
