#include "engine/base/Clock.h"
#include "engine/device/Device.h"
#include "game/analytics/AnalyticsManager.h"
#include "game/analytics/TrackingManager.h"
#include "game/assets/AssetManager.h"
#include "game/assets/quality/QualitySettingsManager.h"
#include "game/cellar/Files.h"
#include "game/cellar/LoggingManager.h"
#include "game/common/ManagerOrder.h"
#include "game/common/Managers.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/net/session/NetworkManager.h"

namespace {

constexpr double secondsBetweenReports = 10;

// Opens the asset system with the manifests on the device, and waits for the data that the boot needs.
class PhaseAssetSystemLoad final : public Phase {
 public:
  void Setup(BaseApp& hostApp) override;
  void Teardown(BaseApp& hostApp) override;
  PhaseResponse Update(BaseApp& hostApp) override;

 private:
  bool LoadManifests();
  void SetupAssetManagers();
  void StartLoading();
  std::vector<std::string_view> StillLoading() const;
  void ReportMissing();
  std::string GetBundleURL() const;
  void OnAssetDownload(const std::string& assetName);
  void OnAssetDownloaded(const std::string& assetName, const std::string& url, const std::string& error);
  void OnAssetPoorConnection(const std::string& assetName, const std::string& url);

  OstrelApp* _app = nullptr;
  double _lastReportTime = 0;
  bool _damaged = false;
  bool _first = true;
  bool _relaunching = false;
};
const Json::Registered<PhaseAssetSystemLoad> registered;

void PhaseAssetSystemLoad::Setup(BaseApp& hostApp) {
  _app = static_cast<OstrelApp*>(&hostApp);
  _damaged = !LoadManifests();
  if (_damaged) return;
  SetupAssetManagers();
  StartLoading();
}

// Deletes damaged manifests, so that the next start downloads them again.
bool PhaseAssetSystemLoad::LoadManifests() {
  const auto load = [&](AssetManifest& manifest, const char* file, const char* version,
                        const std::string& type) {
    manifest.UseBundleHash = _app->GetGlobalConfig().UseHashedBundleNames();
    return manifest.Load(Device::DataFolder() + "/" +
                         Files::Manifest(file, _app->GetVersion(version).value_or(""), type));
  };
  const std::string playerType = _app->GetQualitySettingsManager().GetPlayerType();
  const std::string platform(_app->GetPlatformName());
  return load(_app->GetAssetManifest(), Files::assetManifestFile, Versions::AssetVersion, playerType) &
         load(_app->GetDataManifest(), Files::dataManifestFile, Versions::DataVersion, platform);
}

std::string PhaseAssetSystemLoad::GetBundleURL() const {
  LoggingManager::Log("Setting up AssetSystem");
  return _app->GetGlobalConfig().GetAssetBundleURL(_app->GetQualitySettingsManager().GetPlayerType());
}

void PhaseAssetSystemLoad::SetupAssetManagers() {
  const GlobalConfigManager& config = _app->GetGlobalConfig();
  OstrelApp* app = _app;
  const auto diskSpace = [app] { return app->CheckFreeDiskSpace(); };
  const Action<const std::string&> panic(app, &OstrelApp::AssetSystemPanic);
  _app->GetAssetManager().Setup(_app->GetAssetManifest(), _app->CoroutineRunner(), GetBundleURL(),
                                !config.useLocalAssets, config.maxAsyncAssetDownloaders, diskSpace, panic);
  _app->GetDataManager().Setup(_app->GetDataManifest(), _app->CoroutineRunner(),
                               config.GetDataBundleURL(_app->GetPlatformName()), !config.useLocalData,
                               config.maxAsyncAssetDownloaders, diskSpace, panic);
  for (AssetManager* manager : {&_app->GetAssetManager(), &_app->GetDataManager()}) {
    manager->AddAssetDownloadCallback({this, &PhaseAssetSystemLoad::OnAssetDownload});
    manager->AddAssetDownloadedCallback({this, &PhaseAssetSystemLoad::OnAssetDownloaded});
    manager->AddAssetPoorConnectionCallback({this, &PhaseAssetSystemLoad::OnAssetPoorConnection});
  }
}

void PhaseAssetSystemLoad::StartLoading() {
  _app->GetQualitySettingsManager().ReloadData(Managers::DataOf(*_app), Files::qualitySettingsFile,
                                               {_app, &OstrelApp::WarnOfLittleMemory});
  _app->GetManagers().Run(Managers::Step::LoadData, ManagerOrder::loadData);
}

std::vector<std::string_view> PhaseAssetSystemLoad::StillLoading() const {
  std::vector<std::string_view> names = _app->GetManagers().StillLoading(ManagerOrder::loadData);
  if (!_app->GetQualitySettingsManager().IsLoaded()) names.push_back("QualitySettingsManager");
  return names;
}

Phase::PhaseResponse PhaseAssetSystemLoad::Update(BaseApp&) {
  if (_damaged) return PhaseResponse::Abort;
  if (std::exchange(_first, false) || _relaunching) return PhaseResponse::Normal;
  if (!StillLoading().empty()) {
    ReportMissing();
    return PhaseResponse::Normal;
  }

  // The quality settings may require another variant of the assets than at the last start.
  _app->GetAssetManager().SetBaseAssetURL(GetBundleURL());
  _app->GetDataManager().SetBaseAssetURL(_app->GetGlobalConfig().GetDataBundleURL(_app->GetPlatformName()));
  QualitySettingsManager& quality = _app->GetQualitySettingsManager();
  LoggingManager::Log("REAL asset URL: " + _app->GetGlobalConfig().GetAssetURL(quality.GetPlayerType()));
  if (!quality.HasPlayerTypeChanged()) return PhaseResponse::Finished;
  quality.SetLastPlayerType(quality.GetPlayerType());
  _app->Relaunch();
  _relaunching = true;
  return PhaseResponse::Normal;
}

void PhaseAssetSystemLoad::ReportMissing() {
  if (Clock::SinceStart() - _lastReportTime <= secondsBetweenReports) return;
  _lastReportTime = Clock::SinceStart();
  for (const std::string_view name : StillLoading()) {
    LoggingManager::Log("PhaseAssetSystemLoad: " + std::string(name) + " has not yet started up");
  }
}

void PhaseAssetSystemLoad::OnAssetDownload(const std::string& assetName) {
  _app->GetAnalyticsManager()->TrackEventCounter({"assetdownload", 1, "start", assetName});
}

void PhaseAssetSystemLoad::OnAssetDownloaded(const std::string& assetName, const std::string&,
                                             const std::string& error) {
  TrackingManager& tracking = TrackingManager::Current();
  if (!error.empty()) return tracking.GlobalTrack("assetdownload", 1, "error", assetName);
  const bool isData = _app->GetDataManifest().GetBundleName(assetName).has_value();
  const AssetManifest& manifest = isData ? _app->GetDataManifest() : _app->GetAssetManifest();
  const std::string bundle = manifest.GetBundleName(assetName).value_or(assetName);
  const auto size = static_cast<int32_t>(manifest.GetBundlePath(bundle, true).bytes);
  tracking.GlobalTrack("assetdownloaded", size, "end", assetName);
}

void PhaseAssetSystemLoad::OnAssetPoorConnection(const std::string&, const std::string&) {
  _app->GetEventManager().TriggerEvent(NetworkManager::PoorNetworkConditionEventName);
}

void PhaseAssetSystemLoad::Teardown(BaseApp&) {
  for (AssetManager* manager : {&_app->GetAssetManager(), &_app->GetDataManager()}) {
    if (!manager->IsSetup()) continue;
    manager->RemoveAssetDownloadCallback({this, &PhaseAssetSystemLoad::OnAssetDownload});
    manager->RemoveAssetDownloadedCallback({this, &PhaseAssetSystemLoad::OnAssetDownloaded});
    manager->RemoveAssetPoorConnectionCallback({this, &PhaseAssetSystemLoad::OnAssetPoorConnection});
    manager->Teardown();
  }
  _app->GetManagers().Run(Managers::Step::UnloadData, ManagerOrder::unloadData);
}

}  // namespace
