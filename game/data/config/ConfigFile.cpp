#include "game/data/config/ConfigFile.h"

#include "game/cellar/LoggingManager.h"
#include "json/Parser.h"

namespace {

void Read(const DataFile& file, const std::string& name, const Action<const Json::Value&>& reader,
          ConfigNeed need) {
  try {
    reader(Json::Parser::Parse(file.Contents().Text()));
  } catch (const std::exception& exception) {
    const auto log = need == ConfigNeed::Required ? &LoggingManager::LogError : &LoggingManager::Log;
    log("Unable to load data from source file " + name + ": " + exception.what());
  }
}

}  // namespace

void LoadConfigFile(const DataLoader& load, const char* name, Action<const Json::Value&> reader,
                    ConfigNeed need) {
  load(name,
       {[name, need, reader = std::move(reader)](const DataFile& file) { Read(file, name, reader, need); }});
}

void ReadConfigFile(const DataFile& file, const Action<const Json::Value&>& reader) {
  Read(file, file.name, reader, ConfigNeed::Required);
}

Json::Value ReadDataFile(const DataFile& file, std::string_view complaint) {
  try {
    return Json::Parser::Parse(file.Contents().Text());
  } catch (const std::exception& exception) {
    LoggingManager::LogError(std::string(complaint) + exception.what());
    return {};
  }
}
