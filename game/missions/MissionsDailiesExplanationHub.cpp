#include "game/missions/MissionsDailiesExplanationHub.h"

#include "engine/toolkit/Label.h"
#include "game/cellar/LocalizationManager.h"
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
  OstrelApp::Instance()->GetUIManager().GetPopupManager().QueuePopup(
      UIKey, nullptr, uiLayer, importance, std::move(onCloseCB), false, uiGroupIdentifier);
}

void MissionsDailiesExplanationHub::Setup(const PopupData& data, bool permanent) {
  PopupBehaviour::Setup(data, permanent);
  OstrelApp& app = *OstrelApp::Instance();
  const LocalizationManager& texts = app.GetLocalizationManager();
  descLabel->SetText(texts.T("tf_missions_dailies_explanation"));
  closeButtonLabel->SetText(texts.T("tf_continue"));
  dailyTimeLeftLabel->SetText(app.GetMissionsController().DailyTimeLeftText());
  app.GetEventManager().AddListener(this, MissionsUC::DailyMissionTimerEventName);
}

void MissionsDailiesExplanationHub::Teardown() {
  if (const Ref<OstrelApp> app = OstrelApp::Instance())
    app->GetEventManager().DetachListener(this, MissionsUC::DailyMissionTimerEventName);
}

bool MissionsDailiesExplanationHub::HandleEvent(const IEvent&) {
  dailyTimeLeftLabel->SetText(OstrelApp::Instance()->GetMissionsController().DailyTimeLeftText());
  return false;
}
