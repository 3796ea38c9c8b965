#include "engine/objects/World.h"
#include "game/cellar/Files.h"
#include "game/cellar/LocalizationManager.h"
#include "game/cellar/LoggingManager.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/net/client/NimbralNet.h"
#include "game/ui/framework/popups/SystemPopups.h"
#include "json/Writer.h"

namespace {

constexpr const char* versionNames[] = {Versions::AssetVersion, Versions::DataVersion,
                                        Versions::TransactionVersion, Versions::PlatformVersion};

// Asks the server which content this build must use, and whether the build may still play.
class PhaseGetManifestVersions final : public Phase {
 public:
  void Setup(BaseApp& hostApp) override;
  void Teardown(BaseApp&) override {}
  PhaseResponse Update(BaseApp& hostApp) override;

 private:
  void OnSuccess(Json::Value reply);
  void OnFailure(NimbralHTTPCode code, Json::Value reply);
  void TakeVersions(const Json::Value& result);

  OstrelApp* _app = nullptr;
  std::optional<Json::Value> _behindSoftGate;  // the result, until the player has answered
  PhaseResponse _response = PhaseResponse::Normal;
};
const Json::Registered<PhaseGetManifestVersions> registered;

// Versions become part of file names on this device.
bool AssertVersion(const std::string& version, const std::string& name) {
  if (version.empty()) {
    LoggingManager::LogError("The server response did not include a value for \"" + name +
                             "\". See the full server response for clues");
    return false;
  }
  if (version.find_first_of("/\\") != version.npos || version.find("..") != version.npos) {
    LoggingManager::LogError("The server's \"" + name + "\" is no version: " + version);
    return false;
  }
  return true;
}

void PhaseGetManifestVersions::Setup(BaseApp& hostApp) {
  _app = static_cast<OstrelApp*>(&hostApp);
  for (const char* name : versionNames) _app->LoadVersion(name);
  _app->GetNimbralNet().TransactionEngine().SendTransaction(
      "UserController", "GetTransactionBuildVersion", Json::Value::Object(),
      {this, &PhaseGetManifestVersions::OnSuccess}, {this, &PhaseGetManifestVersions::OnFailure});
}

Phase::PhaseResponse PhaseGetManifestVersions::Update(BaseApp&) {
  if (_behindSoftGate && SystemPopups::Open().empty()) TakeVersions(*std::exchange(_behindSoftGate, {}));
  return _response;
}

void PhaseGetManifestVersions::OnSuccess(Json::Value reply) {
  const Json::Value result = reply["result"];
  if (!_app->GateCheck(result)) return;  // the pop-up offers a way out
  if (result["SoftGate"].Text().empty()) return TakeVersions(result);
  _behindSoftGate = result;
}

void PhaseGetManifestVersions::TakeVersions(const Json::Value& result) {
  _response = PhaseResponse::Abort;  // unless all goes well
  const auto protocol = [&](const char* name) {
    return result[name].IsString() ? result[name].Text() : "http";
  };
  _app->GetGlobalConfig().SetDownloadProtocols(protocol("AssetProtocol"), protocol("DataProtocol"));
  LoggingManager::Log("PhaseGetManifestVersions: Server Versions: " + Json::Writer::Write(result));
  for (const char* name : versionNames) {
    if (!AssertVersion(result[name].Text(), name)) return;
  }
  for (const char* name : versionNames) _app->SetVersion(name, result[name].Text());
  _response = PhaseResponse::Finished;
}

void PhaseGetManifestVersions::OnFailure(NimbralHTTPCode code, Json::Value) {
  if (code != NimbralHTTPCode::SERVICE_UNAVAILABLE) {
    const std::string problem = "Unable to get latest versions. HTTP error code: " + TextOf(code);
    _response = PhaseResponse::Abort;
    if (code != NimbralHTTPCode::UNKNOWN) return LoggingManager::LogError(problem);
    LoggingManager::LogWarning(problem);
    return _app->HandleLoadingError(problem);
  }
  const LocalizationManager& texts = _app->GetLocalizationManager();
  SystemPopups::Queue({.title = texts.T("tf_service_down_title"),
                       .body = texts.T("tf_service_down_body"),
                       .okButton = texts.T("tf_service_down_restart_button"),
                       .cancelButton = texts.T("tf_service_down_quit_button"),
                       .onOk = {_app, &BaseApp::Relaunch},
                       .onCancel = &World::Quit,
                       .xButton = false,
                       .importance = PopupImportance::Notification});
}

}  // namespace
