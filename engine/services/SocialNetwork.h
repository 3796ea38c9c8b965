#pragma once

#include "engine/base/Action.h"
#include "json/Value.h"

// The part of a social network that counts what happens in games. The built-in version sends nothing, but
// lists all events in Outside::Reports.
class SocialNetwork {
 public:
  // `done` is called in a later frame.
  static void Initialize(const std::string& appId, const std::string& locale, Action<> done);
  static bool IsInitialized();
  static void Stop();  // as if the process were new

  // Parameters are objects of texts, or null.
  static void ActivateApp();
  static void LogAppEvent(const std::string& name, std::optional<float> valueToSum = std::nullopt,
                          const Json::Value& parameters = {});
  static void LogPurchase(double amount, const std::string& currency, const Json::Value& parameters);
};
