#include "tools/check/AssetBundleCrossPlatformValidation.h"

#include <cstring>
#include <filesystem>

#include "game/cellar/LoggingManager.h"

namespace fs = std::filesystem;

namespace {

constexpr std::string_view manifestEnding = ".manifest";

std::string LocalTime(const char* format) {
  const std::time_t now = std::time(nullptr);
  std::tm date{};
  localtime_r(&now, &date);
  char text[64];
  return {text, std::strftime(text, sizeof text, format, &date)};
}

std::vector<std::string> ManifestsIn(const std::string& directory) {
  std::vector<std::string> names;
  for (const fs::directory_entry& file : fs::directory_iterator(directory)) {
    const std::string name = file.path().filename();
    if (name.ends_with(manifestEnding)) names.push_back(name);
  }
  std::ranges::sort(names);
  return names;
}

void AddMissing(std::vector<std::string>& all, const std::vector<std::string>& lines) {
  for (const std::string& line : lines) {
    if (std::ranges::find(all, line) == all.end()) all.push_back(line);
  }
}

}  // namespace

AssetBundleCrossPlatformValidation::AssetBundleCrossPlatformValidation(const std::string& basePath)
    : _logFile("AssetBundleCrossPlatformValidation_run_" + LocalTime("%Y-%b-%-d") + ".txt", std::ios::app) {
  _logFile << std::unitbuf << std::string(51, '-') << "\n\n"
           << LocalTime("%Y-%m-%d %H:%M:%S") << ": running on " << basePath << "\n";
  try {
    for (const fs::directory_entry& entry : fs::directory_iterator(basePath)) {
      if (entry.is_directory()) _buildDirs.push_back(entry.path());
    }
    if (_buildDirs.empty()) return;
    std::ranges::sort(_buildDirs);
    _allManifestFiles = ManifestsIn(_buildDirs.front());
  } catch (const fs::filesystem_error& error) {
    Fail("AssetBundleCrossPlatformValidation ctor: The process failed: " + std::string(error.what()));
  }
  std::erase(_allManifestFiles,
             fs::path(_buildDirs.front()).filename().string() + std::string(manifestEnding));
}

int32_t AssetBundleCrossPlatformValidation::GetMissingFileCount() {
  const char* nothing =
      "AssetBundleCrossPlatformValidation GetMissingFileCount: base directory is empty or invalid";
  if (_allManifestFiles.empty()) Fail(nothing);
  try {
    for (const std::string& directory : _buildDirs) ReadBuildDirectory(directory);
  } catch (const fs::filesystem_error&) {
    Fail(nothing);
  }
  int32_t missing = 0;
  for (const ManifestFileStruct& file : _manifestFileDataList) missing += CompareToMasterAssetList(file);
  _logFile << "found " << missing << " missing files\n";
  return missing;
}

void AssetBundleCrossPlatformValidation::ReadBuildDirectory(const std::string& directory) {
  _logFile << directory << " has " << ManifestsIn(directory).size() << " mainfest files\n";
  for (const std::string& manifest : _allManifestFiles) {
    const std::string path = directory + "/" + manifest;
    _manifestFileDataList.push_back({path, manifest, GetAssetDataFromManifestFile(path)});
    AddMissing(_masterManifestLists[manifest], _manifestFileDataList.back().allAssetFiles);
  }
}

// The lines between "Assets:" and the dependencies, unchanged.
AssetBundleCrossPlatformValidation::Lines AssetBundleCrossPlatformValidation::GetAssetDataFromManifestFile(
    const std::string& path) {
  std::ifstream file(path);
  if (!file) Fail("couldnt find manifest file: " + path + "\n" + std::strerror(errno));
  Lines lines;
  std::string line;
  while (std::getline(file, line) && line != "Assets:") continue;
  while (std::getline(file, line) && line.find("Dependencies:") == line.npos) lines.push_back(line);
  return lines;
}

int32_t AssetBundleCrossPlatformValidation::CompareToMasterAssetList(const ManifestFileStruct& file) {
  int32_t missing = 0;
  for (const std::string& asset : _masterManifestLists.at(file.manifest)) {
    if (std::ranges::find(file.allAssetFiles, asset) != file.allAssetFiles.end()) continue;
    _logFile << file.fileName << " missing file: " << asset << "\n";
    ++missing;
  }
  return missing;
}

void AssetBundleCrossPlatformValidation::Fail(const std::string& message) {
  LoggingManager::LogError(message);
  _logFile << message << "\n";
  throw AssetMismatchException(message);
}

// --- from the command line

namespace {

std::string ArchivedBuild(const std::vector<std::string>& arguments,
                          std::map<std::string, std::string>& values) {
  std::string missing;
  const auto expect = [&](const char* flag, const std::string& complaint) {
    if (values[flag].empty()) missing += "GameDataBuild::CrossPlatformAssetVerification" + complaint;
  };
  expect("-Branch", " - Branch param is null or empty.\n");
  expect("-Changelist", "- Changelist param is null or empty.\n");
  expect("-AssetVer", " - AssetVer param is null or empty.\n");
  if (!missing.empty()) {
    LoggingManager::LogError(missing);
    std::ofstream file("CrossPlatformAssetVerification_error.txt");
    file << missing << "\n";
    for (const std::string& argument : arguments) file << argument << "\n";
    throw AssetMismatchException(missing);
  }
  const char* archive = std::getenv("OSTREL_BUNDLE_ARCHIVE");
  return (archive ? std::string(archive) + "/" : "") + "Varnisk_" + values["-Branch"] + "/Bundles/" +
         values["-Changelist"] + "/Bundles/" + values["-AssetVer"] + "/";
}

}  // namespace

void AssetBundleUtils::CrossPlatformAssetVerification(const std::vector<std::string>& arguments) {
  std::map<std::string, std::string> values;
  for (size_t i = 0; i + 1 < arguments.size(); ++i) {
    for (const char* flag : {"-Branch", "-Changelist", "-AssetVer", "-TestPath"}) {
      if (arguments[i] != flag) continue;
      values[flag] = arguments[++i];
      break;
    }
  }
  const std::string& testPath = values["-TestPath"];
  const std::string path = testPath.empty() ? ArchivedBuild(arguments, values) : testPath;
  LoggingManager::Log("CrossPlatformAssetVerification running on path " + path);
  const int32_t missing = AssetBundleCrossPlatformValidation(path).GetMissingFileCount();
  if (missing > 0) throw AssetMismatchException(std::to_string(missing) + " is missing from the build!");
  LoggingManager::Log("CrossPlatformAssetVerification found 0 missing files, check the log file for details");
}
