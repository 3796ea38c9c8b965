#pragma once

#include "json/Value.h"

// Something that happened, as the engagement service counts it.
struct EventCounter {
  std::string counter;
  int32_t value = 0;
  std::string kingdom, phylum, classs, genus, family;  // from the general to the particular
  std::string data;                                    // JSON
  uint8_t level = 0;
};

// A purchase with real money that the server has found in order.
struct Revenue {
  std::string productIdentifier, currency;
  double price = 0;
  std::string receipt;  // JSON with "signedData" and "signature"; never logged
};

// One service behind the AnalyticsManager. It takes the kinds of report that the service has a use for.
class IAnalyticsTracker {
 public:
  virtual ~IAnalyticsTracker() = default;
  virtual void TrackCustomEvent(const EventCounter&) {}
  virtual void TrackCustomEvent(const Json::Value& /*dataBlob*/) {}
  virtual void UpdateUserProperties(const Json::Value& /*texts*/) {}
};

class IRevenueTracker {
 public:
  virtual ~IRevenueTracker() = default;
  virtual void TrackRevenue(const Revenue& revenue) = 0;
};
