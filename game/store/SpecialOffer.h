#pragma once

#include "json/Value.h"

// A group of offers that the player has for a limited time.
struct SpecialOffer {
  SpecialOffer(std::string_view specialOfferId, const Json::Value& data);

  std::string id;
  int64_t expireTimestamp = 0;         // in server time
  std::vector<std::string> Purchases;  // the ids of those that the player has bought
};
