#include "game/assets/AssetManifest.h"

#include <filesystem>

#include "engine/content/FileSet.h"
#include "game/cellar/FileUtils.h"
#include "game/cellar/LoggingManager.h"
#include "json/Compiler.h"

namespace {

const std::vector<std::string> none;

AssetManifest::BundleInfo ReadBundle(std::string name, const Json::Value& value) {
  AssetManifest::BundleInfo bundle;
  bundle.bundleName = std::move(name);
  bundle.mainAsset = value[AssetManifest::bundleFieldNameMainAsset].Text();
  bundle.hash = value[AssetManifest::bundleFieldNameHash].Text();
  bundle.bytes = value[AssetManifest::bundleFieldNameBytes].AsLong();
  bundle.crc = static_cast<uint32_t>(value[AssetManifest::bundleFieldNameCRC].AsLong());
  for (const Json::Value dependency : value[AssetManifest::bundleFieldNameDependencies].Elements()) {
    bundle.dependencies.push_back(dependency.Text());
  }
  return bundle;
}

// Built-in resources use paths that start below the folder "Resources".
std::string ResourcePath(const AssetManifest::AssetData& asset) {
  const std::string path = FileUtils::MakeFilePath({asset.localPath, asset.assetName});
  constexpr std::string_view folder = "Resources/";
  const size_t begin = path.find(folder);
  return begin == std::string::npos ? path : path.substr(begin + folder.size());
}

}  // namespace

bool AssetManifest::Load(const std::string& manifestFilePath) {
  LoggingManager::Log("Loading manifestFilePath: " + manifestFilePath);
  std::optional<std::string> bytes = ReadFile(manifestFilePath);
  if (!bytes) return false;
  try {
    LoadFromBytes(std::move(*bytes));
    return true;
  } catch (const std::exception& exception) {
    LoggingManager::LogWarning(
        exception.what() + std::string("/n++ Manifest File probably does not exist in ") + manifestFilePath);
    Teardown();
    DeleteAssetManifest(manifestFilePath);
    return false;
  }
}

void AssetManifest::LoadFromBytes(std::string bytes) {
  Teardown();
  const Json::Value root = Json::Compiler::Parse(std::move(bytes));
  _assetsRaw = root[subsectionNameAssets];
  for (const auto& [name, bundle] : root[subsectionBundleMap].Members()) {
    _bundleToAsset.insert_or_assign(std::string(name), ReadBundle(std::string(name), bundle));
  }
  RefuseCircles();
  _assets.reserve(static_cast<size_t>(_assetsRaw.Size()));
  _revision = root[subsectionNameRevision].AsInt();
  _loaded = true;
}

// Throws if a bundle depends on itself, as it could never load. Follows main assets, like loading does.
void AssetManifest::RefuseCircles() const {
  constexpr size_t longestChain = 100;
  std::unordered_map<std::string, size_t> chains;  // the longest chain below each asset that is done
  const std::function<size_t(const std::string&, size_t)> chainBelow = [&](const std::string& asset,
                                                                           size_t above) {
    const auto known = chains.find(asset);
    size_t below = known == chains.end() ? 0 : known->second;
    if (above + below > longestChain) throw std::runtime_error("The bundle of " + asset + " needs itself");
    if (known != chains.end()) return below;
    for (const std::string& needed : GetDependenciesForAsset(asset))
      below = std::max(below, 1 + chainBelow(needed, above + 1));
    return chains[asset] = below;
  };
  for (const auto& [name, bundle] : _bundleToAsset) {
    if (!bundle.dependencies.empty()) chainBelow(bundle.mainAsset, 0);
  }
}

void AssetManifest::Teardown() {
  _assets.clear();
  _assetsRaw = Json::Value();
  _bundleToAsset.clear();
}

void AssetManifest::DeleteAssetManifest(const std::string& manifestFilePath) {
  LoggingManager::Log("deleting manifestFilePath: " + manifestFilePath);
  std::error_code error;
  std::filesystem::remove(manifestFilePath, error);
  if (error) {
    LoggingManager::LogError(error.message() + "/n++ Manifest File probably does not exist in " +
                             manifestFilePath);
  }
}

const AssetManifest::AssetData* AssetManifest::TryGetData(const std::string& assetName) const {
  if (const auto known = _assets.find(assetName); known != _assets.end()) return &known->second;
  const Json::Value raw = _assetsRaw[assetName];
  if (raw.IsNull()) return nullptr;
  AssetData data;
  data.assetName = assetName;
  data.version = raw[fieldNameVersion].AsInt();
  data.crc = static_cast<uint32_t>(raw[fieldNameCrc].AsLong());
  data.bundleName = raw[fieldNameBundle].Text();
  data.localPath = raw[fieldNamePath].Text();
  data.forcedLocal = raw[fieldNameForcedLocal].AsBoolean();
  return &_assets.emplace(assetName, std::move(data)).first->second;
}

