#include "game/missions/MissionsDailiesExplanationHub.h"

#include "engine/toolkit/Label.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/missions/MissionsUC.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/tendrils/PopupManager.h"

static const Json::Registered<MissionsDailiesExplanationHub> registered;

void MissionsDailiesExplanationHub::Describe(Type<MissionsDailiesExplanationHub>& type) {
  type.Base<PopupBehaviour>();
  JSON_FIELDS(MissionsDailiesExplanationHub, descLabel, closeButtonLabel, dailyTimeLeftLabel);
}

void MissionsDailiesExplanationHub::Show(PopupImportance importance, const std::string& uiGroupIdentifier,
                                         Action<> onCloseCB) {
  App().GetUIManager().GetPopupManager().QueuePopup(UIKey, nullptr, uiLayer, importance, std::move(onCloseCB),
                                                    false, uiGroupIdentifier);
}

void MissionsDailiesExplanationHub::Setup(const PopupData& data, bool permanent) {
  PopupBehaviour::Setup(data, permanent);
  descLabel->SetText(T("tf_missions_dailies_explanation"));
  closeButtonLabel->SetText(T("tf_continue"));
  ShowTimeLeft();
  _heard.On(App().GetEventManager(), MissionsUC::DailyMissionTimerEventName,
            {this, &MissionsDailiesExplanationHub::ShowTimeLeft});
}

void MissionsDailiesExplanationHub::ShowTimeLeft() {
  dailyTimeLeftLabel->SetText(App().GetMissionsController().DailyTimeLeftText());
}
