#pragma once

#include "engine/objects/Component.h"
#include "game/assets/AssetHandle.h"
#include "game/assets/IAssetLoader.h"

// The loads that wait for their turn. It limits how many downloads run at once.
class AssetLoadQueue {
 public:
  struct AssetRequest {
    std::string assetName;
    IAssetLoader::Loaded callback;
    bool loadAll = false;
    bool downloadOnly = false;
    IAssetLoader* loader = nullptr;
    std::shared_ptr<AssetRecord> asset;
    std::string bundlePath;  // empty: it never counts as a download
    bool isDownloading = false;
  };
  using PanicCallback = Action<const std::string&>;

  void Setup(Component& loadingHelper, int32_t maxAsyncLoads);
  void Teardown();

  // A request counts as waiting from the moment it is made; activating it puts it into the queue.
  std::shared_ptr<AssetRequest> GetRequestObject();
  void ActivateRequest(std::shared_ptr<AssetRequest> request) { _loadQueue.push_back(std::move(request)); }
  // Once a frame: starts what may start.
  void Update(bool throttleLoading, const PanicCallback& panicCallback);
  // The bundles that have yet to be downloaded, each once.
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
