#pragma once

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

  std::vector<AssetRecord::AssetDownload> assetDownloadCallbacks;
  std::vector<AssetRecord::AssetDownloaded> assetDownloadedCallbacks;
  std::vector<AssetRecord::AssetPoorConnection> assetPoorConnectionCallbacks;

 private:
  struct Download {
    std::unique_ptr<BundleFetch> fetch;
    std::string url;
    bool inCache;
  };

  Routine Fetch(std::shared_ptr<AssetRecord> asset, std::string* error);
  Routine WatchForStalls(std::string path);
  void Hold(AssetRecord& asset);
  std::string Take(AssetRecord& asset, bool loadAll);

  BundleCache _cache;
  std::map<std::string, Download> _downloads;  // by bundle path
  int32_t _purges = 0;
};
