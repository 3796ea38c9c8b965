#pragma once

#include <fstream>

#include "json/Standard.h"

class AssetMismatchException : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

// Compares the bundles that one build has made for several platforms. Each platform has a folder, with a text
// manifest for each bundle, and one for the whole folder, named like it. Every bundle must have the same
// assets on all platforms. Missing ones are written to a file with the date in the working directory.
class AssetBundleCrossPlatformValidation {
 public:
  // Both throw an AssetMismatchException if the folders cannot be compared.
  explicit AssetBundleCrossPlatformValidation(const std::string& basePath);
  int32_t GetMissingFileCount();  // call this only once

 private:
  using Lines = std::vector<std::string>;
  struct ManifestFileStruct {
    std::string fileName, manifest;
    Lines allAssetFiles;
  };

  void ReadBuildDirectory(const std::string& directory);
  Lines GetAssetDataFromManifestFile(const std::string& path);
  int32_t CompareToMasterAssetList(const ManifestFileStruct& file);
  [[noreturn]] void Fail(const std::string& message);

  std::ofstream _logFile;
  Lines _buildDirs;
  Lines _allManifestFiles;  // of the first folder, except the one for the whole folder
  std::map<std::string, Lines> _masterManifestLists;
  std::vector<ManifestFileStruct> _manifestFileDataList;
};

struct AssetBundleUtils {
  // The arguments are "-TestPath FOLDER", or "-Branch B -Changelist C -AssetVer V" for a build in the build
  // machine's archive. The environment variable OSTREL_BUNDLE_ARCHIVE names the archive's folder. Throws if
  // an asset is missing on any platform.
  static void CrossPlatformAssetVerification(const std::vector<std::string>& arguments);
};
