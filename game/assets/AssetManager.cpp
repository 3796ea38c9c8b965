#include "game/assets/AssetManager.h"

#include "engine/objects/Layout.h"
#include "game/cellar/FileUtils.h"
#include "game/cellar/FrameworkHelpers.h"
#include "game/cellar/LoggingManager.h"

void AssetManager::Setup(const AssetManifest& assetManifest, Component& coroutineRunner,
                         std::string baseAssetURL, bool useBundles, int32_t maxAsyncAssetDownloaders,
                         FreeDiskSpaceCheckFunc diskSpaceFunc, PanicCallback panicCallback) {
  if (_isSetup) return LoggingManager::LogError("Attempting to call AssetManager::Setup more than once");
  _loadQueue.Setup(coroutineRunner, maxAsyncAssetDownloaders);
  _manifest = &assetManifest;
  _useBundles = useBundles;
  _assetDownloadURL = std::move(baseAssetURL);
  _freeDiskSpaceCheck = std::move(diskSpaceFunc);
  _panicCallback = std::move(panicCallback);
  _isSetup = true;
  ThrottleLoading = true;
}

void AssetManager::SetBaseAssetURL(const std::string& baseAssetURL) {
  if (baseAssetURL == _assetDownloadURL) return;
  LoggingManager::Log("New Base URL: " + baseAssetURL);
  PurgeCache();
  _assetDownloadURL = baseAssetURL;
}

void AssetManager::Teardown() {
  _isSetup = false;
  LoggingManager::Log("Tearing down asset manager...");
  _loadQueue.Teardown();
  UnloadAssets();
  PurgeCache();
  _loader.Teardown();
  _manifest = nullptr;
  _freeDiskSpaceCheck = nullptr;
  _panicCallback = nullptr;
}

void AssetManager::Update() {
  if (_isSetup) _loadQueue.Update(ThrottleLoading, _panicCallback);
  UnloadAssets();
  _loader.Update();
}

void AssetManager::PurgeCache() {
  _loader.Purge();
  for (const std::shared_ptr<AssetRecord>& asset : _loadedAssetList) {
    asset->loader->UnloadAsset(*asset);
    asset->dropped = asset->purged = true;
  }
  _loadedAssets.clear();
  _loadedAssetList.clear();
  _loader.Update();
}

// --- loading

AssetManifest::Location AssetManager::GetAssetInfo(const std::string& assetName) const {
  if (_manifest) return _manifest->GetResourceLocation(assetName, _useBundles);
  LoggingManager::LogError("No manifest has been loaded for this AssetManager");
  return {};
}

IAssetHandle AssetManager::Load(const std::string& assetName, const std::type_info& type, Loaded loaded,
                                bool loadAll, bool overrideForceLocal) {
  if (_freeDiskSpaceCheck && !_freeDiskSpaceCheck()) return {};
  const AssetManifest::Location location =
      assetName.empty() ? AssetManifest::Location() : GetAssetInfo(assetName);
  if (!location.path || location.path->empty()) {
    if (!assetName.empty()) LoggingManager::LogWarning("Failed to find assetpath for: " + assetName);
    const IAssetHandle nothing(nullptr);
    loaded(nothing);
    return nothing;
  }

  IAssetLoader& loader =
      location.forcedLocal && !overrideForceLocal ? static_cast<IAssetLoader&>(_resourcesLoader) : _loader;
  const std::shared_ptr<AssetRecord> asset = FindOrTrack(assetName, type, location, loader);
  IAssetHandle handle(asset);

  const std::shared_ptr<AssetLoadQueue::AssetRequest> request = _loadQueue.GetRequestObject();
  request->assetName = assetName;
  request->asset = asset;
  request->loader = &loader;
  request->loadAll = loadAll;
  request->bundlePath = _manifest->GetBundleName(assetName).value_or("");
  request->callback = [handle, loaded = std::move(loaded)](const std::shared_ptr<AssetRecord>&,
                                                           const std::string& error) mutable {
    if (!error.empty()) handle.SetError(error);
    loaded(handle);
  };
  SetupURL(*asset, location.forcedLocal);

  const auto activate = [this, request] {
    _loadQueue.ActivateRequest(request);
    _fetchedAssets.insert(request->assetName);
  };
  const std::vector<std::string>& dependencies = asset->assetDependencies;
  if (!_useBundles || dependencies.empty()) {
    activate();
    return handle;
  }
  const auto awaited = handle.AwaitDependencies(dependencies.size(), activate);
  for (const std::string& dependency : dependencies) {
    Load(dependency, typeid(Asset), [awaited](const IAssetHandle& other) { awaited->Arrived(other); }, false,
         false);
  }
  return handle;
}

