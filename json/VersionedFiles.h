#pragma once

#include "json/Value.h"

// Files that are published with their own version: a version file, which contains [version], and the data as
// text, compiled, or both. The client downloads the compiled file if there is one.
struct VersionedFileTask {
  std::string taskName;
  std::string versionFile;
  std::string dataFile;
  std::string compiledFile;  // may be empty
  bool complete = false;

  void Load(const Json::Value& task);
  const std::string& PayloadName() const { return compiledFile.empty() ? dataFile : compiledFile; }
};

class VersionedFiles {
 public:
  static std::vector<VersionedFileTask> ReadVersionFileConfig(const Json::Value& config);
  static const VersionedFileTask* GetTaskByName(const std::vector<VersionedFileTask>& tasks,
                                                std::string_view name);
  static bool IsFileVersioned(const std::vector<VersionedFileTask>& tasks, std::string_view fileName);

  // Writes the data first, so that a version file never appears before its data.
  static void WriteVersionedFile(const std::string& folder, const std::string& versionFile,
                                 const std::string& dataFile, std::string_view contents, uint32_t version,
                                 bool pretty = false);
  // Writes all files of a task. Without a version, it uses the hash of the text, which changes with the text.
  static void WriteTask(const std::string& folder, const VersionedFileTask& task, const Json::Value& contents,
                        std::optional<uint32_t> version = std::nullopt, bool pretty = false);
};
