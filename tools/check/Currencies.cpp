#include "tools/check/DataSource.h"

namespace {

struct Recharge {
  int32_t rechargeAmount = 0, rechargeTick = 0, rechargeLimit = 0;
  static void Describe(Type<Recharge>& type) {
    JSON_FIELDS(Recharge, rechargeAmount, rechargeTick, rechargeLimit);
  }
};

const DataSource sources[] = {
    {"Cost", "Costs", "*", {ValidateCost("")}},
    {"DailyDrip", "DailyDrip", "", {ValidateDataSourceReference("currency", "dripCurrency")}},
    {"AllianceConfig", "AllianceConfig", "", {ValidateCost("allianceCreationCost", Nullable)}},
    {"CurrencyRecharge",
     "CurrencyRecharge",
     "*",
     {{"", false,
       [](ContentReading& content, const Json::Value& recharge) {
         content.Names("currency", content.Key());
         content.Expect(content.Read<Recharge>(recharge).rechargeTick > 0, "it has no rechargeTick");
       }}}},
};

// By their names, as costs have them.
const NameList currencies("currency", [](const ContentReading& content) {
  NameList::List names;
  for (const auto [id, currency] : content.Records("Currency").Members())
    names.push_back(currency["typeName"].Text());
  return names;
});

}  // namespace
