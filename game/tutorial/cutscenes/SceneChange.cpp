#include "game/tutorial/cutscenes/SceneChange.h"

#include "engine/objects/References.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/tutorial/cutscenes/CutsceneManager.h"
#include "game/tutorial/cutscenes/CutsceneUIController.h"

static const Json::Registered<SceneChange> registered;

void SceneChange::Describe(Type<SceneChange>& type) {
  type.Base<Component>();
  JSON_FIELDS(SceneChange, scene, before, after);
}

void SceneChange::OnSwitchedOn() {
  if (const Ref<OstrelApp> app = OstrelApp::Instance())
    _heard.On(app->GetEventManager(), CutsceneUIController::EVENT_CUTSCENE_STARTED,
              {this, &SceneChange::Follow});
}

void SceneChange::Follow() {
  const auto* playing = App().GetCutsceneManager().CurrentCutscene();
  if (!playing || playing->name != scene) return;
  for (const Ref<Object>& part : before) part->SetActive(false);
  for (const Ref<Object>& part : after) part->SetActive(true);
}
