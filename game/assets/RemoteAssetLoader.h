#pragma once

#include "engine/base/HandlerList.h"
#include "engine/web/BundleFetch.h"
#include "game/assets/BundleCache.h"
#include "game/assets/IAssetLoader.h"

// Downloads bundles from the asset server, and loads assets from them. Each bundle is downloaded only once,
// however many of its assets are needed. Downloads that make no progress are reported, and end after a while.
class RemoteAssetLoader final : public IAssetLoader {
 public:
  std::string_view Name() const override { return "Remote"; }
  Routine LoadAsset(std::shared_ptr<AssetRecord> asset, bool loadAll, Loaded loaded,
                    bool preloadOnly) override;
  void LoadAssetNow(AssetRecord& asset) override;
  void UnloadAsset(AssetRecord& asset) override;

  void Update() { _cache.Update(); }
  void Purge();  // cancels all loads; their callbacks get nothing
  void Teardown();

  // Only real downloads count, not bundles that are already on the device.
  bool Downloading() const;
  std::vector<std::pair<std::string, float>> GetDownloadProgress() const;  // by bundle path, 0 to 1

  // These report a poor connection each time that there was no progress for `timeoutMax` seconds. They end
  // with the transfer, or after `numMaxTimeouts` reports. The first function then leaves the transfer as it
  // is. The second one sends the request itself, and aborts it.
  Routine DownloadWWWWithTimeout(std::string assetName, std::shared_ptr<BundleFetch> www, float timeoutMax,
                                 int32_t numMaxTimeouts);
  Routine DownloadWithTimeout(std::string assetName, std::shared_ptr<WebRequest> www, float timeoutMax,
                              int32_t numMaxTimeouts);

  HandlerList<const std::string&> assetDownloadCallbacks;
  HandlerList<const std::string&, const std::string&, const std::string&> assetDownloadedCallbacks;
  HandlerList<const std::string&, const std::string&> assetPoorConnectionCallbacks;

 private:
  struct Download {
    std::shared_ptr<BundleFetch> fetch;
    bool inCache;
  };
  class Listing;

  Routine Fetch(std::shared_ptr<AssetRecord> asset, std::string* error);
  void ReportStall(const std::string& assetName, const std::string& url) const;
  void Hold(AssetRecord& asset);
  std::string Take(AssetRecord& asset, bool loadAll);

  BundleCache _cache;
  std::map<std::string, Download> _downloads;  // by bundle path
  int32_t _purges = 0;
};
