#include "server/Attempts.h"

namespace {

int64_t Today(const Player& player) {
  return player.Now() / secondsPerDay;
}

}  // namespace

Attempts::Counts Attempts::Of(const Player& player, std::string_view battleOrMapSet) {
  const Json::Value kept = player.Hidden("Fought")[battleOrMapSet];
  const int64_t waitUntil = kept["WaitUntil"].AsLong() > player.Now() ? kept["WaitUntil"].AsLong() : 0;
  if (kept["Day"].AsLong() != Today(player)) return {.waitUntil = waitUntil};
  return {kept["Count"].AsInt(), kept["Bought"].AsInt(), waitUntil};
}

void Attempts::Keep(const Player& player, std::string_view battleOrMapSet, const Counts& counts) {
  player.Hidden("Fought").SetItem(battleOrMapSet, Json::Value::Object({{"Day", Today(player)},
                                                                       {"Count", counts.fought},
                                                                       {"Bought", counts.bought},
                                                                       {"WaitUntil", counts.waitUntil}}));
}

// Each refresh adds the full number of attempts again.
std::optional<int64_t> Attempts::LeftOfBattle(const Player& player, std::string_view battle) {
  const int64_t most = player.Design().Record("ScriptedBattle", battle)["DailyMaximum"].AsLong();
  if (most <= 0) return std::nullopt;
  const Counts counts = Of(player, battle);
  return most * (counts.bought + 1) - counts.fought;
}

std::optional<int64_t> Attempts::LeftOfChapter(const Player& player, const Json::Value& chapter) {
  const int64_t most = chapter["DailyMaximum"].AsLong();
  if (most <= 0) return std::nullopt;
  return most - Of(player, chapter["MapID"].View()).fought;
}

void Attempts::Require(const Player& player, const BattlePlace& place, int32_t times) {
  std::optional<int64_t> left = LeftOfChapter(player, place.chapterDesign);
  if (!left) left = LeftOfBattle(player, place.battle);
  if (left && *left < times) {
    throw Unmet("This battle has been fought often enough today",
                {{"Attempts left today", std::to_string(std::max<int64_t>(*left, 0))}});
  }
  if (const int64_t until = Of(player, place.mapSet).waitUntil) {
    const int64_t minutes = (until - player.Now() + 59) / 60;
    throw Unmet("This map is resting", {{"Minutes to wait", std::to_string(minutes)}});
  }
  if (times > 1 && place.chapterDesign["Cooldown"].AsLong() > 0)
    throw Refusal("This map rests after each battle");
}

void Attempts::Use(const Player& player, const BattlePlace& place, int32_t times) {
  Counts battle = Of(player, place.battle), chapter = Of(player, place.mapSet);
  battle.fought += times;
  chapter.fought += times;
  if (const int64_t rest = place.chapterDesign["Cooldown"].AsLong(); rest > 0)
    chapter.waitUntil = player.Now() + rest;
  Keep(player, place.battle, battle);
  Keep(player, place.mapSet, chapter);
}
