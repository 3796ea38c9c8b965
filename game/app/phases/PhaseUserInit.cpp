#include "game/app/LoggingManager.h"
#include "game/app/OnlineTroubles.h"
#include "game/app/OstrelApp.h"
#include "game/common/Files.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/net/client/InfoService.h"

namespace {

// Fetches the player from the server. Everything that follows can rely on the profile.
class PhaseUserInit final : public Phase {
 public:
  void Setup(BaseApp& hostApp) override;
  void Teardown(BaseApp& hostApp) override;
  PhaseResponse Update(BaseApp&) override { return _result; }

 private:
  void HandleUserInit(const Json::Value& result);
  void HandleUserInitFailure(const std::string& error);
  void GenericFailure(NimbralHTTPCode statusCode, const std::string& error);
  void RemoveFailListener();

  OstrelApp* _app = nullptr;
  PhaseResponse _result = PhaseResponse::Normal;
};
const Json::Registered<PhaseUserInit> registered;

void PhaseUserInit::Setup(BaseApp& hostApp) {
  _app = static_cast<OstrelApp*>(&hostApp);
  // later: AnalyticsManager::Setup with the auth token; its id becomes the identity's AnalyticsID
  // later: TrackingManager::GlobalTrack "userinit", at the start and end
  // later: Profile::Setup; Profile::Ready
  _app->GetEventManager().QueueEvent(OstrelApp::phaseStatusUpdateName, "Fetching profile from server...");
  _app->GetOnlineTroubles().SDKErrorListenerOverride.Add({this, &PhaseUserInit::GenericFailure});

  NetworkManager& network = _app->GetNetworkManager();
  const Json::Value body =
      Json::Value::Object({{"profileName", network.SocialPlatformUsername()},
                           {"infoServiceBuildId", _app->GetGlobalConfig().buildInfo.GetBuildId()},
                           {"infoServiceEnvName", InfoService::gameServerEnvName},
                           {"assetVersion", AssetVersion::globalAssetVersion}});
  // later: Profile::SendProfileTransaction instead, which also loads the reply's "user"
  const NetworkManager::OnSuccess loaded(
      this,
      [this](NimbralHTTPCode, const std::string&, Json::Value reply) { HandleUserInit(reply["result"]); });
  const NetworkManager::OnFailure failed(
      this, [this](NimbralHTTPCode, const std::string& error) { HandleUserInitFailure(error); });
  network.SendTransaction("UserController", "UserInit", body, loaded, failed, false);
}

void PhaseUserInit::HandleUserInit(const Json::Value& result) {
  _app->HandleUserInit(result);
  // later: FTUEManager::TryResendMarkAsSeenFlag, whose answer comes here again
  _result = PhaseResponse::Finished;
  RemoveFailListener();
}

void PhaseUserInit::HandleUserInitFailure(const std::string& error) {
  LoggingManager::Log("[[[ User Init Failure ]]] " + error);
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
  // later: Profile is no longer Ready; its heroes and teams are cleared; Profile::Teardown
}

}  // namespace
