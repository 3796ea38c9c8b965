#pragma once

#include "game/assets/AssetLoadQueue.h"
#include "game/assets/AssetManifest.h"
#include "game/assets/RemoteAssetLoader.h"
#include "game/assets/ResourcesAssetLoader.h"
#include "game/cellar/DataLoader.h"

// Loads everything that is in bundles or in the package by name: models, layouts, sounds and data files.
// Assets without a handle are unloaded at the next update. The application has one manager for assets and one
// for data.
//
//   assets.LoadAssetAsync<AudioClip>("BattleTheme", {this, &Jukebox::OnLoaded});
//   void Jukebox::OnLoaded(AssetHandle<AudioClip> handle) { if (handle.IsLoaded()) _playing = handle; }
class AssetManager {
 public:
  using FreeDiskSpaceCheckFunc = std::function<bool()>;  // false: too little to load anything
  using PanicCallback = AssetLoadQueue::PanicCallback;   // gets what went wrong with a load

  void Setup(const AssetManifest& assetManifest, Component& coroutineRunner, std::string baseAssetURL,
             bool useBundles, int32_t maxAsyncAssetDownloaders,
             FreeDiskSpaceCheckFunc diskSpaceFunc = nullptr, PanicCallback panicCallback = nullptr);
  void SetBaseAssetURL(const std::string& baseAssetURL);  // unloads everything if the address has changed
  void Teardown();
  void Update();
  void UnloadAssets();  // those without a handle
  void PurgeCache();
  bool IsSetup() const { return _isSetup; }

  bool ThrottleLoading = true;  // whether the number of downloads is limited

  // Calls back with the handle that it returns, loaded or not: in a later frame, or at once for an unknown
  // name. Without disk space, it returns an empty handle and never calls back.
  template <class T>
  AssetHandle<T> LoadAssetAsync(const std::string& assetName, Action<AssetHandle<T>> onLoadCallback = nullptr,
                                bool loadAll = false, bool overrideForceLocal = false) {
    const auto loaded = [onLoadCallback = std::move(onLoadCallback)](const IAssetHandle& handle) {
      onLoadCallback(AssetHandle<T>(handle));
    };
    return AssetHandle<T>(Load(assetName, typeid(T), loaded, loadAll, overrideForceLocal));
  }
  // For assets that were downloaded before. The asset is loaded when the call returns.
  template <class T>
  AssetHandle<T> LoadAssetSync(const std::string& assetName, bool forceNoRequirement = false) {
    return AssetHandle<T>(LoadNow(assetName, typeid(T), forceNoRequirement));
  }
  // An asset that is loaded now, even if it has had no handle since the last update. Otherwise the handle is
  // empty, and nothing starts to load.
  template <class T>
  AssetHandle<T> GetLoaded(const std::string& assetName) const {
    const auto known = _loadedAssets.find(assetName);
    const bool isThere = known != _loadedAssets.end() && known->second->resource && !known->second->loading;
    return isThere ? AssetHandle<T>(IAssetHandle(known->second)) : AssetHandle<T>();
  }
  // Downloads a bundle to the device for later use.
  void DownloadAsset(const std::string& bundleName, Action<const std::string&> callback = nullptr);

  // For code that only reads text files.
  DataLoader TextLoader();

  // Where the asset is. Without a path, it does not exist.
  AssetManifest::Location GetAssetInfo(const std::string& assetName) const;
  std::optional<std::string> GetBundleName(const std::string& assetName) const;
  bool AssetExistsInBundle(const std::string& assetName) const;
  static bool GetPreloaded(const std::string& url, int32_t version) {
    return BundleStore::Holds(url, version);
  }
  bool IsUsingBundles() const { return _useBundles; }
  // Uses the bundles in the package instead of downloads.
  void SetAllowLocalBundles(bool allow) { _allowLocalBundles = allow; }

  struct Progress {
    float fraction;  // 0 to 1, by size; NaN if there is nothing to do
    int64_t totalBytes;
  };
  // Covers all downloads since StartDownloadProgressWindow, so that it does not drop when one of them ends.
  Progress GetDownloadProgress();
  void StartDownloadProgressWindow() { _previouslySeenAssets.clear(); }
  bool Downloading() const { return _loader.Downloading(); }

  void AddAssetDownloadCallback(AssetRecord::AssetDownload callback);
  void RemoveAssetDownloadCallback(const AssetRecord::AssetDownload& callback);
  void AddAssetDownloadedCallback(AssetRecord::AssetDownloaded callback);
  void RemoveAssetDownloadedCallback(const AssetRecord::AssetDownloaded& callback);
  void AddAssetPoorConnectionCallback(AssetRecord::AssetPoorConnection callback);
  void RemoveAssetPoorConnectionCallback(const AssetRecord::AssetPoorConnection& callback);

 private:
  using Loaded = std::function<void(const IAssetHandle&)>;

  IAssetHandle Load(const std::string& assetName, const std::type_info& type, Loaded loaded, bool loadAll,
                    bool overrideForceLocal);
  IAssetHandle LoadNow(const std::string& assetName, const std::type_info& type, bool forceNoRequirement);
  std::shared_ptr<AssetRecord> FindOrTrack(const std::string& assetName, const std::type_info& type,
                                           const AssetManifest::Location& location, IAssetLoader& loader);
  void SetupURL(AssetRecord& asset, bool forceLocal) const;
  std::string PathOnServer(const std::string& bundleName) const;
  void Drop(AssetRecord& asset);

  const AssetManifest* _manifest = nullptr;
  AssetLoadQueue _loadQueue;
  RemoteAssetLoader _loader;
  ResourcesAssetLoader _resourcesLoader;
  FreeDiskSpaceCheckFunc _freeDiskSpaceCheck;
  PanicCallback _panicCallback;
  std::string _assetDownloadURL;
  bool _isSetup = false;
  bool _useBundles = true;
  bool _allowLocalBundles = false;

  std::vector<std::shared_ptr<AssetRecord>> _loadedAssetList;
  std::unordered_map<std::string, std::shared_ptr<AssetRecord>> _loadedAssets;  // the same by name
  std::unordered_set<std::string> _fetchedAssets;
  std::vector<std::string> _previouslySeenAssets;
};
