#include <ctime>

#include "server/Controller.h"

namespace {

std::tm UtcDate(int64_t time) {
  const std::time_t seconds = time;
  std::tm date{};
  gmtime_r(&seconds, &date);
  return date;
}

// The record counts within a month.
Json::Value RecordOf(const Call& call) {
  const Json::Value record = call.player.User()["DailyLogin"];
  const std::tm now = UtcDate(call.now), before = UtcDate(record["LastTimeUpdated"].AsLong());
  if (now.tm_year != before.tm_year || now.tm_mon != before.tm_mon)
    record.SetItem("TimesCollectedThisMonth", 0);
  record.SetItem("LastTimeUpdated", call.now);
  return record;
}

Json::Value UpdateUser(Call& call) {
  return Json::Factory::Clone(RecordOf(call));
}

Json::Value CollectDailyLoginBonus(Call& call) {
  const Json::Value record = RecordOf(call);
  const std::tm now = UtcDate(call.now), last = UtcDate(record["LastTimeCollected"].AsLong());
  if (now.tm_year == last.tm_year && now.tm_yday == last.tm_yday)
    throw Refusal("Today's reward has been collected");

  const Json::Value months = call.content.Table("LoginRewards")[std::to_string(now.tm_year + 1900)];
  const Json::Value month = now.tm_mon < months.Size() ? months[now.tm_mon] : Json::Value();
  const int32_t collected = record["TimesCollectedThisMonth"].AsInt();
  if (collected >= month.Size()) throw Refusal("This month has no further reward");
  const Json::Value today = month[collected];
  call.player.Grant(Json::Value::Object({{"ID", today["Reward"]},
                                         {"Type", today["Type"]},
                                         {"Amount", today["Amount"].AsLong()},
                                         {"Rank", today["Rank"].AsInt()}}));
  record.SetItem("TimesCollectedThisMonth", collected + 1);
  record.SetItem("LastTimeCollected", call.now);
  return Json::Factory::Clone(record);
}

const Controller controller("LoginRewardController", {{"UpdateUser", UpdateUser, Controller::Reply::Plain},
                                                      {"CollectDailyLoginBonus", CollectDailyLoginBonus}});

}  // namespace
