#include "engine/base/Clock.h"
#include "game/cellar/LoggingManager.h"
#include "game/common/OstrelApp.h"
#include "game/net/session/NetworkManager.h"

namespace {

constexpr float authRetryDelay = 3;  // seconds, the minimum between the starts of two attempts

// Logs the device in, and keeps trying until that succeeds.
class PhaseUserAuth final : public Phase {
 public:
  void Setup(BaseApp& hostApp) override;
  void Teardown(BaseApp&) override {}
  PhaseResponse Update(BaseApp& hostApp) override;

 private:
  void HandleLogin(NimbralHTTPCode statusCode, const std::string& error, Json::Value reply);

  PhaseResponse _result = PhaseResponse::Normal;
  bool _shouldTryLogin = true;
  float _loginTimer = 0;
};
const Json::Registered<PhaseUserAuth> registered;

void PhaseUserAuth::Setup(BaseApp& hostApp) {
  hostApp.GetEventManager().QueueEvent(OstrelApp::phaseStatusUpdateName, "Logging in...");
}

Phase::PhaseResponse PhaseUserAuth::Update(BaseApp& hostApp) {
  if (_shouldTryLogin && _loginTimer < 0) {
    _loginTimer = authRetryDelay;
    _shouldTryLogin = false;
    hostApp.GetNetworkManager().Login({this, &PhaseUserAuth::HandleLogin});
    LoggingManager::Log("--- Start Login ---");
  }
  _loginTimer -= Clock::FrameTime();
  return _result;
}

// The reply holds the account's tokens, so it is not logged.
void PhaseUserAuth::HandleLogin(NimbralHTTPCode statusCode, const std::string& error, Json::Value) {
  LoggingManager::Log("--- Login " + TextOf(statusCode) + ": " + error + " ---");
  if (error.empty()) {
    _result = PhaseResponse::Finished;
  } else {
    _shouldTryLogin = true;
  }
}

}  // namespace
