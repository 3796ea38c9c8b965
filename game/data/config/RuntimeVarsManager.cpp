#include "game/data/config/RuntimeVarsManager.h"

#include "game/cellar/Files.h"
#include "game/cellar/LoggingManager.h"
#include "game/net/session/NetworkManager.h"
#include "json/Writer.h"

void RuntimeVarsManager::Setup(NetworkManager& networkManager, EventManager& eventManager) {
  _networkManager = &networkManager;
  _eventManager = &eventManager;
  _loaded = false;
}

void RuntimeVarsManager::Teardown() {
  _networkManager = nullptr;
  _eventManager = nullptr;
  _runtimeVars = Json::Value();
}

void RuntimeVarsManager::Reload() {
  _networkManager->SendTransaction("RuntimeVarsController", "GetRuntimeVars",
                                   Json::Value::Object({{"assetVersion", AssetVersion::globalAssetVersion}}),
                                   {this, &RuntimeVarsManager::OnReply},
                                   {this, &RuntimeVarsManager::OnFailure}, false);
}

void RuntimeVarsManager::OnReply(NimbralHTTPCode, const std::string& error, Json::Value response) {
  if (!response.IsNull() && error.empty() && !response.Has("error")) return LoadData(response["result"]);
  LoggingManager::LogWarning("RuntimeVarsManager: Failed to get runtime vars.\n" +
                             (response.IsNull() ? error : Json::Writer::Write(response, true, "    ")));
}

// The values that the device already has stay valid.
void RuntimeVarsManager::OnFailure(NimbralHTTPCode code, const std::string& error) {
  LoggingManager::LogWarning("RuntimeVarsManager: GetRuntimeVars transaction failed.\nCode: " + TextOf(code) +
                             "\n" + error);
}

void RuntimeVarsManager::LoadData(const Json::Value& data) {
  _loaded = true;
  _runtimeVars = data;
  _eventManager->TriggerEvent(RuntimeVarsUpdatedEvent);
}

Json::Value RuntimeVarsManager::GetVar(const std::string& name) const {
  if (_loaded) return _runtimeVars[name];
  LoggingManager::LogWarning("RuntimaVarsManager: Trying to get runtime var " + name +
                             ", but data has not been loaded yet.");
  return {};
}
