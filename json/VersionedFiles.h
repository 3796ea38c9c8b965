#pragma once

#include "json/Value.h"

// Files that are published with a version of their own: the version file, which holds [version], and the data
// as text, compiled, or both. The client downloads the compiled file where there is one.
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

  // The data first: whoever finds a version file finds the data of that version.
  static void WriteVersionedFile(const std::string& folder, const std::string& versionFile,
                                 const std::string& dataFile, std::string_view contents, uint32_t version,
                                 bool pretty = false);
  // All files of a task. Without a version it is the hash of the text, so that it changes when the text does.
  static void WriteTask(const std::string& folder, const VersionedFileTask& task, const Json::Value& contents,
                        std::optional<uint32_t> version = std::nullopt, bool pretty = false);
};
