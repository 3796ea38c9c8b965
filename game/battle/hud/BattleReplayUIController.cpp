#include "game/battle/hud/BattleReplayUIController.h"

#include "game/battle/results/WaysOut.h"

static const Json::Registered<BattleReplayUIController> registered;

void BattleReplayUIController::Describe(Type<BattleReplayUIController>& type) {
  type.Base<UIElement>();
  type.Operation("OnExitReplayClicked", &BattleReplayUIController::OnExitReplayClicked);
}

void BattleReplayUIController::OnExitReplayClicked() {
  WaysOut::ToHub();
}
