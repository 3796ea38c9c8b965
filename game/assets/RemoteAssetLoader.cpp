#include "game/assets/RemoteAssetLoader.h"

#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/drawing/DrawAhead.h"
#include "engine/drawing/Renderer.h"
#include "engine/drawing/TextureFile.h"
#include "engine/objects/Layout.h"
#include "engine/sound/AudioClip.h"
#include "game/cellar/LoggingManager.h"

namespace {

constexpr float StallLimit = 30;  // seconds without progress
constexpr int32_t MostStalls = 5;
constexpr int32_t MostTries = 4;
constexpr float PauseAfterBreak = 1;  // seconds
constexpr double LoadingTimePerFrame = 0.008;

// Loading an asset delays the frame, so only some of them are loaded in each.
bool HasTurnToLoad() {
  static int64_t frame = -1;
  static double begun = 0;
  if (std::exchange(frame, Clock::FrameNumber()) != Clock::FrameNumber()) begun = Clock::SinceStart();
  return Clock::SinceStart() - begun < LoadingTimePerFrame;
}

// Loads all that the asset needs for drawing, so that its first picture is not late. Sounds need nothing.
Routine PrepareToDraw(std::shared_ptr<AssetRecord> asset) {
  if (As<AudioClip>(asset->resource)) co_return;
  while (TextureFile::AnyBeingRead()) co_await NextFrame();
  const Ref<Template> made = As<Template>(asset->resource);
  if (!made || !Graphics::DrawsFrames()) co_return;
  const std::vector<Ref<Renderer>> renderers = made->Root().GetAllInTree<Renderer>(true);
  for (const Ref<Renderer>& renderer : renderers) {
    while (!HasTurnToLoad()) co_await NextFrame();
    if (renderer) DrawAhead(*renderer);
  }
}

// Counts how often a transfer has made no progress for too long. Progress resets the time, but not the count.
class StallCounter {
 public:
  explicit StallCounter(float limit) : _limit(limit) {}

  // Call this once per frame.
  bool StallsAt(float progress) {
    if (std::exchange(_lastProgress, progress) != progress) _standing = 0;
    _standing += Clock::UnscaledFrameTime();
    if (_standing <= _limit) return false;
    _standing -= _limit;
    ++_count;
    return true;
  }
  int32_t Count() const { return _count; }

 private:
  const float _limit;
  float _lastProgress = 0, _standing = 0;
  int32_t _count = 0;
};

// If a listener throws, the load must not fail.
template <class... A, class... Given>
void Tell(const HandlerList<A...>& listeners, const Given&... what) {
  Guarded([&] { listeners(what...); }, [] { return "a listener to downloads"; });
}

}  // namespace

// Keeps a bundle in the list of downloads while this object exists, so it leaves the list however the routine
// ends.
class RemoteAssetLoader::Listing {
 public:
  Listing(RemoteAssetLoader& loader, std::string path, Download download)
      : _loader(&loader), _path(std::move(path)), _purges(loader._purges) {
    loader._downloads.emplace(_path, std::move(download));
  }
  ~Listing() {
    if (_loader && _loader->_purges == _purges) _loader->_downloads.erase(_path);
  }

 private:
  const Ref<RemoteAssetLoader> _loader;
  const std::string _path;
  const int32_t _purges;
};

Routine RemoteAssetLoader::LoadAsset(std::shared_ptr<AssetRecord> asset, bool loadAll, Loaded loaded,
                                     bool preloadOnly) {
  const std::string path = asset->assetPath;
  const int32_t purges = _purges;
  std::string error;
  asset->loading = true;

  // Another asset may already be downloading the same bundle.
  while (_downloads.contains(path)) co_await NextFrame();
  const bool preloaded = preloadOnly && !asset->isAssetLocal && asset->IsInCache();
  if (purges == _purges && !preloaded) {
    if (_cache.Contains(path))
      Hold(*asset);
    else
      co_await Fetch(asset, &error);
  }

  if (asset->holdsBundle) {
    do {
      co_await NextFrame();
    } while (!HasTurnToLoad());
    if (purges == _purges && !preloadOnly && !asset->dropped) error = Take(*asset, loadAll);
    co_await PrepareToDraw(asset);
    // If the asset was dropped in the meantime, nothing else will unload it.
    if (asset->dropped || !error.empty()) UnloadAsset(*asset);
  }
  asset->loading = false;
  loaded(error.empty() ? asset : nullptr, error);
}

