#pragma once

#include "game/cellar/EventManager.h"
#include "game/net/client/NimbralCodes.h"
#include "json/Value.h"

class NetworkManager;

// Switches and values that the server can change without a new build.
class RuntimeVarsManager : public Tracked {
 public:
  static constexpr EventName<> RuntimeVarsUpdatedEvent{"RuntimeVarsUpdatedEvent"};

  void Setup(NetworkManager& networkManager, EventManager& eventManager);
  void Teardown();

  void Reload();  // asks the server; the values arrive later
  void LoadData(const Json::Value& data);
  bool IsLoaded() const { return _loaded; }

  Json::Value GetVar(const std::string& name) const;  // null if there is none
  std::vector<std::string> GetVarNames() const { return _runtimeVars.MemberNames(); }

 private:
  void OnReply(NimbralHTTPCode code, const std::string& error, Json::Value response);
  void OnFailure(NimbralHTTPCode code, const std::string& error);

  Ref<NetworkManager> _networkManager;
  Ref<EventManager> _eventManager;
  Json::Value _runtimeVars;
  bool _loaded = false;
};
