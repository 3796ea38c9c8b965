#pragma once

#include "engine/objects/Routine.h"
#include "game/cellar/EventManager.h"
#include "json/Value.h"

// Asks the info service which environment this build belongs to, and where its services are. The results are
// kept until the next request.
class InfoService {
 public:
  static constexpr EventName<std::string> InfoServiceInitEvent{"InfoServiceInit"};
  static constexpr std::string_view kEnvConfigEndpoint = "/api/v1/getenvironmentconfig";

  static constexpr std::string_view productionUrl = "https://info.ostrel.example:3200/";
  static constexpr std::string_view stagingUrl = "https://info-staging.ostrel.example:3200/";
  static inline std::string baseUrl{stagingUrl};
  static inline std::string failBackUrl;  // for the second attempt, which uses exactly this address

  static inline std::string gameserverEnvData;  // the last reply, even if it was unreadable
  static inline Json::Value environmentConfiguration;
  static inline std::string gameServerEnvName;
  static inline bool isValidProductionEnvironment = true;
  static inline bool isExternalEnvironment = true;

  // What the service needs for its decision.
  struct Caller {
    std::string buildId;
    std::string uuid;  // of the device
  };

  // The callback gets "" after a success, and otherwise the error. If it throws after a success, it is called
  // again with that error.
  static Routine GetEnvironmentConfiguration(Caller caller, std::string address,
                                             Action<const std::string&> callback, bool appendAPISuffix,
                                             bool usePost, Ref<EventManager> events);

 private:
  static void Read(const std::string& reply, const Ref<EventManager>& events);
};
