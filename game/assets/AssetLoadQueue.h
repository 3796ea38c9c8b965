#pragma once

#include "engine/objects/Component.h"
#include "game/assets/AssetHandle.h"
#include "game/assets/IAssetLoader.h"

// The loads that are waiting to start. The queue limits how many downloads run at once.
class AssetLoadQueue {
 public:
  struct AssetRequest {
    std::string assetName;
    IAssetLoader::Loaded callback;
    bool loadAll = false;
    bool downloadOnly = false;
    IAssetLoader* loader = nullptr;
    std::shared_ptr<AssetRecord> asset;
    std::string bundlePath;  // if empty, it does not count as a download
    bool isDownloading = false;
  };
  using PanicCallback = Action<const std::string&>;

  void Setup(Component& loadingHelper, int32_t maxAsyncLoads);
  void Teardown();

  // A new request counts as waiting at once, but only enters the queue when it is activated.
  std::shared_ptr<AssetRequest> GetRequestObject();
  void ActivateRequest(std::shared_ptr<AssetRequest> request) { _loadQueue.push_back(std::move(request)); }
  // Call this once per frame. It starts the loads that can start now.
  void Update(bool throttleLoading, const PanicCallback& panicCallback);
  // The bundles that still have to be downloaded, without duplicates.
  std::vector<std::string> GetRequestsInQueue() const;

 private:
  void ProcessRequest(const std::shared_ptr<AssetRequest>& request, const PanicCallback& panicCallback);
  void Complete(const std::shared_ptr<AssetRequest>& request, const std::string& error);

  int32_t _loadingRoutines = 0;
  int32_t _maxAsyncRoutines = 1;
  std::vector<std::shared_ptr<AssetRequest>> _loadQueue;
  std::vector<std::shared_ptr<AssetRequest>> _activeRequests;
  Ref<Component> _loadingHelper;  // runs the loads
};
