#include "server/Feature.h"

namespace {

// The first reward comes with the second day.
Json::Value FirstDay(const Player& player) {
  const Json::Value record = Json::Value::Object({{"TimesCollectedThisMonth", 0},
                                                  {"LastTimeCollected", player.Now()},
                                                  {"LastTimeUpdated", player.Now()}});
  return Json::Value::Object({{"DailyLogin", record}});
}

// The record starts again every month.
void BringUpToDate(Call& call) {
  const Json::Value record = call.player.User()["DailyLogin"];
  const std::chrono::year_month_day now = DateOf(call.now),
                                    before = DateOf(record["LastTimeUpdated"].AsLong());
  if (now.year() != before.year() || now.month() != before.month())
    record.SetItem("TimesCollectedThisMonth", 0);
  record.SetItem("LastTimeUpdated", call.now);
}

// A day may promise a range, such as "10-20".
int64_t AmountOf(const Json::Value& promised) {
  const std::string text = promised.Text();
  const size_t dash = text.find('-');
  if (!promised.IsString() || dash == text.npos) return promised.AsLong();
  const int64_t least = std::stoll(text), most = std::stoll(text.substr(dash + 1));
  return least + Player::Roll(std::max(most - least, int64_t{0}) + 1);
}

Json::Value UpdateUser(Call& call) {
  BringUpToDate(call);
  return call.player.User()["DailyLogin"];
}

Json::Value CollectDailyLoginBonus(Call& call) {
  const Json::Value record = call.player.User()["DailyLogin"];
  if (record["LastTimeCollected"].AsLong() >= StartOfDay(call.now))
    throw Refusal("Today's reward has been collected");

  const std::chrono::year_month_day date = DateOf(call.now);
  const Json::Value months = call.content.Table("LoginRewards")[std::to_string(int{date.year()})];
  const auto monthIndex = static_cast<int32_t>(unsigned{date.month()}) - 1;
  const Json::Value month = monthIndex < months.Size() ? months[monthIndex] : Json::Value();
  const int32_t collected = record["TimesCollectedThisMonth"].AsInt();
  if (collected >= month.Size()) throw Refusal("This month has no further reward");
  const Json::Value today = month[collected];
  call.player.Grant(Json::Value::Object({{"ID", today["Reward"]},
                                         {"Type", today["Type"]},
                                         {"Amount", AmountOf(today["Amount"])},
                                         {"Rank", today["Rank"].AsInt()}}));
  record.SetItem("TimesCollectedThisMonth", collected + 1);
  record.SetItem("LastTimeCollected", call.now);
  return Json::Factory::Clone(record);
}

const Feature feature({.name = "LoginRewards", .initial = FirstDay, .catchUp = BringUpToDate});
const Controller controller("LoginRewardController", {{"UpdateUser", UpdateUser, Reply::Plain},
                                                      {"CollectDailyLoginBonus", CollectDailyLoginBonus}});

}  // namespace
