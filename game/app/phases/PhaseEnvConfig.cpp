#include "engine/base/Clock.h"
#include "engine/objects/Component.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/net/client/InfoService.h"
#include "game/net/client/NimbralNet.h"

namespace {

constexpr double patience = 20;  // seconds, for each of the two addresses

// Asks the info service where the game's servers are: first at the build's address, then at its second one.
class PhaseEnvConfig final : public Phase {
 public:
  void Setup(BaseApp& hostApp) override;
  void Teardown(BaseApp&) override {}
  PhaseResponse Update(BaseApp& hostApp) override;

 private:
  void Ask(const std::string& address, bool asForm);
  void OnAnswer(const std::string& error);

  OstrelApp* _app = nullptr;
  bool _started = false;
  bool _isRetry = false;
  bool _complete = false;
  std::string _error;
  RoutineHandle _request;
  double _askedAt = 0;
};
const Json::Registered<PhaseEnvConfig> registered;

void PhaseEnvConfig::Setup(BaseApp& hostApp) {
  _app = static_cast<OstrelApp*>(&hostApp);
  _app->GetEventManager().QueueEvent(OstrelApp::phaseStatusUpdateName,
                                     "Getting Environment Configuration data...");
}

Phase::PhaseResponse PhaseEnvConfig::Update(BaseApp&) {
  if (!std::exchange(_started, true)) {
    const BuildInfoManager& build = _app->GetGlobalConfig().buildInfo;
    InfoService::baseUrl = build.GetEnvironment();
    InfoService::failBackUrl = build.GetFallback();
    Ask(InfoService::baseUrl, true);
  }
  if (!_complete && Clock::Time() > _askedAt + patience) {
    _request.Stop();
    OnAnswer("Request timeout");
  }
  if (!_complete) return PhaseResponse::Normal;
  if (_error.empty()) return PhaseResponse::Finished;
  _app->HandleLoadingError(_error);
  return PhaseResponse::Abort;
}

void PhaseEnvConfig::Ask(const std::string& address, bool asForm) {
  InfoService::Caller caller{_app->GetBuildId(), _app->GetNimbralNet().TransactionEngine().Identity().UUID};
  _askedAt = Clock::Time();
  _request = _app->CoroutineRunner().Start(
      InfoService::GetEnvironmentConfiguration(std::move(caller), address, {this, &PhaseEnvConfig::OnAnswer},
                                               asForm, asForm, &_app->GetEventManager()),
      this);
}

void PhaseEnvConfig::OnAnswer(const std::string& error) {
  if (error.empty()) {
    _app->SetupServerEnvironment();
  } else if (!std::exchange(_isRetry, true)) {
    return Ask(InfoService::failBackUrl, false);
  }
  _error = error;
  _complete = true;
}

}  // namespace
