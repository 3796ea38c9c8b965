#pragma once

#include "json/Standard.h"

// Reads the text manifests that the bundle build writes beside the bundles. It looks for their fixed keys and
// knows nothing else of the format.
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

  // The main manifest of a build, and that of one bundle; nothing when the file is missing or the other kind.
  static std::optional<ParsedManifestInfo> TerribleParseBundleManifest(const std::string& path);
  static std::optional<ParsedBundleInfo> TerribleParseAssetManifest(const std::string& path);

  // Each item of a list: what follows "- " at the beginning of a line, with the lines that continue it.
  static void Foreach(std::string_view text, const std::function<void(const std::string&)>& func);

  // The file's name without folders and without everything from its first ".".
  static std::string TrimPath(std::string path);
};
