#include "game/net/client/NimbralEndpoint.h"

#include "game/net/client/InfoService.h"
#include "game/net/client/NimbralLogger.h"
#include "json/Parser.h"

namespace {

NimbralHost HostOf(const Json::Value& service, const std::string& defaultUrl) {
  std::string address = service["url"].IsString() ? service["url"].Text() : "";
  if (address.empty()) address = defaultUrl;
  const size_t scheme = address.find("://");
  if (scheme == address.npos) return {"", address, service["port"].AsInt(), ""};
  const std::string rest = address.substr(scheme + 3);
  return {address.substr(0, scheme), rest.substr(0, rest.find("://")), service["port"].AsInt(), ""};
}

}  // namespace

void NimbralEndpoint::Setup(const std::string& serverEnvironment) {
  _serverEnvironment = serverEnvironment;
  if (InfoService::gameserverEnvData.empty()) {
    NimbralLogger::Error("InfoService gameserverEnvData has not been set. Setup can not continue");
    return;
  }
  const Json::Value document = Json::Parser::Parse(InfoService::gameserverEnvData);
  _environment = document["name"].Text();
  _services.clear();
  for (const auto& [name, service] : document.Members()) {
    if (name == "defaultUrl" || name == "gameId" || name == "name") continue;
    _services[std::string(name)] = HostOf(service, document["defaultUrl"].Text());
  }
}

std::optional<NimbralHost> NimbralEndpoint::TryGetServiceHost(std::string_view serviceName) const {
  const auto service = _services.find(serviceName);
  if (service == _services.end() || _environment != InfoService::gameServerEnvName) return std::nullopt;
  return service->second;
}
