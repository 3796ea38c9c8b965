#include "game/battle/hud/BattlePauseHub.h"

#include "game/cellar/BattleWords.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/tendrils/PopupManager.h"

static const Json::Registered<BattlePauseHub> registered;

void BattlePauseHub::Describe(Type<BattlePauseHub>& type) {
  type.Base<PopupBehaviour>();
  type.Operation("OnRecall", &BattlePauseHub::OnRecall);
}

std::string BattlePauseHub::Show(Action<> onClosed) {
  return App().GetPopupManager().QueuePopup(UIKey, nullptr, UILayerEnums::ConfirmationLayer,
                                            PopupImportance::Unimportant, std::move(onClosed));
}

void BattlePauseHub::OnRecall() {
  App().GetEventManager().TriggerEvent(BattleWords::TriggerRecallEvent, BattleWords::AttackerFactionID);
  Close();
}
