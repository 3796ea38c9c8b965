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

// Reading an asset holds the frame up, so only so many have their turn in one.
bool HasTurnToLoad() {
  static int64_t frame = -1;
  static double begun = 0;
  if (std::exchange(frame, Clock::FrameNumber()) != Clock::FrameNumber()) begun = Clock::SinceStart();
  return Clock::SinceStart() - begun < LoadingTimePerFrame;
}

// The first picture of an asset must not have to wait for all that it is made of. A sound has none.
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

// Counts how often a transfer has stood still for too long. Progress forgives the time, not the count.
class StallCounter {
 public:
  explicit StallCounter(float limit) : _limit(limit) {}

  // Once a frame.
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

// What a listener throws is no reason for a load to fail.
template <class... A, class... Given>
void Tell(const HandlerList<A...>& listeners, const Given&... what) {
  Guarded([&] { listeners(what...); }, [] { return "a listener to downloads"; });
}

}  // namespace

// A fetch stands among the downloads for as long as this lives, however its routine ends.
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

  // Another asset of the same bundle may be fetching it.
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
    // Whoever gave it up meanwhile returns nothing any more.
    if (asset->dropped || !error.empty()) UnloadAsset(*asset);
  }
  asset->loading = false;
  loaded(error.empty() ? asset : nullptr, error);
}

// Brings the bundle into the cache and holds it for the asset, or says why not.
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

  // A line that breaks is no reason to end the game yet. One that stands still has had its time.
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

// Returns what is wrong with the bundle; an asset that is not in it is no error.
std::string RemoteAssetLoader::Take(AssetRecord& asset, bool loadAll) {
  const Bundle& bundle = *_cache.GetCachedBundle(asset.assetPath);
  if (loadAll && bundle.HoldsScenes()) return "";  // scenes are loaded by name, once the bundle is open
  if (loadAll) bundle.LoadAll();
  asset.resource = bundle.Load(asset.assetName);
  if (!bundle.Damaged()) return "";
  asset.resource = nullptr;                       // it may lack a part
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
