#include "game/assets/RemoteAssetLoader.h"

#include "engine/base/Clock.h"
#include "game/app/LoggingManager.h"

namespace {

constexpr float StallLimit = 30;  // seconds without progress
constexpr int32_t MostStalls = 5;
constexpr double LoadingTimePerFrame = 0.008;

// Reading an asset holds the frame up, so only so many have their turn in one.
bool HasTurnToLoad() {
  static int64_t frame = -1;
  static double begun = 0;
  if (std::exchange(frame, Clock::FrameNumber()) != Clock::FrameNumber()) begun = Clock::SinceStart();
  return Clock::SinceStart() - begun < LoadingTimePerFrame;
}

template <class... A>
void Raise(const std::vector<Action<const A&...>>& callbacks, const A&... arguments) {
  for (const Action<const A&...>& callback : std::vector(callbacks)) callback(arguments...);
}

}  // namespace

Routine RemoteAssetLoader::LoadAsset(std::shared_ptr<AssetRecord> asset, bool loadAll, Loaded loaded,
                                     bool preloadOnly) {
  const std::string path = asset->assetPath;
  const int32_t purges = _purges;
  std::string error;
  asset->loading = true;

  // Another asset of the same bundle may be fetching it.
  while (_downloads.contains(path)) co_await NextFrame();
  const bool preloaded = preloadOnly && !asset->isAssetLocal && asset->IsInCache();
  if (purges == _purges && !preloaded && !_cache.Contains(path)) co_await Fetch(asset, &error);

  if (purges == _purges && !preloaded && _cache.Contains(path)) {
    Hold(*asset);
    do {
      co_await NextFrame();
    } while (!HasTurnToLoad());
    if (purges == _purges && !preloadOnly && !asset->dropped) error = Take(*asset, loadAll);
    // Whoever gave it up meanwhile returns nothing any more.
    if (asset->dropped || !error.empty()) UnloadAsset(*asset);
  }
  asset->loading = false;
  loaded(error.empty() ? asset : nullptr, error);
}

// Brings the bundle into the cache, or says why not.
Routine RemoteAssetLoader::Fetch(std::shared_ptr<AssetRecord> asset, std::string* error) {
  const std::string path = asset->assetPath;
  const int32_t purges = _purges;
  const bool inCache = asset->IsInCache();
  const bool announced = !inCache && !asset->isAssetLocal;
  if (announced) {
    LoggingManager::Log("Bundle not cached yet: " + asset->url +
                        (asset->url.ends_with(asset->bundleName) ? "" : " (" + asset->bundleName + ")"));
    Raise(assetDownloadCallbacks, asset->assetName);
  }

  auto fetch = std::make_unique<BundleFetch>(asset->url, asset->version, asset->crc);
  _downloads.emplace(path, Download{std::move(fetch), asset->url, inCache});
  co_await WatchForStalls(path);
  if (purges != _purges) co_return;

  const std::unique_ptr<BundleFetch> ended = std::move(_downloads.extract(path).mapped().fetch);
  if (std::unique_ptr<Bundle> bundle = ended->TakeBundle()) {
    _cache.Add(path, std::move(bundle));
  } else {
    *error = "WWW download had an error or timeout: " + ended->Error() + " for asset: " + path + " (" +
             asset->assetName + ")";
    LoggingManager::LogWarning(*error);
  }
  if (announced) Raise(assetDownloadedCallbacks, asset->assetName, asset->url, *error);
}

// Ends with the fetch, or when it has stood still too often, or was cancelled.
Routine RemoteAssetLoader::WatchForStalls(std::string path) {
  const int32_t purges = _purges;
  int32_t stalls = 0;
  float standing = 0;
  float lastProgress = 0;
  while (purges == _purges && !_downloads.at(path).fetch->Done()) {
    const float progress = _downloads.at(path).fetch->Progress();
    if (std::exchange(lastProgress, progress) != progress) standing = 0;
    standing += Clock::UnscaledFrameTime();
    if (standing > StallLimit) {
      standing -= StallLimit;
      const std::string url = _downloads.at(path).url;
      LoggingManager::Log("Time Alive Max reached! " + url);
      Raise(assetPoorConnectionCallbacks, path, url);
      if (++stalls == MostStalls) {
        LoggingManager::LogError("Max Timeouts!!! " + url);
        co_return;
      }
    }
    co_await NextFrame();
  }
}

void RemoteAssetLoader::Hold(AssetRecord& asset) {
  _cache.IncRefCount(asset.assetPath);
  asset.holdsBundle = true;
}

// Returns what is wrong with the bundle; an asset that is not in it is no error.
std::string RemoteAssetLoader::Take(AssetRecord& asset, bool loadAll) {
  const Bundle& bundle = *_cache.GetCachedBundle(asset.assetPath);
  if (loadAll && bundle.HoldsScenes()) return "";  // scenes are loaded by name, once the bundle is open
  if (loadAll) bundle.LoadAll();
  asset.resource = bundle.Load(asset.assetName);
  if (asset.resource || !bundle.Damaged()) return "";
  BundleStore::Forget(asset.url, asset.version);  // the next try fetches it anew
  return "The bundle " + asset.bundleName + " is damaged: " + asset.assetName;
}

void RemoteAssetLoader::LoadAssetNow(AssetRecord& asset) {
  const std::string& path = asset.assetPath;
  if (!_cache.Contains(path)) {
    if (_downloads.contains(path) || !asset.IsInCache()) return;
    BundleFetch stored(asset.url, asset.version, asset.crc);
    if (std::unique_ptr<Bundle> bundle = stored.TakeBundle()) _cache.Add(path, std::move(bundle));
    if (!_cache.Contains(path)) return;
  }
  Hold(asset);
  Take(asset, false);
}

void RemoteAssetLoader::UnloadAsset(AssetRecord& asset) {
  asset.resource = nullptr;
  if (std::exchange(asset.holdsBundle, false)) _cache.DecRefCount(asset.assetPath);
}

void RemoteAssetLoader::Purge() {
  ++_purges;
  _downloads.clear();
}

void RemoteAssetLoader::Teardown() {
  Purge();
  _cache.Teardown();
}

bool RemoteAssetLoader::Downloading() const {
  return std::ranges::any_of(_downloads, [](const auto& entry) { return !entry.second.inCache; });
}

std::vector<std::pair<std::string, float>> RemoteAssetLoader::GetDownloadProgress() const {
  std::vector<std::pair<std::string, float>> progress;
  for (const auto& [path, download] : _downloads) {
    if (!download.inCache) progress.emplace_back(path, download.fetch->Progress());
  }
  return progress;
}
