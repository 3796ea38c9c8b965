#pragma once

#include "json/Value.h"

// Writes the manifests that AssetManifest reads, from the bundles that the build has made and the text
// manifests beside them. Its version is made of all bundles' checksums: it changes exactly when one of them
// does.
class ManifestBuilder {
 public:
  using Files = std::vector<std::pair<std::string, std::string>>;  // bytes by name

  // The compiled manifest, the same to read, and the file that names its version:
  // "Assets.manifest.{0}.{1}.bin" for the target "Android" and the version name "AssetVersion" gives also
  // "asset.version.json".
  static Files BuildManifest(const std::string& targetBundlePath, const std::string& targetName,
                             const std::string& manifestFile, const std::string& versionName);

  // Members "bundles" and "assets". Throws when a bundle that the main manifest names is missing.
  static Json::Value OnBuildManifest(const std::string& targetBundlePath);
  static std::string OnGetManifestVersion(const std::string& targetBundlePath);
};
