#include "server/Feature.h"

namespace {

Json::Value NeverHarvested(const Player&) {
  return Json::Value::Object({{"HarvestData", Json::Value::Object({{"LastHarvestAt", 0}})}});
}

// The harvest is always 0, because it comes from outposts, and nobody has any.
Json::Value OnHarvest(Call& call) {
  const Json::Value harvest = call.player.User()["HarvestData"];
  const int64_t secondsToRipen = call.content.Setting("essenceHarvestCooldownSeconds", 300).AsLong();
  if (call.now < harvest["LastHarvestAt"].AsLong() + secondsToRipen) throw Refusal("Nothing is ripe yet");
  harvest.SetItem("LastHarvestAt", call.now);
  return Json::Value::Object({{"Currencies", Json::Value::Object({{"HeroPoints", 0}})}});
}

const Feature feature({.name = "Harvest", .initial = NeverHarvested});
const Controller controller("HarvestController", {{"OnHarvest", OnHarvest}});

}  // namespace