// Loads the bundle into the cache and marks it as used by the asset, or sets `error`.
Routine RemoteAssetLoader::Fetch(std::shared_ptr<AssetRecord> asset, std::string* error) {
  const std::string path = asset->assetPath;
  const int32_t purges = _purges;
  auto fetch = std::make_shared<BundleFetch>(asset->url, asset->version, asset->crc);
  const bool inCache = fetch->Done();
  const bool announced = !inCache && !asset->isAssetLocal;
  if (announced) {
    LoggingManager::Log("Bundle not cached yet: " + asset->url +
                        (asset->url.ends_with(asset->bundleName) ? "" : " (" + asset->bundleName + ")"));
    Tell(assetDownloadCallbacks, asset->assetName);
  }

  // Retries only after a broken connection. A transfer without progress has already had enough time.
  for (int32_t tries = 1;; ++tries) {
    const Listing listing(*this, path, Download{fetch, inCache});
    co_await DownloadWWWWithTimeout(path, fetch, StallLimit, MostStalls);
    if (purges != _purges) co_return;
    if (!fetch->LineBroke() || asset->isAssetLocal || tries == MostTries) break;
    LoggingManager::LogWarning("Once more, after an error: " + fetch->Error() + " for " + asset->url);
    co_await Seconds(PauseAfterBreak);
    if (purges != _purges) co_return;
    fetch = std::make_shared<BundleFetch>(asset->url, asset->version, asset->crc);
  }

  if (std::unique_ptr<Bundle> bundle = fetch->TakeBundle()) {
    _cache.Add(path, std::move(bundle));
    Hold(*asset);
  } else {
    *error = "WWW download had an error or timeout: " + fetch->Error() + " for asset: " + path + " (" +
             asset->assetName + ")";
    LoggingManager::LogWarning(*error);
  }
  if (announced) Tell(assetDownloadedCallbacks, asset->assetName, asset->url, *error);
}

Routine RemoteAssetLoader::DownloadWWWWithTimeout(std::string assetName, std::shared_ptr<BundleFetch> www,
                                                  float timeoutMax, int32_t numMaxTimeouts) {
  StallCounter stalls(timeoutMax);
  while (!www->Done()) {
    if (stalls.StallsAt(www->Progress())) ReportStall(assetName, www->Url());
    if (stalls.Count() >= numMaxTimeouts) {
      LoggingManager::LogError("Max Timeouts!!! " + www->Url());
      co_return;
    }
    co_await NextFrame();
  }
}

Routine RemoteAssetLoader::DownloadWithTimeout(std::string assetName, std::shared_ptr<WebRequest> www,
                                               float timeoutMax, int32_t numMaxTimeouts) {
  www->Send();
  StallCounter stalls(timeoutMax);
  while (!www->Done()) {
    if (stalls.Count() >= numMaxTimeouts) {
      LoggingManager::LogError("Max Timeouts!!! " + www->Url());
      www->Abort();
    } else if (stalls.StallsAt(www->DownloadProgress())) {
      ReportStall(assetName, www->Url());
    }
    co_await NextFrame();
  }
}

void RemoteAssetLoader::ReportStall(const std::string& assetName, const std::string& url) const {
  LoggingManager::Log("Time Alive Max reached! " + url);
  Tell(assetPoorConnectionCallbacks, assetName, url);
}

void RemoteAssetLoader::Hold(AssetRecord& asset) {
  if (!std::exchange(asset.holdsBundle, true)) _cache.IncRefCount(asset.assetPath);
}

// Returns an error text if the bundle is damaged. It is not an error if the asset is missing from the bundle.
std::string RemoteAssetLoader::Take(AssetRecord& asset, bool loadAll) {
  const Bundle& bundle = *_cache.GetCachedBundle(asset.assetPath);
  if (loadAll && bundle.HoldsScenes()) return "";  // scenes are loaded by name, from the open bundle
  if (loadAll) bundle.LoadAll();
  asset.resource = bundle.Load(asset.assetName);
  if (!bundle.Damaged()) return "";
  asset.resource = nullptr;                       // parts of it may be missing
  BundleStore::Forget(asset.url, asset.version);  // the next try downloads it again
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
  for (const auto& [path, download] : std::exchange(_downloads, {})) download.fetch->Cancel();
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
