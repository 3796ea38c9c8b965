#include "tools/check/DataSource.h"

namespace {

const DataSource sources[] = {
    {"SurvivalMode",
     "SurvivalModeConf",
     "",
     {ValidateNumber("rolloverTimeOffset", {0}),
      ValidateNumber("maxThreats", {1}),
      ValidateDataSourceReference("cost", "resetCosts"),
      {"", false,
       [](ContentReading& content, const Json::Value& rules) {
         content.Expect(content.Records("ThreatNode").Size() <= rules["maxThreats"].AsInt(),
                        "there are more threats than the table shows in a day");
       }}}},
    {"SurvivalBucket", "SurvivalModeRewardTiers", "buckets/*", {ValidateRewards("")}},
    {"SurvivalTier",
     "SurvivalModeRewardTiers",
     "tiers/*",
     {ValidateBoolean("IsSpecial"), ValidateDataSourceReference("bucket", "Buckets", Nullable)}},
};

const NameList buckets("bucket", [](const ContentReading& content) {
  return content.Table("SurvivalModeRewardTiers")["buckets"].MemberNames();
});

}  // namespace
