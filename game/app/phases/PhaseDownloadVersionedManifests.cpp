#include <filesystem>

#include "engine/content/FileSet.h"
#include "engine/device/Device.h"
#include "engine/objects/Component.h"
#include "game/analytics/TrackingManager.h"
#include "game/app/phases/WatchedDownload.h"
#include "game/assets/quality/QualitySettingsManager.h"
#include "game/cellar/Files.h"
#include "game/cellar/LoggingManager.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/GlobalConfigManager.h"

namespace {

// Makes sure that the device has the manifests for the server's versions. A version is stored only after its
// manifest has been saved.
class PhaseDownloadVersionedManifests final : public Phase {
 public:
  void Setup(BaseApp& hostApp) override;
  void Teardown(BaseApp&) override {}
  PhaseResponse Update(BaseApp& hostApp) override;

 private:
  void CheckForLatestVersionAndDownload(const char* versionName, const char* manifest,
                                        const std::string& playerType, const std::string& baseURL);
  Routine DownloadManifestFile(std::string versionName, std::string file, std::string url);

  OstrelApp* _app = nullptr;
  int32_t _numDownloadsInProgress = 0;
  bool _failed = false;
};
const Json::Registered<PhaseDownloadVersionedManifests> registered;

void PhaseDownloadVersionedManifests::Setup(BaseApp& hostApp) {
  _app = static_cast<OstrelApp*>(&hostApp);
  const GlobalConfigManager& config = _app->GetGlobalConfig();
  CheckForLatestVersionAndDownload(Versions::DataVersion, Files::dataManifestFile,
                                   std::string(_app->GetPlatformName()), config.GetDataURL());
  const std::string playerType = _app->GetQualitySettingsManager().GetPlayerType();
  CheckForLatestVersionAndDownload(Versions::AssetVersion, Files::assetManifestFile, playerType,
                                   config.GetAssetURL(playerType));
}

Phase::PhaseResponse PhaseDownloadVersionedManifests::Update(BaseApp&) {
  if (_failed) return PhaseResponse::Abort;
  return _numDownloadsInProgress == 0 ? PhaseResponse::Finished : PhaseResponse::Normal;
}

void PhaseDownloadVersionedManifests::CheckForLatestVersionAndDownload(const char* versionName,
                                                                       const char* manifest,
                                                                       const std::string& playerType,
                                                                       const std::string& baseURL) {
  const std::string version = _app->GetVersion(versionName).value_or("");
  const std::string file = Files::Manifest(manifest, version, playerType);
  const bool isHere = std::filesystem::exists(Device::DataFolder() + "/" + file);
  if (!version.empty() && _app->IsCurrentVersion(versionName) && isHere) return;
  ++_numDownloadsInProgress;
  _app->CoroutineRunner().Start(DownloadManifestFile(versionName, file, baseURL + "/" + file), this);
}

Routine PhaseDownloadVersionedManifests::DownloadManifestFile(std::string versionName, std::string file,
                                                              std::string url) {
  co_await NextFrame();
  const std::string version = _app->GetVersion(versionName).value_or("");
  LoggingManager::Log("PhaseDownloadVersionedManifests: Getting latest versioned file from server (" +
                      version + " -> " + url + ")");
  WatchedDownload download(url, _app->GetEventManager());
  co_await download.Run();
  --_numDownloadsInProgress;
  if (!download.Error().empty()) {
    _failed = true;
    LoggingManager::Log("Failed to download: " + url + "\n--" + download.Error());
    _app->HandleLoadingError(download.Error());
    co_return;
  }
  const std::string bytes = download.TakeBytes();
  const auto size = static_cast<int32_t>(bytes.size());
  const std::string path = Device::DataFolder() + "/" + file;
  LoggingManager::Log("PhaseDownloadVersionedManifests: Saving local file (" + version + " -> " + path + ")");
  if (bytes.empty() || !WriteFile(path, bytes)) {
    LoggingManager::LogWarning(bytes.empty() ? "Download " + url + " returned no data"
                                             : "Failed to save " + path);
    TrackingManager::Current().GlobalTrack("versionfile", size, "fail", file);
    _app->CheckFreeDiskSpace();  // tells the player if a full disk is the reason
    _failed = true;
    co_return;
  }
  TrackingManager::Current().GlobalTrack("versionfile", size, "end", file);
  _app->StoreVersion(versionName);
}

}  // namespace
