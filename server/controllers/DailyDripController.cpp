#include "server/Feature.h"

namespace {

Json::Value EmptyWell(const Player& player) {
  const Json::Value drip =
      Json::Value::Object({{"state", "Active"}, {"lastCollectionTimestamp", player.Now()}});
  return Json::Value::Object({{"DailyDrip", drip}});
}

Json::Value CollectDailyDrip(Call& call) {
  const Json::Value table = call.content.Table("DailyDrip"), levels = table["levels"];
  if (levels.IsEmpty()) throw Refusal("Nothing drips here");
  const Json::Value level = levels[std::min(call.player.Level(), levels.Size()) - 1];
  const Json::Value drip = call.player.User()["DailyDrip"];

  const int64_t perHour = level["baseFillRatePerHour"].AsLong() +
                          level["fillRatePerHourPerOwnedCharacter"].AsLong() * call.player.HeroCount();
  const int64_t seconds = std::max(call.now - drip["lastCollectionTimestamp"].AsLong(), int64_t{0});
  const int64_t amount = std::min(seconds * perHour / 3600, level["maxStoredValue"].AsLong());
  if (amount < std::max(level["minimumCollectValue"].AsLong(), int64_t{1}))
    throw Refusal("There is not enough to collect yet");

  call.player.Add(table["dripCurrency"].View(), amount);
  drip.SetItem("lastCollectionTimestamp", call.now);
  return Json::Value::Object({{table["dripCurrency"].View(), amount}});
}

// The well is full when it opens, because nobody could draw from it before.
void FillWhenItOpens(Call& call, const std::vector<Player::Deed>& deeds) {
  for (const Player::Deed& deed : deeds) {
    if (deed.what == "RoomOpened" && deed.details["Room"].View() == "DailyDripRoom")
      call.player.User()["DailyDrip"].SetItem("lastCollectionTimestamp", 0);
  }
}

const Feature feature({.name = "DailyDrip", .initial = EmptyWell, .count = FillWhenItOpens});
const Controller controller("DailyDripController", {{"CollectDailyDrip", CollectDailyDrip}});

}  // namespace
