#include "game/data/config/ConfigFile.h"

#include "game/app/LoggingManager.h"
#include "json/Parser.h"

void LoadConfigFile(const DataLoader& load, const char* name, Action<const Json::Value&> reader) {
  load(name, {[name, reader = std::move(reader)](const DataFile& file) {
         try {
           if (!file.asset) throw std::runtime_error("there is no such file");
           reader(Json::Parser::Parse(file.asset->Text()));
         } catch (const std::exception& exception) {
           LoggingManager::LogError("Unable to load data from source file " + std::string(name) + ": " +
                                    exception.what());
         }
       }});
}

Json::Value ReadDataFile(const DataFile& file, std::string_view complaint) {
  try {
    if (!file.asset) throw std::runtime_error("there is no such file");
    return Json::Parser::Parse(file.asset->Text());
  } catch (const std::exception& exception) {
    LoggingManager::LogError(std::string(complaint) + exception.what());
    return {};
  }
}
