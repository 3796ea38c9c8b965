#pragma once

#include "engine/base/Action.h"
#include "json/Value.h"

// A social network, as far as it counts what happens in games. The device's own sends nothing: what it is
// told stands in Outside::Reports.
class SocialNetwork {
 public:
  static void Initialize(const std::string& appId, const std::string& locale,
                         Action<> done);  // in a later frame
  static bool IsInitialized();
  static void Stop();  // as if the process were new

  // Parameters are objects of texts, or null.
  static void ActivateApp();
  static void LogAppEvent(const std::string& name, std::optional<float> valueToSum = std::nullopt,
                          const Json::Value& parameters = {});
  static void LogPurchase(double amount, const std::string& currency, const Json::Value& parameters);
};
