#include "game/data/config/BuildInfoManager.h"

#include "game/assets/StreamingAssetsLoader.h"
#include "game/net/client/InfoService.h"
#include "json/Converter.h"
#include "json/Parser.h"

BuildInfoManager::BuildInfoManager() : _infoServiceEnvironment(InfoService::baseUrl) {}

void BuildInfoManager::LoadFromDataFile() {
  const std::optional<std::string> file =
      StreamingAssetsLoader::GetFileAsString(StreamingAssetsLoader::buildInfo);
  if (!file) return;
  const Json::Value info = Json::Parser::Parse(*file);
  _infoServiceEnvironment =
      Json::Converter::AsString(info["infoServiceEnvironment"], _infoServiceEnvironment);
  _packageName = Json::Converter::AsString(info["packageName"], _packageName);
  _buildAlias = Json::Converter::AsString(info["buildAlias"], _buildAlias);
}

BuildInfoManager::Environments BuildInfoManager::GetEnvironmentEnum() const {
  if (_infoServiceEnvironment == InfoService::stagingUrl) return Environments::Staging;
  return _infoServiceEnvironment == InfoService::productionUrl ? Environments::Production
                                                               : Environments::Localhost;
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
  InfoService::baseUrl = _infoServiceEnvironment;
}
