#include "game/assets/pipeline/BundleArtifactManifestBuilder.h"

#include <set>

#include "engine/base/Crypto.h"
#include "engine/content/FileSet.h"
#include "game/assets/pipeline/TerribleYamlParser.h"
#include "game/cellar/FileUtils.h"
#include "game/cellar/LoggingManager.h"

namespace {

const std::string extension = ".manifest";
const std::string logPrefix = "[DATA PIPELINE]::BundleArtifactManifestBuilder";

// Sorted, so that the order is the same on every machine. Files in deeper folders come first.
std::vector<std::string> ManifestsBelow(const std::string& folder) {
  std::vector<std::string> files = Folder(folder).Names();
  std::erase_if(files, [](const std::string& file) { return !file.ends_with(extension); });
  std::ranges::sort(files, {},
                    [](const std::string& file) { return std::pair(-std::ranges::count(file, '/'), file); });
  return files;
}

void ReportMissingBundle(const std::string& path) {
  const std::string prefix = logPrefix + "::OnBuildManifest: No bundle file exists for ";
  LoggingManager::LogError(
      prefix + "bundle: \"" + path +
      "\". This could be caused by a stray .manifest file with no matching bundle. If file: \"" + path +
      extension + "\" exists, try manually deleting it and running this again.");
  if (!path.ends_with("data")) return;
  LoggingManager::LogError(
      prefix +
      "data bundle: DATA BUNDLE NOT BUILT. The game will crash at startup and/or use outdated data.");
}

std::set<std::string> BundlesOfBuild(const std::string& folder) {
  const auto main = TerribleYamlParser::TerribleParseBundleManifest(
      FileUtils::MakeFilePath({folder, FileUtils::StripPathFromFileName(folder) + extension}));
  if (!main) throw std::runtime_error("there is no main manifest in " + folder);
  std::set<std::string> names;
  for (const TerribleYamlParser::ParsedBundleInfo& bundle : main->assetBundleInfos) {
    names.insert(bundle.bundleName);
    names.insert(bundle.dependencies.begin(), bundle.dependencies.end());
  }
  if (names.empty()) LoggingManager::LogWarning("OnGetManifestVersion: asset bundle information is null");
  return names;
}

}  // namespace

Json::Value BundleArtifactManifestBuilder::OnBuildManifest(const std::string& versionedBundlesDir,
                                                           const std::string& targetBundlePath,
                                                           BundleInfos& allBundleInfos) {
  LogCall("BundleArtifactManifestBuilder::OnBuildManifest", {versionedBundlesDir, targetBundlePath});
  const Json::Value root = CreateRoot();
  for (const std::string& file : ManifestsBelow(targetBundlePath))
    AddBundle(root, FileUtils::MakeFilePath({targetBundlePath, file}), allBundleInfos);
  LoggingManager::Log(logPrefix + ": Rewriting asset manifest based on bundle artifacts");
  return root;
}

void BundleArtifactManifestBuilder::AddBundle(const Json::Value& root, const std::string& manifestPath,
                                              BundleInfos& allBundleInfos) const {
  const auto parsed = TerribleYamlParser::TerribleParseAssetManifest(manifestPath);
  if (!parsed) return;  // the main manifest
  const std::string path = FileUtils::StripExtensionFromFile(manifestPath);
  const std::optional<std::string> bytes = ReadFile(path);
  if (!bytes) return ReportMissingBundle(path);
  BundleInfo* const info = GetBundleInfoByName(parsed->bundleName, allBundleInfos);
  if (!info) {
    return LoggingManager::LogWarning(
        logPrefix + "::OnBuildManifest: Manifest file exists for unknown bundle: " + parsed->bundleName);
  }

  info->crc = parsed->crc;
  info->hash = Crypto::Sha1Text(*bytes);
  info->bytes = std::ssize(*bytes);
  info->mainAsset = parsed->assets.empty() ? "" : TerribleYamlParser::TrimPath(parsed->assets.front());
  info->dependencies = parsed->dependencies;
  CreateBundleJsonForBundleInfo(root[AssetManifest::subsectionBundleMap], *info);

  const auto crc = static_cast<uint32_t>(parsed->crc);
  const auto version = static_cast<int32_t>(std::abs(int64_t{static_cast<int32_t>(crc)}));
  for (const std::string& asset : parsed->assets) {
    const AssetManifest::AssetData entry{TerribleYamlParser::TrimPath(asset),
                                         version,
                                         crc,
                                         info->bundleName,
                                         LocalPathOf(asset),
                                         info->forceLocal};
    root[AssetManifest::subsectionNameAssets].SetItem(entry.assetName,
                                                      CreateAssetJsonForManifestEntry(entry));
  }
}

std::string BundleArtifactManifestBuilder::OnGetManifestVersion(const std::string& targetBundlePath) {
  LogCall("BundleArtifactManifestBuilder::OnGetManifestVersion", {targetBundlePath});
  std::string checksums;
  for (const std::string& name : BundlesOfBuild(targetBundlePath)) {
    const std::string path = FileUtils::MakeFilePath({targetBundlePath, name + extension});
    if (const auto bundle = TerribleYamlParser::TerribleParseAssetManifest(path))
      checksums += std::to_string(bundle->crc);
    else
      LoggingManager::LogWarning(logPrefix + "::OnGetManifestVersion: Unable to find manifest: " + path);
  }
  return Crypto::Sha1Text(checksums);
}
