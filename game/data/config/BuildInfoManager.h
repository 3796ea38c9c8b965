#pragma once

#include "json/Value.h"

// Which build this is, and which info service it asks for its environment: from "BuildInfo.json".
class BuildInfoManager {
 public:
  enum class Environments : int32_t { Staging = 0, Production = 1, Localhost = 2 };

  BuildInfoManager();
  void LoadFromDataFile();

  const std::string& GetEnvironment() const { return _infoServiceEnvironment; }  // the service's base address
  // Where else the environment is known; the same service, unless the build names another.
  const std::string& GetFallback() const {
    return _infoServiceFallback.empty() ? _infoServiceEnvironment : _infoServiceFallback;
  }
  // By which the build calls itself: its alias, if it has one.
  const std::string& GetBuildId() const { return _buildAlias.empty() ? _packageName : _buildAlias; }

  // --- nobody asks these yet
  Environments GetEnvironmentEnum() const { return _environmentEnum; }
  const std::string& GetPackageName() const { return _packageName; }
  const std::string& GetBuildAlias() const { return _buildAlias; }
  // For developers. SetEnvironment moves this run to another info service, and writes all three into the
  // package for the next start.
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
