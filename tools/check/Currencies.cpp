#include "game/data/records/Currency.h"
#include "tools/check/DataSource.h"

namespace {

const DataSource sources[] = {
    {"Cost", "Costs", "*", {ValidateCost("")}},
    {"DailyDrip", "DailyDrip", "", {ValidateDataSourceReference("currency", "dripCurrency")}},
    {"DailyDripLevel",
     "DailyDrip",
     "levels=>",
     {ValidateNumber("minimumCollectValue", {1}),
      ValidateNumber("maxStoredValue", {1}),
      ValidateNumber("baseFillRatePerHour", {1}),
      ValidateNumber("fillRatePerHourPerOwnedCharacter", {0}),
      {"", false,
       [](ContentReading& content, const Json::Value& level) {
         content.Expect(level["minimumCollectValue"].AsLong() <= level["maxStoredValue"].AsLong(),
                        "it never holds enough to be collected");
       }}}},
    {"CurrencyRecharge",
     "CurrencyRecharge",
     "*",
     {ValidateNumber("rechargeAmount", {1}),
      ValidateNumber("rechargeTick", {1}),
      ValidateNumber("rechargeLimit", {1}),
      {"", false,
       [](ContentReading& content, const Json::Value&) { content.Names("currency", content.Key()); }}}},
};

// By the names that costs use for them.
const NameList currencies("currency", [](const ContentReading& content) {
  NameList::List names;
  for (const auto [id, currency] : content.Records("Currency").Members())
    names.push_back(currency["typeName"].Text());
  return names;
});

// Those that a cost may name by themselves.
const NameList fixedCurrencies("fixed currency", [](const ContentReading&) {
  NameList::List names;
  for (const Currency::Known& currency : Currency::Fixed) names.emplace_back(currency.name);
  return names;
});

}  // namespace
