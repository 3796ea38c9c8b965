#pragma once

#include "engine/base/Action.h"
#include "engine/content/Asset.h"

class IAssetLoader;

// One asset, or one bundle for downloads: where it comes from, what was loaded, and how many uses it has.
struct AssetRecord {
  using AssetDownload = Action<const std::string&>;  // name
  // Gets the name, the URL and the error.
  using AssetDownloaded = Action<const std::string&, const std::string&, const std::string&>;
  using AssetPoorConnection = Action<const std::string&, const std::string&>;  // path, url

  std::string assetName;
  std::string assetPath;  // the bundle's hash or name; in the package, the resource's path
  std::string bundleName;
  std::string url;
  int32_t version = 0;
  uint32_t crc = 0;
  IAssetLoader* loader = nullptr;
  bool isAssetLocal = false;  // no download needed
  std::vector<std::string> assetDependencies;
  const std::type_info* type = &typeid(Asset);  // the first one requested

  Ref<Asset> resource;
  int32_t refCount = 0;
  bool loading = false;
  bool holdsBundle = false;  // this asset counts as a user of its bundle
  bool dropped = false;      // nothing waits for it any more
  bool purged = false;       // its loads end with an error, but without a panic

  void AddRef() { ++refCount; }
  void Unref() { refCount = std::max(0, refCount - 1); }
  bool IsInCache() const;  // whether it was downloaded before
};
