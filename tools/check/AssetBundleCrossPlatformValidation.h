#pragma once

#include <fstream>

#include "json/Standard.h"

class AssetMismatchException : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

// Compares the bundles that one build has made for several platforms: a folder for each, with a text manifest
// for each bundle, and one for the whole that bears the folder's name. What a bundle has on one platform it
// must have on all of them. What is missing is written to a file of the day in the working directory.
class AssetBundleCrossPlatformValidation {
 public:
  // All throw an AssetMismatchException for what cannot be compared.
  explicit AssetBundleCrossPlatformValidation(const std::string& basePath);
  int32_t GetMissingFileCount();  // once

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
  Lines _allManifestFiles;  // of the first folder, without the one for the whole
  std::map<std::string, Lines> _masterManifestLists;
  std::vector<ManifestFileStruct> _manifestFileDataList;
};

struct AssetBundleUtils {
  // "-TestPath FOLDER", or "-Branch B -Changelist C -AssetVer V" for a build in the archive of the build
  // machine, whose folder the environment's OSTREL_BUNDLE_ARCHIVE names. Throws when an asset is missing
  // somewhere.
  static void CrossPlatformAssetVerification(const std::vector<std::string>& arguments);
};
