#pragma once

#include "engine/base/Action.h"
#include "engine/content/Asset.h"

class IAssetLoader;

// One named asset (for a download, one bundle): where it comes from, what was loaded, and how many use it.
struct AssetRecord {
  using AssetDownload = Action<const std::string&>;  // name
  using AssetDownloaded =
      Action<const std::string&, const std::string&, const std::string&>;      // name, url, error
  using AssetPoorConnection = Action<const std::string&, const std::string&>;  // path, url

  std::string assetName;
  std::string assetPath;  // the bundle's hash or name; in the package, the resource's path
  std::string bundleName;
  std::string url;
  int32_t version = 0;
  uint32_t crc = 0;
  IAssetLoader* loader = nullptr;
  bool isAssetLocal = false;  // nothing to download
  std::vector<std::string> assetDependencies;
  const std::type_info* type = &typeid(Asset);  // that was asked for first

  Ref<Asset> resource;
  int32_t refCount = 0;
  bool loading = false;
  bool holdsBundle = false;  // one of the bundle's users is this asset
  bool dropped = false;      // nobody waits for it any more
  bool purged = false;       // its loads end with an error, though with no panic

  void AddRef() { ++refCount; }
  void Unref() { refCount = std::max(0, refCount - 1); }
  bool IsInCache() const;  // of what was downloaded before
};