const AssetManifest::BundleInfo* AssetManifest::FindBundle(std::string_view name) const {
  const auto bundle = _bundleToAsset.find(name);
  return bundle == _bundleToAsset.end() ? nullptr : &bundle->second;
}

bool AssetManifest::AssetExists(const std::string& assetName) const {
  const AssetData* asset = assetName.empty() ? nullptr : TryGetData(assetName);
  return asset && !asset->bundleName.empty();
}

AssetManifest::Location AssetManifest::GetResourceLocation(const std::string& assetName,
                                                           bool useBundles) const {
  if (!_loaded) {
    LoggingManager::LogWarning(
        "Attempting to get asset resource location before AssetManifest has been loaded");
    return {};
  }
  const AssetData* asset = TryGetData(assetName);
  if (!asset) {
    if (!SilentMode) LoggingManager::LogWarning("No resource location exists for asset named: " + assetName);
    return {};
  }
  Location location{.version = asset->version, .forcedLocal = asset->forcedLocal};
  if (const BundleInfo* bundle = FindBundle(asset->bundleName)) location.crc = bundle->crc;
  if (asset->forcedLocal) {
    location.path = ResourcePath(*asset);
  } else {
    location.path = useBundles ? asset->bundleName : asset->localPath;
  }
  return location;
}

AssetManifest::Location AssetManifest::GetBundlePath(const std::string& bundleName, bool useBundles) const {
  if (!_loaded) {
    LoggingManager::LogWarning("Attempting to get asset bundle before AssetManifest has been loaded");
    return {};
  }
  const BundleInfo* bundle = FindBundle(bundleName);
  if (!bundle) {
    const auto hashed = std::ranges::find_if(
        _bundleToAsset, [&](const auto& entry) { return entry.second.hash == bundleName; });
    if (hashed != _bundleToAsset.end()) bundle = &hashed->second;
  }

  Location location;
  if (bundle) location.bytes = bundle->bytes;
  if (const AssetData* main = bundle ? TryGetData(bundle->mainAsset) : nullptr) {
    location.version = main->version;
    location.crc = bundle->crc;
    location.forcedLocal = main->forcedLocal;
    const bool hashed = UseBundleHash && !bundle->hash.empty();
    location.path = !useBundles ? main->localPath : hashed ? bundle->hash : main->bundleName;
  }
  if ((!location.path || location.path->empty()) && !SilentMode) {
    LoggingManager::LogWarning("No bundle exists named: " + bundleName);
  }
  return location;
}

std::optional<std::string> AssetManifest::GetBundleName(const std::string& assetName) const {
  const AssetData* asset = TryGetData(assetName);
  return asset ? std::optional(asset->bundleName) : std::nullopt;
}

std::optional<std::string> AssetManifest::GetBundleForAsset(const std::string& assetName) const {
  if (!_loaded) {
    LoggingManager::LogWarning("Attempting to get asset bundle before AssetManifest has been loaded");
    return std::nullopt;
  }
  std::optional<std::string> bundle = GetBundleName(assetName);
  if (!bundle && !SilentMode) LoggingManager::LogWarning("No bundle exists for asset named: " + assetName);
  return bundle;
}

std::string AssetManifest::GetHashByBundleName(const std::string& bundleName) const {
  const BundleInfo* bundle = FindBundle(bundleName);
  return bundle ? bundle->hash : bundleName;
}

std::optional<std::string> AssetManifest::GetBundleMainAssetName(const std::string& bundleName) const {
  const BundleInfo* bundle = FindBundle(bundleName);
  return bundle ? std::optional(bundle->mainAsset) : std::nullopt;
}

const std::vector<std::string>& AssetManifest::GetDependenciesForAsset(const std::string& assetName) const {
  const AssetData* asset = TryGetData(assetName);
  const auto found = asset ? _bundleToAsset.find(asset->bundleName) : _bundleToAsset.end();
  if (found == _bundleToAsset.end()) return none;
  BundleInfo& bundle = found->second;
  if (!bundle.mainAssetDependencies) {
    bundle.mainAssetDependencies.emplace();
    for (const std::string& name : bundle.dependencies) {
      if (const BundleInfo* other = FindBundle(name)) {
        bundle.mainAssetDependencies->push_back(other->mainAsset);
      }
    }
  }
  return *bundle.mainAssetDependencies;
}

const std::vector<std::string>& AssetManifest::GetBundleDependenciesForBundle(
    const std::string& bundleName) const {
  const BundleInfo* bundle = FindBundle(bundleName);
  return bundle ? bundle->dependencies : none;
}
