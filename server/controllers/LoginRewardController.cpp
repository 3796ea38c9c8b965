#include "server/Controller.h"

namespace {

// A day may promise a range, such as "10-20".
int64_t AmountOf(const Json::Value& promised) {
  const std::string text = promised.Text();
  const size_t dash = text.find('-');
  if (!promised.IsString() || dash == text.npos) return promised.AsLong();
  const int64_t least = std::stoll(text), most = std::stoll(text.substr(dash + 1));
  return least + Player::Roll(std::max(most - least, int64_t{0}) + 1);
}

Json::Value UpdateUser(Call& call) {
  return Json::Factory::Clone(call.player.DailyLogin());
}

Json::Value CollectDailyLoginBonus(Call& call) {
  const Json::Value record = call.player.DailyLogin();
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

const Controller controller("LoginRewardController", {{"UpdateUser", UpdateUser, Controller::Reply::Plain},
                                                      {"CollectDailyLoginBonus", CollectDailyLoginBonus}});

}  // namespace
