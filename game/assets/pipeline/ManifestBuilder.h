#pragma once

#include "game/assets/AssetManifest.h"

// Writes the manifests that AssetManifest reads: a compiled one, the same as text, and a file with its
// version. Derived classes provide the contents.
class ManifestBuilder {
 public:
  struct AssetPathPair {
    std::string assetDBPath, name, path, parentBundleName;
  };

  // A bundle as the pipeline defines it. The builders add what they find out.
  struct BundleInfo {
    int64_t crc = 0;
    std::string bundleName, bundlePath;
    std::vector<AssetPathPair> containedAssets;
    std::vector<std::string> dependencies;
    int64_t bytes = 0;
    std::string hash, mainAsset;
    bool forceLocal = false;
    Json::Value excludeArr = Json::Value::Array(), whitelistExtensions = Json::Value::Array();

    void Parse(const Json::Value& entry);         // reads an entry of a manifest's "bundles"
    bool IsEqual(const BundleInfo& other) const;  // same file, same dependencies
  };
  using BundleInfos = std::vector<BundleInfo>;

  static constexpr const char* AndroidEditorBuildTargetPref = "AndroidEditorBuildTargetPref";

  // Paths of assets are written relative to the data folder.
  explicit ManifestBuilder(std::string dataFolder = "") : _dataFolder(std::move(dataFolder)) {}
  virtual ~ManifestBuilder() = default;

  // For builds that write the files themselves. Without it, files are written to the disk, and errors throw.
  std::function<void(const std::string& path, std::string bytes)> writeFile;

  // In the manifest's name, {0} stands for its version and {1} for the target. It goes to the versioned
  // folder. For the version name "AssetVersion", "asset.version.json" is written next to the bundles.
  void BuildManifest(const std::string& versionedBundlesDir, const std::string& targetBundlePath,
                     const std::string& targetName, const std::string& manifestFile,
                     const std::string& versionName, bool writeManifestVersion, BundleInfos& allBundleInfos,
                     const std::function<std::string()>& onGetExternalManifestVersion = nullptr);

  static BundleInfo* GetBundleInfoByName(std::string_view name, BundleInfos& infos);
  static std::string GetAssetManifestDirectoryName();

 protected:
  // The root, which contains "bundles" and "assets".
  virtual Json::Value OnBuildManifest(const std::string& versionedBundlesDir,
                                      const std::string& targetBundlePath, BundleInfos& allBundleInfos) = 0;
  virtual std::string OnGetManifestVersion(const std::string& targetBundlePath) = 0;

  static Json::Value CreateRoot();
  static Json::Value CreateAssetJsonForManifestEntry(const AssetManifest::AssetData& entry);
  static void CreateBundleJsonForBundleInfo(const Json::Value& bundles, const BundleInfo& info);
  std::string LocalPathOf(std::string assetFile) const;
  static void LogCall(std::string_view name, std::initializer_list<std::string_view> arguments);

 private:
  void WriteManifestVersionFile(const std::string& targetBundlePath,
                                const std::string& manifestVersion) const;
  void WriteManifestFile(const std::string& versionedBundlesDir, const std::string& targetName,
                         const std::string& manifestVersion, const Json::Value& root) const;
  void Write(const std::string& path, std::string bytes) const;

  const std::string _dataFolder;
  std::string _manifestFilename, _versionName;
};
