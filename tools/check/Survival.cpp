#include "game/data/records/Reward.h"
#include "tools/check/ContentReading.h"

namespace {

const Check check([](ContentReading& content) {
  const Json::Value rewards = content.Open("SurvivalModeRewardTiers");
  content.Read<Json::OrderedMap<std::vector<Reward>>>(rewards, "buckets");
  content.In(rewards, "tiers", [&](const Json::Value& tiers) {
    content.Each(tiers, [&](const Json::Value& tier) { content.NamesIn(tier, "Buckets", "bucket"); });
  });
});

const NameList buckets("bucket", [](const ContentReading& content) {
  return content.Table("SurvivalModeRewardTiers")["buckets"].MemberNames();
});

}  // namespace
