#include "game/data/config/BuildInfoManager.h"

#include "engine/content/FileSet.h"
#include "game/cellar/LoggingManager.h"
#include "game/cellar/StreamingAssetsLoader.h"
#include "game/net/client/InfoService.h"
#include "json/Converter.h"
#include "json/Parser.h"
#include "json/Writer.h"

namespace {

using Environments = BuildInfoManager::Environments;

Environments EnvironmentAt(const std::string& address) {
  if (address == InfoService::stagingUrl) return Environments::Staging;
  return address == InfoService::productionUrl ? Environments::Production : Environments::Localhost;
}

Json::Value TextOrNull(const std::string& text) {
  return text.empty() ? Json::Value() : Json::Value(text);
}

}  // namespace

BuildInfoManager::BuildInfoManager() : _infoServiceEnvironment(InfoService::baseUrl) {}

void BuildInfoManager::LoadFromDataFile() {
  const std::string file =
      StreamingAssetsLoader::GetFileAsString(StreamingAssetsLoader::buildInfo).value_or("");
  if (!file.empty()) LoadDataFromJSON(Json::Parser::Parse(file));
}

void BuildInfoManager::LoadDataFromJSON(const Json::Value& v) {
  _infoServiceEnvironment = Json::Converter::AsString(v["infoServiceEnvironment"], _infoServiceEnvironment);
  _infoServiceFallback = Json::Converter::AsString(v["infoServiceFallback"], _infoServiceFallback);
  _packageName = Json::Converter::AsString(v["packageName"], _packageName);
  _buildAlias = Json::Converter::AsString(v["buildAlias"], _buildAlias);
  _environmentEnum = EnvironmentAt(_infoServiceEnvironment);
}

void BuildInfoManager::SetEnvironment(Environments env) {
  switch (env) {
    case Environments::Staging:
      _infoServiceEnvironment = InfoService::stagingUrl;
      break;
    case Environments::Production:
      _infoServiceEnvironment = InfoService::productionUrl;
      break;
    case Environments::Localhost:
      _infoServiceEnvironment = "http://127.0.0.1:3200";
      break;
  }
  _environmentEnum = env;
  InfoService::baseUrl = _infoServiceEnvironment;
  WriteBuildInfoDataToFile();
}

void BuildInfoManager::WriteBuildInfoDataToFile() const {
  const Json::Value info =
      Json::Value::Object({{"infoServiceEnvironment", TextOrNull(_infoServiceEnvironment)},
                           {"infoServiceFallback", TextOrNull(_infoServiceFallback)},
                           {"packageName", TextOrNull(_packageName)},
                           {"buildAlias", TextOrNull(_buildAlias)}});
  const std::string path = StreamingAssetsLoader::GetPackagedPath(StreamingAssetsLoader::buildInfo);
  if (!WriteFile(path, Json::Writer::Write(info)))
    LoggingManager::LogError("BuildInfoManager: Unable to Write JSON File: " + path);
}
