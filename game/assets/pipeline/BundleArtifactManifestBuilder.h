#pragma once

#include "game/assets/pipeline/ManifestBuilder.h"

// Makes the manifest from the bundles that the build has made and the text manifests beside them. Its version
// is made of all bundles' checksums: it changes exactly when one of them does.
class BundleArtifactManifestBuilder final : public ManifestBuilder {
 public:
  using ManifestBuilder::ManifestBuilder;

 private:
  Json::Value OnBuildManifest(const std::string& versionedBundlesDir, const std::string& targetBundlePath,
                              BundleInfos& allBundleInfos) override;
  std::string OnGetManifestVersion(const std::string& targetBundlePath) override;
  void AddBundle(const Json::Value& root, const std::string& manifestPath, BundleInfos& allBundleInfos) const;
};
