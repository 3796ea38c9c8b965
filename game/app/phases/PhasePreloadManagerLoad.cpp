#include "game/app/phases/PhasePreloadManagerLoad.h"

#include "engine/content/Resources.h"
#include "game/assets/AssetManager.h"
#include "game/assets/PreloadManager.h"
#include "game/cellar/Files.h"
#include "game/cellar/LoggingManager.h"
#include "game/cellar/OptionsManager.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/system/loading/BootScreenHub.h"
#include "json/Parser.h"
#include "json/Text.h"

static const Json::Registered<PhasePreloadManagerLoad> registered;

namespace {

// Null when there is no such file.
Json::Value ReadList(const char* path) {
  const Ref<TextAsset> file = Resources::Load<TextAsset>(path);
  const Json::Value list = file ? Json::Parser::Parse(file->Text()) : Json::Value();
  Resources::Unload(file);
  return list;
}

}  // namespace

void PhasePreloadManagerLoad::Setup(BaseApp&) {
  EventManager& events = App().GetEventManager();
  events.QueueEvent(OstrelApp::phaseStatusUpdateName, "Preloading scenes...");
  events.QueueEvent(BootScreenHub::ClearDownloadStateEventName);
  events.QueueEvent(BootScreenHub::SetStatusMessageEventName, "tf_loading_persistent");
  App().GetPreloadManager().Setup();
  if (PreloadLevel() >= 0) {
    for (const Json::Value collection : ReadList(Files::bundlePreloadList).Elements()) {
      std::vector<std::string> bundles;
      for (const Json::Value bundle : collection["bundles"].Elements()) bundles.push_back(bundle.Text());
      _preloadBundleCollections.emplace(collection["name"].Text(), std::move(bundles));
    }
  }
  for (const Json::Value bundle : ReadList(Files::androidBundlePreloadList).Elements()) {
    _assetsToDownload.push_back(bundle.Text());
  }
  _isDownloadingAndroidBundles = !_assetsToDownload.empty();
  if (_isDownloadingAndroidBundles) DownloadNextBundle();
  events.AddListener(this, StartPreloadingEventName);
  events.AddListener(this, StartPreloadingCollectionEventName);
}

void PhasePreloadManagerLoad::Teardown(BaseApp&) {
  LoggingManager::Log("PhasePreloadManagerLoad.Teardown()");
  App().GetPreloadManager().Teardown();
}

Phase::PhaseResponse PhasePreloadManagerLoad::Update(BaseApp&) {
  return _isDownloadingAndroidBundles ? PhaseResponse::Normal : PhaseResponse::Finished;
}

void PhasePreloadManagerLoad::DownloadNextBundle() {
  if (_assetIndex == _assetsToDownload.size()) {
    _isDownloadingAndroidBundles = false;
    return;
  }
  const std::string& bundle = _assetsToDownload[_assetIndex++];
  const Action<const std::string&> next(this, [this](const std::string&) { DownloadNextBundle(); });
  App().GetAssetManager().DownloadAsset(bundle, next);
}

// --- in the background

int32_t PhasePreloadManagerLoad::PreloadLevel() const {
  return App().GetOptionsManager().GetIntSlow(PreloadPhaseOptionsKey, 0);
}

void PhasePreloadManagerLoad::EndPreloading() {
  App().GetOptionsManager().SetIntSlow(PreloadPhaseOptionsKey, PreloadLevelTerminated);
}

bool PhasePreloadManagerLoad::HandleEvent(const IEvent& event) {
  LoggingManager::Log("PhasePreloadManagerLoad.HandleEvent(): " + event.GetName());
  if (event.Is(StartPreloadingEventName)) {
    const bool wanted = App().GetOptionsManager().GetBoolSlow(HAS_SEEN_MAP_2, false) && PreloadLevel() >= 0;
    if (wanted) App().CoroutineRunner().Start(Preload(), this);
    return true;
  }
  if (!event.Is(StartPreloadingCollectionEventName)) return false;
  const std::string* name = event.Read(StartPreloadingCollectionEventName);
  LoggingManager::Log("collectionName: " + (name ? *name : ""));
  if (name && _preloadBundleCollections.contains(*name))
    App().CoroutineRunner().Start(PreloadCollections(*name), this);
  return true;
}

Routine PhasePreloadManagerLoad::Preload() {
  App().GetAssetManager().SetAllowLocalBundles(false);
  co_await Seconds(5);
  EndPreloading();
}

Routine PhasePreloadManagerLoad::PreloadCollections(std::string collectionName) {
  co_await Seconds(2);
  AssetManager& assets = App().GetAssetManager();
  for (std::string bundle : _preloadBundleCollections.at(collectionName)) {
    if (!assets.IsSetup()) continue;
    bundle = Json::AsciiLower(bundle);
    while (assets.Downloading()) co_await NextFrame();
    const auto arrived = std::make_shared<bool>(false);
    const Action<const std::string&> note(this, [arrived](const std::string&) { *arrived = true; });
    assets.DownloadAsset(bundle, note);
    while (!*arrived) co_await NextFrame();
  }
  EndPreloading();
}
