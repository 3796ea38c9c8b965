#pragma once

#include "engine/base/HandlerList.h"
#include "engine/web/BundleFetch.h"
#include "game/assets/BundleCache.h"
#include "game/assets/IAssetLoader.h"

// Fetches bundles from the asset server, each once however many assets of it are wanted, and loads assets out
// of them. A fetch that stands still is reported, and given up in the end.
class RemoteAssetLoader final : public IAssetLoader {
 public:
  std::string_view Name() const override { return "Remote"; }
  Routine LoadAsset(std::shared_ptr<AssetRecord> asset, bool loadAll, Loaded loaded,
                    bool preloadOnly) override;
  void LoadAssetNow(AssetRecord& asset) override;
  void UnloadAsset(AssetRecord& asset) override;

  void Update() { _cache.Update(); }
  void Purge();  // cancels what is under way; whoever waits for it gets nothing
  void Teardown();

  // What has to be downloaded; bundles of the store do not count.
  bool Downloading() const;
  std::vector<std::pair<std::string, float>> GetDownloadProgress() const;  // by bundle path, 0 to 1

  // They report a poor connection each time that the progress has stood still for timeoutMax seconds, and end
  // with the transfer or after so many reports. The first leaves its fetch as it is; the second sends its
  // request itself, and aborts it.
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
