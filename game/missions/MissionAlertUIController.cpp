#include "game/missions/MissionAlertUIController.h"

#include "engine/toolkit/Label.h"
#include "engine/toolkit/Tweens.h"
#include "game/common/App.h"
#include "game/common/HelpersTexts.h"
#include "game/common/OstrelApp.h"
#include "game/data/records/ProtoDBManager.h"
#include "game/missions/MissionsUC.h"
#include "game/profile/Profile.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/tendrils/PopupManager.h"

namespace {

const Json::Registered<MissionAlertUIController> registered;

using enum MissionManager::MissionAlertStatus;

}  // namespace

bool MissionAlertUIController::IsShowingAlerts = false;

void MissionAlertUIController::Describe(Type<MissionAlertUIController>& type) {
  type.Base<PopupBehaviour>();
  JSON_FIELDS(MissionAlertUIController, autoDismissTime, tweenTime, tweenInOrigin, containerObject,
              titleLabel, missionNameLabel, missionLabel);
  type.Operation("OnClick", &MissionAlertUIController::OnClick);
  type.Operation("OnConfirm", &MissionAlertUIController::OnConfirm);
}

void MissionAlertUIController::Show(const Alerts& alerts, Action<> onClosed) {
  if (IsShowingAlerts) return;
  const auto data = BuildMissionAlertDataFromAlerts(alerts);
  if (data->title.empty()) return;
  App().GetUIManager().GetPopupManager().QueuePopup(UIKey, data, UILayerEnums::DefaultScreenOverlayLayer,
                                                    PopupImportance::Unimportant, std::move(onClosed));
}

// Reports the most urgent news: missions that are about to expire, then new ones, then finished ones.
std::shared_ptr<MissionAlertData> MissionAlertUIController::BuildMissionAlertDataFromAlerts(
    const Alerts& alerts) {
  const auto data = std::make_shared<MissionAlertData>();
  int32_t count = 0;
  bool activated = false, collectable = false;
  std::optional<int64_t> shortest;
  for (const auto& [id, code] : alerts) {
    if (const auto design = App().GetProtoDB().GetPrototype<MissionPrototype>(id)) {
      data->missionName = T(design->Name);
      data->missionCategory = design->Category;
    }
    const MissionManager::Mission held = App().GetProfile().MissionManager().GetMissionByProtoID(id);
    if (code == FailureWarning && !held) continue;  // its time left is unknown
    if (code == FailureWarning) {
      const int64_t left = held->GetSecondsRemaining(App().GetProtoDB());
      shortest = std::min(left, shortest.value_or(left));
    }
    activated |= code == Activated;
    collectable |= code == Collectable;
    count += code == Activated || code == Collectable || code == FailureWarning;
  }

  const std::string number = std::to_string(count);
  if (shortest) {
    data->title = T("tf_missions_alert_expiring",
                    {{"0", Helpers::PrettyPrintTimeString(*shortest, true, false, true, false)}});
  } else if (activated && collectable) {
    data->title = T("tf_missions_alert_mixed", {{"0", number}});
    data->missionName.clear();
  } else if (count < 2) {
    data->title = T(activated ? "tf_missions_alert_new" : "tf_missions_alert_complete");
  } else {
    data->title = T(activated ? "tf_missions_alert_new_multiple" : "tf_missions_alert_complete_multiple",
                    {{"0", number}});
    data->missionName.clear();
  }
  return data;
}

void MissionAlertUIController::Setup(const PopupData& data, bool permanent) {
  PopupBehaviour::Setup(data, permanent);
  const auto alert = Expect<MissionAlertData>(data);
  if (!alert) return;
  titleLabel->SetText(alert->title);
  missionNameLabel->SetText(alert->missionName);
  if (missionLabel) missionLabel->SetText(T("tf_missionsButton"));
}

void MissionAlertUIController::OnEnter(int32_t direction, const std::any& param) {
  PopupBehaviour::OnEnter(direction, param);
  IsShowingAlerts = true;
  containerObject->Owner().SetLocalPosition(tweenInOrigin);
  Start(Live());
}

void MissionAlertUIController::OnExit(int32_t direction) {
  PopupBehaviour::OnExit(direction);
  IsShowingAlerts = false;
}

Routine MissionAlertUIController::Live() {
  co_await NextFrame();
  TweenPosition::Begin(containerObject->Owner(), tweenTime, Vec3(0)).method = TweenMethod::CubicOut;
  co_await Seconds(autoDismissTime);
  OnClick();
}

void MissionAlertUIController::OnClick() {
  if (std::exchange(_isFading, true)) return;
  TweenAlpha::Begin(containerObject->Owner(), tweenTime, 0)
      .onFinished.Set({this, &MissionAlertUIController::Close});
}

void MissionAlertUIController::OnConfirm() {
  Close();
  App().GetEventManager().QueueEvent(MissionsUC::ShowMissionsEventName, "");
}
