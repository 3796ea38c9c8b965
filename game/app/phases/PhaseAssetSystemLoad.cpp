#include "engine/base/Clock.h"
#include "engine/device/Device.h"
#include "game/app/LoggingManager.h"
#include "game/app/OstrelApp.h"
#include "game/app/services/LoadingScreenManager.h"
#include "game/app/services/MusicManager.h"
#include "game/app/services/SoundManager.h"
#include "game/app/services/SuggestionsManager.h"
#include "game/assets/AssetManager.h"
#include "game/assets/quality/QualitySettingsManager.h"
#include "game/combat/sim/CombatAITuningDataManager.h"
#include "game/common/Files.h"
#include "game/data/config/AllianceConfigManager.h"
#include "game/data/config/AnimationStatesByContextManager.h"
#include "game/data/config/ChatConfigManager.h"
#include "game/data/config/ColorManager.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/data/tables/CharacterAttributeIndex.h"
#include "game/data/tables/ProgressionDataManager.h"
#include "game/hub/SkyholmRoomManager.h"
#include "game/net/session/NetworkManager.h"
#include "game/profile/CostManager.h"
#include "game/profile/CurrencyRechargeManager.h"
#include "game/profile/DailyDripStaticDataManager.h"
#include "game/profile/LoginRewardManager.h"
#include "game/ui/framework/UISoundManager.h"

namespace {

constexpr double secondsBetweenReports = 10;

// Opens the asset system with the manifests on the device, and waits for the data that the boot cannot do
// without.
class PhaseAssetSystemLoad final : public Phase {
 public:
  void Setup(BaseApp& hostApp) override;
  void Teardown(BaseApp& hostApp) override;
  PhaseResponse Update(BaseApp& hostApp) override;

 private:
  struct Awaited {
    const char* name;
    std::function<bool()> isLoaded;
  };

  bool LoadManifests();
  void SetupAssetManagers();
  void StartLoading();
  void ReportMissing();
  std::string GetBundleURL() const;
  void OnAssetPoorConnection(const std::string& assetName, const std::string& url);

  OstrelApp* _app = nullptr;
  std::vector<Awaited> _awaited;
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

// A damaged one is gone afterwards, so that the next start fetches it anew.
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
    // later: TrackingManager hears of each download that starts and ends
    manager->AddAssetPoorConnectionCallback({this, &PhaseAssetSystemLoad::OnAssetPoorConnection});
  }
}

void PhaseAssetSystemLoad::StartLoading() {
  // In this order the files arrive.
  const DataLoader data = _app->GetDataManager().TextLoader();
  _app->GetCurrencyRechargeManager().ReloadData(data);
  _awaited.push_back(
      {"CurrencyRechargeManager", [this] { return _app->GetCurrencyRechargeManager().IsLoaded(); }});
  _app->GetCostManager().ReloadData(data);
  _awaited.push_back({"CostManger", [this] { return _app->GetCostManager().IsLoaded(); }});
  // later: MessageTemplateManager (awaited)
  _app->GetSkyholmRoomManager().ReloadData(data);
  _awaited.push_back({"SkyholmRoomManager", [this] { return _app->GetSkyholmRoomManager().IsLoaded(); }});
  _app->GetSuggestionsManager().ReloadData();
  _awaited.push_back({"SuggestionsManager", [this] { return _app->GetSuggestionsManager().IsLoaded(); }});
  _app->GetAnimationStatesByContextManager().ReloadData(data);
  _app->GetProgressionDataManager().ReloadData(data);
  _app->GetLoginRewardManager().ReloadData(data);
  // later: InboxManager
  _app->GetQualitySettingsManager().ReloadData(data, Files::qualitySettingsFile);
  _awaited.push_back(
      {"QualitySettingsManager", [this] { return _app->GetQualitySettingsManager().IsLoaded(); }});
  _app->GetUISoundManager().ReloadData();
  _awaited.push_back({"UISoundsManager", [this] { return _app->GetUISoundManager().IsLoaded(); }});
  // later: FTUEManager (awaited)
  // later: OstrelLocalNotificationDataManager
  _app->GetCombatAITuningDataManager().ReloadData(data);
  _app->GetDailyDripStaticDataManager().ReloadData(data);
  _app->GetSoundManager().ReloadData();
  _app->GetMusicManager().ReloadData();
  _app->GetChatConfigManager().ReloadData(data);
  // later: KTPlayManager
  _app->GetAllianceConfigManager().ReloadData(data);
  // later: AndroidAchievementManager
  _app->GetLoadingScreenManager().Setup(_app->GetOptionsManager(), data, _app->GetAssetManager());
  _awaited.push_back({"LoadingScreenManager", [this] { return _app->GetLoadingScreenManager().IsLoaded(); }});
  // later: InboxDisplayFormatManager (awaited), RateMeUIManager
  _app->GetColorManager().Setup(data);
  // later: SurvivalModeConfig, SurvivalRewardsManager
  _app->GetCharacterAttributeIndex().Setup(data);
}

Phase::PhaseResponse PhaseAssetSystemLoad::Update(BaseApp&) {
  if (_damaged) return PhaseResponse::Abort;
  if (std::exchange(_first, false) || _relaunching) return PhaseResponse::Normal;
  if (!std::ranges::all_of(_awaited, [](const Awaited& awaited) { return awaited.isLoaded(); })) {
    ReportMissing();
    return PhaseResponse::Normal;
  }

  // The quality settings may have named another variant of the assets than the last run's.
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
  for (const Awaited& awaited : _awaited) {
    if (!awaited.isLoaded()) {
      LoggingManager::Log(std::string("PhaseAssetSystemLoad: ") + awaited.name + " has not yet started up");
    }
  }
}

void PhaseAssetSystemLoad::OnAssetPoorConnection(const std::string&, const std::string&) {
  _app->GetEventManager().TriggerEvent(NetworkManager::PoorNetworkConditionEventName);
}

void PhaseAssetSystemLoad::Teardown(BaseApp&) {
  for (AssetManager* manager : {&_app->GetAssetManager(), &_app->GetDataManager()}) {
    if (!manager->IsSetup()) continue;
    manager->RemoveAssetPoorConnectionCallback({this, &PhaseAssetSystemLoad::OnAssetPoorConnection});
    manager->Teardown();
  }
  _app->GetColorManager().Teardown();
  // later: SurvivalModeConfig, SurvivalRewardsManager
  _app->GetCharacterAttributeIndex().Teardown();
}

}  // namespace
