#include "game/assets/pipeline/TerribleYamlParser.h"

#include "engine/content/FileSet.h"
#include "game/cellar/FileUtils.h"
#include "game/cellar/LoggingManager.h"
#include "json/Text.h"

namespace {

// The text after the key, on the same line; "" if the key is missing.
std::string_view ValueAfter(std::string_view text, std::string_view key) {
  const size_t begin = text.find(key);
  if (begin == std::string_view::npos) return "";
  text.remove_prefix(begin + key.size());
  return Json::Trim(text.substr(0, text.find('\n')));
}

int64_t ReadCrc(std::string_view text) {
  const std::string_view value = ValueAfter(text, "CRC:");
  const std::optional<int64_t> crc =
      Json::ParseInteger(value, std::numeric_limits<int64_t>::min(), std::numeric_limits<int64_t>::max());
  if (!crc) LoggingManager::Log("Could not parse CRC: " + std::string(value));
  return crc.value_or(0);
}

// The "- item" lines between two keys.
std::vector<std::string> ItemsBetween(std::string_view text, std::string_view first, std::string_view next) {
  std::vector<std::string> items;
  const size_t begin = text.find(first);
  if (begin == std::string_view::npos) return items;
  text.remove_prefix(begin + first.size());
  text = text.substr(0, next.empty() ? std::string_view::npos : text.find(next));
  TerribleYamlParser::Foreach(text, [&items](const std::string& item) {
    if (!item.empty()) items.push_back(item);
  });
  return items;
}

}  // namespace

std::optional<TerribleYamlParser::ParsedManifestInfo> TerribleYamlParser::TerribleParseBundleManifest(
    const std::string& path) {
  const std::optional<std::string> file = ReadFile(path);
  if (!file || file->find("AssetBundleManifest") == file->npos ||
      file->find("AssetBundleInfos") == file->npos) {
    return std::nullopt;
  }
  ParsedManifestInfo manifest{.crc = ReadCrc(*file)};
  std::string_view rest = *file;
  for (size_t block; (block = rest.find("Info_")) != std::string_view::npos;) {
    rest.remove_prefix(block + 1);
    std::string_view info = rest.substr(0, rest.find("Info_"));
    ParsedBundleInfo& bundle = manifest.assetBundleInfos.emplace_back();
    bundle.bundleName = ValueAfter(info, "Name:");
    for (size_t entry; (entry = info.find("Dependency_")) != std::string_view::npos;) {
      info.remove_prefix(entry + 1);
      bundle.dependencies.emplace_back(ValueAfter(info, ":"));
    }
  }
  return manifest;
}

std::optional<TerribleYamlParser::ParsedBundleInfo> TerribleYamlParser::TerribleParseAssetManifest(
    const std::string& path) {
  const std::optional<std::string> file = ReadFile(path);
  if (!file || file->find("AssetBundleInfos") != file->npos) return std::nullopt;
  ParsedBundleInfo bundle;
  bundle.bundleName = TrimPath(path);
  bundle.crc = ReadCrc(*file);
  bundle.hash = ValueAfter(*file, " Hash:");
  bundle.assets = ItemsBetween(*file, "Assets:", "Dependencies:");
  bundle.dependencies = ItemsBetween(*file, "Dependencies:", "");
  for (std::string& dependency : bundle.dependencies) dependency = TrimPath(dependency);
  return bundle;
}

void TerribleYamlParser::Foreach(std::string_view text, const std::function<void(const std::string&)>& func) {
  std::optional<std::string> item;
  while (!text.empty()) {
    const size_t end = std::min(text.find('\n'), text.size() - 1) + 1;
    const std::string_view line = Json::Trim(text.substr(0, end));
    text.remove_prefix(end);
    if (line.starts_with("- ")) {
      if (item) func(*item);
      item = Json::Trim(line.substr(2));
    } else if (item && !line.empty()) {
      item->append(" ").append(line);
    }
  }
  if (item) func(*item);
}

std::string TerribleYamlParser::TrimPath(std::string path) {
  std::ranges::replace(path, '\\', '/');
  return FileUtils::TrimExtension(FileUtils::StripPathFromFileName(path));
}
