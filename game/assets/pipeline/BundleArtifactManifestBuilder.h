#pragma once

#include "game/assets/pipeline/ManifestBuilder.h"

// Creates the manifest from the finished bundles, and from the text manifests next to them. Its version is
// calculated from the checksums of all bundles, so it changes only when one of them does.
class BundleArtifactManifestBuilder final : public ManifestBuilder {
 public:
  using ManifestBuilder::ManifestBuilder;

 private:
  Json::Value OnBuildManifest(const std::string& versionedBundlesDir, const std::string& targetBundlePath,
                              BundleInfos& allBundleInfos) override;
  std::string OnGetManifestVersion(const std::string& targetBundlePath) override;
  void AddBundle(const Json::Value& root, const std::string& manifestPath, BundleInfos& allBundleInfos) const;
};
