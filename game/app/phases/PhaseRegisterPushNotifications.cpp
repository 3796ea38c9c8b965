#include "game/app/phases/PhaseRegisterPushNotifications.h"

#include "engine/services/Engagement.h"
#include "game/app/LoggingManager.h"
#include "game/app/OstrelApp.h"
#include "game/net/client/NimbralNet.h"
#include "json/Writer.h"

static const Json::Registered<PhaseRegisterPushNotifications> registered;

void PhaseRegisterPushNotifications::Setup(BaseApp& hostApp) {
  _app = static_cast<OstrelApp*>(&hostApp);
  _app->GetEventManager().QueueEvent(OstrelApp::phaseStatusUpdateName,
                                     "Registering with iOS Push Notification Services..");
  _app->GetEventManager().AddListener(this, RegisterPushNotificationEventName);
  // later: PushNotificationsManagerFactory registers, and answers to AppProxy::PushNotificationsCallback
  // later: OstrelLocalNotificationQueue::AddLocalNotifsForEventTrigger "app_launch"
}

void PhaseRegisterPushNotifications::Teardown(BaseApp& hostApp) {
  hostApp.GetEventManager().DetachListener(this, RegisterPushNotificationEventName);
}

bool PhaseRegisterPushNotifications::HandleEvent(const IEvent& event) {
  if (const std::string* token = event.Read(RegisterPushNotificationEventName))
    RegisterDeviceForNotification(*token);
  return false;
}

void PhaseRegisterPushNotifications::RegisterDeviceForNotification(const std::string& token) {
  NimbralTransactionEngine& engine = _app->GetNimbralNet().TransactionEngine();
  NimbralIdentity& identity = engine.Identity();
  if (token.empty() || identity.AccountId.empty()) return;
  identity.DeviceToken = token;
  const Json::Value device = Json::Value::Object({{"os_type", identity.OSType},
                                                  {"device_token", token},
                                                  {"device_name", identity.DeviceName},
                                                  {"UUID", identity.UUID}});
  const NimbralTransactionEngine::OnSuccess registered(this, [](Json::Value) {
    LoggingManager::Log("Push notification registration finished");
    // later: IPushNotificationsManager::ClearAllNotifications, also after a failure
  });
  const NimbralTransactionEngine::OnError failed(this, [](NimbralHTTPCode code, Json::Value reply) {
    LoggingManager::Log("Server error occurred during RegisterDevice " + TextOf(code) + " " +
                        Json::Writer::Write(reply));
  });
  engine.SendRequest("account", "registerDevice", device, registered, failed);
  LoggingManager::Log("A push notification token was received");
  Engagement::SetPushToken(token);
}
