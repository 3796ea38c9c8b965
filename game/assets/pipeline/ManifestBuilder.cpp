#include "game/assets/pipeline/ManifestBuilder.h"

#include "engine/content/FileSet.h"
#include "engine/device/Preferences.h"
#include "game/assets/quality/QualitySettingsManager.h"
#include "game/cellar/FileUtils.h"
#include "game/cellar/LoggingManager.h"
#include "json/Compiler.h"
#include "json/Text.h"
#include "json/Writer.h"

namespace {

std::string Replace(std::string text, std::string_view what, std::string_view with) {
  const size_t begin = text.rfind(what);
  return begin == std::string::npos ? text : text.replace(begin, what.size(), with);
}

}  // namespace

void ManifestBuilder::BundleInfo::Parse(const Json::Value& entry) {
  bytes = entry[AssetManifest::bundleFieldNameBytes].AsLong();
  crc = entry[AssetManifest::bundleFieldNameCRC].AsLong();
  if (entry.Has(AssetManifest::bundleFieldNameHash)) hash = entry[AssetManifest::bundleFieldNameHash].Text();
  for (const Json::Value name : entry[AssetManifest::bundleFieldNameDependencies].Elements())
    dependencies.push_back(name.Text());
  std::ranges::sort(dependencies);
}

bool ManifestBuilder::BundleInfo::IsEqual(const BundleInfo& other) const {
  return hash == other.hash && bytes == other.bytes && crc == other.crc &&
         std::ranges::is_permutation(dependencies, other.dependencies);
}

void ManifestBuilder::BuildManifest(const std::string& versionedBundlesDir,
                                    const std::string& targetBundlePath, const std::string& targetName,
                                    const std::string& manifestFile, const std::string& versionName,
                                    bool writeManifestVersion, BundleInfos& allBundleInfos,
                                    const std::function<std::string()>& onGetExternalManifestVersion) {
  LogCall("ManifestBuilder::BuildManifest", {versionedBundlesDir, targetBundlePath, targetName, manifestFile,
                                             versionName, writeManifestVersion ? "True" : "False"});
  _manifestFilename = manifestFile;
  _versionName = versionName;
  const Json::Value root = OnBuildManifest(versionedBundlesDir, targetBundlePath, allBundleInfos);
  const std::string version =
      onGetExternalManifestVersion ? onGetExternalManifestVersion() : OnGetManifestVersion(targetBundlePath);
  LoggingManager::Log("[DATA PIPELINE]::BuildManifest: " + versionName + ": " + version);
  // Write the manifest before its version, so that nobody looks for a manifest that is not there yet.
  WriteManifestFile(versionedBundlesDir, targetName, version, root);
  if (writeManifestVersion) WriteManifestVersionFile(targetBundlePath, version);
}

void ManifestBuilder::WriteManifestVersionFile(const std::string& targetBundlePath,
                                               const std::string& manifestVersion) const {
  LoggingManager::Log("[DATA PIPELINE]::ManifestBuilder::_WriteManifestVersionFile( " + targetBundlePath +
                      ", " + manifestVersion + " )");
  const std::string name = Json::AsciiLower(_versionName);
  Write(FileUtils::MakeFilePath({targetBundlePath, Replace(name, "version", "") + ".version.json"}),
        Json::Writer::Write(Json::Value::Object({{_versionName, manifestVersion}}), false));
  LoggingManager::LogWarning("[DATA PIPELINE]: asset.version.json contents are now: \"" + _versionName +
                             "\":\"" + manifestVersion + "\"");
  if (_versionName == "AssetVersion" && manifestVersion == "Editor") {
    LoggingManager::Log(
        "[DATA PIPELINE]::BuildManifest: \"AssetVersion\" is \"Editor\". Unless overwritten by a later step, "
        "these asset bundles WILL NOT WORK ON DEVICE. Check below for a message confirming the rewrite.");
  }
}

void ManifestBuilder::WriteManifestFile(const std::string& versionedBundlesDir, const std::string& targetName,
                                        const std::string& manifestVersion, const Json::Value& root) const {
  LogCall("ManifestBuilder::_WriteManifestVersionFile", {versionedBundlesDir, targetName, manifestVersion});
  root.SetItem(AssetManifest::subsectionNameRevision, 0);
  const std::string name = Replace(Replace(_manifestFilename, "{0}", manifestVersion), "{1}", targetName);
  const std::string path = FileUtils::MakeFilePath({versionedBundlesDir, name});
  Write(path, Json::Compiler::Compile(root));
  Write(FileUtils::StripExtensionFromFile(path) + ".txt", Json::Writer::Write(root, false));
}

void ManifestBuilder::Write(const std::string& path, std::string bytes) const {
  if (writeFile) return writeFile(path, std::move(bytes));
  if (!WriteFile(path, bytes)) throw std::runtime_error("cannot write " + path);
}

Json::Value ManifestBuilder::CreateRoot() {
  return Json::Value::Object({{AssetManifest::subsectionBundleMap, Json::Value::Object()},
                              {AssetManifest::subsectionNameAssets, Json::Value::Object()}});
}

Json::Value ManifestBuilder::CreateAssetJsonForManifestEntry(const AssetManifest::AssetData& entry) {
  const Json::Value json = Json::Value::Object({
      {AssetManifest::fieldNameVersion, entry.version},
      {AssetManifest::fieldNameCrc, int64_t{entry.crc}},
      {AssetManifest::fieldNameBundle, entry.bundleName},
      {AssetManifest::fieldNamePath, entry.localPath},
  });
  if (entry.forcedLocal) json.SetItem(AssetManifest::fieldNameForcedLocal, true);
  return json;
}

void ManifestBuilder::CreateBundleJsonForBundleInfo(const Json::Value& bundles, const BundleInfo& info) {
  const Json::Value json = Json::Value::Object({
      {AssetManifest::bundleFieldNameCRC, info.crc},
      {AssetManifest::bundleFieldNameMainAsset, info.mainAsset},
      {AssetManifest::bundleFieldNameBytes, info.bytes},
      {AssetManifest::bundleFieldNameHash, info.hash},
  });
  if (!info.dependencies.empty()) {
    const Json::Value names = Json::Value::Array();
    for (const std::string& name : info.dependencies) names.Append(name);
    json.SetItem(AssetManifest::bundleFieldNameDependencies, names);
  }
  bundles.SetItem(info.bundleName, json);
}

std::string ManifestBuilder::LocalPathOf(std::string assetFile) const {
  std::ranges::replace(assetFile, '\\', '/');
  if (!_dataFolder.empty() && assetFile.starts_with(_dataFolder + "/"))
    assetFile.erase(0, _dataFolder.size() + 1);
  const size_t name = assetFile.rfind('/');
  return name == assetFile.npos ? "" : FileUtils::TrimExtension(assetFile.substr(0, name));
}

void ManifestBuilder::LogCall(std::string_view name, std::initializer_list<std::string_view> arguments) {
  LoggingManager::Log("[DATA PIPELINE]::" + std::string(name) + "(" + FileUtils::MakePath(',', arguments) +
                      ")");
}

ManifestBuilder::BundleInfo* ManifestBuilder::GetBundleInfoByName(std::string_view name, BundleInfos& infos) {
  const auto info = std::ranges::find(infos, name, &BundleInfo::bundleName);
  return info == infos.end() ? nullptr : &*info;
}

std::string ManifestBuilder::GetAssetManifestDirectoryName() {
  return Preferences::GetString(AndroidEditorBuildTargetPref,
                                QualitySettingsManager::DefaultAndroidPlayerType);
}
