#include "engine/base/Clock.h"
#include "game/analytics/AnalyticsManager.h"
#include "game/analytics/TrackingManager.h"
#include "game/cellar/LoggingManager.h"
#include "game/common/OstrelApp.h"
#include "game/net/client/InfoService.h"
#include "game/net/client/NimbralNet.h"
#include "game/profile/Profile.h"
#include "game/system/OnlineTroubles.h"
#include "game/tutorial/FTUEManager.h"
#include "json/Text.h"
#include "json/Writer.h"

namespace {

std::string SecondsSince(double start) {
  return Json::FormatFloat(static_cast<float>(Clock::SinceStart() - start));
}

// Fetches the player from the server. Everything that follows can rely on the profile.
class PhaseUserInit final : public Phase {
 public:
  void Setup(BaseApp& hostApp) override;
  void Teardown(BaseApp& hostApp) override;
  PhaseResponse Update(BaseApp&) override { return _result; }

 private:
  void HandleUserInit(const Json::Value& result);
  void HandleUserInitFailure(const Json::Value& error);
  void Finish();
  void GenericFailure(NimbralHTTPCode statusCode, const std::string& error);
  void RemoveFailListener();

  OstrelApp* _app = nullptr;
  PhaseResponse _result = PhaseResponse::Normal;
};
const Json::Registered<PhaseUserInit> registered;

void PhaseUserInit::Setup(BaseApp& hostApp) {
  _app = static_cast<OstrelApp*>(&hostApp);
  TrackingManager::Current().GlobalTrack("userinit", 1, "start");
  Profile& profile = _app->GetProfile();
  const double setupStart = Clock::SinceStart();
  profile.Setup();
  LoggingManager::Log("GetProfile().Setup took " + SecondsSince(setupStart));
  profile.Ready = true;
  _app->GetEventManager().QueueEvent(OstrelApp::phaseStatusUpdateName, "Fetching profile from server...");
  _app->GetOnlineTroubles().SDKErrorListenerOverride.Add({this, &PhaseUserInit::GenericFailure});

  const double requestStart = Clock::SinceStart();
  _app->GetNimbralNet().TransactionEngine().Identity().AnalyticsID = AnalyticsManager::GetAnalyticsID();
  const Json::Value body =
      Json::Value::Object({{"profileName", _app->GetNetworkManager().Social().SocialPlatformUsername()},
                           {"infoServiceBuildId", _app->GetBuildId()},
                           {"infoServiceEnvName", InfoService::gameServerEnvName}});
  profile.SendProfileTransaction("UserController", "UserInit", body, {this, &PhaseUserInit::HandleUserInit},
                                 {this, &PhaseUserInit::HandleUserInitFailure});
  LoggingManager::Log("It took " + SecondsSince(requestStart) + " to start UserInit");
}

void PhaseUserInit::HandleUserInit(const Json::Value& result) {
  _app->HandleUserInit(result);
  // The reply does not contain the player, and the game goes on even if the server refuses a flag.
  const Action<const Json::Value&> answered(this, [this](const Json::Value&) { Finish(); });
  if (!_app->GetFTUEManager().TryResendMarkAsSeenFlag(answered, answered)) Finish();
}

void PhaseUserInit::Finish() {
  if (_result != PhaseResponse::Normal) return;
  _result = PhaseResponse::Finished;
  RemoveFailListener();
  TrackingManager::Current().GlobalTrack("userinit", 1, "end");
}

void PhaseUserInit::HandleUserInitFailure(const Json::Value& error) {
  if (_app->GetOnlineTroubles().IsSentAgain(error)) return;
  LoggingManager::Log("[[[ User Init Failure ]]] " + Json::Writer::Write(error));
  _result = PhaseResponse::Abort;
  RemoveFailListener();
}

void PhaseUserInit::GenericFailure(NimbralHTTPCode, const std::string&) {
  _result = PhaseResponse::Abort;
  RemoveFailListener();
}

void PhaseUserInit::RemoveFailListener() {
  _app->GetOnlineTroubles().SDKErrorListenerOverride.Remove({this, &PhaseUserInit::GenericFailure});
}

void PhaseUserInit::Teardown(BaseApp&) {
  RemoveFailListener();
  _app->GetProfile().Ready = false;
  _app->GetProfile().Teardown();
}

}  // namespace
