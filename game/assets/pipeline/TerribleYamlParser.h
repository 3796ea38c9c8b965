#pragma once

#include "json/Standard.h"

// Reads the text manifests that the bundle build writes next to the bundles. It only looks for their fixed
// keys, and does not understand the rest of the format.
class TerribleYamlParser {
 public:
  struct ParsedBundleInfo {
    std::string bundleName;
    std::string hash;
    int64_t crc = 0;
    std::vector<std::string> assets;
    std::vector<std::string> dependencies;
  };
  struct ParsedManifestInfo {
    int64_t crc = 0;
    std::vector<ParsedBundleInfo> assetBundleInfos;  // names and dependencies only
  };

  // The manifest of a build, and that of one bundle. Empty if the file is missing or of the other kind.
  static std::optional<ParsedManifestInfo> TerribleParseBundleManifest(const std::string& path);
  static std::optional<ParsedBundleInfo> TerribleParseAssetManifest(const std::string& path);

  // Calls `func` with each item of a list: the text after "- " at the start of a line, and its next lines.
  static void Foreach(std::string_view text, const std::function<void(const std::string&)>& func);

  // The file's name without folders, and without everything after its first ".".
  static std::string TrimPath(std::string path);
};
