#pragma once

#include "json/Value.h"

// Where each asset is: in which bundle and version, or in the package. The content pipeline writes this file
// in compiled form. The entry of an asset is read only when it is needed.
class AssetManifest {
 public:
  struct AssetData {
    std::string assetName;
    int32_t version = 0;
    uint32_t crc = 0;
    std::string bundleName;
    std::string localPath;
    bool forcedLocal = false;  // comes with the package and is never downloaded

    bool operator==(const AssetData&) const = default;
  };

  struct BundleInfo {
    std::string bundleName;
    std::string mainAsset;
    std::string hash;  // the bundle's name on the server if UseBundleHash is on
    int64_t bytes = 0;
    uint32_t crc = 0;
    std::vector<std::string> dependencies;
    std::optional<std::vector<std::string>> mainAssetDependencies;
  };

  // Where something is. Without a path, it was not found.
  struct Location {
    std::optional<std::string> path;
    int32_t version = 0;
    uint32_t crc = 0;
    int64_t bytes = 0;  // of bundles
    bool forcedLocal = false;
  };

  bool UseBundleHash = false;
  bool SilentMode = false;  // no warnings about missing assets

  // False if the file does not exist; the data loaded before is then kept. Also false if the file is damaged.
  // It is then deleted, so that the next start downloads it again.
  bool Load(const std::string& manifestFilePath);
  void LoadFromBytes(std::string bytes);  // throws if they are damaged
  void Teardown();
  static void DeleteAssetManifest(const std::string& manifestFilePath);

  const AssetData* TryGetData(const std::string& assetName) const;
  bool AssetExists(const std::string& assetName) const;
  // The asset's bundle. Without bundles, its path in the project; if it is forced local, its resource path.
  Location GetResourceLocation(const std::string& assetName, bool useBundles) const;
  // A bundle by its name or its hash.
  Location GetBundlePath(const std::string& bundleName, bool useBundles) const;

  std::optional<std::string> GetBundleName(const std::string& assetName) const;
  // Warns when there is none.
  std::optional<std::string> GetBundleForAsset(const std::string& assetName) const;
  std::string GetHashByBundleName(const std::string& bundleName) const;  // the name itself if unknown
  std::optional<std::string> GetBundleMainAssetName(const std::string& bundleName) const;
  // The main assets of the bundles that the asset's bundle depends on.
  const std::vector<std::string>& GetDependenciesForAsset(const std::string& assetName) const;
  const std::vector<std::string>& GetBundleDependenciesForBundle(const std::string& bundleName) const;
  int32_t Revision() const { return _revision; }

  // The keys in the file. The content pipeline uses them, too.
  static constexpr const char* fieldNameVersion = "v";
  static constexpr const char* fieldNameCrc = "c";
  static constexpr const char* fieldNameBundle = "b";
  static constexpr const char* fieldNamePath = "p";
  static constexpr const char* fieldNameForcedLocal = "l";
  static constexpr const char* bundleFieldNameHash = "hash";
  static constexpr const char* bundleFieldNameBytes = "bytes";
  static constexpr const char* bundleFieldNameMainAsset = "mainAsset";
  static constexpr const char* bundleFieldNameDependencies = "dependencies";
  static constexpr const char* bundleFieldNameCRC = "crc";
  static constexpr const char* subsectionNameAssets = "assets";
  static constexpr const char* subsectionNameRevision = "revision";
  static constexpr const char* subsectionBundleMap = "bundles";

 private:
  const BundleInfo* FindBundle(std::string_view name) const;
  void RefuseCircles() const;

  bool _loaded = false;
  mutable std::unordered_map<std::string, AssetData> _assets;
  Json::Value _assetsRaw;
  mutable std::map<std::string, BundleInfo, std::less<>> _bundleToAsset;
  int32_t _revision = 0;
};
