#include "server/Controller.h"

namespace {

// Everybody meets the same threats on the same day.
Json::Value ThreatsOf(const Content& content, int64_t day) {
  const Json::Value nodes = Json::Value::Array();
  for (const auto& [id, node] : content.Records("ThreatNode").Members()) {
    const std::vector<std::string> pool = node["ThreatPool"].MemberNames();
    if (pool.empty() || nodes.Size() >= content.Table("SurvivalModeConf")["maxThreats"].AsInt()) continue;
    const std::string& threat = pool[(day + nodes.Size()) % std::ssize(pool)];
    // later: the "battleInstance" of each, once the survival mode can be fought
    nodes.Append(Json::Value::Object({{"nodeProtoId", id}, {"threatId", threat}, {"cleared", false}}));
  }
  return nodes;
}

Json::Value GetSurvivalModeInfo(Call& call) {
  const int64_t offset = call.content.Table("SurvivalModeConf")["rolloverTimeOffset"].AsLong();
  const int64_t began = StartOfDay(call.now - offset) + offset;
  const Json::Value nodes = ThreatsOf(call.content, began / secondsPerDay);
  if (nodes.IsEmpty()) throw Refusal("Nothing threatens anybody today");
  const Json::Value heroes =
      Json::Value::Object({{"team", Json::Value::Array()}, {"allCharacters", Json::Value::Object()}});
  return Json::Value::Object({{"userData", Json::Value::Object({{"nextRolloverTime", began + secondsPerDay},
                                                                {"lastRegeneratedThreats", began},
                                                                {"numNodesCleared", 0},
                                                                {"survivalModeComplete", false},
                                                                {"engagedNode", -1},
                                                                {"numResetsMade", 0},
                                                                {"nodes", nodes},
                                                                {"playerData", heroes}})}});
}

const Controller controller("SurvivalModeController",
                            {{"GetSurvivalModeInfo", GetSurvivalModeInfo, Refuses::InResult, Reply::Plain}});

}  // namespace
