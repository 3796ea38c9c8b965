#pragma once

#include "engine/objects/Routine.h"
#include "game/cellar/EventManager.h"
#include "json/Value.h"

// Asks the info service which environment this build belongs to, and where its services live. What it learned
// stays until the next discovery.
class InfoService {
 public:
  static constexpr EventName<std::string> InfoServiceInitEvent{"InfoServiceInit"};
  static constexpr std::string_view kEnvConfigEndpoint = "/api/v1/getenvironmentconfig";

  static constexpr std::string_view productionUrl = "https://info.ostrel.example:3200/";
  static constexpr std::string_view stagingUrl = "https://info-staging.ostrel.example:3200/";
  static inline std::string baseUrl{stagingUrl};
  static inline std::string failBackUrl;  // the second attempt, which asks for just this address

  static inline std::string gameserverEnvData;  // the last reply, also one that did not read
  static inline Json::Value environmentConfiguration;
  static inline std::string gameServerEnvName;
  static inline bool isValidProductionEnvironment = true;
  static inline bool isExternalEnvironment = true;

  // What the service decides by.
  struct Caller {
    std::string buildId;
    std::string uuid;  // of the device
  };

  // The callback gets "" on success, else what went wrong. If it throws on success, it is called again with
  // that.
  static Routine GetEnvironmentConfiguration(Caller caller, std::string address,
                                             Action<const std::string&> callback, bool appendAPISuffix,
                                             bool usePost, Ref<EventManager> events);

 private:
  static void Read(const std::string& reply, const Ref<EventManager>& events);
};
