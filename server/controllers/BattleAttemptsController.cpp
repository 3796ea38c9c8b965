// How often battles and map sets were fought today, and what further attempts cost.
#include "server/Attempts.h"
#include "server/Controller.h"

namespace {

constexpr int32_t noLimit = -1;

Json::Value Cooldown(const Call& call, const std::string& battle) {
  BattleRecord(call.content, battle);
  const Attempts::Counts counts = Attempts::Of(call.player, battle);
  return Json::Value::Object(
      {{"RefreshCount", counts.bought}, {"BattleFought", counts.fought}, {"BattleInstanceID", battle}});
}

// A chapter names a map set, or a map directly.
Json::Value MapCooldown(const Call& call, const std::string& mapSet) {
  if (call.content.Record("Mapset", mapSet).IsNull() && call.content.Record("Map", mapSet).IsNull())
    throw Refusal("There is no map set " + mapSet);
  const Attempts::Counts counts = Attempts::Of(call.player, mapSet);
  return Json::Value::Object({{"MapSetId", mapSet},
                              {"DailyBattlesFought", counts.fought},
                              {"CooldownEndTime", counts.waitUntil},
                              {"ResetCount", counts.bought}});
}

Json::Value GetCooldownData(Call& call) {
  return Cooldown(call, call.body["battleInstanceID"].Text());
}

Json::Value GetMapCooldownData(Call& call) {
  return MapCooldown(call, call.body["mapSetId"].Text());
}

template <Json::Value (*One)(const Call&, const std::string&)>
Json::Value ForEach(const Call& call, const char* member) {
  const Json::Value all = Json::Value::Array();
  for (const Input& id : call.body[member].List(1000)) {
    if (id.IsGiven()) all.Append(One(call, id.Text()));
  }
  return all;
}

Json::Value GetCooldownDataForBattles(Call& call) {
  return ForEach<Cooldown>(call, "battleInstanceIDs");
}

Json::Value GetMapCooldownDataForBattles(Call& call) {
  return ForEach<MapCooldown>(call, "mapSetIds");
}

// --- buying more attempts. This is refused while there are some left, so a second tap costs nothing.

void Buy(Call& call, Attempts::Counts& counts, const Json::Value& most, const Json::Value& currencyId,
         const Json::Value& amount) {
  const Json::Value currency = call.content.Record("Currency", currencyId.View());
  if (currency.IsNull() || (most.AsInt() != noLimit && counts.bought >= most.AsInt()))
    throw Refusal("No more can be bought today");
  call.Pay(Json::Value::Object({{currency["typeName"].View(), amount.AsLong()}}));
  ++counts.bought;
}

// The price rises with each refresh of the day, up to the last price of the list.
Json::Value RefreshBattle(Call& call) {
  const std::string battle = call.body["battleInstanceID"].Text();
  const Json::Value record = BattleRecord(call.content, battle);
  if (Attempts::LeftOfBattle(call.player, battle).value_or(1) > 0) throw Refusal("There are attempts left");
  Attempts::Counts counts = Attempts::Of(call.player, battle);
  const Json::Value prices = call.content.Table("BattleRefreshCosts")[battle];
  const Json::Value price =
      prices.IsEmpty() ? Json::Value() : prices[std::min(counts.bought, prices.Size() - 1)];
  Buy(call, counts, record["RefreshMaximum"], price["CurrencyId"], price["CurrencyValue"]);
  Attempts::Keep(call.player, battle, counts);
  return Cooldown(call, battle);
}

Json::Value ChapterOf(const Call& call, const std::string& mapSet) {
  for (const auto& [id, campaign] : call.content.Records("Campaign").Members()) {
    for (const Json::Value chapter : campaign["Maps"].Elements()) {
      if (chapter["MapID"].View() == mapSet) return chapter;
    }
  }
  throw Refusal("There is no map set " + mapSet);
}

Json::Value RefreshMap(Call& call) {
  const std::string mapSet = call.body["mapSetId"].Text();
  const Json::Value chapter = ChapterOf(call, mapSet);
  Attempts::Counts counts = Attempts::Of(call.player, mapSet);
  if (counts.waitUntil == 0) throw Refusal("This map is not resting");
  Buy(call, counts, chapter["MaximumResets"], chapter["RefreshCurrencyId"], chapter["RefreshCurrencyValue"]);
  Attempts::Keep(call.player, mapSet, {counts.fought, counts.bought});
  return MapCooldown(call, mapSet);
}

// This also ends a waiting time.
Json::Value ResetMapBattleCount(Call& call) {
  const std::string mapSet = call.body["mapSetId"].Text();
  const Json::Value chapter = ChapterOf(call, mapSet);
  if (Attempts::LeftOfChapter(call.player, chapter).value_or(1) > 0) throw Refusal("There are attempts left");
  Attempts::Counts counts = Attempts::Of(call.player, mapSet);
  Buy(call, counts, chapter["MaximumResets"], chapter["ResetCountCurrencyId"],
      chapter["ResetCountCurrencyValue"]);
  Attempts::Keep(call.player, mapSet, {.bought = counts.bought});
  return MapCooldown(call, mapSet);
}

const Controller controller("BattleController",
                            {{"GetCooldownData", GetCooldownData, Reply::Plain},
                             {"GetCooldownDataForBattles", GetCooldownDataForBattles, Reply::Plain},
                             {"GetMapCooldownData", GetMapCooldownData, Reply::Plain},
                             {"GetMapCooldownDataForBattles", GetMapCooldownDataForBattles, Reply::Plain},
                             {"RefreshBattle", RefreshBattle},
                             {"RefreshMap", RefreshMap},
                             {"ResetMapBattleCount", ResetMapBattleCount}});

}  // namespace
