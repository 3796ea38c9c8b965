#pragma once

#include "server/Player.h"

// A wheel of prizes. The first spin of a day is free.
struct DailySpin {
  // {rewards, cost, nextRollover}
  static Json::Value Info(const Content& content, const Player& player, int64_t now);
  static Json::Value Price(const Content& content, const Player& player, int64_t now);
  static Json::Value Spin(const Content& content, Player& player, int64_t now);  // {reward, sector}
};
