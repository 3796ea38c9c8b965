#pragma once

#include "json/Value.h"

// The service that finds out which advertisement a player came from. The built-in version sends nothing, but
// lists all events in Outside::Reports.
class Attribution {
 public:
  struct Settings {
    std::string appToken;
    bool sandbox = false;
  };
  struct Revenue {
    double amount;
    std::string currency;
  };

  static void Start(Settings settings);
  static const std::optional<Settings>& Started();
  static void Stop();  // as if the process were new

  // The parameters are an object of texts, or null.
  static void TrackEvent(const std::string& token, const Json::Value& parameters = {},
                         const std::optional<Revenue>& revenue = std::nullopt);
};
