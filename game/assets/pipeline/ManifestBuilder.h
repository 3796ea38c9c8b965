#pragma once

#include "game/assets/AssetManifest.h"

// Writes the manifests that AssetManifest reads: the compiled one, the same as text, and the file that names
// its version. What stands in them is for the kinds of builder to find out.
class ManifestBuilder {
 public:
  struct AssetPathPair {
    std::string assetDBPath, name, path, parentBundleName;
  };

  // A bundle as the pipeline has defined it. The builders fill in what they learn.
  struct BundleInfo {
    int64_t crc = 0;
    std::string bundleName, bundlePath;
    std::vector<AssetPathPair> containedAssets;
    std::vector<std::string> dependencies;
    int64_t bytes = 0;
    std::string hash, mainAsset;
    bool forceLocal = false;
    Json::Value excludeArr = Json::Value::Array(), whitelistExtensions = Json::Value::Array();

    void Parse(const Json::Value& entry);         // of a manifest's "bundles"
    bool IsEqual(const BundleInfo& other) const;  // the same file with the same needs
  };
  using BundleInfos = std::vector<BundleInfo>;

  static constexpr const char* AndroidEditorBuildTargetPref = "AndroidEditorBuildTargetPref";

  // The paths of assets are written down from the data folder on.
  explicit ManifestBuilder(std::string dataFolder = "") : _dataFolder(std::move(dataFolder)) {}
  virtual ~ManifestBuilder() = default;

  // For a build that writes its files itself. Without it they go to the disk, and what fails there is thrown.
  std::function<void(const std::string& path, std::string bytes)> writeFile;

  // The manifest's name has {0} for its version and {1} for the target. It goes into the versioned folder,
  // and beside the bundles goes "asset.version.json" for the version name "AssetVersion".
  void BuildManifest(const std::string& versionedBundlesDir, const std::string& targetBundlePath,
                     const std::string& targetName, const std::string& manifestFile,
                     const std::string& versionName, bool writeManifestVersion, BundleInfos& allBundleInfos,
                     const std::function<std::string()>& onGetExternalManifestVersion = nullptr);

  static BundleInfo* GetBundleInfoByName(std::string_view name, BundleInfos& infos);
  static std::string GetAssetManifestDirectoryName();

 protected:
  // The root with its "bundles" and "assets".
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
