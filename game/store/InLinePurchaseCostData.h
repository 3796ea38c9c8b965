#pragma once

#include "json/Enum.h"
#include "json/Value.h"

JSON_ENUM(InlinePurchaseType, Currency, Material);

// What it costs to buy at once what the player is missing.
struct InLinePurchaseCostData {
  static InLinePurchaseCostData FromJson(const Json::Value& record);

  std::string gameItemProtoId;   // the item to buy
  std::string currencyRequired;  // its name, if the item is a currency
  int32_t neededAmount = 0;
  std::string costType;  // the name of the currency to pay with
  int32_t costAmount = 0;
  int32_t rank = 0;
  InlinePurchaseType type = InlinePurchaseType::Currency;
};
