#pragma once

#include "json/Value.h"

// Which build this is, and which info service it asks about its environment. Read from "BuildInfo.json".
class BuildInfoManager {
 public:
  enum class Environments : int32_t { Staging = 0, Production = 1, Localhost = 2 };

  BuildInfoManager();
  void LoadFromDataFile();

  const std::string& GetEnvironment() const { return _infoServiceEnvironment; }  // the service's base address
  // Another service to ask if the first does not answer; the same one unless the build names another.
  const std::string& GetFallback() const {
    return _infoServiceFallback.empty() ? _infoServiceEnvironment : _infoServiceFallback;
  }
  // The build's alias if it has one, or else its package name.
  const std::string& GetBuildId() const { return _buildAlias.empty() ? _packageName : _buildAlias; }

  // --- used only by tests so far
  Environments GetEnvironmentEnum() const { return _environmentEnum; }
  const std::string& GetPackageName() const { return _packageName; }
  const std::string& GetBuildAlias() const { return _buildAlias; }
  // For developers. SetEnvironment switches this run to another info service, and writes all three values
  // into the package for the next start.
  void SetPackageName(std::string name) { _packageName = std::move(name); }
  void SetBuildAlias(std::string alias) { _buildAlias = std::move(alias); }
  void SetEnvironment(Environments env);

 private:
  void LoadDataFromJSON(const Json::Value& v);
  void WriteBuildInfoDataToFile() const;

  std::string _infoServiceEnvironment;
  std::string _infoServiceFallback;
  std::string _packageName;
  std::string _buildAlias;
  Environments _environmentEnum = Environments::Staging;
};
