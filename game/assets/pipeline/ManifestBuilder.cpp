#include "game/assets/pipeline/ManifestBuilder.h"

#include "engine/base/Crypto.h"
#include "engine/content/FileSet.h"
#include "game/assets/AssetManifest.h"
#include "game/assets/FileUtils.h"
#include "game/assets/pipeline/TerribleYamlParser.h"
#include "json/Compiler.h"
#include "json/Writer.h"

namespace {

std::string Replace(std::string text, std::string_view what, std::string_view with) {
  const size_t begin = text.find(what);
  return begin == std::string::npos ? text : text.replace(begin, what.size(), with);
}

Json::Value BundleEntry(const TerribleYamlParser::ParsedBundleInfo& bundle, const std::string& bytes) {
  const Json::Value entry = Json::Value::Object({
      {AssetManifest::bundleFieldNameCRC, bundle.crc},
      {AssetManifest::bundleFieldNameMainAsset, TerribleYamlParser::TrimPath(bundle.assets.at(0))},
      {AssetManifest::bundleFieldNameBytes, static_cast<int64_t>(bytes.size())},
      {AssetManifest::bundleFieldNameHash, Crypto::Sha1Text(bytes)},
  });
  if (!bundle.dependencies.empty()) {
    const Json::Value names = Json::Value::Array();
    for (const std::string& name : bundle.dependencies) names.Append(name);
    entry.SetItem(AssetManifest::bundleFieldNameDependencies, names);
  }
  return entry;
}

Json::Value AssetEntry(const TerribleYamlParser::ParsedBundleInfo& bundle, const std::string& path) {
  const auto crc = static_cast<uint32_t>(bundle.crc);
  const std::string folder = path.substr(0, path.rfind('/') == path.npos ? 0 : path.rfind('/'));
  return Json::Value::Object({
      {AssetManifest::fieldNameVersion, static_cast<int32_t>(std::abs(int64_t{static_cast<int32_t>(crc)}))},
      {AssetManifest::fieldNameCrc, int64_t{crc}},
      {AssetManifest::fieldNameBundle, bundle.bundleName},
      {AssetManifest::fieldNamePath, FileUtils::TrimExtension(folder)},
  });
}

// All bundles that the main manifest names, in the order of their names.
std::vector<TerribleYamlParser::ParsedBundleInfo> ReadBundles(const std::string& folder) {
  const std::string main = folder + "/" + FileUtils::StripPathFromFileName(folder) + ".manifest";
  const auto manifest = TerribleYamlParser::TerribleParseBundleManifest(main);
  if (!manifest) throw std::runtime_error("Unable to find manifest: " + main);
  std::vector<TerribleYamlParser::ParsedBundleInfo> bundles;
  for (const TerribleYamlParser::ParsedBundleInfo& info : manifest->assetBundleInfos) {
    const std::string path = folder + "/" + info.bundleName + ".manifest";
    auto bundle = TerribleYamlParser::TerribleParseAssetManifest(path);
    if (!bundle) throw std::runtime_error("Unable to find manifest: " + path);
    bundles.push_back(std::move(*bundle));
  }
  std::ranges::sort(bundles, {}, &TerribleYamlParser::ParsedBundleInfo::bundleName);
  return bundles;
}

}  // namespace

ManifestBuilder::Files ManifestBuilder::BuildManifest(const std::string& targetBundlePath,
                                                      const std::string& targetName,
                                                      const std::string& manifestFile,
                                                      const std::string& versionName) {
  const Json::Value root = OnBuildManifest(targetBundlePath);
  const std::string version = OnGetManifestVersion(targetBundlePath);
  root.SetItem(AssetManifest::subsectionNameRevision, 0);
  const std::string name = Replace(Replace(manifestFile, "{0}", version), "{1}", targetName);

  std::string versionFile = Replace(versionName, "Version", "");
  std::ranges::transform(versionFile, versionFile.begin(), [](uint8_t c) { return std::tolower(c); });
  return {
      {name, Json::Compiler::Compile(root)},
      {Replace(name, ".bin", ".txt"), Json::Writer::Write(root, false)},
      {versionFile + ".version.json",
       Json::Writer::Write(Json::Value::Object({{versionName, version}}), false)},
  };
}

Json::Value ManifestBuilder::OnBuildManifest(const std::string& targetBundlePath) {
  const Json::Value bundles = Json::Value::Object();
  const Json::Value assets = Json::Value::Object();
  for (const TerribleYamlParser::ParsedBundleInfo& bundle : ReadBundles(targetBundlePath)) {
    const std::string path = targetBundlePath + "/" + bundle.bundleName;
    const std::optional<std::string> bytes = ReadFile(path);
    if (!bytes) throw std::runtime_error("No bundle file exists for bundle: " + path);
    bundles.SetItem(bundle.bundleName, BundleEntry(bundle, *bytes));
    for (const std::string& asset : bundle.assets) {
      assets.SetItem(TerribleYamlParser::TrimPath(asset), AssetEntry(bundle, asset));
    }
  }
  return Json::Value::Object(
      {{AssetManifest::subsectionBundleMap, bundles}, {AssetManifest::subsectionNameAssets, assets}});
}

std::string ManifestBuilder::OnGetManifestVersion(const std::string& targetBundlePath) {
  std::string checksums;
  for (const TerribleYamlParser::ParsedBundleInfo& bundle : ReadBundles(targetBundlePath)) {
    checksums += std::to_string(bundle.crc);
  }
  return Crypto::Sha1Text(checksums);
}
