#pragma once

#include "game/assets/PreloadManager.h"
#include "game/shell/BaseApp.h"

// Downloads the bundles that every start needs, one after the other. On request, it also downloads others in
// the background.
class PhasePreloadManagerLoad final : public Phase, public IEventListener {
 public:
  static constexpr EventName<> StartPreloadingEventName = PreloadManager::StartEventName;
  // Carries the name of a collection in "Data/BundlesToPreload".
  static constexpr EventName<std::string> StartPreloadingCollectionEventName{"StartPreloadingCollection"};

  // Keys of options. PreloadLevelTerminated means that this device needs no more downloads in the background.
  static constexpr const char* PreloadPhaseOptionsKey = PreloadManager::LevelKey;
  static constexpr int32_t PreloadLevelTerminated = -1;
  static constexpr const char* HAS_SEEN_MAP_2 = PreloadManager::SeenMap2Key;

  void Setup(BaseApp& hostApp) override;
  void Teardown(BaseApp& hostApp) override;
  PhaseResponse Update(BaseApp& hostApp) override;
  bool HandleEvent(const IEvent& event) override;

 private:
  void DownloadNextBundle();
  Routine Preload();
  Routine PreloadCollections(std::string collectionName);
  int32_t PreloadLevel() const;
  void EndPreloading();

  std::map<std::string, std::vector<std::string>> _preloadBundleCollections;
  std::vector<std::string> _assetsToDownload;
  size_t _assetIndex = 0;
  bool _isDownloadingAndroidBundles = false;
};
