#include "engine/device/Device.h"
#include "engine/objects/Object.h"
#include "engine/services/Engagement.h"
#include "game/analytics/SwrveGlobalCustomButtonListener.h"
#include "game/analytics/SwrveGlobalMessageListener.h"
#include "game/cellar/LocalizationManager.h"
#include "game/cellar/LoggingManager.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/net/client/NimbralNet.h"
#include "game/system/notifications/OstrelPushNotificationManager.h"

namespace {

// Since these versions of the system, notifications have their own look and their own channel.
constexpr int32_t ANDROID_OS_LOLLIPOP = 21;
constexpr int32_t ANDROID_OS_OREO = 26;

constexpr const char* eventsAddress = "https://events.ostrel.example";
constexpr const char* contentAddress = "https://content.ostrel.example";

// Starts the engagement service.
class PhaseSwrveInit final : public Phase {
 public:
  void Setup(BaseApp&) override {}
  void Teardown(BaseApp&) override {}
  PhaseResponse Update(BaseApp& hostApp) override;

 private:
  SwrveGlobalMessageListener _messageListener;
  SwrveGlobalCustomButtonListener _buttonListener;
};
const Json::Registered<PhaseSwrveInit> registered;

Phase::PhaseResponse PhaseSwrveInit::Update(BaseApp& hostApp) {
  const auto& app = static_cast<OstrelApp&>(hostApp);
  if (!app.CoroutineRunner().Owner().Active()) return PhaseResponse::Finished;
  Engagement::Settings settings;
  settings.appId = app.GetGlobalConfig().swrveAppId;
  settings.apiKey = app.GetGlobalConfig().swrveApiKey;
  settings.userId = app.GetNimbralNet().TransactionEngine().Identity().AccountId;
  settings.appStore = "google";
  settings.eventsAddress = eventsAddress;
  settings.contentAddress = contentAddress;
  settings.push = true;
  settings.pushSenderId = app.GetGlobalConfig().GCMSenderId;
  settings.pushTitle = app.GetLocalizationManager().T("tf_localNotif_Title");
  if (Device::ApiLevel() >= ANDROID_OS_LOLLIPOP) {
    settings.pushIcon = "brimmel_app_notification";
    settings.pushColor = 0x4455A4;
  }
  if (Device::ApiLevel() >= ANDROID_OS_OREO) settings.pushChannel = "id";
  try {
    Engagement::Start(settings);
    Engagement::SetMessageListener(&_messageListener);
    Engagement::SetButtonListener(&_buttonListener);
    Engagement::SetPushListener(&app.GetPushNotifManager());
  } catch (const std::exception& exception) {
    // The game also works without it, and the player does not need to know.
    LoggingManager::LogWarning(std::string("PhaseSwrveInit.Update: ") + exception.what());
  }
  return PhaseResponse::Finished;
}

}  // namespace
