#pragma once

#include "json/Value.h"

// Something that happened in the game, in the form that the engagement service counts.
struct EventCounter {
  std::string counter;
  int32_t value = 0;
  std::string kingdom, phylum, classs, genus, family;  // from general to specific
  std::string data;                                    // JSON
  uint8_t level = 0;
};

// A purchase with real money that the server has confirmed.
struct Revenue {
  std::string productIdentifier, currency;
  double price = 0;
  std::string receipt;  // JSON with "signedData" and "signature"; never logged
};

// One of the services behind the AnalyticsManager. It overrides the methods for the reports that it needs.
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
