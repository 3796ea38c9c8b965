#include "game/assets/pipeline/FileSystemManifestBuilder.h"

#include "game/cellar/LoggingManager.h"

Json::Value FileSystemManifestBuilder::OnBuildManifest(const std::string&, const std::string&,
                                                       BundleInfos& allBundleInfos) {
  const Json::Value root = CreateRoot(), bundles = root[AssetManifest::subsectionBundleMap];
  for (BundleInfo& info : allBundleInfos) {
    if (info.containedAssets.empty()) continue;
    AddAssets(root[AssetManifest::subsectionNameAssets], info);
    CreateBundleJsonForBundleInfo(bundles, info);
  }
  if (!bundles.IsEmpty())
    LoggingManager::Log("[DATA PIPELINE]: Rewriting asset manifest based on files on disk");
  return root;
}

// The last asset becomes the main asset.
void FileSystemManifestBuilder::AddAssets(const Json::Value& assets, BundleInfo& info) const {
  for (const AssetPathPair& asset : info.containedAssets) {
    if (assets.Has(asset.name)) LoggingManager::LogWarning("Duplicate asset named: " + asset.name);
    info.mainAsset = asset.name;
    assets.SetItem(asset.name, CreateAssetJsonForManifestEntry({.assetName = asset.name,
                                                                .bundleName = info.bundleName,
                                                                .localPath = LocalPathOf(asset.path),
                                                                .forcedLocal = info.forceLocal}));
  }
}

std::string FileSystemManifestBuilder::OnGetManifestVersion(const std::string&) {
  return "Editor";
}
