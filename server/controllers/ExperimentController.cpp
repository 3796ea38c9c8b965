#include "server/Controller.h"

namespace {

constexpr int32_t mostExperiments = 200;

// A player keeps the variant that the first request drew.
Json::Value CreateDynamicExperiment(Call& call) {
  const std::string id = call.body["experimentId"].Text();
  const int64_t variants = call.body["variantCount"].Number(1, 100);
  const Json::Value taken = call.player.Data()["ExperimentData"];
  if (!taken.Has(id)) {
    if (taken.Size() >= mostExperiments) throw Refusal("There are too many experiments");
    taken.SetItem(id, static_cast<int32_t>(Player::Roll(variants)));
  }
  return Done();
}

const Controller controller("ExperimentController", {{"CreateDynamicExperiment", CreateDynamicExperiment}});

}  // namespace
