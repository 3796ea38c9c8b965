#include "game/tutorial/cutscenes/SceneChange.h"

#include "engine/objects/References.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/tutorial/cutscenes/CutsceneManager.h"
#include "game/tutorial/cutscenes/CutsceneUIController.h"

static const Json::Registered<SceneChange> registered;

void SceneChange::Describe(Type<SceneChange>& type) {
  type.Base<Component>();
  JSON_FIELDS(SceneChange, scene, line, before, after);
}

void SceneChange::OnSwitchedOn() {
  const Ref<OstrelApp> app = OstrelApp::Instance();
  if (!app) return;
  const auto begin = [this] {
    const auto* playing = App().GetCutsceneManager().CurrentCutscene();
    _isAwaited = playing && playing->name == scene;
    if (line.empty()) Change();
  };
  const auto hear = [this](const ShowNextLineEventData& said) {
    if (said.localizedText == T(line)) Change();
  };
  EventManager& events = app->GetEventManager();
  _heard.On(events, CutsceneUIController::EVENT_CUTSCENE_STARTED, {this, begin});
  _heard.On(events, CutsceneManager::ShowNextLineEventName, {this, hear});
  _heard.On(events, CutsceneManager::DismissCutsceneEventName, {this, &SceneChange::Change});
}

void SceneChange::Change() {
  if (!std::exchange(_isAwaited, false)) return;
  for (const Ref<Object>& part : before) part->SetActive(false);
  for (const Ref<Object>& part : after) part->SetActive(true);
}