std::shared_ptr<AssetRecord> AssetManager::FindOrTrack(const std::string& assetName,
                                                       const std::type_info& type,
                                                       const AssetManifest::Location& location,
                                                       IAssetLoader& loader) {
  std::shared_ptr<AssetRecord>& asset = _loadedAssets[assetName];
  if (asset) return asset;
  asset = std::make_shared<AssetRecord>();
  const bool remote = &loader == &_loader;
  asset->assetName = assetName;
  asset->bundleName =
      remote && _useBundles ? _manifest->GetBundleName(assetName).value_or("") : *location.path;
  asset->assetPath = remote ? PathOnServer(asset->bundleName) : *location.path;
  asset->version = location.version;
  asset->crc = location.crc;
  asset->loader = &loader;
  asset->assetDependencies = _manifest->GetDependenciesForAsset(assetName);
  asset->type = &type;
  return _loadedAssetList.emplace_back(asset);
}

std::string AssetManager::PathOnServer(const std::string& bundleName) const {
  const std::string hash = _manifest->UseBundleHash ? _manifest->GetHashByBundleName(bundleName) : "";
  return hash.empty() ? bundleName : hash;
}

void AssetManager::SetupURL(AssetRecord& asset, bool forceLocal) const {
  asset.url = FileUtils::UrlEscape(FileUtils::MakeFilePath({_assetDownloadURL, asset.assetPath}));
  if (_allowLocalBundles)
    asset.url = FrameworkHelpers::CheckStreamingAssetsForBundle(asset.bundleName).value_or(asset.url);
  asset.isAssetLocal = forceLocal || asset.url.starts_with("file");
}

IAssetHandle AssetManager::LoadNow(const std::string& assetName, const std::type_info& type,
                                   bool forceNoRequirement) {
  if (_freeDiskSpaceCheck && !_freeDiskSpaceCheck()) return {};
  const AssetManifest::Location location = GetAssetInfo(assetName);
  if (!location.path || location.path->empty()) {
    LoggingManager::LogWarning("Failed to find assetpath for: " + assetName);
    return IAssetHandle(nullptr);
  }
  if (const auto known = _loadedAssets.find(assetName); known != _loadedAssets.end()) {
    return IAssetHandle(known->second);
  }

  IAssetLoader& loader = location.forcedLocal ? static_cast<IAssetLoader&>(_resourcesLoader) : _loader;
  const std::shared_ptr<AssetRecord> asset = FindOrTrack(assetName, type, location, loader);
  SetupURL(*asset, location.forcedLocal);
  IAssetHandle handle(asset);
  if (_useBundles && !asset->assetDependencies.empty()) {
    const auto needed = handle.AwaitDependencies(asset->assetDependencies.size(), nullptr);
    for (const std::string& dependency : asset->assetDependencies) {
      needed->Arrived(LoadNow(dependency, typeid(Asset), false));
    }
  }
  if (!forceNoRequirement && !_fetchedAssets.contains(assetName)) {
    LoggingManager::LogWarning("You cannot load an asset '" + assetName +
                               "' synchronously that hasn't previously been downloaded");
    return handle;
  }
  loader.LoadAssetNow(*asset);
  return handle;
}

void AssetManager::DownloadAsset(const std::string& bundleName, Action<const std::string&> callback) {
  if (_freeDiskSpaceCheck && !_freeDiskSpaceCheck()) return;
  if (!_useBundles) return callback(bundleName);
  const AssetManifest::Location location =
      _manifest ? _manifest->GetBundlePath(bundleName, true) : AssetManifest::Location();
  if (!location.path || location.path->empty()) {
    LoggingManager::LogError("Failed to download asset: " + bundleName);
    return callback(bundleName);
  }
  if (location.forcedLocal) {
    return LoggingManager::LogError("Attempting to load a bundle that is marked as for local use only: " +
                                    bundleName);
  }

  const auto asset = std::make_shared<AssetRecord>();
  asset->assetName = bundleName;
  asset->assetPath = *location.path;
  asset->bundleName = bundleName;
  asset->version = location.version;
  asset->crc = location.crc;
  asset->loader = &_loader;
  SetupURL(*asset, false);
  asset->AddRef();

  const std::shared_ptr<AssetLoadQueue::AssetRequest> request = _loadQueue.GetRequestObject();
  request->assetName = bundleName;
  request->asset = asset;
  request->loader = &_loader;
  request->downloadOnly = true;
  request->bundlePath = _manifest->GetBundleName(bundleName).value_or("");
  request->callback = [this, callback = std::move(callback)](const std::shared_ptr<AssetRecord>& downloaded,
                                                             const std::string&) {
    // It is in the list without being used, so the next update releases its bundle.
    downloaded->Unref();
    _loadedAssetList.push_back(downloaded);
    callback(downloaded->assetName);
  };
  _loadQueue.ActivateRequest(request);
  _fetchedAssets.insert(bundleName);
}

