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
  App().GetEventManager().AddListener(this, OutpostManager::BattleReplayLoadedEventName);
  if (_battle->IsReplay) return LoggingManager::LogError("Replay is no longer supported");
  App().GetProfile().OutpostManager().LoadBattleReplay(_battle->BattleReplayDataID);
}

bool TurnBasedCombatReplayState::HandleEvent(const IEvent& event) {
  if (const std::string* replay = event.Read(OutpostManager::BattleReplayLoadedEventName)) {
    GameStateManager& states = App().GetGameStateManager();
    states.GetState<TurnBasedCombatState>(TurnBasedCombatState::StateKey)->SetBattleReplayData(*replay);
    states.SwitchToState(TurnBasedCombatCameraIntroState::StateKey, _battle);
  }
  return false;
}

void TurnBasedCombatReplayState::OnStateExited() {
  App().GetEventManager().DetachListener(this, OutpostManager::BattleReplayLoadedEventName);
  _battle = nullptr;
}
