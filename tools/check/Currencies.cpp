#include "tools/check/ContentReading.h"

namespace {

struct Recharge {
  int32_t rechargeAmount = 0, rechargeTick = 0, rechargeLimit = 0;
  static void Describe(Type<Recharge>& type) {
    JSON_FIELDS(Recharge, rechargeAmount, rechargeTick, rechargeLimit);
  }
};

const Check check([](ContentReading& content) {
  const Json::Value costs = content.Open("Costs");
  for (const std::string& id : costs.MemberNames()) content.Costs(costs, id);
  content.Each(content.Open("CurrencyRecharge"), [&](const Json::Value& recharge) {
    content.Names("currency", content.Key());
    content.Expect(content.Read<Recharge>(recharge).rechargeTick > 0, "it has no rechargeTick");
  });
  content.NamesIn(content.Open("DailyDrip"), "dripCurrency", "currency");
  content.Costs(content.Open("AllianceConfig"), "allianceCreationCost");
});

// By their names, as costs have them.
const NameList currencies("currency", [](const ContentReading& content) {
  NameList::List names;
  for (const auto [id, currency] : content.Records("Currency").Members())
    names.push_back(currency["typeName"].Text());
  return names;
});

}  // namespace
