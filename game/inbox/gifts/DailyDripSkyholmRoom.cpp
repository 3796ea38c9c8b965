#include "game/inbox/gifts/DailyDripSkyholmRoom.h"

#include "engine/device/Culture.h"
#include "engine/objects/References.h"
#include "engine/objects/World.h"
#include "game/analytics/TrackingManager.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/inbox/gifts/DailyDripPopupUI.h"
#include "game/inbox/gifts/DailyDripUIController.h"
#include "game/profile/Profile.h"
#include "game/ui/framework/UISoundManager.h"
#include "game/ui/kit/floating/FloatersUIController.h"
#include "game/ui/kit/widgets/UIButton.h"

static const Json::Registered<DailyDripSkyholmRoom> registered;

void DailyDripSkyholmRoom::Describe(Type<DailyDripSkyholmRoom>& type) {
  type.Base<SkyholmRoom>();
  JSON_FIELDS(DailyDripSkyholmRoom, signNode);
}

// The sign belongs to the floaters, so that it is hidden with them while a scene plays.
void DailyDripSkyholmRoom::OnSetup() {
  _floatersUI = World::FindFirst<FloatersUIController>();
  if (!_floatersUI) return;
  const Ref<Object> sign = Layout::Show("Prefabs/UI/Inbox/Drip", &_floatersUI->Owner());
  _dailyDrip = sign->Get<DailyDripUIController>();
  sign->GetInTree<UIButton>(true)->onClick.Set({this, &DailyDripSkyholmRoom::OnClick});
  _floaterId = _floatersUI->BindFloaterToObject(
      signNode, sign, static_cast<int32_t>(FloatersUIController::FloaterType::Other), false);
}

void DailyDripSkyholmRoom::OnTeardown() {
  if (_floatersUI) _floatersUI->UnbindFloater(_floaterId);
  if (const Ref<DailyDripUIController> sign = std::exchange(_dailyDrip, nullptr))
    Object::Destroy(&sign->Owner());
}

Routine DailyDripSkyholmRoom::RoomEnterCoroutine(RoomParams) {
  co_await NextFrame();
}

void DailyDripSkyholmRoom::OnUnlocked() {
  TrackingManager::Current().TrackSkyholmRoomUnlock(roomName);
  if (_dailyDrip) _dailyDrip->CelebrateUnlock();
}

void DailyDripSkyholmRoom::DoClick() {
  DailyDripManager& drip = _app->GetProfile().DailyDripManager();
  if (drip.GetDisplayState() == DailyDripState::InCooldown) return DailyDripPopupUI::Show();
  if (std::exchange(_isCollecting, true)) return;
  if (_dailyDrip) _dailyDrip->AnswerTap();
  const auto failed = [this](const Json::Value& reason) {
    _isCollecting = false;
    if (_dailyDrip) _dailyDrip->OnRefused();
    WhenRefused::Say().Run(reason, _app->GetProfile().Services());
  };
  drip.PerformCollectDailyDrip({this, &DailyDripSkyholmRoom::OnDailyDripCollectSuccess}, {this, failed});
}

void DailyDripSkyholmRoom::OnDailyDripCollectSuccess(const Json::Value& response) {
  _isCollecting = false;
  UISoundManager::Play("DailyDrip");
  if (!_dailyDrip) return;
  const std::string count = Culture::Format(response["HeroPoints"].AsLong());
  _dailyDrip->ShowGain(T("tf_dailydrip_collect_floater", {{"count", count}}));
}
