#pragma once

#include "engine/objects/Component.h"

// Copies the start-up files out of the package into the application's data folder, where the rest of the boot
// reads them as plain files.
class StreamingAssetsLoader final : public Component {
 public:
  static void Describe(Type<StreamingAssetsLoader>& type) { type.Base<Component>(); }

  static constexpr const char* globalConfig = "GlobalConfig.txt";
  static constexpr const char* envConfigFile = "envConfig.json";
  static constexpr const char* stringDefault = "Strings_Default.txt";
  static constexpr const char* buildInfo = "BuildInfo.json";
  static constexpr const char* pointDeviceToLocalhostSettingFile = "DeviceBuildUseThisMachine.json";
  static constexpr const char* modelToProductMapping = "deviceModelProductMapping.txt";

  // Calls back once all files are done. If one cannot be read, the copy from an earlier start remains.
  static void CacheFilesFromStreamingAssets(Action<> callback);

  static std::string GetPackagedPath(const std::string& filename);  // of the original
  static std::string GetFilePath(const std::string& filename);
  static std::optional<std::string> GetFileAsString(const std::string& filename);

 private:
  Routine ReadFromFile(std::vector<std::string> filenames, Action<> callback);
};
