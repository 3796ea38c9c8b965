#pragma once

#include "game/cellar/Listening.h"
#include "game/shell/BaseApp.h"
#include "json/Enum.h"

// Registers the device for push notifications. The boot does not wait for the token. This phase stays on the
// stack, and sends the token to the server when it arrives.
class PhaseRegisterPushNotifications final : public Phase {
 public:
  // Carries the token, "" when the registration failed.
  static constexpr EventName<std::string> RegisterPushNotificationEventName{"RegisterPushNotification"};

  JSON_MEMBER_ENUM(TokenState, TokenNotYetRequested = 1, TokenRequested, TokenPassedToServer,
                   TokenReceivedByServer, TokenTimeOut, TokenError);

  void Setup(BaseApp& hostApp) override;
  void Teardown(BaseApp&) override { _heard.End(); }
  PhaseResponse Update(BaseApp&) override { return PhaseResponse::Finished; }

 private:
  void RegisterDeviceForNotification(const std::string& token);
  void OnPushNotificationsRegistered(TokenState outcome);

  TokenState _state = TokenState::TokenNotYetRequested;
  Listening _heard;
};
