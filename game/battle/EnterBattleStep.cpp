#include "game/battle/FTUEIntroScrollLoadState.h"
#include "game/combat/sim/BattleInstance.h"
#include "game/combat/sim/BattleModel.h"
#include "game/combat/view/BattleManager.h"
#include "game/common/OstrelApp.h"
#include "game/tutorial/FTUEStep.h"

namespace {

// Starts a battle that the server does not know, after the opening of the story. The chain of steps waits
// until the battle takes over.
class EnterBattleFTUEStep final : public FTUEStep {
  void OnLoad(const Json::Value& json) override {
    _scriptedBattle = json["ScriptedBattle"].Text();
    _attackingCharacters = json["AttackingCharacters"];
    if (json.Has("TextScroll")) _textScrollId = json["TextScroll"].Text();
    _sceneName = json["SceneName"].Text();
    _logoWaitTime = json["LogoWaitTime"].AsFloat();
  }
  void OnPerformStep(OstrelApp& app, const std::any&) override {
    _app = &app;
    const auto battle = BattleInstance::CreateFakeBattleFromScriptedBattle(
        _attackingCharacters, CharacterControllerType::PlayerCharacterController,
        CharacterControllerType::AICharacterControllerV2, _scriptedBattle,
        app.GetBattleManager().BattleModel()->Design());
    const auto intro =
        app.GetGameStateManager().GetState<FTUEIntroScrollLoadState>(FTUEIntroScrollLoadState::StateKey);
    intro->InitializeState(battle, _textScrollId, _sceneName, _logoWaitTime);
    app.SwitchToState(FTUEIntroScrollLoadState::StateKey, battle->ID);
    app.GetEventManager().OnNextEvent(FTUEIntroScrollLoadState::ExitedStateEventName.name,
                                      Action<>(this, &EnterBattleFTUEStep::OnFinished), this);
  }
  void OnFinished() override {
    _app->GetEventManager().CancelAllCallbacksFor(this);
    FTUEStep::OnFinished();
  }

  std::string _scriptedBattle, _sceneName;
  std::optional<std::string> _textScrollId;
  Json::Value _attackingCharacters;
  float _logoWaitTime = 0;
  OstrelApp* _app = nullptr;
};

const FTUEStep::Kind<EnterBattleFTUEStep> kind(FTUEAction::EnterBattle);

}  // namespace
