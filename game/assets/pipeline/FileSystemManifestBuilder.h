#pragma once

#include "game/assets/pipeline/ManifestBuilder.h"

// Creates the manifest from the files of the project, before any bundles are built. Devices cannot use it.
class FileSystemManifestBuilder final : public ManifestBuilder {
 public:
  using ManifestBuilder::ManifestBuilder;

 private:
  Json::Value OnBuildManifest(const std::string& versionedBundlesDir, const std::string& targetBundlePath,
                              BundleInfos& allBundleInfos) override;
  std::string OnGetManifestVersion(const std::string& targetBundlePath) override;
  void AddAssets(const Json::Value& assets, BundleInfo& info) const;
};
