#include "game/battle/TurnBasedCombatReplayState.h"

#include "game/battle/OutpostManager.h"
#include "game/battle/TurnBasedCombatCameraIntroState.h"
#include "game/battle/TurnBasedCombatState.h"
#include "game/cellar/LoggingManager.h"
#include "game/combat/sim/BattleInstance.h"
#include "game/common/OstrelApp.h"
#include "game/profile/Profile.h"

static const Json::Registered<TurnBasedCombatReplayState> registered;

void TurnBasedCombatReplayState::OnStateEntered(const std::any& param) {
  _battle = Parameter::Require<std::shared_ptr<BattleInstance>>(param);
  _heard.On(App().GetEventManager(), OutpostManager::BattleReplayLoadedEventName,
            {this, &TurnBasedCombatReplayState::OnReplayLoaded});
  if (_battle->IsReplay) return LoggingManager::LogError("Replay is no longer supported");
  App().GetProfile().OutpostManager().LoadBattleReplay(_battle->BattleReplayDataID);
}

void TurnBasedCombatReplayState::OnReplayLoaded(const std::string& replay) const {
  GameStateManager& states = App().GetGameStateManager();
  states.GetState<TurnBasedCombatState>(TurnBasedCombatState::StateKey)->SetBattleReplayData(replay);
  states.SwitchToState(TurnBasedCombatCameraIntroState::StateKey, _battle);
}

void TurnBasedCombatReplayState::OnStateExited() {
  _heard.End();
  _battle = nullptr;
}
