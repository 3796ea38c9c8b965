#include "game/battle/TurnBasedCombatReadyState.h"

#include "game/battle/OutpostManager.h"
#include "game/battle/TurnBasedCombatCameraIntroState.h"
#include "game/battle/TurnBasedCombatState.h"
#include "game/cellar/LoggingManager.h"
#include "game/cellar/OptionsManager.h"
#include "game/combat/sim/BattleInstance.h"
#include "game/combat/sim/BattleModel.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/data/records/ArenaPrototype.h"
#include "game/profile/Profile.h"
#include "game/system/loading/LoadingScreenUC.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/popups/FadeToColorController.h"
#include "game/ui/framework/tendrils/TendrilManager.h"

static const Json::Registered<TurnBasedCombatReadyState> registered;

void TurnBasedCombatReadyState::Begin(OstrelApp& app, std::shared_ptr<BattleInstance> battle) {
  const auto ready = app.GetGameStateManager().GetState<TurnBasedCombatReadyState>(StateKey);
  ready->OnStartBattleServerCallResponse();
  ready->InitializeState(std::move(battle));
  // A transition without a scene would never end.
  app.SwitchToState(StateKey, {}, !ready->SceneID().empty());
}

void TurnBasedCombatReadyState::InitializeState(std::shared_ptr<BattleInstance> battle) {
  _battle = std::move(battle);
  SetSceneID("");
  if (!_battle || BattleModel::IsBattleHeadless()) return;

  // With a speed of 0, the battle would never end.
  OptionsManager& options = App().GetOptionsManager();
  if (std::abs(options.GetFloat(OptionsManager::AnimationSpeedKey, 1)) < 1e-6f)
    options.SetFloat(OptionsManager::AnimationSpeedKey, 1);
  SetSceneID(SceneOf(*_battle));
}

std::string TurnBasedCombatReadyState::SceneOf(const BattleInstance& battle) const {
  const std::string& chosen = App().GetGlobalConfig().arenaDebugOverrideScene;
  if (!chosen.empty() && chosen != NoneOverrideArena) return chosen;
  const auto arena = ArenaPrototype::OfBattle(App().GetProtoDB(), battle.ScriptedBattle);
  if (!arena) throw std::invalid_argument("Battle \"" + battle.ScriptedBattle + "\" has no arena");
  return arena->SceneAsset;
}

void TurnBasedCombatReadyState::OnStateEntered(const std::any&) {
  UIManager& ui = App().GetUIManager();
  if (BattleModel::IsBattleHeadless()) {
    // There was no loading screen to suspend the hub's screens, and only suspended ones are restored later.
    ui.GetTendrilManager().PushTendrilCollection(StateKey);
  } else {
    App().GetFadeToColor()->FadeOut(Color{0, 0, 0, 1}, -1, {});
  }
  ui.DismissAllFromLayer(UILayerEnums::ZozErevTopBarLayer);
  ui.DismissAllFromLayer(UILayerEnums::DefaultScreenLayer);
}

void TurnBasedCombatReadyState::OnUpdate() {
  const bool isHeadless = BattleModel::IsBattleHeadless();
  if (!std::exchange(_serverResponded, false) && !isHeadless) return;
  if (!_battle) LoggingManager::LogWarning("TurnBasedCombatReadyState: SwitchToCombatState - battle is null");
  App()
      .GetGameStateManager()
      .GetState<TurnBasedCombatState>(TurnBasedCombatState::StateKey)
      ->SetBattleReplayData({});
  App().SwitchToState(isHeadless ? TurnBasedCombatState::StateKey : TurnBasedCombatCameraIntroState::StateKey,
                      _battle);
}

std::string LoadingScreenUC::CategoryOfNextScene() const {
  const OutpostManager::Battle& battle = _app->GetProfile().OutpostManager().CurrentBattleInstance;
  const auto next = As<TurnBasedCombatReadyState>(_app->GetNextTransition().value().NextState);
  if (!battle || !next) return "Skyholm";
  return battle->IsPVP ? "PvP" : "PvE";
}
