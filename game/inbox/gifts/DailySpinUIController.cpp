#include "game/inbox/gifts/DailySpinUIController.h"

#include "engine/objects/World.h"
#include "game/analytics/TrackingManager.h"
#include "game/cellar/LoggingManager.h"
#include "game/cellar/ServerTime.h"
#include "game/common/App.h"
#include "game/common/Managed.h"
#include "game/hub/SkyholmState.h"
#include "game/inbox/gifts/DailySpinUIHub.h"
#include "game/profile/Profile.h"
#include "game/profile/SkyholmInfo.h"
#include "game/ui/framework/popups/HelpersPopups.h"
#include "game/ui/kit/rewards/RewardsPopupHub.h"
#include "json/Converter.h"

static const Managed<DailySpinUIController> managed({.setUp = &DailySpinUIController::Setup});

DailySpinUIController& OstrelApp::GetDailySpinUIController() const {
  return managed.Of(*this);
}

void DailySpinUIController::Setup(OstrelApp& app) {
  _spinCost.reset();
  _spinInfoRequestInFlight = _isSpinning = false;
  _newDay.Cancel();
  _heard.End();
  _heard.On(app.GetEventManager(), SkyholmInfo::Received,
            {this, [this](const SkyholmInfo& info) { SaveSpinInfo(info.reply["dailySpin"]); }});
}

// The wheel is only visible at home, and coming home loads this data anyway.
void DailySpinUIController::OnNewDay() {
  if (SkyholmState::Current()) RefreshSpinData();
}

void DailySpinUIController::RefreshSpinData() {
  if (std::exchange(_spinInfoRequestInFlight, true)) return;
  const auto failed = [this](const std::string&) {
    _spinInfoRequestInFlight = false;
    if (GetTimeTillRefresh() <= 0) _newDay.At(_nextRolloverTime, {this, &DailySpinUIController::OnNewDay});
  };
  App().GetProfile().GetDailySpinInfo({this, &DailySpinUIController::SaveSpinInfo}, {this, failed});
}

void DailySpinUIController::SaveSpinInfo(const Json::Value& info) {
  _sectorRewards = Json::Converter::AsObjectList<Reward>(info["rewards"], &Reward::FromJson);
  _spinCost.emplace();
  _spinCost->Init(info["cost"]);
  _nextRolloverTime = info["nextRollover"].AsLong();
  _newDay.At(_nextRolloverTime, {this, &DailySpinUIController::OnNewDay});
  _spinInfoRequestInFlight = false;
  App().GetEventManager().TriggerEvent(DailySpinControllerInfoLoaded);
}

int64_t DailySpinUIController::GetTimeTillRefresh() const {
  return _nextRolloverTime - ServerTime::Now;
}

std::vector<Currency> DailySpinUIController::GetCost() const {
  return _spinCost ? _spinCost->AsList() : std::vector<Currency>();
}

void DailySpinUIController::CollectSpinReward() {
  if (!_spinCost || std::exchange(_isSpinning, true)) return;
  TrackingManager::Current().TrackDailySpin(GetCost());
  App().GetProfile().GetDailySpinRewards(*_spinCost, {this, &DailySpinUIController::SaveSpinCollect},
                                         {this, &DailySpinUIController::SpinCollectFailed});
}

void DailySpinUIController::SaveSpinCollect(const Json::Value& result) {
  _isSpinning = false;
  _collectedReward = Reward::FromJson(result["reward"]);
  _collectedSector = result["sector"].AsInt();
  RefreshSpinData();
  App().GetEventManager().TriggerEvent(DailySpinCollectSuccess);
  if (!World::FindFirst<DailySpinUIHub>()) ShowPrizeElsewhere();
}

void DailySpinUIController::ShowPrizeElsewhere() const {
  RewardsPopupHub::ShowFromRewards({_collectedReward}, RewardsFlowType::Store, "tf_store_purchase_success",
                                   "room_spin_name");
}

void DailySpinUIController::SpinCollectFailed(const std::string& error) {
  _isSpinning = false;
  Helpers::QueueBasicPopup(T("tf_purchase_failed"), T("dailyspin_failed"));
  LoggingManager::LogWarning("The wheel did not turn: " + error);
  RefreshSpinData();  // the price may have changed
  App().GetEventManager().TriggerEvent(DailySpinCollectFailed);
}
