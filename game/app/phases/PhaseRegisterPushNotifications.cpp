#include "game/app/phases/PhaseRegisterPushNotifications.h"

#include "engine/objects/Object.h"
#include "engine/services/Engagement.h"
#include "engine/services/PushMessages.h"
#include "game/app/AppProxy.h"
#include "game/cellar/LoggingManager.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/net/client/NimbralNet.h"
#include "game/system/notifications/OstrelLocalNotificationQueue.h"
#include "json/Writer.h"

static const Json::Registered<PhaseRegisterPushNotifications> registered;

void PhaseRegisterPushNotifications::Setup(BaseApp&) {
  App().GetEventManager().QueueEvent(OstrelApp::phaseStatusUpdateName,
                                     "Registering with iOS Push Notification Services..");
  _heard.On(App().GetEventManager(), RegisterPushNotificationEventName,
            {this, &PhaseRegisterPushNotifications::RegisterDeviceForNotification});
  PushMessages::Register([](const std::string& answer) {
    if (const Ref<AppProxy> proxy = AppProxy::Instance())
      proxy->Owner().Send("PushNotificationsCallback", answer);
  });
  App().GetLocalNofitQueue().AddLocalNotifsForEventTrigger(
      OstrelLocalNotificationQueue::NotificationAppLaunch, 0);
  _state = TokenState::TokenRequested;
}

void PhaseRegisterPushNotifications::RegisterDeviceForNotification(const std::string& token) {
  NimbralTransactionEngine& engine = App().GetNimbralNet().TransactionEngine();
  NimbralIdentity& identity = engine.Identity();
  if (token.empty() || identity.AccountId.empty()) {
    _state = TokenState::TokenError;
    return;
  }
  identity.DeviceToken = token;
  const Json::Value device = Json::Value::Object({{"os_type", identity.OSType},
                                                  {"device_token", token},
                                                  {"device_name", identity.DeviceName},
                                                  {"UUID", identity.UUID}});
  const auto received = [this](const Json::Value& reply) {
    LoggingManager::Log("Login OK: " + Json::Writer::Write(reply));
    OnPushNotificationsRegistered(TokenState::TokenReceivedByServer);
  };
  const auto failed = [this](NimbralHTTPCode, const Json::Value& error) {
    LoggingManager::Log("Server error occurred during RegisterDevice " + Json::Writer::Write(error));
    OnPushNotificationsRegistered(TokenState::TokenError);
  };
  engine.SendRequest("account", "registerDevice", device, {this, received}, {this, failed});
  _state = TokenState::TokenPassedToServer;
  LoggingManager::Log("A push notification token was received");
  Engagement::SetPushToken(token);
}

void PhaseRegisterPushNotifications::OnPushNotificationsRegistered(TokenState outcome) {
  _state = outcome;
  PushMessages::ClearAll();
  LoggingManager::Log("Push notification registeration finished with state: " +
                      std::string(Json::NameOf(_state)));
}