DataLoader AssetManager::TextLoader() {
  return [this](const std::string& name, const Action<const DataFile&>& loaded) {
    LoadAssetAsync<TextAsset>(name, [name, loaded](const AssetHandle<TextAsset>& handle) {
      // The panic callback has already told the player, so this needs no second message about a missing file.
      if (handle.Error().empty()) loaded({handle.AssetPath(), name, handle.Asset()});
    });
  };
}

// --- unloading

void AssetManager::Drop(AssetRecord& asset) {
  if (const Ref<Template> loaded = As<Template>(asset.resource)) loaded->Root().Send("OnAssetUnloaded");
  asset.loader->UnloadAsset(asset);
  asset.dropped = true;
}

void AssetManager::UnloadAssets() {
  const auto unused = [](const std::shared_ptr<AssetRecord>& asset) { return asset->refCount == 0; };
  if (std::ranges::none_of(_loadedAssetList, unused)) return;
  // Unloading an asset may load or release others.
  std::vector<std::shared_ptr<AssetRecord>> toRemove;
  std::ranges::copy_if(_loadedAssetList, std::back_inserter(toRemove), unused);
  std::erase_if(_loadedAssetList, unused);
  for (const std::shared_ptr<AssetRecord>& asset : toRemove) {
    const auto named = _loadedAssets.find(asset->assetName);
    if (named != _loadedAssets.end() && named->second == asset) _loadedAssets.erase(named);
  }
  for (const std::shared_ptr<AssetRecord>& asset : toRemove) Drop(*asset);
}

// --- information

std::optional<std::string> AssetManager::GetBundleName(const std::string& assetName) const {
  return _manifest ? _manifest->GetBundleForAsset(assetName) : std::nullopt;
}
bool AssetManager::AssetExistsInBundle(const std::string& assetName) const {
  return _manifest && _manifest->AssetExists(assetName);
}

AssetManager::Progress AssetManager::GetDownloadProgress() {
  std::vector<std::pair<std::string, float>> parts = _loader.GetDownloadProgress();
  const auto has = [&](const std::string& path) {
    return std::ranges::find(parts, path, &std::pair<std::string, float>::first) != parts.end();
  };
  for (const auto& [path, fraction] : parts) {
    if (std::ranges::find(_previouslySeenAssets, path) == _previouslySeenAssets.end()) {
      _previouslySeenAssets.push_back(path);
    }
  }
  for (const std::string& seen : _previouslySeenAssets) {
    if (!has(seen)) parts.emplace_back(seen, 1.0f);
  }
  for (const std::string& waiting : _loadQueue.GetRequestsInQueue()) {
    if (!has(waiting)) parts.emplace_back(waiting, 0.0f);
  }

  // A bundle may be in the list twice, under its name and under its hash.
  std::unordered_set<std::string> counted;
  int64_t done = 0;
  int64_t total = 0;
  for (const auto& [path, fraction] : parts) {
    const AssetManifest::Location bundle =
        _manifest ? _manifest->GetBundlePath(path, true) : AssetManifest::Location();
    if (!counted.insert(bundle.path.value_or("")).second) continue;
    total += bundle.bytes;
    done += static_cast<int64_t>(static_cast<float>(bundle.bytes) * fraction);
  }
  return {total > 0 ? static_cast<float>(done) / static_cast<float>(total) : NAN, total};
}

// --- listeners

void AssetManager::AddAssetDownloadCallback(AssetRecord::AssetDownload callback) {
  _loader.assetDownloadCallbacks.Add(std::move(callback));
}
void AssetManager::RemoveAssetDownloadCallback(const AssetRecord::AssetDownload& callback) {
  _loader.assetDownloadCallbacks.Remove(callback);
}
void AssetManager::AddAssetDownloadedCallback(AssetRecord::AssetDownloaded callback) {
  _loader.assetDownloadedCallbacks.Add(std::move(callback));
}
void AssetManager::RemoveAssetDownloadedCallback(const AssetRecord::AssetDownloaded& callback) {
  _loader.assetDownloadedCallbacks.Remove(callback);
}
void AssetManager::AddAssetPoorConnectionCallback(AssetRecord::AssetPoorConnection callback) {
  _loader.assetPoorConnectionCallbacks.Add(std::move(callback));
}
void AssetManager::RemoveAssetPoorConnectionCallback(const AssetRecord::AssetPoorConnection& callback) {
  _loader.assetPoorConnectionCallbacks.Remove(callback);
}
