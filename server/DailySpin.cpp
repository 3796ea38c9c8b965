#include "server/DailySpin.h"

Json::Value DailySpin::Price(const Content& content, const Player& player, int64_t now) {
  const bool isFree = player.Hidden("DailySpin")["LastDay"].AsLong() != now / secondsPerDay;
  return isFree ? Json::Value::Object() : content.Table("DailySpin")["cost"];
}

Json::Value DailySpin::Info(const Content& content, const Player& player, int64_t now) {
  const Json::Value rewards = content.Table("DailySpin")["rewards"];
  return Json::Value::Object({{"rewards", rewards.IsArray() ? rewards : Json::Value::Array()},
                              {"cost", Price(content, player, now)},
                              {"nextRollover", StartOfDay(now) + secondsPerDay}});
}

Json::Value DailySpin::Spin(const Content& content, Player& player, int64_t now) {
  const Json::Value rewards = content.Table("DailySpin")["rewards"];
  if (rewards.IsEmpty()) throw Refusal("There is nothing to win today");
  const auto sector = static_cast<int32_t>(Player::Roll(rewards.Size()));
  player.Grant(rewards[sector]);
  player.Hidden("DailySpin").SetItem("LastDay", now / secondsPerDay);
  return Json::Value::Object({{"reward", rewards[sector]}, {"sector", sector}});
}
