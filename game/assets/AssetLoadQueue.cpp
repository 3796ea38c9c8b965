#include "game/assets/AssetLoadQueue.h"

#include "engine/objects/Layout.h"

static bool IsOnDevice(const AssetRecord& asset) {
  return asset.isAssetLocal || asset.IsInCache();
}

void AssetLoadQueue::Setup(Component& loadingHelper, int32_t maxAsyncLoads) {
  _loadingHelper = &loadingHelper;
  _maxAsyncRoutines = maxAsyncLoads;
}

void AssetLoadQueue::Teardown() {
  _loadingHelper = nullptr;
  // Loads that are still running end without a callback.
  for (const std::shared_ptr<AssetRequest>& request : _activeRequests) {
    request->callback = nullptr;
    request->isDownloading = false;
  }
  _loadQueue.clear();
  _activeRequests.clear();
  _loadingRoutines = 0;
}

std::shared_ptr<AssetLoadQueue::AssetRequest> AssetLoadQueue::GetRequestObject() {
  return _activeRequests.emplace_back(std::make_shared<AssetRequest>());
}

// A callback may throw, tear down the queue or request more assets, which then wait until the next frame.
void AssetLoadQueue::Update(bool throttleLoading, const PanicCallback& panicCallback) {
  size_t next = 0;
  for (size_t left = _loadQueue.size(); left > 0 && next < _loadQueue.size(); --left) {
    const std::shared_ptr<AssetRequest> request = _loadQueue[next];
    // This allows one download more than the limit. What is on the device does not wait for them.
    const bool isFull = throttleLoading && _loadingRoutines > _maxAsyncRoutines;
    if (request->asset->loading || (isFull && !IsOnDevice(*request->asset))) {
      ++next;
      continue;
    }
    _loadQueue.erase(_loadQueue.begin() + static_cast<ptrdiff_t>(next));
    ProcessRequest(request, panicCallback);
  }
}

void AssetLoadQueue::ProcessRequest(const std::shared_ptr<AssetRequest>& request,
                                    const PanicCallback& panicCallback) {
  if (request->asset->resource || request->asset->purged) return Complete(request, "");
  if (!_loadingHelper) return;

  request->isDownloading = !request->bundlePath.empty() && !IsOnDevice(*request->asset);
  if (request->isDownloading) ++_loadingRoutines;
  const auto loaded = [this, request, panicCallback](const std::shared_ptr<AssetRecord>& asset,
                                                     const std::string& error) {
    if (!error.empty()) panicCallback(error);
    if (request->isDownloading) _loadingRoutines = std::max(0, _loadingRoutines - 1);
    if (const Ref<Template> loadedTemplate = As<Template>(asset ? asset->resource : nullptr)) {
      loadedTemplate->Root().Send("OnAssetLoaded");
    }
    Complete(request, error);
  };
  _loadingHelper->Start(
      request->loader->LoadAsset(request->asset, request->loadAll, loaded, request->downloadOnly),
      request->loader);
}

void AssetLoadQueue::Complete(const std::shared_ptr<AssetRequest>& request, const std::string& error) {
  std::erase(_activeRequests, request);
  const bool isCancelled = error.empty() && request->asset->purged;
  request->callback(request->asset,
                    isCancelled ? "The load of " + request->assetName + " was cancelled" : error);
}

std::vector<std::string> AssetLoadQueue::GetRequestsInQueue() const {
  std::vector<std::string> waiting;
  for (const std::shared_ptr<AssetRequest>& request : _activeRequests) {
    if (request->bundlePath.empty() || IsOnDevice(*request->asset)) continue;
    if (std::ranges::find(waiting, request->bundlePath) == waiting.end())
      waiting.push_back(request->bundlePath);
  }
  return waiting;
}
