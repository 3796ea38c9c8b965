#include "game/cellar/StreamingAssetsLoader.h"

#include <filesystem>

#include "engine/content/FileSet.h"
#include "engine/content/Resources.h"
#include "engine/device/Device.h"
#include "engine/objects/Object.h"
#include "engine/web/WebRequest.h"
#include "game/cellar/LoggingManager.h"

void StreamingAssetsLoader::CacheFilesFromStreamingAssets(Action<> callback) {
  const std::vector<std::string> files = {
      globalConfig,         envConfigFile, stringDefault, buildInfo, pointDeviceToLocalhostSettingFile,
      modelToProductMapping};
  auto& loader =
      Object::Create("StreamingAssetLoader - " + files.front() + " and more")->Add<StreamingAssetsLoader>();
  loader.Start(loader.ReadFromFile(files, std::move(callback)));
}

Routine StreamingAssetsLoader::ReadFromFile(std::vector<std::string> filenames, Action<> callback) {
  for (const std::string& name : filenames) {
    WebRequest request(GetPackagedPath(name));
    request.Send();
    while (!request.Done()) co_await NextFrame();
    if (request.Error().empty()) {
      WriteFile(GetFilePath(name), request.Body());
    } else if (name == pointDeviceToLocalhostSettingFile) {
      // Only developers have this file. One that an earlier build has left must not redirect this build.
      std::error_code ignored;
      std::filesystem::remove(GetFilePath(name), ignored);
    } else {
      LoggingManager::LogError("Could not decode: " + name);
    }
  }
  callback();
  Object::Destroy(&Owner());
}

std::string StreamingAssetsLoader::GetPackagedPath(const std::string& filename) {
  return std::filesystem::absolute(Resources::Package() + "/StreamingAssets/" + filename);
}
std::string StreamingAssetsLoader::GetFilePath(const std::string& filename) {
  return Device::DataFolder() + "/" + filename;
}
std::optional<std::string> StreamingAssetsLoader::GetFileAsString(const std::string& filename) {
  return ReadFile(GetFilePath(filename));
}
